#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"

class Node;

enum class Ease {
  linear,
  sineIn,
  sineOut,
  sineInOut,
  circIn,
  circOut,
  circInOut,
  cubicIn,
  cubicOut,
  cubicInOut,
  backIn,
  backOut,
  bounceOut
};
float eased(Ease, float t);                       // t and the result from 0 to 1
std::optional<Ease> easeNamed(std::string_view);  // "sineOut", as layouts write it

/// What a node does over time. A value: it can be copied, kept and run on several nodes, and each run starts anew.
/// A move remembers only what it adds, so that two moves on one node add up.
class Action {
public:
  class Run;  // one run on one node
  struct Plan {
    virtual ~Plan() = default;
    virtual std::unique_ptr<Run> start(Node&) const = 0;
    virtual float seconds() const = 0;  // infinite for those that never end by themselves
  };
  explicit Action(std::shared_ptr<const Plan> plan) : _plan(std::move(plan)) {}
  const Plan& plan() const { return *_plan; }

private:
  std::shared_ptr<const Plan> _plan;
};

Action delay(float seconds);
Action call(std::function<void()>);
Action moveTo(float seconds, Vec2);
Action moveBy(float seconds, Vec2);
Action place(Vec2);
Action scaleTo(float seconds, Vec2);
Action scaleTo(float seconds, float);
Action rotateTo(float seconds, float degrees);
Action rotateBy(float seconds, float degrees);
Action fadeTo(float seconds, float opacity);
Action fadeIn(float seconds);
Action fadeOut(float seconds);
Action tintTo(float seconds, Color);
Action bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end);
Action bezierBy(float seconds, Vec2 control1, Vec2 control2, Vec2 end);  // all three relative to the start
Action jumpTo(float seconds, Vec2 end, float height, int jumps = 1);
Action shake(float seconds, Vec2 strength);  // random offsets within the strength; ends where it began
Action show();
Action hide();
Action removeSelf();
Action eachFrame(std::function<bool(float dt)>);  // until it answers false
Action seq(std::vector<Action>);
Action together(std::vector<Action>);
Action repeat(int times, Action);
Action forever(Action);
Action ease(Ease, Action);
Action easeIn(float rate, Action);   // t to the power of rate
Action easeOut(float rate, Action);  // t to the power of 1 / rate
