// What a tap brings in: resources, finished ships, free minutes, help.
#include "engine/core/Clock.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/buildings.h"
#include "gen/Texts.h"
#include "src/app/config/guideConfig.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/base/MapNavMgr.h"
#include "src/app/layers/base/TopBar.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/Premium.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"

static void flash(Node& layer, const char* movement, Vec2 at) {
  auto& figure = poolManager->figure(layer, "city_res_collect", movement);
  figure.pos = at;
  figure.removeAtEnd();
}

// Resources

bool SlotNode::ready() const { return fill > uiConfig::shouQuPercent; }

void SlotNode::greedRes(bool burst) {
  if (!networkManager->send2Socket(CSHavestResReq{.nPos = data.npos})) return;  // all of it is still there
  auto& mine = buildMgr().resBuildInfo[data.npos];
  _city.topBar->fly(_city.sv.seenAt(templatePos + uiConfig::res_icon_start_offset), data.bType,
                    int(float(mine.nResMax) * fill));
  if (burst)
    flash(_city.resStatusLayer, "city_res_collect_bgeff",
          templatePos + Vec2{uiConfig::res_icon_dispear_x, uiConfig::res_icon_dispear_y});
  _harvested = mine.nPdCDID;
  fill = 0;
  audio::playSound("sound/city_collectres.mp3");
  eventMgr->sendMessage(GUIDE_END, guideConfig::greedItemEnd);
}

/// A finger that was put down on one mine's bubble empties every mine whose bubble it passes.
void MainCityLayer::bindSwipe() {
  static constexpr Rect bubble{-75, 78, 150, 150};  // from the building's place
  auto pass = [this](Vec2 at) {
    for (auto& [position, slot] : _buildWidgetArray)
      if (slot.spTpye == Bubble::greed && slot.ready() && bubble.contains(at - slot.templatePos))
        return slot.greedRes(true);
  };
  swipe.onTouch({.began = [](const Touch&) { return false; },
                 .moved =
                     [this, pass](const Touch& touch) {  // a fast finger is heard of only here and there
                       Vec2 from = sv.mapPoint(touch.previous), way = sv.mapPoint(touch.at) - from;
                       int steps = 1 + int(way.length() / 20);
                       for (int i = 1; i <= steps; i++) pass(from + way * (float(i) / float(steps)));
                     },
                 .swallow = false});
}

// Ships and traps

void SlotNode::collectProduction() {
  int position = data.npos, job = uiConfig::mapCityMenuArray(data.bType).job;
  if (!buildMgr().collect(position)) return;  // they still wait
  auto* made = buildMgr().getShipData(position);
  utils::createView<NoticeLayerShip>(uiConfig::noticePos[2], position);
  if (made && job >= 1 && job <= 4) {
    flash(_city.LvLayer, "shipready_eff", _city.mapNavMgr->prduceShip(job));
    audio::playSound("sound/" + std::string(uiConfig::armySound[job]) + std::to_string(gameRandom().whole(1, 2)) +
                     ".wav");
  }
  audio::playSound("sound/city_collectship.mp3");
  eventMgr->sendMessage(GUIDE_END, guideConfig::clickGetShipEnd);
}

// Time

/// It is done at once for the player; the server confirms.
void SlotNode::speedBuilding() {
  auto* cd = cdMgr().getCDByID(data.netData.nCDID);
  if (!cd || !utils::finishCountdown(cd->_id)) return;
  canFreeSpeed = false;
  cdMgr().skip(cd->_id, true);
}

void SlotNode::AskHelpBuilding() {
  int asked = std::exchange(_askCDID, 0);
  if (cdMgr().getCDByID(asked) && networkManager->send2Socket(CSGangCDAddHelpReq{.nCDID = asked}))
    utils::toast(texts::askUnionHelp());
}
