// What moves by itself while the player looks at the base.
#include "engine/core/Clock.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/Player.h"
#include "src/app/layers/base/BuildTool.h"
#include "src/app/layers/base/Finger.h"
#include "src/framework/audio.h"

using namespace uiConfig;

// Can be called again at any time: each animation is stopped and put back to its start before it
// runs, as relative moves would otherwise add up.
void MainCityLayer::runLayerAction() {
  lvUpLayer.visible = true;
  lvUpLayer.stopActions();
  lvUpLayer.pos = {};
  lvUpLayer.opacity = 120;  // the first time they come softly
  lvUpLayer.run(forever(seq({together({moveBy(lvUpLayer_time, {0, lvUpLayer_move_y}), fadeOut(lvUpLayer_time)}),
                             delay(lvUpLayer_wait_time), call([this] {
                               lvUpLayer.pos = {};
                               lvUpLayer.opacity = 255;
                             })})));
  moveShipLayer.visible = true;
  moveShipLayer.stopActions();
  moveShipLayer.pos = {};
  // The way out and the way back cancel out, so the layer does not drift.
  moveShipLayer.run(
      forever(seq({moveBy(ship_Idle_Time, ship_Idle_Range), moveBy(ship_Idle_Time, ship_Idle_Range * -1.f)})));

  // `by` and `to` are places, not distances. `from` counts for the first round only; after that
  // the light goes back and forth between the other two.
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
  finger->rests = false;
}

// Hides and halts what runLayerAction started. Positions stay as they are, since that method
// resets them.
void MainCityLayer::stopLayerAction() {
  for (Node* rests : {&lvUpLayer, &moveShipLayer, static_cast<Node*>(&ui(bgWIdget, "Panel_actor/Image_fieldeff")),
                      static_cast<Node*>(&ui(bgWIdget, "Panel_actor/Image_fieldeff_0"))}) {
    rests->stopActions();
    rests->visible = false;
  }
  for (auto& tool : _buildTool) tool->rest(true);
  finger->release();
  finger->rests = true;
}

/// What can be built shines, up and down.
float MainCityLayer::glow() const {
  // Runs from 0 to 2 and is folded at 1, so the value rises and falls without a jump. At one and a
  // half times the period `way` is 1.5, which gives 0.5, halfway between the limits.
  float way = std::fmod(_glow / canBuild_Opcacity_time, 2.f);
  return canBuild_Opcacity_min + (canBuild_Opcacity_max - canBuild_Opcacity_min) * (way < 1 ? way : 2 - way);
}

// Builders are heard while they build

void MainCityLayer::updateSound(float dt) {
  buildSoundTime -= dt;
  if (buildSoundTime >= 0) return;
  // Set anew even when nobody builds, so after a start the first sound can take up to one
  // interval.
  buildSoundTime = buildingSoundTime;
  auto& basic = player();
  if (basic.stBuildPos1.nFunCD == 0 && basic.stBuildPos2.nFunCD == 0) return;
  audio::playSound("sound/city_building_sfx" + std::to_string(gameRandom().whole(1, 5)) + ".wav");
}
