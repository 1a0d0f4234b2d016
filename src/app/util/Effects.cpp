/*
 * Builds the small movements that screens share, from actions that are run on the node itself.
 * Covers remove themselves and then call back. Most of the endless ones first stop what the node
 * was doing, so starting them twice does not add up; doAlarmAction and pointAt do not.
 */
#include "src/app/util/Effects.h"

#include "engine/scene/Armature.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/HandOver.h"

namespace utils {
namespace {
constexpr int fadeZ = 1000;
constexpr float fadeTime = .3f, step = 1 / 12.f;
constexpr int hurt = 255;  // tag of a ship's shake

void fade(Node& cover, float from, Action motion, std::function<void()> done) {
  cover.opacity = from;
  // The cover goes before `done` is called, so `done` finds the screen without it.
  cover.run(seq({std::move(motion), call([&cover, done = std::move(done)] {
                   cover.remove();
                   if (done) done();
                 })}));
}
}  // namespace

std::shared_ptr<Node> fillNotTouchArea() {
  auto cover = std::make_shared<ColorLayer>(Color{0, 0, 0, 150}, display::size);
  // Claiming the touch as it begins keeps it from what lies below. fadeinLayer gets this with its
  // cover; the cover of fadeOutLayer has no such handler.
  cover->onTouch({.began = [](const Touch&) { return true; }});
  return cover;
}

void fadeinLayer(Node& over, std::function<void()> done) {
  fade(over.add(fillNotTouchArea(), fadeZ), 0, ease(Ease::sineOut, fadeTo(fadeTime, 255)), std::move(done));
}

void fadeOutLayer(Node& over, std::function<void()> done) {
  fade(over.make<ColorLayer>(fadeZ, colors::black, display::size), 255, fadeTo(fadeTime, 0), std::move(done));
}

Action flyTo(Vec2 to, float seconds, Vec2 control1, Vec2 control2) {
  // Both controls are offsets from the end: for a flight to (100, 100), {-20, 20} puts the first
  // at (80, 120).
  return easeIn(.5f, bezierTo(seconds, to + control1, to + control2, to));
}

void shine(Node& over, Vec2 at, int z) {
  auto& light = over.make<Armature>(z, "city_res_collect");
  light.pos = at;
  light.play("notice_powexp_bgefff");
}

void pulseCounter(int kind) {
  constexpr int credits = 7;
  // The icon is held weakly, as its screen may have closed while something was flying to it.
  auto icon = handOver.resPos[size_t(kind)].lock();
  if (!icon) return;
  float big = kind == credits ? uiConfig::res_credit_icon_scaleBig : uiConfig::res_icon_scaleBig;
  icon->stopActions();
  // A second arrival may stop the first pulse half way. Starting from 1 again keeps the size the
  // same each time.
  icon->scale = {1, 1};
  icon->run(seq({scaleTo(uiConfig::res_icon_scaleTime, big), scaleTo(uiConfig::res_icon_scaleTime, 1)}));
}

void shrinkUnderFinger(Widget& widget) {
  // Its own zoom is turned off, or both would set the scale.
  widget.pressZoom = false;
  widget.onPhase = [&widget](TouchPhase phase, const Touch&) {
    // Each phase but the first brings the size back, so a finger that moves also ends the
    // shrinking.
    float size = phase == TouchPhase::began ? uiConfig::wishingPanelChoiceScale : 1;
    widget.scale = {size, size};
  };
}

void fadeInLate(Widget& list) {
  list.opacity = 0;
  list.run(seq({delay(.3f), fadeIn(.3f)}));
}

void doAlarmAction(Node& node) { node.run(forever(seq({fadeTo(.5f, 255), fadeTo(.5f, 0)}))); }

void roateBall(Node& node) {
  node.stopActions();
  // Ten degrees at once every twelfth of a second: 36 jumps, or 3 seconds, make a turn.
  node.run(forever(seq({delay(step), rotateBy(0, -10)})));
}

void shakeIcon(Node& node) {
  node.stopActions();
  node.rotation = 1;
  auto lean = [](float degrees) { return rotateBy(step, degrees); };
  // The turns add up to zero, so the icon does not drift over the rounds. From 1 degree it goes to
  // -9, 1, 11, 1, -9 and back to 1, then rests.
  node.run(forever(seq({lean(-10), lean(10), lean(10), lean(-10), lean(-10), lean(10), delay(5)})));
}

void pointAt(Node& arrow) {
  constexpr float seconds = uiConfig::shopArrowMoveTime, way = uiConfig::shopArrowMoveOffetY;
  arrow.run(forever(seq({moveBy(seconds, {0, way}), moveBy(seconds, {0, -way})})));
}

void pulse(Node& light, const uiConfig::Glow& glow) {
  // The loop begins by fading out, so it has to start from full light.
  light.stopActions();
  light.opacity = 255;
  light.run(forever(seq({easeIn(1 / glow.fadeOutRate, fadeTo(glow.fadeOut, glow.opacity)),
                         easeIn(glow.fadeInRate, fadeTo(glow.fadeIn, 255))})));
}

void shakeShipHurt(Node& ship, std::function<void()> done) {
  // Only actions with this tag stop; whatever else moves the ship goes on.
  ship.stopActions(hurt);
  ship.run(seq({shake(.3f, {3, 3}), call(std::move(done))}), hurt);
}

}  // namespace utils
