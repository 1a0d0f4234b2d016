#pragma once
#include <any>
#include <array>
#include <nlohmann/json.hpp>

#include "common/protocolConst/PacketBuffer.h"
#include "server/Deeds.h"
#include "server/Refusal.h"

namespace server {

/// What a countdown does. The client knows the first four by name; those from Hidden on it never hears of.
enum CountdownKind {
  Upgrade = CDFUN_TYPE_BLDLVUP,
  Train = CDFUN_TYPE_TRAIN,
  Research = CDFUN_TYPE_TECH,
  Repair = CDFUN_TYPE_REPAIR,
  FillStore,  // of a mine
  Boost,
  Buff,
  Robot,  // the second one is hired
  Fire,   // on the wall
  Rescue,
  Hidden = 100,
  NewDay,
  Energy,
  Upkeep,
  Merchant,
  Offer,  // of a bundle in the store
};

struct Countdown {
  int id = 0, kind = 0, pos = 0;  // pos: a building's place, or what the kind needs
  int what = 0;                   // what is made by it: an item, a ship
  int64_t start = 0;              // Unix time
  int seconds = 0;
  int askedHelp = 0;  // 1: the alliance may still be asked
  bool over = false;  // has run out, and waits for whoever deletes it
  int64_t end() const { return start + seconds; }
  bool operator==(const Countdown&) const = default;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Countdown, id, kind, pos, what, start, seconds, askedHelp, over)
};

/// Something that a feature keeps beside the snapshot's records: a struct with a name and
/// NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT. `player.own<Quests>().open`
class Sections {
public:
  template <class T>
  T& get(bool toChange) {
    auto& section = _all[T::name];
    section.used |= toChange;
    if (!section.value.has_value()) {
      T value;
      if (auto json = nlohmann::json::parse(section.text, nullptr, false); json.is_object()) json.get_to(value);
      section.value = std::move(value);
      section.write = [](const std::any& value) { return nlohmann::json(*std::any_cast<T>(&value)).dump(); };
    }
    return *std::any_cast<T>(&section.value);
  }
  void load(const std::string& name, std::string text) { _all[name].text = std::move(text); }
  void save(
      const std::function<void(const std::string& name, const std::string& text)>&);  // those that have changed since
  void undo();                                                                        // back to what was saved

private:
  struct Section {
    std::any value;  // empty until somebody asks
    std::string (*write)(const std::any&) = nullptr;
    std::string text;   // as it stands in the file
    bool used = false;  // since then
  };
  std::map<std::string, Section> _all;
};

/// Of each resource type, credits last.
using Amounts = std::array<int64_t, GAME_RESOURCE_TYPE_NUM>;

/// What the client knows of a player.
struct PlayerState {
  SCUserData data;  // the snapshot, but for its countdowns
  std::vector<Countdown> countdowns;
  bool operator==(const PlayerState&) const = default;
};

constexpr int storyDone = 10;  // nGuideID1 after the last step
constexpr int tourDone = 23;   // nGuideID2 after the last guide

class World;

/// A player, and what rules do with one. They change the records as they like: what has changed is found and told to
/// the client when the request is done.
class Player : public PlayerState {
public:
  Player(World& world, int pid) : world(world), pid(pid) {}
  World& world;
  const int pid;
  int64_t now() const;

  template <class T>
  T& own() {
    return sections.get<T>(true);
  }  // what a feature keeps beside
  template <class T>
  const T& own() const {
    return sections.get<T>(false);
  }
  PlayerBasicInfo& basic() { return data.stData.stBasic; }
  BuildingItem* building(int pos);  // null for a place that there is not
  int typeAt(int pos) const;        // 0 for a place that there is not
  int levelAt(int pos) const;       // 0 for what is not built
  int bestLevel(int buildingType) const;
  int baseLevel() const { return bestLevel(6); }

  int64_t has(int resource) const;
  Refusal pay(const Amounts&);  // all of it or nothing
  Refusal payCredits(int64_t credits);
  void takeWhatIsThere(const Amounts&);  // when credits have paid for the rest
  void gain(int resource, int64_t amount);
  ForceUnit& force(int ship);  // made when there is none yet
  int items(int item) const;
  Refusal takeItem(int item, int64_t count);
  void addItem(int item, int64_t count);

  Countdown& start(CountdownKind, int pos, int64_t seconds);
  Countdown* countdown(int id);  // null when it has been deleted
  Countdown* countdown(CountdownKind, int pos);
  void speedUp(Countdown&, int64_t seconds);  // what is over then ends with this request
  void stop(int id);

  /// What all its sources make of an effect of Enhance_data: thousandths, or a number, as the table says.
  int64_t effect(int id) const;
  void did(Deed, int what, int64_t count = 1);  // whoever counts it takes note

  template <class R>
  void say(R record) {
    _said.emplace_back(std::move(record));
  }
  template <class R>
  void sayFirst(R record) {
    _saidFirst.emplace_back(std::move(record));
  }  // before the changes that it explains

  void note(int32_t type, int32_t id, int32_t value) {
    _notes.push_back({type, id, value});
  }  // a change of what no snapshot holds

  SCUserData snapshot();      // with the countdowns, and times as of now
  mutable Sections sections;  // read from their texts on demand

private:
  friend class World;
  std::vector<Packet> _said, _saidFirst;
  std::vector<ItemChangeItem> _notes;
  int64_t _due = 0;  // when its next countdown ends
};

/// What the client has to hear when a player's state has become another: new countdowns first, then one list of
/// changes.
std::vector<Packet> changes(const PlayerState& before, const PlayerState& after, int64_t now,
                            std::vector<ItemChangeItem> notes);
CDItem record(const Countdown&, int64_t now);

}  // namespace server
