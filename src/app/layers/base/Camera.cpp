#include "src/app/config/uiBase.h"
#include "src/app/layers/base/MainCityMenu.h"

static MapView::Flight toBuilding() {
  return {.seconds = uiConfig::buildScaleTime, .how = Ease::cubicInOut, .closesTouches = true};
}

void MainCityLayer::scaleBigBuilding(Vec2 at) {
  buildMenu.close();
  _before = sv.view();
  widget().visible = false;
  stopLayerAction();
  sv.fly(sv.closeUp(at, uiConfig::cityPos, uiConfig::scaleTo), toBuilding());
}

void MainCityLayer::scaleSmallBuilding() {
  widget().visible = true;
  runLayerAction();
  sv.fly(_before, toBuilding());
}

void MainCityLayer::goFromBuilding(int position) {
  widget().visible = true;
  runLayerAction();
  if (auto* to = slot(position)) glide(sv.framed(to->templatePos, uiConfig::moveCityPos, _before.zoom), to);
}

void MainCityLayer::scaleAnim(float zoom, float seconds, Vec2 at, std::function<void()> arrived) {
  _before = sv.view();
  sv.fly(sv.framed(at, uiConfig::cityPos, zoom), {.seconds = seconds, .ended = [arrived](bool) {
                                                    if (arrived) arrived();
                                                  }});
}

bool MainCityLayer::scroll2Pos(int position, Goal goal, const uiConfig::Menu& highlighted) {
  auto* to = slot(position);
  return to && scroll2Pos(to->templatePos, to, goal, highlighted);
}

bool MainCityLayer::scroll2Pos(Vec2 target, SlotNode* to, Goal goal, const uiConfig::Menu& highlighted,
                               std::function<void()> arrived) {
  _before.place = bgWIdget.pos;
  return glide(sv.framed(target, uiConfig::moveCityPos), to, goal, highlighted, std::move(arrived));
}

bool MainCityLayer::glide(MapView::View there, SlotNode* to, Goal goal, const uiConfig::Menu& highlighted,
                          std::function<void()> arrived) {
  if (to && buildMenu.shown() != to) buildMenu.close();
  Vec2 way = there.place - bgWIdget.pos;
  bool moves = std::max(std::abs(way.x), std::abs(way.y)) > .05f;
  sv.fly(there, {.seconds = moves ? uiConfig::buildMoveScrollTime : .01f, .ended = [=, this](bool arrives) {
                   if (arrives && to && goal != Goal::freebutton) arrive(*to, goal, highlighted);
                   if (arrived) arrived();
                 }});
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
  float size = buildMenu.scale.x * sv.zoom(), margin = side * size;
  if (seen.x < margin) by.x = margin - seen.x;
  if (seen.x > display::width - margin) by.x = display::width - margin - seen.x;
  by.y = std::max(0.f, bars + bottom * size - seen.y);
  if (by != Vec2{}) sv.fly({bgWIdget.pos + by, sv.zoom()}, {.seconds = uiConfig::menuMoveSrocllTime});
}
