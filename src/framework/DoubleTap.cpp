/*
 * Covers a screen with a node that takes touches for .55 seconds: over the whole stage, or over 80
 * by 80 points around a touch being handled.
 */
#include "src/framework/DoubleTap.h"

#include "engine/scene/Director.h"
#include "src/framework/display.h"

void shield(Node& screen) {
  constexpr Vec2 reach{2 * doubleTapReach, 2 * doubleTapReach};
  constexpr int z = 1'000'000;
  auto& shield = screen.make<Node>(z);
  shield.name = "shield";
  shield.size = display::size;
  if (auto* tap = director->handled()) shield.pos = tap->at - reach * .5f, shield.size = reach;
  shield.onTouch({.began = [](const Touch&) { return true; }});
  shield.after(doubleTapSeconds, [&shield] { shield.remove(); });
}
