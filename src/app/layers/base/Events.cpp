// What happens once, and is seen or heard then.
#include "src/app/Events.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/tables/nation_flags.h"
#include "gen/tables/technology_index.h"
#include "gen/Texts.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Offers.h"
#include "src/app/data/Player.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/SavedTable.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/layers/base/GuideSteps.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/base/MapNavMgr.h"
#include "src/app/layers/base/QuestBar.h"
#include "src/app/layers/base/Wall.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/util/Fireworks.h"
#include "src/app/util/Format.h"
#include "src/app/util/Guide.h"
#include "src/app/util/OnStage.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"

using namespace buildings;

static int baseLevel() { return buildMgr().levelOf(CommandCenter); }

// Positions arrive with the events, so each slot is looked up at that moment, and one that is not
// found must be tolerated.
void MainCityLayer::bindEvents() {
  listen(REFRESH_TASK_TIPS, [this] { _quest->refresh(); });
  // Buildings
  listen(REFRESH_WALL_LAYER, [this] { wall->refresh(); });
  listen(REFRESH_RESCUE, [this] { refreshTeleport(); });
  listen(INJURY_CHANGE, [this] { hasInjoury = ownFleets().getForceTotalData().injured > 0; });
  listen(RES_BUILDING_CHANGE, [this](const SlotChange& change) {
    if (auto* mine = slot(change.id)) mine->forgetHarvest();
    mapNavMgr->refreshRobotBuilding();
  });
  // greedRes() empties a mine on the screen as soon as its request is sent, before the server has
  // agreed. After a refusal or a new login that guess has to be forgotten.
  auto lookAgain = [this] {  // into the mines' stores
    for (auto& [position, slot] : _buildWidgetArray) slot.forgetHarvest();
  };
  // The error is not examined, so every slot is looked at again, whichever request was refused.
  listen(onSCErrorMsg, lookAgain);               // it may have been a harvest that was refused
  listen(onSCWeakLoginData, [this, lookAgain] {  // the line was broken
    lookAgain();
    mapNavMgr->refreshMapShip(false);
    mapNavMgr->refreshRobotBuilding();
  });
  listen(BUILDING_STATE_CHANGE, [this](const SlotChange& change) {
    auto* changed = slot(change.id);
    // The start of an upgrade does not refresh the robots here; it matters only to the guided tour
    // while that still runs. Other states, and a slot that is not found, do refresh them.
    if (!changed || changed->data.netData.nState != BUILIDSTATE_UPING) mapNavMgr->refreshRobotBuilding();
    else if (!guideManager->guideIsEnd()) guideManager->endBuiledGuideManager();
  });
  listen(BUILDING_LEVEL_CHANGE, [this](const SlotsChange& changed) {
    mapNavMgr->refreshRobotBuilding();
    // One event can carry several positions; the rating is considered only if the command centre
    // is among them.
    if (std::ranges::count(changed.id, CentrePlace)) askForRating();
  });
  listen(UP_LEVEL_CHANGE, [this](const SlotLevel& change) { celebrate(change); });
  listen(DEL_TROOP, [this] { mapNavMgr->refreshMapShip(false); });
  listen(PRODUCE_END, [] { audio::playSound("sound/city_trainshipfinish.wav"); });
  listen(RAISE_NATION_FLAG, [this] { raiseFlag(); });
  listen(CHANGE_TECH_STATE, [](const TechnologyChange& change) {
    audio::playSound("sound/city_researchcomplete_v.wav");
    if (auto* known = tables::technology_index.find(change.id))
      utils::toast(texts::techCompelteStr(known->Name), "", NoticeKind::buildTips, 2);
  });
  // The guided tour
  listen(GUIDE_END, [this](const GuideTriggers& triggers) {
    // The triggers are copied, because the work may run after the event's own data are gone. The
    // next step opens only if endGuideManager() accepts them as the end of the current one.
    utils::afterPause(*this, triggers, [this, triggers] {
      if (guideManager->endGuideManager(triggers)) guide->gudieStep();
    });
  });
  listen(GUIDE_START, [this](const GuideTriggers& triggers) {
    utils::afterPause(*this, triggers, [this, triggers] {
      if (!guide->leads()) guide->gudieStep(triggers);  // else its step is still open
    });
  });
  // What an upgrade brings
  listen(COMMANDER_LEVELUP, [this] {  // a quest's rewards fly first: they would lie over the new level
    // The sequence holds while TaskResult is on stage and celebrates afterwards.
    run(seq({eachFrame([](float) { return utils::onStage("TaskResult") != nullptr; }),
             call([] { commander::celebrateLevel(); })}));
  });
  listen(onSCOnBuildingLeveup, [this](const SCOnBuildingLeveup& up) {
    // The message is captured by value, since the delay outlasts the handler's reference.
    after(uiConfig::award_delay_appear,
          [up] { utils::createView<AwardView>(up.nAddExp, up.nCurExp, up.nMaxExp, up.nLevel, up.nAddFP); });
  });
  // Answers of the server
  listen(onSCHavestResResp, [this](const SCHavestResResp& answer) {
    // This is the server's amount. What greedRes() sent flying to the top bar was only an estimate
    // from the mine's capacity and fill.
    if (auto* mine = slot(answer.nPos)) showHarvest(*mine, answer.nResValue);
  });
  listen(onSCBdRejoinResp, [this](const SCBdRejoinResp& answer) {
    auto* dock = slot(answer.nPos);
    if (!dock) return;
    // The place is turned into screen coordinates before the offset is added, so the offset does
    // not grow or shrink with the zoom.
    Vec2 from = sv.seenAt(dock->templatePos) + uiConfig::ship_power_add_pos;
    eventMgr->sendMessage(
        ADD_POWER_EXP,
        {{.type = Gain::Type::power, .res = "map/png/ui_par_power.plist", .num = answer.nFPAdd, .pos = from}});
  });
  listen(onSCUseItemResp, [](const SCUseItemResp& answer) {
    // Items used for other reasons do not open this view.
    if (answer.nType == REWARD_TYPE_TASK) utils::createView<TaskResult>(answer.vItems);
  });
  listen(onSCResBoostResp, [this](const SCResBoostResp& answer) {
    // Only a boost with bGold at 0 is announced here; any other passes without a toast.
    if (auto* mine = slot(answer.nPos); mine && answer.bGold == 0)
      utils::toast(texts::speedResBuildSuccess(mine->data.typeData->building_name));
  });
}

