/*
 * Chooses the letter, if there is one, that a player finds when he enters. When he goes, a
 * snapshot of his works and raid counts is stored in Post; when he enters, deliver compares it
 * with the present. A long absence comes first, then a siege that is near, then the first fitting
 * row of the occasions table, and one visit brings at most one letter. Letters go out through
 * send, which records them in Post, so that table rows are not repeated and the pause is counted
 * anew.
 */
#include "common/Deeds.h"
#include "common/Gathering.h"
#include "gen/tables/building_data_building_index.h"
#include "gen/tables/map_resource_data.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/technology_index.h"
#include "gen/texts/fleetCommand.h"
#include "server/Buildings.h"
#include "server/Fleets.h"
#include "server/Mail.h"
#include "server/Rules.h"
#include "server/Siege.h"
#include "server/StarMap.h"
#include "server/Warnings.h"

namespace server {

/// What friends write while a nebula is long. It goes on with the story, and leads to what the player has not tried.
/// Whoever was away for days reads first what has become of his Base.

namespace {

// Stored with the player. A left of 0 means that no departure is waiting to be looked at; works,
// raids and lost belong to the latest departure and are overwritten by the next.
struct Post {
  static constexpr auto name = "post";
  int64_t last = 0;  // when the latest came
  std::set<int> sent;
  int64_t left = 0;  // when the player went, and what was under way then
  std::vector<std::string> works;
  int64_t raids = 0, lost = 0;  // on his Base until then
  void fields(Fields& f) {
    f("last", last), f("sent", sent), f("left", left), f("works", works), f("raids", raids), f("lost", lost);
  }
};

bool hasNever(const Player& player, Deed deed) { return !deeds(player, deed); }
// Takes the hundreds and thousands digits of the id: 10503 / 100 is 105, and 105 % 100 gives 5.
int nebula(const Player& player) { return player.data.stData.stDun.nCurDunID / 100 % 100; }

/// In this order, each once, as soon as it helps. What it speaks of has to lie near his Base: the letter tells where.
enum Sought { Nothing = -2, Hole = -1 /* else that resource */ };
// A row fits when isThere agrees and, if sought is not Nothing, find also comes up with a tile.
// The tile's coordinates then go into the letter.
struct Occasion {
  SystemLetter letter;
  bool (*isThere)(const Player&);
  int sought = Nothing;
};
// The order is the priority: deliver takes the first unsent row that fits. The rows at the end
// that are true for everybody must stay behind the others, or they would go out before more useful
// ones.
constexpr Occasion occasions[] = {
    {SystemLetter::Calls,
     [](const Player& p) {
       return hasNever(p, Deed::Rescued) && p.baseLevel() >= utils::getParaValue(para::RescueLevel);
     }},
    {SystemLetter::Cranes,
     [](const Player& p) { return p.baseLevel() >= 11 && p.bestLevel(buildings::DockAddOn) < 3; }},
    {SystemLetter::FullMines, [](const Player& p) { return p.baseLevel() >= 5; }},
    {SystemLetter::Wormholes, [](const Player& p) { return hasNever(p, Deed::Explored); }, Hole},
    {SystemLetter::Scouts,
     [](const Player& p) {
       return hasNever(p, Deed::Scouted) && nebula(p) > 1 && p.bestLevel(buildings::RadarStation) >= radar::Fleets;
     }},
    {SystemLetter::Vaults, [](const Player& p) { return !deeds(p, Deed::Gathered, GAME_RESOURCE_TYPE_RMB); },
     GAME_RESOURCE_TYPE_RMB},
    {SystemLetter::StrongerAliens, [](const Player& p) { return p.own<Fleets>().shift() > 0; }},
    {SystemLetter::Merchant, [](const Player& p) { return hasNever(p, Deed::BoughtFromMerchant); }},
    {SystemLetter::AllianceStore, [](const Player& p) { return p.basic().nGangID && p.basic().nGangHonor >= 30000; }},
    {SystemLetter::Antimatter,
     [](const Player& p) { return p.baseLevel() >= fleets::levelFor(GAME_RESOURCE_TYPE_ANTIMASTER); },
     GAME_RESOURCE_TYPE_ANTIMASTER},
    {SystemLetter::Guests, [](const Player& p) { return p.basic().nGangID && hasNever(p, Deed::Reinforced); }},
    {SystemLetter::Rallies,
     [](const Player& p) { return p.basic().nGangID && nebula(p) > 4 && p.bestLevel(buildings::HallOfWar); }},
    {SystemLetter::Donations, [](const Player& p) { return p.basic().nGangID && hasNever(p, Deed::Donated); }},
    {SystemLetter::Boosts, [](const Player& p) { return hasNever(p, Deed::BoostedMine); }},
    {SystemLetter::InnerMines, [](const Player& p) { return p.baseLevel() >= 16; }},
    {SystemLetter::Trade,
     [](const Player& p) { return p.basic().nGangID && hasNever(p, Deed::Traded) && p.bestLevel(buildings::Market); }},
    {SystemLetter::BaseBuffs, [](const Player&) { return true; }},
    {SystemLetter::Boards, [](const Player&) { return true; }},
    {SystemLetter::PeaceShield, [](const Player&) { return true; }},
    {SystemLetter::StarZones, [](const Player&) { return true; }},
    {SystemLetter::Inventory, [](const Player&) { return true; }},
};

/// The nearest that stays for some hours, and at which no neighbor works.
std::optional<Tile> find(const Player& player, int sought) {
  // A thing must last at least this long from now. At 10:00 one that ends at 13:59 is dropped, one
  // that ends at 14:00 stays.
  constexpr int64_t stays = 4 * hour;
  Tile home(player.basic().nBasePos);
  auto things = sky(player.world).things({home}, player.now());
  std::erase_if(things, [&](auto& thing) {
    // Resource points are told apart by the type in their table row. A point without a row leaves
    // this null and is then dropped, since it is no wormhole either.
    auto* point = thing.kind == Thing::Resource ? tables::map_resource_data.find(thing.id) : nullptr;
    bool isIt = point ? point->mapres_type == sought : thing.kind == Thing::Wormhole && sought == Hole;
    return !isIt || thing.ends < player.now() + stays || gathererAt(player.world, thing);
  });
  // With nothing left, min_element returns end, which becomes nullopt; deliver then goes on to the
  // next occasion.
  auto nearest = std::ranges::min_element(things, {}, [&](auto& thing) { return distance(thing.tile, home); });
  return nearest == things.end() ? std::nullopt : std::optional(nearest->tile);
}

// Marks the letter as sent and restarts the pause, for the letters outside the table too: a
// welcome or a siege warning also puts off the next occasion.
void send(Player& player, SystemLetter letter, std::initializer_list<texts::Value> values = {}) {
  auto& post = player.own<Post>();
  post.sent.insert(int(letter));
  post.last = player.now();
  sendLetter(player, letter, values);
}

/// "Depot 9", "120 Kestrels", "Tracer Rounds".
std::vector<std::string> worksOf(const Player& player, bool withReady) {
  // Gives names, not ids, because they are stored at departure and matched as text on return.
  // withReady also takes in works that are over but still have a countdown, such as ships nobody
  // has fetched.
  std::vector<std::string> works;
  for (auto& work : player.countdowns) {
    if (work.over && !withReady) continue;
    if (work.kind == Upgrade)
      works.push_back(tables::building_data_building_index.find(player.typeAt(work.pos))->building_name + " " +
                      std::to_string(player.levelAt(work.pos) + 1));
    // Ships and research keep what is being made in the production record of their building, found
    // by position; the countdown itself tells merely the kind and the place.
    if (work.kind != Train && work.kind != Research) continue;
    auto& docks = player.data.stData.stBuInfo.stProd.vItem;
    auto dock = std::ranges::find(docks, work.pos, &ProductBuItem::nPos);
    if (dock == docks.end()) continue;
    // The same field holds a ship's id or a research id. The ship table is asked first; for
    // research the last two digits are cut off, so 20105 looks up 201.
    if (auto* ship = tables::ship_ship.find(dock->nPdExlID))
      works.push_back(texts::fleetCommand::awayShips(dock->nPdNum, ship->ship_name));
    else if (auto* study = tables::technology_index.find(dock->nPdExlID / 100)) works.push_back(study->Name);
  }
  return works;
}

// The deed counters keep growing, so the difference to the snapshot is what happened while he was
// away: 12 raids held now and 10 at departure make 2. A single lost defense outweighs those held.
std::string raidsSince(const Player& player, const Post& post) {
  int64_t held = deeds(player, Deed::HeldBase) - post.raids, lost = deeds(player, Deed::LostDefense) - post.lost;
  if (lost > 0) return texts::fleetCommand::awayRobbed();
  return held > 0 ? texts::fleetCommand::awayHeld() : texts::fleetCommand::awaySafe();
}

void welcomeBack(Player& player, const Post& post) {
  auto news = raidsSince(player, post);
  int64_t damaged = 0;
  // Counts the damaged ships of the whole fleet as they are now, including those already damaged
  // when he left.
  for (auto& force : std::as_const(player).data.stData.stForce.vForce) damaged += force.nInjured;
  if (damaged) news += " " + texts::fleetCommand::awayDamaged(damaged);
  // What was under way at departure, less what still runs, is what has become ready. If nothing
  // remains, the paragraph is left out.
  auto ready = post.works;
  for (auto& work : worksOf(player, false)) std::erase(ready, work);  // the highest levels take longer
  std::string works;
  for (auto& work : ready) works += (works.empty() ? "" : ", ") + work;
  if (!works.empty()) news += "\n\n" + texts::fleetCommand::awayReady(works);
  // Whole days, rounded down: 3 days and 20 hours are told as 3. deliver calls this from 3 days
  // on, so the number is never smaller.
  send(player, SystemLetter::WelcomeBack, {(player.now() - post.left) / day, news});
}

/// On the evening before: whoever reads of a siege when it is there has his ships elsewhere. Later ones are no news.
bool isSiegeNear(const Player& player) {
  auto& world = player.world;
  // Holds strictly between now and a day ahead: a siege in 23 hours counts, one that has opened
  // does not. The alliance id is tested before alliance() is called with it, as 0 stands for none.
  int64_t wait = std::as_const(world).own<siege::Calendar>().opens - player.now();
  int id = player.basic().nGangID;
  return wait > 0 && wait < day && id && isLedByNeighbour(world, alliance(world, id));
}

// Names the hour at which the waits after the opening are over, not the opening itself. Since send
// records the letter, deliver gives this warning once per player.
void warnOfSiege(Player& player) {
  int64_t first = std::as_const(player.world).own<siege::Calendar>().opens + siege::neighboursWait + siege::wavePause;
  send(player, SystemLetter::SiegeNears, {hourOf(player.world, first)});
}

// The order of the returns is the rank of the letters. The welcome and the siege warning stand
// before the test of the pause, because they would be worthless later; the occasions stand behind
// it.
void deliver(Player& player) {
  constexpr int64_t longAway = 3 * day, pause = 36 * hour;
  // A copy, not a reference: left is cleared in the next line, while the welcome still needs the
  // old value. Clearing it before the tests means that a departure is looked at once, even if no
  // letter comes of it.
  auto post = std::as_const(player).own<Post>();
  if (post.left) player.own<Post>().left = 0;
  if (player.basic().nGuideID2 < tourDone) return;
  if (post.left && player.now() - post.left >= longAway) return welcomeBack(player, post);
  if (!post.sent.contains(int(SystemLetter::SiegeNears)) && isSiegeNear(player)) return warnOfSiege(player);
  // Counts from the later of the last letter and the last story, so the two do not pile up. After
  // a letter on Monday at 8:00 the next occasion can come on Tuesday at 20:00. A new player starts
  // with last set to now and waits as long for his first.
  if (player.now() - std::max(post.last, lastStory(player)) < pause) return;
  for (auto& [letter, isThere, sought] : occasions) {
    if (post.sent.contains(int(letter)) || !isThere(std::as_const(player))) continue;
    if (letter == SystemLetter::Inventory) return send(player, letter, {deeds(player, Deed::Upgraded)});
    if (sought == Nothing) return send(player, letter);
    // If no tile is found, the loop goes on and the letter stays unsent, so a later visit tries it
    // again.
    if (auto tile = find(player, sought)) return send(player, letter, {tile->x, tile->y});
  }
}

}  // namespace

static const Rules rules{
    begins("post", [](Player& player) { player.own<Post>().last = player.now(); }),
    enters(deliver),
    goes([](Player& player) {
      // deliver relies on these fields being taken at the same moment: a raid counted before left
      // was set would otherwise show up as news.
      auto& post = player.own<Post>();
      post.left = player.now();
      post.works = worksOf(player, true);
      post.raids = deeds(player, Deed::HeldBase);
      post.lost = deeds(player, Deed::LostDefense);
    }),
};

}  // namespace server
