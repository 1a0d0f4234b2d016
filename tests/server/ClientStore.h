/*
 * Couples the server's rules with the client's own store, so that a test can see whether the
 * packets leave the client with the right picture. The store begins with a snapshot of the player;
 * from then on each packet the world tells goes both into told and through networkManager into the
 * store. known() gathers the store's state into one JSON value, which can be compared as a whole
 * with another one.
 */
#pragma once
#include <nlohmann/json.hpp>

#include "gen/tables/ship_ship.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/Offers.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/Research.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/data/UnionMgr.h"
#include "tests/Client.h"
#include "tests/server/Settler.h"

/// Somebody who plays with the client's own store, which hears what the server tells.
class Told : public Settler, public Client {
protected:
  Told() {
    // Two damaged ships of each kind give repairs something to do. They are set before login(), so
    // that the snapshot contains them.
    for (auto& row : tables::ship_ship) change([&](Player& player) { player.force(row.id).nInjured = 2; });
    login();
    world->givesProducts = true;
    world->isHere = [](int) { return true; };
    // Takes the place of the function that open() has set, so packets for whichever player land in
    // told, and othersTold stays empty. Another open() would put the old one back and cut the
    // client off.
    world->tell = [this](const Player&, const std::vector<Packet>& packets) {
      told.insert(told.end(), packets.begin(), packets.end());
      for (auto& packet : packets) networkManager->receive(packet);
    };
  }
  void login() { store.initPlayerData(player().snapshot()); }

  /// All that the client knows and that stands still.
  nlohmann::json known() {
    auto& all = store._playerData;
    nlohmann::json json = {{"forces", list(store.fleets->nForceData)},
                           {"traps", list(store.fleets->nTrapData)},
                           {"merchant", list(store.offers->nSmShopData)},
                           {"special", list(store.offers->stSmShop.vSupverItem)},
                           {"technologies", store.research->nTechData},
                           {"buffs", store.nCityBuff},
                           {"mines", list(store._buildMgr->resBuildInfo)},
                           {"production", list(store._buildMgr->proBuildInfo)},
                           {"repair", list(store._buildMgr->repairBuildInfo)},
                           {"missions", list(taskMgr->_dailyContainers)},
                           {"boxes", list(taskMgr->_dailyAwardBoxs)},
                           {"bag", list(itemMgr->getItemList())},
                           {"basic", record(all.stBasic)},
                           {"resources", record(all.stResouce)},
                           {"levels", record(all.stLevelup)},
                           {"campaign", {levelMgr->_curDunID, levelMgr->stars}},
                           {"wall", record(all.stWallStatusInfo)},
                           {"well", record(all.stWishingWellIInfo)},
                           {"rescue", record(all.stRescue)},
                           {"week", record(all.stSevenDR)},
                           {"gift", record(all.stOnlineRI)},
                           {"score", all.stDaily.nScore},
                           {"packs", list(store.offers->itemRmbList)},
                           {"recommended", store.offers->nTuijian},
                           {"studied", store.research->nCurUnit}};
    // Isn't part of what stands still, so it must not take part in a comparison.
    json["basic"].erase("nTimeStamp");
    // The keys from here on come into being with their first entry: without a bundle there is no
    // "bundles" at all.
    for (auto& [id, bundle] : store.offers->pkgRmbList)
      json["bundles"][std::to_string(id)] = {bundle.nCanBuyCnt, int(store.offers->packageLeft(id))};
    for (auto& [id, troop] : store.fleets->nTroopdata)
      json["troops"][std::to_string(id)] = {troop.nState, troop.nAllTime, int(troop.done), record(troop.stFM)};
    for (auto& [pos, slot] : store._buildMgr->buildingMap)
      json["buildings"][std::to_string(pos)] = record(slot.netData);
    for (auto& [id, countdown] : store._cdMgr->cdList)
      json["countdowns"][std::to_string(id)] = {countdown.nFunPos, countdown.nAllTime, countdown.nAskedHelp,
                                                int(countdown.nLeftTime)};
    return json;
  }
  // Bound before the constructor's body runs, which login() relies on. The :: reaches the function
  // behind the member of the same name.
  PlayerStore& store = ::store();

private:
  template <class R>
  static nlohmann::json record(const R& record) {
    return nlohmann::json::parse(toJson(record));
  }
  template <class R>
  static nlohmann::json list(const std::vector<R>& all) {
    // Stays null, not an empty array, when there are no entries. In a vector the order counts for
    // a comparison.
    nlohmann::json json;
    for (auto& one : all) json.push_back(record(one));
    return json;
  }
  template <class R>
  static nlohmann::json list(const std::map<int, R>& all) {
    // Keyed by the id as text: entry 7 of the map stands under "7".
    nlohmann::json json;
    for (auto& [id, one] : all) json[std::to_string(id)] = record(one);
    return json;
  }
};