void MainCityLayer::celebrate(const SlotLevel& change) {
  auto* grown = slot(change.id);
  if (!grown) return;
  // Level 1 means that the building is new. Its sound is played in addition to the one below,
  // which accompanies every level.
  if (change.lv == 1)
    audio::playSound(grown->data.bType == DockAddOn ? "sound/city_build_addons.wav" : "sound/city_buildcomplete.wav");
  audio::playSound("sound/city_upgradecomplete_v.wav");
  if (change.id == CentrePlace) utils::addParticleCommanderCenter(resStatusLayer, grown->templatePos);
  utils::toast(texts::buildUpgrade_build_Info(grown->data.typeData->building_name, change.lv), "",
               NoticeKind::buildTips);
}

/// "+1,200" rises from the mine, in the colour of what it mines.
void MainCityLayer::showHarvest(const SlotNode& mine, int amount) {
  TextStyle style{.font = uiConfig::res_move_Font[mine.data.bType], .size = 30};
  auto& number = poolManager->label(addNumLayer, "+" + utils::toDiamondChar(amount), style, mine.data.bType);
  number.anchor = {.5f, .5f};
  number.pos = mine.templatePos;
  // The number rises all the time but fades only after the wait: with 1.5 seconds in all and a
  // wait of .5, the fade fills the last second. Both end together, so the wait must not be longer
  // than the whole.
  float all = uiConfig::res_move_time, wait = uiConfig::res_alpha_wait_time;
  number.run(seq({together({moveBy(all, {0, uiConfig::res_move_distance}), seq({delay(wait), fadeOut(all - wait)})}),
                  removeSelf()}));
}

