#include "engine/scene/Director.h"
#include "src/app/config/uiBase.h"
#include "src/app/layers/base/MainCityMenu.h"

/// Place and zoom together.
static Action glide(float seconds, Ease how, Vec2 place, float zoom) {
  return ease(how, together({moveTo(seconds, place), scaleTo(seconds, zoom)}));
}

/// No touch reaches anything while it lasts.
void MainCityLayer::fly(Vec2 place, float zoom) {
  sv.scale = zoom;
  director->touchesOpen = false;
  sv.halt();
  sv.move(seq(
      {glide(uiConfig::buildScaleTime, Ease::cubicInOut, place, zoom), call([] { director->touchesOpen = true; })}));
}

void MainCityLayer::scaleBigBuilding(Vec2 at) {
  buildMenu.close();
  _before = {bgWIdget.pos, sv.scale};
  widget().visible = false;
  stopLayerAction();
  fly(sv.framed(at, uiConfig::cityPos, uiConfig::scaleTo, strip), uiConfig::scaleTo);
}

void MainCityLayer::scaleSmallBuilding() {
  widget().visible = true;
  runLayerAction();
  fly(_before.place, _before.zoom);
}

void MainCityLayer::goFromBuilding(int position) {
  widget().visible = true;
  runLayerAction();
  sv.scale = _before.zoom;
  scroll2Pos(position);
}

void MainCityLayer::scaleAnim(float zoom, float seconds, Vec2 at, std::function<void()> arrived) {
  _before = {bgWIdget.pos, sv.scale};
  sv.scale = zoom;
  sv.move(seq({glide(seconds, Ease::circOut, sv.framed(at, uiConfig::cityPos, zoom), zoom), call([arrived] {
                 if (arrived) arrived();
               })}));
}

bool MainCityLayer::scroll2Pos(int position, Goal goal, const uiConfig::Menu& highlighted) {
  auto* to = slot(position);
  return to && scroll2Pos(to->templatePos, to, goal, highlighted);
}

bool MainCityLayer::scroll2Pos(Vec2 target, SlotNode* to, Goal goal, const uiConfig::Menu& highlighted,
                               std::function<void()> arrived) {
  _before.place = bgWIdget.pos;
  if (to && buildMenu.shown() != to) buildMenu.close();
  sv.halt();
  Vec2 place = sv.framed(target, uiConfig::moveCityPos, sv.scale), way = place - bgWIdget.pos;
  bool moves = std::max(std::abs(way.x), std::abs(way.y)) > .05f;
  sv.move(seq({glide(moves ? uiConfig::buildMoveScrollTime : .01f, Ease::circOut, place, sv.scale), call([=, this] {
                 if (to && goal != Goal::freebutton) arrive(*to, goal, highlighted);
                 if (arrived) arrived();
               })}));
  return moves;
}

void MainCityLayer::arrive(SlotNode& at, Goal goal, const uiConfig::Menu& highlighted) {
  if (goal != Goal::guide && goal != Goal::wall) pointAt(at);
  bool waits = ready(at) || at.data.netData.nState == buildings::produceOver;  // to be collected: that comes first
  bool opens = goal == Goal::wall ? !at.canFreeSpeed : goal == Goal::task && !highlighted.empty() && !waits;
  if (opens && buildMenu.shown() != &at) buildMenu.popMenu(at, highlighted);
}

void MainCityLayer::scrollForMenu(const SlotNode& at, int buttons) {
  constexpr float bars = 130;  // of the stage, below
  Vec2 seen = sv.seenAt(at.templatePos), by;
  auto [side, bottom] = uiConfig::menuMoveDisTance[buttons];
  float size = buildMenu.scale.x * sv.scale, margin = side * size;
  if (seen.x < margin) by.x = margin - seen.x;
  if (seen.x > display::width - margin) by.x = display::width - margin - seen.x;
  by.y = std::max(0.f, bars + bottom * size - seen.y);
  if (by != Vec2{}) sv.scrollAutoXY(by);
}
