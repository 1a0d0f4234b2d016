// Where the taps on the bars, and on what stands on the map beside the buildings, lead to.
#include "common/Parameters.h"
#include "engine/device/Device.h"
#include "gen/Texts.h"
#include "src/app/config/paramsConfig.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/SdkMgr.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/BuildTool.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Toast.h"

void MainCityLayer::bindTaps() {
  onRelease("Panel_bottom/Button_base", [this] {
    eventMgr->sendMessage(GUIDE_END, guideConfig::ClickGotoBigMapEnd);
    utils::clearViews();
    needResetPos = true;
    utils::fadeinLayer(*this,
                       [] { utils::pushLayer<LoadingLayer>(MapEntry{.mainPos = TilePos::of(player().nBasePos)}); });
  });
  onRelease("Panel_bottom/Button_mail", [this] { utils::createEmailView<EmailLayer>(*this); });
  onRelease("Panel_bottom/Button_item", [this] { utils::createEmailView<PackageLayer>(*this); });
  onRelease("Panel_bottom/Button_alliance", [] {
    playerDataMgr->isHaveUnion() ? utils::pushLayer<UnionLayer>() : utils::pushLayer<SearchUnionLayer>();
  });
  onRelease("Panel_bottom/Panel_talk", [] { utils::createView1<ChatMainLayer>(); });
  onRelease("Panel_top/Panel_head", [] { utils::pushLayer<CommanderLayer>(); });
  onRelease("Panel_top/Image_gold", [] { utils::pushLayer<EarnCreditLayer>(); });
  onRelease(
      "Panel_top/Panel_property_bar/Panel_openbuymenu", [] { utils::pushLayer<ResStationLayer>(); }, Click::silent);
  onRelease("Panel_alarm", [] { utils::pushLayer<BeAttackingListLayer>(); });
  onRelease("Panel_task/Button_task", [] { utils::pushLayer<TaskLayer>(); });
  onRelease("Panel_task", [this] { recommendedTask(); });
  onRelease("Panel_task/Button_task_reward", [this] { recommendedTask(); });
  onRelease("Image_help", [] { utils::createView<UnionCDList>(); });
  onRelease("Panel_sale/FileNode_normalpack/Panel_normal_salepack", [] { utils::createView<ProductPopupView>(); });
}

void MainCityLayer::recommendedTask() {
  bool moved = guideManager->endGuideManager(guideConfig::ClickTaskEnd) && gudieStep();
  auto quest = taskMgr->getRecommdReward();  // one that is complete is claimed by this
  if (!quest || quest->nTaskStatus == TaskMgr::complete) return;
  auto place = taskMgr->getRecommndTaskPos(quest->nCurrentTaskId);  // the star map and the campaign open by themselves
  if (place && place->position > 0 && !moved)
    scroll2Pos(place->position, Goal::task, paramsConfig::taskMenuMap(place->type));
}

void MainCityLayer::bindMap() {
  auto bind = [this](const std::string& path, std::function<void()> f, Click click = Click::sounds) {
    onRelease(
        ui(bgWIdget, path),
        [this, f = std::move(f)] {
          if (sv.isTap()) f();
        },
        click);
  };
  auto place = [](const char* name) { return std::string("Panel_actor/") + name + "/Panel_select"; };
  bind(place("ProjectNode_stargate"), [] {
    guideManager->endGuideManager(guideConfig::of(guideConfig::clickBuildingEnd, -1));
    utils::pushLayer<ChapterSelectLayer>();
  });
  bind(place("FileNode_deco_centerbbs"), [] {
    if (device().platform == "android") sdkMgr->showFAQ();
  });
  bind(place("ProjectNode_shop"), [this] { merchant(); });
  bind(
      place("ProjectNode_activity"), [] { utils::pushLayer<ActivityCenterLayer>(); }, Click::silent);
  bind(
      place("ProjectNode_dock"), [this] { supplyDock(); }, Click::silent);
  bind("Panel_fleetdetails", [] { utils::pushLayer<FleetInfoLayer>(); });
}

bool MainCityLayer::merchantOpen() const {
  constexpr int parameter = 9;  // the command centre's level that he waits for
  return store()._buildMgr.getBuildingMaxLevelPos(buildings::CommandCenter) >= utils::getParaValue(parameter);
}

/// One tap opens one shop: the next counts when the base is entered again or the notice has closed.
void MainCityLayer::merchant() {
  if (!std::exchange(handOver.canTouchSM, false)) return;
  merchantOpen() ? utils::pushLayer<SmShopLayer>() : utils::createView<MerchantLock>(Locked::merchant);
}

void MainCityLayer::supplyDock() {
  bool landed = store()._curTime >= store()._playerData.stOnlineRI.nNextTime;
  if (!landed || store()._buildMgr.getBuildingMaxLevelPos(buildings::CommandCenter) < 2)
    return utils::toast(texts::LockDailyRewad(), "", NoticeKind::buildTips);
  utils::createView<DailyRewardConfirmLayer>();
  buildMenu.close();
}
