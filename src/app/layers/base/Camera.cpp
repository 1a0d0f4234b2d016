/*
 * Moves the city's camera: close up to a building and back, to a place on the map, and aside to
 * make room for a menu. _closeUp marks that a close-up is in force and remembers the view to
 * return to; leaveBuilding() ends that state. Scrolling to a slot calls arrive() at the end of the
 * flight, which may open the menu or point the finger.
 */
#include "src/app/config/uiBase.h"
#include "src/app/layers/base/Finger.h"
#include "src/app/layers/base/MainCityMenu.h"

static MapView::Flight toBuilding() {
  return {.seconds = uiConfig::buildScaleTime, .how = Ease::cubicInOut, .closesTouches = true};
}

void MainCityLayer::scaleBigBuilding(Vec2 at) {
  buildMenu.close();
  auto there = sv.closeUp(at, uiConfig::cityPos, uiConfig::scaleTo);
  // Going from one close-up to another keeps the first view, so leaving returns to the city and
  // not to the previous building.
  _closeUp = {there, _closeUp ? _closeUp->before : sv.view()};
  widget().visible = false;
  stopLayerAction();
  sv.fly(there, toBuilding());
}

// Undoes what the close-up hid and stopped, but leaves the flight to the caller:
// scaleSmallBuilding() flies to the returned view, goFromBuilding() scrolls elsewhere. Without a
// close-up the current view is returned.
MapView::View MainCityLayer::leaveBuilding() {
  widget().visible = true;
  runLayerAction();
  auto before = _closeUp ? _closeUp->before : sv.view();
  _closeUp.reset();
  return before;
}

void MainCityLayer::scaleSmallBuilding() {
  if (_closeUp) sv.fly(leaveBuilding(), toBuilding());
}

void MainCityLayer::goFromBuilding(int position) {
  leaveBuilding();
  scroll2Pos(position);
}

void MainCityLayer::scaleAnim(float zoom, float seconds, Vec2 at, std::function<void()> ended) {
  sv.fly(sv.framed(at, uiConfig::cityPos, zoom), {.seconds = seconds, .ended = [ended](bool) { ended(); }});
}

bool MainCityLayer::scroll2Pos(int position, Goal goal, const uiConfig::Menu& highlighted) {
  auto* to = slot(position);
  return to && scroll2Pos(to->templatePos, to, goal, highlighted);
}

bool MainCityLayer::scroll2Pos(Vec2 target, SlotNode* to, Goal goal, const uiConfig::Menu& highlighted,
                               std::function<void()> ended) {
  if (to && buildMenu.shown() != to) buildMenu.close();
  auto there = sv.framed(target, uiConfig::moveCityPos);
  Vec2 way = there.place - bgWIdget.pos;
  // A way this short counts as none, yet the flight still takes place, so that its end is
  // reported. The result tells callers how long to wait.
  bool moves = std::max(std::abs(way.x), std::abs(way.y)) > .05f;
  // The captures are copies, because the flight outlasts this call. ended runs even if the flight
  // is broken off; arrive() needs the target to be reached.
  sv.fly(there, {.seconds = moves ? uiConfig::buildMoveScrollTime : .01f, .ended = [=, this](bool arrives) {
                   if (arrives && to && goal != Goal::freebutton) arrive(*to, goal, highlighted);
                   if (ended) ended();
                 }});
  return moves;
}

void MainCityLayer::arrive(SlotNode& at, Goal goal, const uiConfig::Menu& highlighted) {
  bool waits = at.isMade || at.ready();  // for a tap
  // The wall's menu gives way to a free finish; a task's menu opens only with something to
  // highlight and nothing waiting for a tap.
  bool opens = goal == Goal::wall ? !at.canFreeSpeed : goal == Goal::task && !highlighted.empty() && !waits;
  bool isOpen = buildMenu.shown() == &at;
  if (opens) isOpen ? buildMenu.highlight(highlighted) : buildMenu.popMenu(at, highlighted);
  if (goal != Goal::guide && goal != Goal::wall) finger->pointAt(at);
}

void MainCityLayer::makeRoom(std::vector<Rect> parts) {
  constexpr float edge = 8, quest = 216;
  const float ceiling = ui("Panel_alarm").visible ? 930 : 1004;
  constexpr Rect buttons{104, 780, 432, 0};  // beside this, and above it, are the robots' buttons and offers
  // Finds the shift that brings a span between two limits; if it is too long, the lower limit
  // wins. Between 8 and 632, a span from 500 to 700 gives -68, and one from 2 to 300 gives 6.
  auto give = [](float low, float high, float from, float to) {
    return std::max(from - low, std::min(0.f, to - high));
  };
  float left = display::width, right = 0;
  for (auto& part : parts) {
    Vec2 from = sv.seenAt({part.x, part.y});
    part = {from.x, from.y, part.width * sv.zoom(), part.height * sv.zoom()};
    left = std::min(left, part.x), right = std::max(right, part.x + part.width);
  }
  Vec2 by{give(left, right, edge, display::width - edge), 0};
  for (auto& part : parts) {
    // The sideways shift must be known by now: a part that fits into the strip between the buttons
    // may reach the ceiling, others must stay below 780. A part at 900 with a height of 150 in
    // that strip moves down by 46 under a ceiling of 1004.
    bool free = part.x + by.x >= buttons.x && part.x + part.width + by.x <= buttons.x + buttons.width;
    by.y = std::min(by.y, (free ? ceiling : buttons.y) - part.y - part.height);
  }
  // Coming last, the lower limit takes precedence over the upper one.
  for (auto& part : parts) by.y = std::max(by.y, quest - part.y);
  if (by != Vec2{}) sv.fly({bgWIdget.pos + by, sv.zoom()}, {.seconds = uiConfig::menuMoveSrocllTime});
}
