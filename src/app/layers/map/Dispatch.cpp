/*
 * Takes a march from its first checks to the request that starts it. allOut() and breakingShield()
 * can stop or delay it with a dialog, choose() opens BattlePrepareLayer, and the formation picked
 * there goes to send() or to the caller's own callback. Nothing is kept here between the calls.
 */
#include "src/app/layers/map/Dispatch.h"

#include "common/Buildings.h"
#include "common/Texts.h"
#include "gen/protocol/map.h"
#include "src/app/config/mapConfig.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/Player.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"

namespace dispatch {

bool allOut() {
  static constexpr int military = 3;  // group of technologies
  if (ownFleets().canChuZheng()) return false;
  auto full = texts::fill(mapConfig::noEnoughTroop_1, {player().nTroopOutNum});
  // Only with an Academy does the dialog's button lead to the research; otherwise its callback
  // does nothing.
  if (buildMgr().levelOf(buildings::Academy) > 0)
    utils::createView<MarchnumLayer>(
        full, [] { utils::pushLayer<ResearchUnitLayer>(military); }, std::string(mapConfig::noEnoughTroopButton),
        std::string(mapConfig::noEnoughTroop_2));
  else
    utils::createView<MarchnumLayer>(
        full, [] {}, std::string(mapConfig::noEnoughTroopAndNoXueyuanButton),
        std::string(mapConfig::noEnoughTroopAndNoXueyuan_2));
  return true;
}

void breakingShield(const Callback<>& then) {
  // Integer division: a status of 9 gives 0 and goes on at once, 12 gives 1 and asks first.
  if (player().nShipStatus / 10 < 1) return then();
  utils::createView<CommonConfirmView>(std::string(mapConfig::breakshieldwarningTips), then);
}

void send(int position, const Formation& fleet, int type, int ruins) {
  bool isSent = networkManager->send2Socket(
      CSTroopGoOutReq{.nTargetPos = position, .nType = type, .stFM = fleet, .nHero = 1, .nYijiTimeType = ruins});
  // No sound and no jump to the base unless the request went out.
  if (!isSent) return;
  audio::playSound("sound/map_selectmenu_troopsent.wav");
  eventMgr->sendMessage(SHOW_TILE, TilePos(player().nBasePos));  // where it sets out
}

void choose(int position, March march, const MapTile& tile, int type, int ruins) {
  // Captured by value, since the player decides long after this call has returned.
  choose(position, march, tile,
         Callback<const Formation&>(&everyone(), [=](const Formation& fleet) { send(position, fleet, type, ruins); }));
}

void choose(int position, March march, const MapTile& tile, const Callback<const Formation&>& send) {
  utils::pushLayer<BattlePrepareLayer>(
      SendFleet(&everyone(), [send](int, const Formation& fleet, bool) { send(fleet); }), position, march, tile);
}

}  // namespace dispatch
