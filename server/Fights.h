#pragma once
#include "gen/protocol/mail.h"
#include "gen/protocol/player.h"
#include "server/Fleets.h"

namespace server {

using fleets::Against;

/// Whose ships fight beside those of a side's own: a player's fleet, or a neighbour's ships where they are kept.
struct Ally {
  int pid = 0;
  std::string name;
  Player* player = nullptr;
  Troop* troop = nullptr;
  Ships* ships = nullptr;

  Ships brought, fallen, hurt, kills;
};

/// One side of a fight on the star map, whoever plays it.
struct Fighter {
  std::string name;
  int pid = 0, icon = 0;
  Tile tile;
  Side side;
  std::vector<int> turrets;                  // their levels
  std::vector<TroopForcesAttrItem> bonuses;  // as reports list them
  int damaged = 1000;                        // so many of 1000 that fall can be repaired
  Player* player = nullptr;
  Troop* troop = nullptr;    // none at home
  std::vector<Ally> allies;  // their ships stand in `side` as well

  Ships fallen, hurt, kills;
  int64_t powerLost = 0;
};
/// Of those that fell, so many could have been repaired and were lost, since the Repair Stations had no more room.
int64_t scrapped(const Fighter&, const Ships& fallen, const Ships& hurt);
Fighter fighterOf(Player&, March&, Against);  // a fleet that is out
Fighter garrisonOf(Player&);                  // a base with all that is his
Fighter defenderOf(Player&);                  // and with the allies who stand by it
Fighter fighterOf(const World&, const Neighbour&, const Side&);

void join(Fighter&, Ally);
/// What is left of a whole side's numbers without those of the allies.
Ships withoutAllies(Ships all, const Fighter&, Ships Ally::*theirs);
Ships ownShips(const Fighter&);
/// The fight. What falls has fallen then; true when the attacker has won.
bool clash(Fighter& attacker, Fighter& defender);
/// What one side reads of it; `gains` are resources, lost ones below 0. An ally first reads what has become of his own
/// ships.
EMail reportOf(const Fighter& reader, const Fighter& other, bool defends, bool won, const Gains& gains = {},
               int ally = 0);
/// Why it ended so, and what would have helped (fightsLessons.cpp). It is the title of the report.
std::string verdictOf(const Side& mine, const Side& theirs, bool won);
std::string lessonOf(const Side& mine, const Side& theirs, bool defends, bool won, bool atHome = true);
/// What each player of a side counts of a fight with a commander: the enemies that he has brought down, and his losses.
/// How it ended counts for whose fight it was. Who had no room for all that is damaged gets a letter.
void noteFight(const Fighter&, Deed outcome);
void tellDeeds(const Player&);  // he may be reading his statistics (profile.cpp)
bool fightAtPoint(Player&, March&, Player& other, March& guard);
bool fightAtPoint(Player&, March&, const Neighbour&);
/// What a fight with aliens has brought.
News newsOfAliens(const Player&, int aliens, Tile, const Fighter&, const Side& enemy, bool won);
void tellNow(Player&, const News&);
/// He hears of it when clients have shown the fight.
void tellLater(Player&, News);
/// So do all whose fleets stood by him.
void tellDefenders(Player&, const Fighter& defender, const Fighter& attacker, bool held, const Gains& lost = {});

/// The ships that gather at a point, and whose they are.
std::optional<Ships> fleetAt(const World&, const Thing& point, int& owner);

/// What may be taken from a player: a share of what no depot protects, up to what his mines make in an hour a day.
Amounts lootOf(const Player&);
Amounts stockOf(const World&, const Neighbour&);  // what lies open
Amounts lootOf(const World&, const Neighbour&);
int64_t sinceRobbed(const World&, int pid);  // seconds, of a player or a neighbour
void noteRobbed(World&, int pid);
int64_t plunderOf(const Player&, const Troop&);  // so much of it fits in
Gains gainsOf(const Amounts&, int sign = 1);
/// What of it fits in: a part of each resource.
Amounts carried(const Amounts& loot, int64_t cargo);

/// Fleets of allies that stand at a player's base (reinforcements.cpp).
void addGuests(Player& host, Fighter&);
void showGuests(const Player& host);
void callAllies(Player&, int64_t seconds);  // a raid arrives then
/// Alliances remember fights between commanders (alliancesHistory.cpp).
void remember(World&, int attacker, int defender, bool won);

/// A base has been overrun (raids.cpp).
void loseBase(Player&);
constexpr int peaceAfterwards = 8;  // hours under a shield
void anger(Player&, const Neighbour&);
void threaten(Player&, const Neighbour&);  // neighboursTalk.cpp

/// Why those of an alliance, or loners, who have flown to a base find nothing to do there. Empty when they do.
std::string obstacleAt(const World&, int alliance, int target, const Flight&);
void tellObstacle(Player&, const Flight&, const std::string& title, const std::string& obstacle);
/// A neighbour has lost: he stays at home for a while, and may remember who it was.
void beat(Player&, const Neighbour&, bool robbed);

}  // namespace server
