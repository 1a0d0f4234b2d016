// Timers and bubbles: what hangs over the buildings follows from what goes on in them.
#include "engine/scene/Director.h"
#include "gen/Texts.h"
#include "src/app/config/uiBase.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/Toast.h"
#include "src/framework/GlobalTools.h"
#include "src/framework/Widgets.h"

using namespace buildings;

// What goes on

/// The server marks with 1 what the alliance may still be asked for.
bool MainCityLayer::mayAskHelp(const Countdown& cd) const { return playerDataMgr->isHaveUnion() && cd.nAskedHelp == 1; }

void MainCityLayer::lookAtWork(SlotNode& slot) {
  constexpr double tooLate = 20;  // seconds: help would not come in time
  auto& data = slot.data.netData;
  auto& cds = store()._cdMgr;
  auto& model = store()._buildMgr;
  const Countdown* cd = nullptr;
  slot.canFreeSpeed = false;
  slot.askCDID = 0;
  if (data.nState == BUILIDSTATE_UPING) {
    cd = cds.getCDByID(data.nCDID);
    if (cd && guideManager->GuideOverFree()) {
      slot.canFreeSpeed = cd->nLeftTime <= uiConfig::canfreeTime && data.nLevel > 0;
      if (!slot.canFreeSpeed && mayAskHelp(*cd)) slot.askCDID = cd->_id;
    }
  } else if (data.nState == BUILIDSTATE_PROD) {
    cd = playerDataMgr->productionCountdown(slot.data.npos);
    bool ships = slot.data.npos != AcademyPlace && slot.data.npos != TeleportPlace;
    if (cd && ships && cd->nLeftTime <= 0) {
      data.nState = produceOver;
      cd = nullptr;
      eventMgr->sendMessage(GUIDE_END, guideConfig::WaitTrainingEnd);
    } else if (cd && slot.data.npos == AcademyPlace && cd->nLeftTime > tooLate && mayAskHelp(*cd)) {
      slot.askCDID = cd->_id;
    }
  } else if (data.nState == BUILIDSTATE_REPAIR && !slot.buildingup) {
    if (auto repair = model.repairBuildInfo.find(slot.data.npos); repair != model.repairBuildInfo.end())
      cd = cds.getCDByID(repair->second.nRepCDID);
    if (cd && cd->nLeftTime > tooLate && mayAskHelp(*cd)) slot.askCDID = cd->_id;
  }
  slot.cddata = cd && cd->nLeftTime > 0 ? cd : nullptr;

  slot.fill = 0;
  if (auto mine = model.resBuildInfo.find(slot.data.npos); mine != model.resBuildInfo.end())
    if (auto* filled = cds.getCDByID(mine->second.nPdCDID);
        filled && filled->_id != slot.harvested && filled->nAllTime > 0)
      slot.fill = float(filled->done / filled->nAllTime);
}

// Timers

static std::string timerIcon(const SlotNode& slot) {
  const char* icon = "";
  if (slot.data.netData.nState == BUILIDSTATE_PROD) icon = uiConfig::mainCityLayerProduceCDBarIcon(slot.data.bType);
  else if (slot.data.netData.nState == BUILIDSTATE_REPAIR) icon = "bulup_xtb06.png";
  else icon = uiConfig::mainCityLayerCDBarIcon(slot.data.bType);
  return *icon ? icon : "bulup_xtb03.png";
}

/// "Frigate 120". Empty unless something is produced.
static std::string product(const SlotNode& slot) {
  auto* made = store()._buildMgr.getShipData(slot.data.npos);
  if (slot.data.netData.nState != BUILIDSTATE_PROD || !made) return {};
  if (slot.data.npos == TeleportPlace) return texts::rescueOutSideText();
  auto count = " " + std::to_string(made->nPdNum);
  if (slot.data.npos == AcademyPlace) {
    auto* technology = tables::technology_index.find(made->nPdExlID / 100);
    return technology ? technology->Name + count : "";
  }
  auto* ship = tables::ship_ship.find(made->nPdExlID);
  return ship ? ship->ship_name + count : "";
}

void MainCityLayer::showTimer(SlotNode& slot) {
  if (!slot.cddata) {
    if (!slot.cdbar) return;
    drop(slot.cdbar);
    if (buildMenu.shown() == &slot) buildMenu.close();
    return;
  }
  if (!slot.cdbar) {
    slot.cdbar = &poolManager->widget(cdLayer, "ui/Node/city_build_progressbar.xml");
    slot.cdbar->pos = slot.templatePos;
    slot.leftTime = -1;
    auto text = product(slot);
    ui<Image>(*slot.cdbar, "Panel_building_progress/build_progress_iconbg/Image_icon").setFrame(timerIcon(slot));
    ui(*slot.cdbar, "Panel_building_progress/Panel_des").visible = !text.empty();
    ui<Text>(*slot.cdbar, "Panel_building_progress/Panel_des/Text_des").setText(text);
  }
  ui<Bar>(*slot.cdbar, "Panel_building_progress/Image_barbg/Image_bar").percent =
      float(100 * slot.cddata->done / slot.cddata->nAllTime);
  updateTimer(slot, slot.cddata->nLeftTime);
}

void MainCityLayer::updateTimer(Overlay& over, double left) {
  if (int(left) == over.leftTime) return;
  over.leftTime = int(left);
  ui<Text>(*over.cdbar, "Text_time").setText(GetTime(over.leftTime));
}

// Bubbles

