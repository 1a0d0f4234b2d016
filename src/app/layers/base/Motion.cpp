// What moves by itself while the player looks at the base, and the hints that come when nothing is done.
#include "engine/core/Clock.h"
#include "src/app/config/uiBase.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/BuildTool.h"
#include "src/app/util/Effects.h"
#include "src/app/util/PoolManager.h"
#include "src/framework/audio.h"

using namespace uiConfig;

void MainCityLayer::runLayerAction() {
  lvUpLayer.visible = true;
  lvUpLayer.stopActions();
  lvUpLayer.pos = {};
  lvUpLayer.opacity = 255;
  lvUpLayer.run(forever(seq({together({moveBy(lvUpLayer_time, {0, lvUpLayer_move_y}), fadeOut(lvUpLayer_time)}),
                             delay(lvUpLayer_wait_time), call([this] {
                               lvUpLayer.pos = {};
                               lvUpLayer.opacity = 255;
                             })})));
  moveShipLayer.visible = true;
  moveShipLayer.stopActions();
  moveShipLayer.pos = {};
  moveShipLayer.run(
      forever(seq({moveBy(ship_Idle_Time, ship_Idle_Range), moveBy(ship_Idle_Time, ship_Idle_Range * -1.f)})));

  auto glide = [this](const char* name, Vec2 from, Vec2 by, Vec2 to) {
    auto& light = ui(bgWIdget, name);
    constexpr float dim = 76.5f, time = Image_fieldeff_FadeTime;
    light.visible = true;
    light.pos = from;
    light.opacity = dim;
    light.stopActions();
    light.run(forever(
        seq({together({fadeTo(time, 255), moveTo(time, by)}), together({fadeTo(time, dim), moveTo(time, to)})})));
  };
  glide("Panel_actor/Image_fieldeff", Image_fieldeff_pos, Image_fieldeff_move_pos1, Image_fieldeff_move_pos2);
  glide("Panel_actor/Image_fieldeff_0", Image_fieldeff0_pos, Image_fieldeff0_move_pos1, Image_fieldeff0_move_pos2);
  for (auto& tool : _buildTool) tool->rest(false);
  noNeedFinger = false;
}

void MainCityLayer::stopLayerAction() {
  for (Node* rests : {&lvUpLayer, &moveShipLayer, static_cast<Node*>(&ui(bgWIdget, "Panel_actor/Image_fieldeff")),
                      static_cast<Node*>(&ui(bgWIdget, "Panel_actor/Image_fieldeff_0"))}) {
    rests->stopActions();
    rests->visible = false;
  }
  for (auto& tool : _buildTool) tool->rest(true);
  releaseFinger();
  noNeedFinger = true;
}

// The finger that points at the quest when nobody has touched anything for a while, or at a building that was asked for

void MainCityLayer::releaseFinger() {
  drop(fingerSprite);
  auto& quest = ui("Panel_task/Image_bg");
  quest.stopActions();
  quest.opacity = 255;
  displayTouchTime = fingerPos_wait_time;
}

void MainCityLayer::updateFinger(float dt) {
  if (noNeedFinger || fingerSprite) return;
  displayTouchTime -= dt;
  if (displayTouchTime > 0 || !(ui("Panel_task/Image_bg").visible || ui("Panel_task/Image_bg_finish").visible)) return;
  fingerSprite = &poolManager->figure(UIResAddLayer, "city_res_collect", "city_tutorial_finger");
  fingerSprite->pos = fingerPos;
  ui("Panel_task/Image_bg").run(forever(seq({fadeTo(Task_ImgBG_FadeTime, 122), fadeTo(Task_ImgBG_FadeTime, 255)})));
}

void MainCityLayer::pointAt(const SlotNode& slot) {
  releaseFinger();
  noNeedFinger = true;
  fingerSprite = &poolManager->figure(resStatusLayer, "city_res_collect", "city_tutorial_finger", 1);
  fingerSprite->pos = slot.templatePos + handPosDiff(slot.data.typeData ? slot.data.typeData->building_anim : "");
  fingerSprite->run(
      seq({delay(fingerPos_dispear_time), ease(Ease::sineOut, fadeOut(fingerPos_fadeOut_time)), call([this] {
             releaseFinger();
             noNeedFinger = false;
           })}));
}

// Builders are heard while they build

void MainCityLayer::updateSound(float dt) {
  buildSoundTime -= dt;
  if (buildSoundTime >= 0) return;
  buildSoundTime = uiConfig::buildingSoundTime;
  auto& basic = player();
  if (basic.stBuildPos1.nFunCD == 0 && basic.stBuildPos2.nFunCD == 0) return;
  audio::playSound("sound/city_building_sfx" + std::to_string(gameRandom().whole(1, 5)) + ".wav");
}

// The merchant calls every now and then, once he is open

void MainCityLayer::displayHintBubble() {
  if (!merchantOpen()) return;
  if (!city_build_hint_bubble) {
    city_build_hint_bubble = &resStatusLayer.add(loadLayout("ui/Node/city_build_hint_bubble.xml"), 10);
    city_build_hint_bubble->pos = ui<Node>(bgWIdget, "Panel_actor/ProjectNode_shop").pos;
    onRelease(ui(*city_build_hint_bubble, "Panel_hintbubble"), [this] {
      if (sv.isTap()) merchant();
    });
  }
  auto& bubble = *city_build_hint_bubble;
  bubble.stopActions();
  bubble.play("fadein");
  bubble.after(smFadeOutDelay, [&bubble] { bubble.play("fadeout"); });
  bubble.after(smFadeOutDelay + smFadeJianGeDelay, [this] { displayHintBubble(); });
}
