#pragma once
#include "common/Amounts.h"
#include "common/BaseView.h"
#include "common/Effects.h"
#include "common/protocolConst/PacketBuffer.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "server/Countdown.h"
#include "server/Refusal.h"
#include "server/Sections.h"

enum class Deed;  // common/Deeds.h

namespace server {

using namespace enhance;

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
class Player : public PlayerState, public BaseView {
public:
  Player(World& world, int pid) : world(world), pid(pid) {}
  World& world;
  const int pid;
  int64_t now() const;

  template <class T>
  T& own() {  // what a feature keeps beside, to be changed
    return sections.get<T>(true);
  }
  template <class T>
  const T& own() const {
    return sections.get<T>(false);
  }
  PlayerBasicInfo& basic() { return data.stData.stBasic; }
  const PlayerBasicInfo& basic() const override { return data.stData.stBasic; }
  BuildingItem* building(int pos);  // null for a place that there is not
  const BuildingItem* building(int pos) const;
  int typeAt(int pos) const;  // 0 for a place that there is not
  int levelAt(int pos) const override;
  int stateAt(int pos) const override;
  int knownLevel(int technology) const override;
  Work workOf(int countdown) const override;
  int bestLevel(int buildingType) const { return buildings::bestLevel(*this, buildingType); }
  int baseLevel() const { return bestLevel(buildings::CommandCenter); }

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
  const Countdown* countdown(int id) const;
  const Countdown* countdown(CountdownKind, int pos) const;
  void speedUp(Countdown&, int64_t seconds);     // what is over then ends with this request
  Refusal prolong(Countdown&, int64_t seconds);  // refused when it would last for ever
  void stop(int id);

  /// What all its sources make of an effect of Enhance_data: thousandths, or a number, as the table says.
  int64_t effect(int id) const;
  void did(Deed, int what, int64_t count = 1);  // whoever counts it takes note

  /// Tells his client, if one is there. That changes nothing: also who is only looked at can be told.
  template <class R>
  void say(R record) const {
    auto& words = this->words();
    words.notes.reset();
    words.said.emplace_back(std::move(record));
  }
  template <class R>
  void sayFirst(R record) const {  // before the changes that it explains
    words().first.emplace_back(std::move(record));
  }
  /// A list in as many records as it takes: what is too long for a packet is never sent. `record` makes one of a part.
  template <class T, class F>
  void sayList(const std::vector<T>& items, F record) const {
    constexpr size_t room = 48 * 1024;  // of the 64 KB, so that a record's own fields fit as well
    std::vector<T> part;
    size_t size = 0;
    for (auto& item : items) {
      size_t more = encode(item).size();
      if (!part.empty() && size + more > room) say(record(std::exchange(part, {}))), size = 0;
      part.push_back(item), size += more;
    }
    if (!part.empty()) say(record(std::move(part)));
  }
  void note(int32_t type, int32_t id, int32_t value) const {  // a change of what no snapshot holds
    auto& words = this->words();
    if (!words.notes)
      words.said.emplace_back(SCPlayerInfoChange::type, words.notes = std::make_shared<SCPlayerInfoChange>());
    words.notes->vItems.push_back({type, id, value});
  }

  SCUserData snapshot() const;  // with the countdowns, and times as of now
  mutable Sections sections;    // read from their texts on demand

private:
  friend class World;
  struct Words {
    std::vector<Packet> first, said;            // each in the order in which it was said
    std::shared_ptr<SCPlayerInfoChange> notes;  // the last of `said`, if these are notes
  };
  Words& words() const;
  mutable Words _words;      // for his client, when the turn is done
  int64_t _due = INT64_MAX;  // when its next countdown ends
};

/// What the client has to hear when a player's state has become another: new countdowns first, then one list of
/// changes.
std::vector<Packet> changes(const PlayerState& before, const PlayerState& after, int64_t now);
CDItem record(const Countdown&, int64_t now);

}  // namespace server
