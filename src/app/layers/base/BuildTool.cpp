/*
 * Runs the button of one build queue, turning the state of its countdown into a face and a tap
 * into the action that fits. update() reads the queue afresh and picks the face; show() switches
 * the widgets only when that face is new, and rest() starts or stops the motion. tap() does not
 * rely on the face but looks at the countdown again, then scrolls to the building site, tells that
 * the robot is free, shows the remaining hire time or offers to hire.
 */
#include "src/app/layers/base/BuildTool.h"

#include "common/Parameters.h"
#include "gen/protocol/buildings.h"
#include "gen/Texts.h"
#include "gen/texts/building.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Player.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"
#include "src/framework/GlobalTools.h"
#include "src/framework/Widgets.h"

// The callback holds this, so the tool must stay in place for as long as the button can call it.
BuildTool::BuildTool(MainCityLayer& city, Widget& button, bool second) : _city(city), _button(button), _second(second) {
  utils::registerButtonCallBack(button, [this] { tap(); });
}

const BuildPos& BuildTool::queue() const {
  auto& basic = player();
  return _second ? basic.stBuildPos2 : basic.stBuildPos1;
}

void BuildTool::update() {
  if (_second) _button.visible = guideManager->GuideOver() && buildMgr().levelOf(buildings::CommandCenter) >= 2;
  auto* cd = cdMgr().getCDByID(queue().nFunCD);
  auto* site = cd ? _city.slot(cd->slot()) : nullptr;
  bool hired = !_second || queue().nBaseCD != 0;
  // Without a countdown the robot is idle, or for hire if it is the second and has no hire
  // countdown. With one, the face is free only if the slot is found and may be finished for
  // nothing; a slot that is not found counts as busy.
  show(!cd ? hired ? Face::idle : Face::forHire : site && site->canFreeSpeed ? Face::free : Face::busy);
  if (!cd) return;
  // 30 seconds done of 120 give 25; a countdown without a length shows a full ring instead of
  // dividing by zero.
  utils::find<Bar>(_button, "clockProgressTimer").percent =
      cd->nAllTime > 0 ? float(100 * cd->done / cd->nAllTime) : 100;
  // Fractions are cut off, so 12.9 and 12.1 are both 12 and the text is set only when the whole
  // second changes. The start value of -1 lets the first one through.
  if (int left = int(cd->nLeftTime); std::exchange(_leftTime, left) != left)
    utils::find<Text>(_button, "text_count").setText(GetTime(left));
}

void BuildTool::show(Face face) {
  // Without this early return each update would restart the animations.
  if (std::exchange(_face, face) == face) return;
  bool builds = face == Face::busy, free = face == Face::free, hire = face == Face::forHire;
  utils::find(_button, "text_count").visible = utils::find(_button, "Image_countbg").visible = builds || free;
  utils::find(_button, "clockProgressTimer").visible = builds;
  utils::find(_button, "Image_bg").visible = builds || face == Face::idle;
  utils::find(_button, "Image_freebg").visible = utils::find(_button, "Text_free").visible = free;
  utils::find(_button, "Image_hire").visible = hire;
  auto& robot = utils::find(_button, "action_build_icon");
  robot.visible = !free;
  robot.grey = hire;
  rest(false);
}

/// What moves on the button.
void BuildTool::rest(bool rests) {
  bool builds = _face == Face::busy && !rests, free = _face == Face::free && !rests;
  // Old actions are stopped first so that they do not pile up, and the scale is reset because a
  // pulse may be cut off halfway. From .85 with a factor of 1.2 it swells to 1.02 and returns.
  auto pulse = [](Widget& widget, bool runs, float scale, float wait, float by, float seconds) {
    widget.stopActions();
    widget.scale = {scale, scale};
    if (runs) widget.run(forever(seq({delay(wait), scaleTo(seconds, scale * by), scaleTo(seconds, scale)})));
  };
  using namespace uiConfig;
  pulse(utils::find(_button, "action_build_icon"), builds, .85f, robot_scale_Wait_Time, robot_scale_size,
        robot_scale_Time);
  pulse(utils::find(_button, "Text_free"), free, 1, 0, free_scale_size, free_scale_Time);
  auto& ball = utils::find(_button, "Image_bg");
  ball.stopActions();
  if (builds) utils::roateBall(ball);

  // The pointer is taken by reference, so a new cloud is stored in the member and a repeated call
  // does not add a second one.
  auto sparks = [this](Particles*& cloud, bool wanted, const char* file, Vec2 at) {
    if (!wanted) drop(cloud);
    else if (!cloud) cloud = &poolManager->sparks(_button, file, at, 5);
  };
  sparks(robot_par, _face == Face::idle && !rests, "map/png/robot_idle_eff_par.plist",
         _button.size * .5f + Vec2{par_Z_offset_x, par_Z_offset_y});
  sparks(free_par, free || (_face == Face::forHire && !rests), "battle/plist/ui_par_freebuild_button.plist",
         _button.size * .5f);
}

void BuildTool::tap() {
  auto* cd = cdMgr().getCDByID(queue().nFunCD);
  if (cd) {
    auto* site = _city.slot(cd->slot());
    if (!site) return;
    // The wait matches the flight, so the building is in view before it is finished. canFreeSpeed
    // is tested after the wait, because it may have changed meanwhile.
    bool moves = _city.scroll2Pos(site->templatePos, site, MainCityLayer::Goal::freebutton);
    return _button.after(moves ? uiConfig::buildMoveScrollTime : .01f, [site] {
      if (site->canFreeSpeed) site->speedBuilding();
    });
  }
  if (!_second) return utils::toast(texts::building::robotIsFree());
  if (queue().nBaseCD != 0) return displayLeftTime();
  static constexpr auto days = [] { return parameter(para::RobotLeastDays); };
  utils::createView1<BuyConfirmSwishingView>(
      [] {
        if (networkManager->send2Socket(CSBuyBldPosReq{.nDay = days()})) audio::playSound("sound/buy_second_robot.wav");
      },
      []() -> std::optional<Terms> {
        if (player().stBuildPos2.nBaseCD) return {};  // it is there
        // With 2 days at 100 each the price is 200, and the text is given 48 hours.
        return Terms{days() * parameter(para::RobotPrice)};
      },
      texts::buy2CDForBUilding(days() * 24));
}

void BuildTool::displayLeftTime() {
  auto& panel = utils::find(_button, "Panel_timelimit");
  auto refresh = [this, &panel] {
    auto* hired = cdMgr().getCDByID(queue().nBaseCD);
    if (hired) utils::find<Text>(panel, "Time_end").setText(GetTime(std::ceil(hired->nLeftTime)));
    else panel.visible = false;
  };
  // A second tap starts over; otherwise the earlier sequence would hide the panel too soon.
  panel.stopActions();
  panel.visible = true;
  panel.opacity = 0;
  // Filled at once, since the first repeat comes only after a tenth of a second.
  refresh();
  float fade = uiConfig::secondBuildFadeinTime;
  panel.every(.1f, refresh);
  panel.run(seq({fadeIn(fade), delay(uiConfig::secondBuildWaitTimeTime), fadeOut(fade), call([&panel] {
                   panel.visible = false;
                   panel.stopActions();
                 })}));
}
