// The players that the crawler begins as. This is all that it knows of the game's rules: mend it here when they change.
#include "tools/crawl/players.h"

#include <iostream>

#include "gen/protocol/alliance.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/map.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/commander_lv_Sheet1.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/technology_index.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/LocalServer.h"
#include "server/Mail.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace {
using namespace server;

/// Every building at this level, as far as its kind goes, and work under way in some of them.
void settle(Player& player, int level) {
  for (auto& place : tables::building_data_building_order) {
    int reached = level;
    while (reached > 0 && !buildings::row(place.building_type, reached)) reached--;
    if (auto* building = player.building(place.id)) building->nLevel = std::max(building->nLevel, reached);
  }
  auto& commander = player.data.stData.stLevelup.vItem;
  if (auto* row = tables::commander_lv_Sheet1.find(level))
    commander[0] = {.nValue = row->lv_exp / 3, .nMax = row->lv_exp, .nLevel = level};
}

void own(Player& player, int resources, int credits, int ofEachItem, int ofEachShip) {
  for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++) player.gain(resource, resources);
  player.basic().nRMB = credits;
  for (auto& item : tables::items_Item)
    if (item.id >= 100) player.addItem(item.id, ofEachItem + item.id % 7);
  for (auto& ship : tables::ship_ship)
    if (ship.Job <= 4) player.force(ship.id).nAlive = ofEachShip;  // the others are traps
}

template <class R>
Refusal ask(World& world, int pid, const R& request) {
  return world.turn([&] { return RuleBook::all().answers.at(R::method)(*world.find(pid), &request); });
}

/// Letters that seldom come: another alliance invites him, and the game has been updated.
void write(World& world, int pid) {
  world.turn([&] {
    auto& all = alliance(world, alliances(world).back());
    InvitationJoinNotice invitation{.UnionName = all.title,
                                    .commander = "Lucky Walrus",
                                    .unionPower = 1'234'567,
                                    .gangID = all.id,
                                    .curNum = int32_t(all.members.size()),
                                    .totalNum = all.room()};
    EmailServerVersionUpdateLog update{.content = "The stars are brighter now.", .strVersion = "9.9.9"};
    auto& player = *world.find(pid);
    sendMail(player, {.nType = EMAIL_TYPE_UNION, .title = "Come to us", .text = toJson(invitation)});
    sendMail(player, {.nType = EMAIL_TYPE_STUDIO, .title = "Update", .text = toJson(update)});
    return Fine;
  });
}

/// Ends what he waits for; one thing after another where the next follows from it.
void hurry(Player& player, const std::set<int>& kinds) {
  for (auto countdown : std::vector(player.countdowns))
    if (auto* running = player.countdown(countdown.id); running && kinds.contains(countdown.kind) && !running->over)
      player.speedUp(*running, running->end() - player.now());
}

/// A scout and a raid have told what they found, and his allies are called to another one.
void fight(World& world, int pid) {
  const World& here = world;
  Tile home(here.find(pid)->data.stData.stBasic.nBasePos);
  auto neighbours = sky(here).neighbours({home, 60, 60}, here.now());
  std::ranges::sort(neighbours, {}, [&](auto& n) { return distance(n.tile, home); });
  auto order = [&](auto request) {
    if (std::ranges::none_of(neighbours, [&](auto& n) {
          request.nTargetPos = n.tile.position();
          return !ask(world, pid, request);
        }))
      std::cerr << "nobody to fight with\n";
  };
  auto comeHome = [&] {
    for (int stage = 0; stage < 3; stage++)
      world.turn([&] { return hurry(*world.find(pid), {Arrival, FightShown}), Fine; });
  };
  Formation ships{.vTroop = {{.nExlID = 90000012, .nCount = 1000}}};
  order(CSDetectReq());
  comeHome();
  order(CSTroopGoOutReq{.nType = TroopOutType_Player, .stFM = ships});
  comeHome();
  order(CSRallyReq{.nMinuteType = 4, .stFM = ships});
}

/// As much as he may have out: to aliens, to mines, and to a ruin.
void sendFleets(World& world, int pid) {
  const World& here = world;
  const Player& player = *here.find(pid);
  Tile home(player.data.stData.stBasic.nBasePos);
  auto things = sky(here).things({home, 60, 60}, here.now());
  // Into the nearest ruin, and otherwise far away: what the crawler compares has to stay the same for a while.
  std::ranges::sort(things, {},
                    [&](auto& thing) { return distance(thing.tile, home) * (thing.kind == Thing::Wormhole ? 1 : -1); });
  std::set<Thing::Kind> done;
  for (auto& thing : things) {
    if (done.contains(thing.kind)) continue;
    bool fights = thing.kind == Thing::Aliens;
    auto refusal = ask(world, pid,
                       CSTroopGoOutReq{.nTargetPos = thing.tile.position(),
                                       .nType = fights ? TroopOutType_Mon : TroopOutType_Res,
                                       .stFM = {.vTroop = {{.nExlID = 90000001, .nCount = 100}}},
                                       .nYijiTimeType = thing.kind == Thing::Wormhole ? 4 : 0});
    if (refusal == Fine) done.insert(thing.kind);
  }
  if (done.empty()) std::cerr << "no fleet could leave\n";
}

