// What a tap brings in: resources, finished ships, free minutes, help.
#include "engine/core/Clock.h"
#include "gen/Texts.h"
#include "src/app/config/uiBase.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/base/MapNavMgr.h"
#include "src/app/layers/base/TopBar.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/ShipMotion.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"

// Resources

bool MainCityLayer::ready(const SlotNode& slot) const { return slot.fill > uiConfig::shouQuPercent; }

void MainCityLayer::greedRes(SlotNode& slot, bool burst) {
  networkManager->send2Socket(CSHavestResReq{.nPos = slot.data.npos});
  auto& mine = store()._buildMgr.resBuildInfo[slot.data.npos];
  flyRes(sv.seenAt(slot.templatePos + uiConfig::res_icon_start_offset), slot.data.bType,
         int(float(mine.nResMax) * slot.fill));
  if (burst) {
    auto& flash = poolManager->figure(resStatusLayer, "city_res_collect", "city_res_collect_bgeff");
    flash.pos = slot.templatePos + Vec2{uiConfig::res_icon_dispear_x, uiConfig::res_icon_dispear_y};
    flash.onMovement = [&flash](Movement what, auto&) {
      if (what != Movement::start) flash.remove();
    };
  }
  slot.harvested = mine.nPdCDID;
  slot.fill = 0;
  audio::playSound("sound/city_collectres.mp3");
  eventMgr->sendMessage(GUIDE_END, guideConfig::greedItemEnd);
}

void MainCityLayer::flyRes(Vec2 from, int kind, int count) {
  int icons = std::min((count + uiConfig::per_greed_count - 1) / uiConfig::per_greed_count, uiConfig::max_greed_anim);
  Vec2 to = TopBar::place(kind);
  for (int i = 0; i < icons; i++) {
    auto& icon = poolManager->figure(UIResLayer, uiConfig::res_anim_name, uiConfig::res_play_anim_name[kind]);
    icon.pos = from;
    icon.visible = false;
    auto way = utils::computeRes(from, to, i % 2 == 0);
    icon.run(seq({delay(float(i) * uiConfig::res_delay_time), show(),
                  ease(Ease::circInOut, bezierBy(uiConfig::berizer_time, way.c1, way.c2, way.end)),
                  call([this, &icon, kind] {
                    icon.remove();
                    _topBar->pulse(kind);
                  })}));
  }
}

void MainCityLayer::getItem(Vec2 from, int item, int count) {
  if (int kind = uiConfig::itemMapRes(item); *uiConfig::res_play_anim_name[kind]) flyRes(from, kind, count);
}

/// A finger that was put down on one bubble empties every store that it passes.
void MainCityLayer::bindSwipe() {
  _swipe.onTouch({.began = [](const Touch&) { return false; },
                  .moved = [this](const Touch& touch) { harvestAt(touch.at); },
                  .swallow = false});
}

void MainCityLayer::harvestAt(Vec2 onStage) {
  constexpr Rect bubble{-75, 78, 150, 150};  // from the building's place
  Vec2 at = sv.mapPoint(onStage);
  for (auto& [position, slot] : _buildWidgetArray)
    if (slot.spTpye == Bubble::greed && ready(slot) && bubble.contains(at - slot.templatePos))
      return greedRes(slot, true);
}

// Ships and traps

void MainCityLayer::collectProduction(SlotNode& slot) {
  int position = slot.data.npos, job = uiConfig::mapCityMenuArray(slot.data.bType).job;
  auto* made = store()._buildMgr.getShipData(position);
  slot.data.netData.nState = BUILIDSTATE_NULL;
  utils::createView<NoticeLayerShip>(uiConfig::noticePos[2], position);
  if (made && job >= 1 && job <= 4) {
    auto& flash = poolManager->figure(LvLayer, "city_res_collect", "shipready_eff");
    flash.pos = mapNavMgr->prduceShip(job);
    flash.onMovement = [&flash](Movement what, auto&) {
      if (what != Movement::start) flash.remove();
    };
    audio::playSound("sound/" + std::string(uiConfig::armySound[job]) + std::to_string(gameRandom().whole(1, 2)) +
                     ".wav");
  }
  store()._buildMgr.collect(position);
}

// Time

/// It is done at once for the player; the server confirms.
void MainCityLayer::speedBuilding(SlotNode& slot) {
  slot.canFreeSpeed = false;
  auto* cd = store()._cdMgr.getCDByID(slot.data.netData.nCDID);
  if (!cd) return;
  networkManager->send2Socket(CSUseGoldspeedToolReq{.nCDID = cd->_id, .nLeftTime = int32_t(std::ceil(cd->nLeftTime))});
  store()._cdMgr.infoChange({.nID = cd->_id, .nType = CD_CHANGE_CRUTIME, .nChangeTo = cd->nAllTime});
}

void MainCityLayer::AskHelpBuilding(SlotNode& slot) {
  int asked = std::exchange(slot.askCDID, 0);
  if (!store()._cdMgr.getCDByID(asked)) return;
  networkManager->send2Socket(CSGangCDAddHelpReq{.nCDID = asked});
  utils::toast(texts::askUnionHelp());
}
