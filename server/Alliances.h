#pragma once
#include <functional>

#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/tables/alliance_rank_rights_rights.h"
#include "gen/tables/alliance_technology_data.h"
#include "server/StarMap.h"

namespace server {

/// Who belongs together, and what they have built up.
struct Alliance {
  static constexpr auto name = "alliance";
  enum Rank { Newcomer = 1, Officer = 4, Leader = 5 };
  static constexpr int founded = 1000;                 // those of players have higher numbers
  enum Event { Joined = 1, Left, Robbed, Announced };  // rows of alliance_log_game_text
  struct Gifts {                                       // what donations have brought
    int64_t points = 0, honor = 0;
    void fields(Fields& f) { f("points", points), f("honor", honor); }
  };
  struct Member {
    int pid = 0, rank = Newcomer;
    int64_t since = 0;           // Unix time
    std::map<int, Gifts> gifts;  // of the last days
    Gifts all;
    int days = 0;  // on which he has donated
    void fields(Fields& f) {
      f("pid", pid), f("rank", rank), f("since", since), f("gifts", gifts), f("all", all), f("days", days);
    }
  };

  int id = 0;
  std::string title, tag, slogan;
  int badge = 1, tagChanges = 0;
  bool selects = false;  // who joins: the next two count
  int joinLevel = 0, joinPower = 0;
  std::array<std::string, 5> ranks;  // what members call them
  std::array<int, GANG_CAREERMAX> posts{};
  std::vector<Member> members;
  std::set<int> sentAway;  // neighbours who do not come back

  std::vector<GangTechItem> technologies;
  int studied = 0;      // the technology under research
  int64_t learned = 0;  // Unix time when it is done
  bool asked = false;   // its leaders to begin research: one letter until they do
  int64_t grown = 0;    // until when the gifts of neighbours are counted
  int64_t points = 0;
  std::map<int, int> stock;  // of the store, by row
  int stocked = 0;           // the day on which neighbours have last done that

  std::vector<GangOptItem> log;  // the oldest come first, in all three
  std::vector<GangLeaveTextItem> board;
  std::vector<GBattleHistoryInfo> fights;

  mutable int64_t power = 0, kills = 0, weighed = 0;  // not kept: their sums, and when they were made

  void fields(Fields& f) {
    f("id", id), f("title", title), f("tag", tag), f("slogan", slogan), f("badge", badge), f("tagChanges", tagChanges);
    f("selects", selects), f("joinLevel", joinLevel), f("joinPower", joinPower), f("ranks", ranks), f("posts", posts);
    f("members", members), f("sentAway", sentAway), f("technologies", technologies), f("studied", studied);
    f("learned", learned), f("asked", asked), f("grown", grown), f("points", points), f("stock", stock),
        f("stocked", stocked);
    f("log", log), f("board", board), f("fights", fights);
  }
  const Member* member(int pid) const;
  Member* member(int pid) { return const_cast<Member*>(std::as_const(*this).member(pid)); }
  int leader() const;
  int64_t effect(int id) const;  // of its technologies
  int room() const;              // for members
  void note(Event, std::string text, int64_t time);
};

/// A player or a neighbour, to those who do not mind which.
struct Person {
  int pid = 0;
  std::string name;
  int icon = 0, level = 0;  // of the base
  int64_t power = 0, kills = 0;
  Tile tile;
  const Player* player = nullptr;
};
std::optional<Person> personOf(const World&, int pid);  // none when he has left
int64_t lastSeen(const World&, const Person&);          // Unix time; 0: he is there (alliancesMembers.cpp)
Person personOf(const Sky&, const Neighbour&);
std::string nameOf(const World&, int pid);  // "" when he has left

std::vector<int> alliances(const World&);
const std::set<int>& touchedAlliances(const World&);  // by players: the others are drawn anew every hour
/// Or so that one takes it for that. 0: none is; -1: the server itself is.
int allianceCalled(const World&, const std::string& title);
int allianceWithTag(const World&, const std::string& tag);
bool isAlliance(const World&, int id);
const Alliance& alliance(const World&, int id);
int allianceOf(const World&, const Neighbour&);  // 0 for a loner
int allianceOf(const World&, int pid);
bool belongsTo(const Player&, int alliance);  // nobody belongs to 0
bool hasPlayers(const World&, int alliance);
bool isSomebodyHere(const World&, int alliance);  // the client of a member is there
bool areAllies(const Player&, const Player&);
bool areAllies(const Player&, const Neighbour&);
bool isLedByNeighbour(const World&, const Alliance&);
void weigh(const World&, const Alliance&);  // its power and kills, as of now
AlianceMainInfo summaryOf(const World&, const Alliance&);

/// All that happens to an alliance goes through here: those whom it concerns are told of the difference, and members
/// belong to it from then on. One without members is no more.
void change(World&, int id, const std::function<void(Alliance&)>&);
void tellChange(World&, const Alliance& before, const AlianceMainInfo& was, Alliance&);  // alliancesTold.cpp
void takeName(Player&, const std::string& name);                                         // his alliance hears of it
int found(Player& leader, const std::string& title, const std::string& slogan);
void fillStore(const World&, Alliance&);  // every day, where neighbours lead
GangShopInfo stockOf(const Alliance&);
void replyToInvitation(Player&, const Neighbour&, bool comes);  // neighboursTalk.cpp

/// What the player's own rank allows.
using Rights = tables::alliance_rank_rights_rightsRow;
Refusal may(const Player&, int Rights::*right);

/// The 49 of neighbours, as they are without any player.
int homeOf(const Sky&, const Neighbour&);
std::vector<Neighbour> neighboursOf(const Sky&, int alliance, int64_t now);
std::string former(const Sky&, int pid);  // the name of somebody who has left
std::vector<Alliance> drawAlliances(const Sky&, int64_t born, int64_t now);
constexpr int64_t giftsADay = 40;  // of each neighbour
/// So many neighbours donate until then. They begin research by themselves when one of them leads.
void grow(Alliance&, int givers, bool leads, int64_t until);
/// A donation: as many points as there is room for.
void addPoints(GangTechItem&, int64_t points);
const tables::alliance_technology_dataRow* nextLevel(const GangTechItem&);  // null at the highest
bool isReady(const GangTechItem&);                                          // for research
bool isOpen(const Alliance&, int technology);
void study(Alliance&, int technology, int64_t now);
void learn(Alliance&);  // what it studies

}  // namespace server