/// The one leads an alliance of his own, the other has joined the first that takes him.
void ally(World& world, int pid, bool leads) {
  if (leads) {
    if (ask(world, pid, CSCreateGangReq{.sName = "WOLFSWOODMOONHOWLERS", .strDeclare = "WE HOWL AT EVERY MOON"}))
      std::cerr << "no alliance could be founded\n";
  } else {
    auto all = alliances(world);
    if (std::ranges::none_of(all, [&](int id) { return !ask(world, pid, CSJoinGangReq{.nGangID = id}); }))
      std::cerr << "no alliance takes him\n";
  }
}
}  // namespace

void endow(const std::string& kind, server::World& world) {
  if (kind == "new" || world.players().empty()) return;
  int pid = world.players().front().pid;
  bool old = kind == "old";
  world.turn([&] {
    auto& player = *world.find(pid);
    settle(player, old ? 30 : 10);
    if (!old) player.building(CentrePlace)->nLevel = 11;  // the base itself: all others may grow
    old ? own(player, 987'654'321, 123'456'789, 8888, 234'567)
        : own(player, 5'432, 4'321, 3, 789);  // has to look where to get more
    player.basic().nGuideID1 = storyDone, player.basic().nGuideID2 = tourDone;
    player.data.stData.stDun.nCurDunID = old ? 111612 : 110305;  // the campaign's last level, and one on its way
    player.basic().strName = old ? "WOLFSWOODCOMMANDMENT" : "Commander Rigel";
    if (old)
      for (auto& technology : tables::technology_index)
        if (technology.id % 5)
          player.data.stData.stTech.vTech.push_back({.nUnit = technology.id, .nLevel = technology.MaxLevel});
    for (int ship : {90000001, 90000012}) player.force(ship).nInjured = old ? 54'321 : 45;
    return Fine;
  });
  for (auto& day : std::vector(world.find(pid)->data.stData.stSevenDR.vRewards))
    ask(world, pid, CSSevenDayRewardReq{.nId = day.nId});  // today's, or it greets him each time that he comes home
  ally(world, pid, old);
  old ? fight(world, pid) : write(world, pid);
  sendFleets(world, pid);
  if (old) return;
  world.turn([&] {
    for (auto& stock : world.find(pid)->data.stData.stResouce.vRes) stock.nValue *= 100;
    return Fine;
  });
  auto begin = [&](const char* work, const auto& request) {
    if (auto refusal = ask(world, pid, request)) std::cerr << "no " << work << ": " << refusal << "\n";
  };
  begin("upgrade", CSBudLevelUpReq{.nPos = FirstPlantPlace});
  begin("research", CSTechLevelupReq{.nID = 10101});
  begin("training", CSBdProduceReq{.nPos = InterceptorDockPlace, .nForceType = 90000001, .nProdValue = 20});
  happen("poorer", world);
}

const std::vector<std::string> events{"poorer", "raided", "promoted", "done",  "restocked",
                                      "letter", "alone",  "slept",    "missed"};
void happen(const std::string& event, server::World& world) {
  int pid = world.players().front().pid;
  world.turn([&] {
    auto& player = *world.find(pid);
    auto& data = player.data.stData;
    if (event == "poorer" || event == "raided")
      for (auto& stock : data.stResouce.vRes) stock.nValue /= 100;
    if (event == "raided") loseBase(player);
    if (event == "promoted") addExperience(player, data.stLevelup.vItem[0].nMax);
    if (event == "done") hurry(player, {Upgrade, Train, Research, Repair});
    if (event == "restocked") hurry(player, {Merchant});
    if (event == "letter") sendLetter(player, EMAIL_TYPE_SYSTEM, "News", {.content = "All is well."});
    if (int gang = player.basic().nGangID; event == "alone" && gang) {
      sendLetter(player, SystemLetter::SentAway, {alliance(world, gang).title});
      change(world, gang, [&](Alliance& all) { std::erase_if(all.members, [&](auto& m) { return m.pid == pid; }); });
    }
    return Fine;
  });
}
