#pragma once
#include "engine/ui/Widget.h"
// How things move on many screens.
namespace uiConfig {
struct Glow;
}

namespace utils {

/// Black comes over a screen in 0.3 s and keeps its touches, or leaves it. Then the cover is gone and `done` runs.
void fadeinLayer(Node& over, std::function<void()> done = {});
void fadeOutLayer(Node& over, std::function<void()> done = {});
/// Half dark, and nothing below it hears a touch.
std::shared_ptr<Node> fillNotTouchArea();

/// What was bought or won flies on a curve to a point of its parent, and shines there.
Action flyTo(Vec2 to, float seconds, Vec2 control1 = {-20, 20},
             Vec2 control2 = {-10, 10});  // the controls from the end
void shine(Node& over, Vec2 at, int z = 0);
void pulseCounter(int kind);  // something has arrived at that icon of the top bar: see handOver.resPos

void shrinkUnderFinger(Widget&);  // while it is pressed
void fadeInLate(Widget& list);    // once its screen has slid in

// For ever, until the node's actions stop.
void doAlarmAction(Node&);                 // blinks
void roateBall(Node&);                     // spins by steps
void shakeIcon(Node&);                     // wiggles every 5 s
void pointAt(Node& arrow);                 // up and down, over the tab that is open
void pulse(Node&, const uiConfig::Glow&);  // a light that comes and goes

/// A ship is hit. One that is hit again meanwhile starts anew, and `done` of the first is never called.
void shakeShipHurt(Node& ship, std::function<void()> done);

}  // namespace utils