namespace {
struct BubbleLook {
  const char *layout, *panel;
  bool bobs;
};
const BubbleLook& lookOf(Bubble kind) {
  static const std::map<Bubble, BubbleLook> all{
      {Bubble::greed, {"ui/Node/city_build_res_status.xml", "Panel_resstatus", false}},
      {Bubble::free, {"ui/Node/city_build_freebutton.xml", "Panel_freebutton", true}},
      {Bubble::canHelp, {"ui/Node/city_build_alliancehelp_button.xml", "Panel_freebutton", true}},
      {Bubble::produce, {"ui/Node/city_build_collectfleet_button.xml", "Panel_freebutton", true}},
      {Bubble::wish, {"ui/Node/city_build_airsupply_button.xml", "Panel_freebutton", true}},
      {Bubble::rescue, {"ui/Node/city_build_teleport_button.xml", "Panel_freebutton", false}},
      {Bubble::dailyTask, {"ui/Node/city_build_dailyquest_button.xml", "Panel_dailybutton", false}},
      {Bubble::dailyReward, {"ui/Node/city_build_onlinerewards_button.xml", "Panel_freebutton", true}},
      {Bubble::canHelpAll, {"ui/Node/city_build_alliancehelpall_button.xml", "Panel_freebutton", true}}};
  return all.at(kind);
}
constexpr int embassySlot = 39, defenceSlot = 40, barSlot = 46;
}  // namespace

Bubble MainCityLayer::wantedBubble(const SlotNode& slot) const {
  auto& basic = player();
  bool built = slot.data.nbuildState == BuildState::builded, upgrading = slot.data.netData.nState == BUILIDSTATE_UPING;
  switch (slot.data.npos) {
    case AirdropPlace:
      if (playerDataMgr->isWishingFreeUseUp() && built && !upgrading) return Bubble::wish;
      break;
    case TeleportPlace:
      if (playerDataMgr->isHaveRescueAward()) return Bubble::rescue;
      break;
    case barSlot:
      if (taskMgr->isHaveDailyReward()) return Bubble::dailyTask;
      break;
    case embassySlot:
      if (built && basic.nNeedGangHelp > 0) return Bubble::canHelpAll;
      break;
  }
  if (slot.canFreeSpeed) return Bubble::free;
  if (slot.askCDID) return Bubble::canHelp;
  if (slot.data.netData.nState == produceOver) return Bubble::produce;
  return ready(slot) ? Bubble::greed : Bubble::none;
}

void MainCityLayer::showBubble(Overlay& over, Bubble kind, SlotNode* slot) {
  if (over.spTpye != kind) {
    drop(over.sprite);
    over.spTpye = kind;
    if (kind == Bubble::none) return;
    auto& look = lookOf(kind);
    over.sprite = &poolManager->widget(resStatusLayer, look.layout);
    over.sprite->pos = over.templatePos;
    if (look.bobs) over.sprite->loop("ani");
    if (kind == Bubble::greed)
      ui<Image>(*over.sprite, "Panel_resstatus/icon_bg/Image_resicon").setFrame(uiConfig::IconMap[slot->data.bType]);
    ui(*over.sprite, look.panel).onPhase = [this, kind, slot](TouchPhase phase, const Touch& touch) {
      if (phase == TouchPhase::began) tapBubble(kind, slot, touch);
    };
    if (kind == Bubble::produce) {
      ui(*over.sprite, "Panel_freebutton/Image_bg/Image_trap").visible = slot->data.npos == defenceSlot;
      ui(*over.sprite, "Panel_freebutton/Image_bg/Image_fleet").visible = slot->data.npos != defenceSlot;
    }
  }
  if (kind == Bubble::none) return;
  if (kind != Bubble::free) ui(*over.sprite, lookOf(kind).panel).rotation = shakeNode.rotation;
  if (kind != Bubble::greed) return;
  auto& back = ui(*over.sprite, "Panel_resstatus/icon_bg");
  ui(back, "Image_bg_alpha").opacity = 255 * slot->fill;
  ui(back, "Image_bg_full").visible = slot->fill >= 1;
}

void MainCityLayer::tapBubble(Bubble kind, SlotNode* slot, const Touch& touch) {
  switch (kind) {
    case Bubble::greed:
      if (ready(*slot)) greedRes(*slot, true);
      return director->handOver(touch.id, _swipe);
    case Bubble::free: eventMgr->sendMessage(GUIDE_END, guideConfig::clickFree); return speedBuilding(*slot);
    case Bubble::canHelp: return AskHelpBuilding(*slot);
    case Bubble::produce: collectProduction(*slot); break;
    case Bubble::wish: utils::createView<WishingLayer>(); break;
    case Bubble::rescue: return utils::pushLayer<RescueStationLayer>();
    case Bubble::dailyTask: return utils::pushLayer<DailyTaskLayer>();
    case Bubble::dailyReward: utils::createView<DailyRewardConfirmLayer>(); break;
    case Bubble::canHelpAll:
      networkManager->send2Socket(CSGangCDDoHelpReq{.nCDID = 0});  // all of them
      utils::toast(texts::unionCDHelpALLText());
      player().nNeedGangHelp = 0;
      return;
    case Bubble::none: return;
  }
  buildMenu.close();
}

// The dock, where the cargo ship with the online reward lands

void MainCityLayer::updateDock() {
  bool serves = store()._buildMgr.getBuildingMaxLevelPos(CommandCenter) >= 2;
  double left = store()._playerData.stOnlineRI.nNextTime - store()._curTime;
  showBubble(_dock, serves && left <= 0 ? Bubble::dailyReward : Bubble::none, nullptr);
  if (!serves || left <= 0) return drop(_dock.cdbar);
  if (!_dock.cdbar) {
    _dock.cdbar = &poolManager->widget(cdLayer, "ui/Node/city_build_onlinereward.xml");
    _dock.cdbar->pos = _dock.templatePos;
    _dock.leftTime = -1;
  }
  updateTimer(_dock, std::ceil(left));
}
