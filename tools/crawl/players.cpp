// The players that the crawler begins as. This is all that it knows of the game's rules: mend it here when they change.
#include "gen/Tables.h"
#include "server/Buildings.h"
#include "server/LocalServer.h"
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
  for (auto& ship : tables::ship_ship) player.force(ship.id).nAlive = ofEachShip;
}

template <class R>
void ask(World& world, int pid, const R& request) {
  world.turn([&] { return RuleBook::all().answers.at(R::method)(*world.find(pid), &request); });
}
}  // namespace

/// Makes the only player of that world another one: "new" is as he comes.
void endow(const std::string& kind, server::World& world) {
  if (kind == "new" || world.players().empty()) return;
  int pid = world.players().front().pid;
  bool old = kind == "old";
  world.turn([&] {
    auto& player = *world.find(pid);
    settle(player, old ? 30 : 10);
    old ? own(player, 987'654'321, 123'456'789, 8888, 234'567)
        : own(player, 5'432, 4'321, 3, 789);  // has to look where to get more
    player.basic().strName = old ? "COMMANDER WOLFSWOOD" : "Commander Rigel";
    if (old)
      for (auto& technology : tables::technology_index)
        if (technology.id % 5)
          player.data.stData.stTech.vTech.push_back({.nUnit = technology.id, .nLevel = technology.MaxLevel});
    for (int ship : {90000001, 90000012}) player.force(ship).nInjured = old ? 54'321 : 45;
    return Fine;
  });
  if (old) return;
  ask(world, pid, CSBudLevelUpReq{.nPos = 1});
  ask(world, pid, CSTechLevelupReq{.nID = 10101});
  ask(world, pid, CSBdProduceReq{.nPos = 28, .nForceType = 90000001, .nProdValue = 20});
}