bool MainCityLayer::askForRating() {
  // The level must match exactly, so a player who is already above it is not asked. The result
  // tells welcome() whether a window was opened.
  if (baseLevel() != GlobalVar->rateLevel || player().nRate != 0) return false;
  utils::createView1<RatingView>();
  return true;
}

// Opens at most one window, in order of precedence: the daily reward, the rating, then the
// recommended offer. Players below level 2 or still on the tour see none of them.
void MainCityLayer::welcome() {
  if (baseLevel() < 2 || !guideManager->GuideOver()) return;
  if (playerDataMgr->isCanGetSevenDayReward()) return utils::createView<DailyRewardLayer>();
  if (askForRating()) return;
  // The order of the two tests matters: the flag is cleared only if the offer has not yet been
  // shown today. Once cleared, it keeps later calls from going further until something sets it
  // again.
  if (GameData->NowDay == GlobalVar->NowDay || !std::exchange(GlobalVar->MainCityFormUI, false)) return;
  if (!ownOffers().pkgRmbList.contains(ownOffers().nTuijian)) return;
  utils::createView1<ProductPopupView>();
  // The day is noted only after the view was really created, and saved so that a restart does not
  // show it again on the same day.
  GameData->NowDay = GlobalVar->NowDay;
  GameData->save();
}

void MainCityLayer::raiseFlag() {
  auto& flag = ui(bgWIdget, "Panel_actor/ProjectNode_commandcenter/Panel_flag/Image_flag");
  flag.visible = true;
  flag.opacity = 0;
  flag.run(fadeIn(.5f));
  if (auto* centre = slot(CentrePlace); centre && centre->buildingAni) {
    auto& figure = *centre->buildingAni;
    // The figure must be visible before its movement starts, as it may have been hidden until the
    // flag flies.
    wakeCentre(true);
    figure.play("zhihuizhongxin_02", 0);
    figure.onMovement = [&figure, movement = centre->movement](Movement what, auto&) {
      if (what == Movement::start) return;
      figure.onMovement = nullptr;
      figure.play(movement);
    };
  }
  audio::playSound("sound/city_raise_flag.wav");
}

/// Nothing moves in it before its flag flies.
void MainCityLayer::wakeCentre(bool awake) {
  auto* centre = slot(CentrePlace);
  // Without a figure the still picture is left as it is, since there is nothing to replace it.
  if (!centre || !centre->buildingAni) return;
  centre->buildingAni->visible = awake;
  ui(centre->node, "building").visible = !awake;
}

/// It is hoisted in the course of the guided tour.
void MainCityLayer::refreshFlag() {
  auto& flag = ui<Image>(bgWIdget, "Panel_actor/ProjectNode_commandcenter/Panel_flag/Image_flag");
  // One comparison settles both: the flag's visibility is assigned inside the call, and the same
  // value wakes or hides the centre's figure, so the two cannot disagree.
  wakeCentre(flag.visible = player().nGuideID2 > guideConfig::back2CityGuide1);
  // A country that the table lacks leaves the picture unchanged.
  if (auto* nation = tables::nation_flags.find(player().country)) flag.setFrame(nation->res + ".png");
}

/// The gate glows while a team is out, and opens when it is back.
void MainCityLayer::refreshTeleport() {
  auto* gate = slot(TeleportPlace);
  if (!gate || !gate->buildingAni) return;
  auto& figure = *gate->buildingAni;
  // The handler of an earlier state must go first; otherwise it would start the glow when a
  // movement of the new state completes.
  figure.onMovement = nullptr;
  int state = playerDataMgr->getRescueState();
  if (state == 0) return figure.play("cuansongmen_01");
  if (state == 2) return figure.play("cuansongmen_back", 1);
  // Reached for every state other than 0 and 2. The gate first plays its opening movement, and the
  // handler goes on to the next one when completion is reported, ignoring other reports.
  figure.play("cuansongmen_go", 0);
  figure.onMovement = [&figure](Movement what, auto&) {
    if (what == Movement::complete) figure.play("cuansongmen_02", 1);
  };
}
