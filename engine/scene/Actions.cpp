/*
 * Builds the actions that move, fade, turn and time nodes, and the ones that combine other
 * actions. A Plan is the unchanging description, which can be started many times; each start gives
 * a Run with the state of one playing. `step` takes the frame's time and answers what is left of
 * it: below 0 the run goes on, otherwise it is over and the rest belongs to what follows. `jump`
 * sets a run to a share of its way without counting time, and answers false when it can't.
 * `abandon` is for a run that is stopped early.
 */
#include "engine/scene/Actions.h"

#include <array>
#include <limits>
#include <numbers>

#include "engine/core/Clock.h"
#include "engine/scene/Stage.h"

namespace {
constexpr float pi = std::numbers::pi_v<float>;
// The place in this list is cast to Ease, so the names have to stand in the order of the enum.
constexpr std::array<std::string_view, 13> easeNames{"linear",  "sineIn",    "sineOut",  "sineInOut", "circIn",
                                                     "circOut", "circInOut", "cubicIn",  "cubicOut",  "cubicInOut",
                                                     "backIn",  "backOut",   "bounceOut"};

float mix(float a, float b, float t) { return t == 1 ? b : a + (b - a) * t; }  // exact at the end
Vec2 between(Vec2 a, Vec2 b, float t) { return {mix(a.x, b.x, t), mix(a.y, b.y, t)}; }

/// `begin` looks at the node when its turn comes, and answers what sets it to a share of the way. `whole`: also when it
/// is stopped.
template <class Begin>
class Tween : public Action::Plan {
public:
  Tween(float seconds, Begin begin, bool whole)
      : _seconds(std::max(seconds, 0.f)), _begin(std::move(begin)), _whole(whole) {}
  // `_begin` reads the node here and not when the action is built, so a tween later in a sequence
  // starts from where the earlier ones left the node.
  std::unique_ptr<Action::Run> start(Node& n) const override {
    return std::make_unique<Run>(_seconds, _begin(n), _whole);
  }
  float seconds() const override { return _seconds; }

private:
  struct Run : Action::Run {
    float seconds, time = 0;
    std::invoke_result_t<const Begin&, Node&> set;
    bool whole;
    Run(float s, decltype(set) f, bool w) : seconds(s), set(std::move(f)), whole(w) {}
    // With .5 seconds, .45 gone and a dt of .1, it sets the end and answers .05. A length of 0
    // goes straight to 1 and is never divided by.
    float step(Node& n, const bool&, float dt) override {
      time += dt;
      set(n, time < seconds ? time / seconds : 1.f);
      return time - seconds;
    }
    // The share may lie outside 0 to 1, as some easings pass the ends; `time` is left alone.
    bool jump(Node& n, float share) override {
      set(n, share);
      return true;
    }
    void abandon(Node& n) override {
      if (whole) set(n, 1);
    }
  };
  float _seconds;
  Begin _begin;
  bool _whole;
};
template <class Begin>
Action tween(float seconds, Begin begin, bool whole = false) {
  return Action(std::make_shared<Tween<Begin>>(seconds, std::move(begin), whole));
}

/// `path` answers the way from where the node stands. What others move it meanwhile is added.
template <class Path>
Action along(float seconds, Path path, bool whole = false) {
  return tween(
      seconds,
      [path](Node& from) {
        // `last` is where this tween left the node, so any difference from it is the work of
        // others. Halfway from 0 to 100 the node is at 50; if something shifts it to 60, `others`
        // becomes 10 and the way ends at 110. Thus two moves at once add up.
        return [way = path(from.pos), last = from.pos, others = Vec2{}](Node& n, float t) mutable {
          others += n.pos - last;
          last = n.pos = way(t) + others;
        };
      },
      whole);
}
// A cubic Bézier curve from where the node stands. When `relative`, the control points and the end
// count from there, otherwise from the origin. The end is returned as it is, free of rounding.
Action curve(float seconds, Vec2 c1, Vec2 c2, Vec2 end, bool relative) {
  return along(seconds, [=](Vec2 from) {
    Vec2 origin = relative ? from : Vec2{};
    return [from, a = origin + c1, b = origin + c2, to = origin + end](float t) {
      float r = 1 - t;
      return t == 1 ? to : from * (r * r * r) + a * (3 * r * r * t) + b * (3 * r * t * t) + to * (t * t * t);
    };
  });
}
/// `to` answers where the turn leads, and the same direction as the node keeps it afterwards.
template <class To>
Action turn(float seconds, To to) {
  // `way.first` is the angle to turn towards, `way.second` the one to store at the end. They may
  // differ by full turns, which nobody sees. Turns by others are added as in `along`.
  return tween(seconds, [to](Node& n) {
    return [from = n.rotation, way = to(n.rotation), last = n.rotation, others = 0.f](Node& m, float t) mutable {
      others += m.rotation - last;
      last = m.rotation = (t == 1 ? way.second : mix(from, way.first, t)) + others;
    };
  });
}

/// Done in no time.
template <class F>
class Instant : public Action::Plan {
public:
  // The function runs at the first step, not at the start, and the whole dt is passed on. So
  // several of these in a sequence can happen within one frame.
  explicit Instant(F f) : _f(std::move(f)) {}
  std::unique_ptr<Action::Run> start(Node&) const override { return std::make_unique<Run>(_f); }
  float seconds() const override { return 0; }

private:
  struct Run : Action::Run {
    F f;
    explicit Run(const F& g) : f(g) {}
    float step(Node& n, const bool&, float dt) override {
      f(n);
      return dt;
    }
  };
  F _f;
};
template <class F>
Action instant(F f) {
  return Action(std::make_shared<Instant<F>>(std::move(f)));
}

// Calls the function with the time of each step for as long as it answers true. Its length is
// unknown beforehand and counts as infinite, also in the sums of what contains it.
class EachFrame : public Action::Plan {
public:
  explicit EachFrame(std::function<bool(float)> f) : _f(std::move(f)) {}
  std::unique_ptr<Action::Run> start(Node&) const override { return std::make_unique<Run>(_f); }
  float seconds() const override { return std::numeric_limits<float>::infinity(); }

private:
  struct Run : Action::Run {
    std::function<bool(float)> f;
    explicit Run(const std::function<bool(float)>& g) : f(g) {}
    // The last call has used up its frame, so nothing is left over for what follows.
    float step(Node&, const bool&, float dt) override { return f(dt) ? -1.f : 0.f; }
  };
  std::function<bool(float)> _f;
};

// Plays its actions one after another and hands the time left by one to the next. After a delay of
// .1, a dt of .25 gives the next action .15 in the same frame. An empty list is over at once.
class Sequence : public Action::Plan {
public:
  explicit Sequence(std::vector<Action> list) : _list(std::move(list)) {}
  std::unique_ptr<Action::Run> start(Node& n) const override { return std::make_unique<Run>(_list, n); }
  float seconds() const override {
    float all = 0;
    for (auto& a : _list) all += a.plan().seconds();
    return all;
  }

private:
  struct Run : Action::Run {
    // Refers to the plan's own list, so the plan has to outlive the run.
    const std::vector<Action>& list;
    size_t at = 0;
    std::unique_ptr<Action::Run> now;
    Run(const std::vector<Action>& l, Node& n) : list(l), now(l.empty() ? nullptr : l[0].plan().start(n)) {}
    float step(Node& n, const bool& stopped, float dt) override {
      while (at < list.size()) {
        // Only the first action is started with the run; the others are started here, once the one
        // before has ended.
        if (!now) now = list[at].plan().start(n);
        dt = now->step(n, stopped, dt);
        // `stopped` is a reference because the step just made may have set it, for instance
        // through a called function. Then nothing more may be begun.
        if (dt < 0 || stopped) return -1;
        now.reset();
        if (++at < list.size() && !n.awake()) return -1;  // taken off the stage: the rest waits
      }
      return dt;
    }
    void abandon(Node& n) override {
      if (now) now->abandon(n);
    }
  };
  std::vector<Action> _list;
};

// Starts all its actions at the same moment and is over when the last of them is.
class Together : public Action::Plan {
public:
  explicit Together(std::vector<Action> list) : _list(std::move(list)) {}
  std::unique_ptr<Action::Run> start(Node& n) const override {
    auto run = std::make_unique<Run>();
    for (auto& a : _list) run->list.push_back({a.plan().start(n), a.plan().seconds()});
    run->seconds = seconds();
    return run;
  }
  float seconds() const override {
    float longest = 0;
    for (auto& a : _list) longest = std::max(longest, a.plan().seconds());
    return longest;
  }

private:
  struct Run : Action::Run {
    struct Part {
      std::unique_ptr<Action::Run> run;
      // `left` is below 0 while the part runs; afterwards it is the time since its end.
      float seconds, left = -1;
    };
    std::vector<Part> list;
    float seconds = 0;
    float step(Node& n, const bool& stopped, float dt) override {
      // The smallest value decides. Parts of .2 and .3 seconds stand at .05 and -.05 after a dt of
      // .25, so it goes on; after another .1 they stand at .15 and .05, and .05 is left over. An
      // empty list gives back dt.
      float least = dt;
      for (auto& p : list) {
        p.left = p.left < 0 ? p.run->step(n, stopped, dt) : p.left + dt;
        if (stopped) return -1;
        least = std::min(least, p.left);
      }
      return least;
    }
    bool jump(Node& n, float share) override {
      // Turns the share of the whole into one of the part. In 2 seconds a part of 1 second is at
      // .5 when the whole is at .25, and stays at 1 from the middle on. A share of 1.1 goes
      // through as 1.1, so that an easing that passes the end does so in shorter parts too. Parts
      // without length are set to their end.
      for (auto& p : list)
        if (!p.run->jump(n, p.seconds > 0 ? std::min(share * seconds / p.seconds, std::max(share, 1.f)) : 1))
          return false;
      return true;
    }
    void abandon(Node& n) override {
      for (auto& p : list) p.run->abandon(n);
    }
  };
  std::vector<Action> _list;
};

// Plays one action again and again, starting it afresh each time so that it looks at the node
// anew.
class Repeat : public Action::Plan {
public:
  Repeat(int times, Action once) : _times(times), _once(std::move(once)) {}
  std::unique_ptr<Action::Run> start(Node& n) const override { return std::make_unique<Run>(_times, _once.plan(), n); }
  float seconds() const override {
    return _times < 0 ? std::numeric_limits<float>::infinity() : float(_times) * _once.plan().seconds();
  }

private:
  struct Run : Action::Run {
    int times;  // below 0: for ever
    const Action::Plan& plan;
    std::unique_ptr<Action::Run> now;
    Run(int t, const Action::Plan& p, Node& n) : times(t), plan(p), now(p.start(n)) {}
    float step(Node& n, const bool& stopped, float dt) override {
      while (times != 0) {
        if (!now) now = plan.start(n);
        dt = now->step(n, stopped, dt);
        if (dt < 0 || stopped) return -1;
        now.reset();
        // A counted repeat uses up its time within the frame: rounds of .1 with a dt of .25 finish
        // twice, and the third gets .05.
        if (times > 0) {
          if (--times > 0 && !n.awake()) return -1;
          continue;
        }
        // For ever: the time left over counts, so that a second stays a second, but it ends at most once a frame.
        float whole = plan.seconds();
        now = plan.start(n);
        // Of 2.3 seconds left over, a round of 1 second gets .3. The cap keeps this step short of
        // the round's end, as its answer is not looked at. A round without length waits for the
        // next frame, or this would never return.
        if (whole > 0 && n.awake()) now->step(n, stopped, std::min(std::fmod(dt, whole), whole * .999f));
        return -1;
      }
      return dt;
    }
    void abandon(Node& n) override {
      if (now) now->abandon(n);
    }
  };
  int _times;
  Action _once;
};

// Bends the time of another action by a curve, while its length stays the same. The end is reached
// by this run's own clock, not by what the inner step answers.
template <class Curve>
class Eased : public Action::Plan {
public:
  Eased(Action a, Curve c) : _action(std::move(a)), _curve(std::move(c)) {}
  std::unique_ptr<Action::Run> start(Node& n) const override {
    return std::make_unique<Run>(_action.plan().start(n), _action.plan().seconds(), _curve);
  }
  float seconds() const override { return _action.plan().seconds(); }

private:
  struct Run : Action::Run {
    std::unique_ptr<Action::Run> inner;
    float seconds, time = 0, done = 0;
    Curve curve;
    Run(std::unique_ptr<Action::Run> r, float s, Curve c) : inner(std::move(r)), seconds(s), curve(std::move(c)) {}
    float step(Node& n, const bool& stopped, float dt) override {
      time += dt;
      float share = time < seconds ? curve(time / seconds) : 1;
      // What can't jump is stepped by the difference instead: over 2 seconds, going from a share
      // of .25 to .3 is a step of .1. Steps can't go back, so while the curve falls the inner
      // action waits until the curve has passed its old mark.
      if (!inner->jump(n, share) && share * seconds >= done) {
        inner->step(n, stopped, share * seconds - done);
        done = share * seconds;
      }
      return time - seconds;
    }
    // Reached when easings are nested. The clamp keeps the curve within 0 to 1, where it is
    // defined: a power of a negative share could be NaN.
    bool jump(Node& n, float share) override { return inner->jump(n, curve(std::clamp(share, 0.f, 1.f))); }
    void abandon(Node& n) override { inner->abandon(n); }
  };
  Action _action;
  Curve _curve;
};
template <class Curve>
Action eased(Action a, Curve c) {
  return Action(std::make_shared<Eased<Curve>>(std::move(a), std::move(c)));
}
}  // namespace

float eased(Ease e, float t) {
  constexpr float back = 1.70158f;  // passes the end by a tenth
  float r = 1 - t;
  switch (e) {
    case Ease::linear: return t;
    case Ease::sineIn: return 1 - std::cos(t * pi / 2);
    case Ease::sineOut: return std::sin(t * pi / 2);
    case Ease::sineInOut: return (1 - std::cos(t * pi)) / 2;
    case Ease::circIn: return 1 - std::sqrt(std::max(0.f, 1 - t * t));
    case Ease::circOut: return std::sqrt(std::max(0.f, 1 - r * r));
    // The first half is circIn at half size, the second circOut at half size on top of it; both
    // give .5 in the middle.
    case Ease::circInOut: return t < .5f ? eased(Ease::circIn, 2 * t) / 2 : (1 + eased(Ease::circOut, 2 * t - 1)) / 2;
    case Ease::cubicIn: return t * t * t;
    case Ease::cubicOut: return 1 - r * r * r;
    case Ease::cubicInOut: return t < .5f ? 4 * t * t * t : 1 - 4 * r * r * r;
    // Dips below 0 before it rises: at t = .5 it gives about -.09. So users of a share have to
    // bear values outside 0 to 1.
    case Ease::backIn: return t * t * ((back + 1) * t - back);
    case Ease::backOut: return 1 - r * r * ((back + 1) * r - back);
    case Ease::bounceOut:
      // Four parabolas, each with its lowest point `floor` at `middle`. As 7.5625 is 2.75 squared,
      // the first reaches 1 at t = 1 / 2.75, and the later ones begin and end at 1.
      for (auto [until, middle, floor] :
           {std::array{1 / 2.75f, 0.f, 0.f}, {2 / 2.75f, 1.5f / 2.75f, .75f}, {2.5f / 2.75f, 2.25f / 2.75f, .9375f}})
        if (t < until) return 7.5625f * (t - middle) * (t - middle) + floor;
      return 7.5625f * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + .984375f;
  }
  return t;
}
// The name has to match exactly, capitals included; an unknown one gives nothing.
std::optional<Ease> easeNamed(std::string_view name) {
  auto at = std::ranges::find(easeNames, name);
  return at == easeNames.end() ? std::nullopt : std::optional(Ease(at - easeNames.begin()));
}

// A tween that sets nothing. Unlike an instant it can jump, so it doesn't keep a `together` from
// being eased by jumps.
Action delay(float seconds) {
  return tween(seconds, [](Node&) { return [](Node&, float) {}; });
}
// An empty function is allowed and does nothing.
Action call(std::function<void()> f) {
  return instant([f = std::move(f)](Node&) {
    if (f) f();
  });
}
// `from` is the position when the action's turn comes. The target is met exactly only if nothing
// else moves the node meanwhile.
Action moveTo(float seconds, Vec2 to) {
  return along(seconds, [to](Vec2 from) { return [=](float t) { return between(from, to, t); }; });
}
Action moveBy(float seconds, Vec2 by) {
  return along(seconds, [by](Vec2 from) { return [=](float t) { return between(from, from + by, t); }; });
}
// Sets the position outright. A move that runs at the same time takes the shift for the work of
// others and keeps it.
Action place(Vec2 at) {
  return instant([at](Node& n) { n.pos = at; });
}
// Unlike moves and turns, this doesn't add up with others: each step overwrites the scale, so of
// two at once the later step wins.
Action scaleTo(float seconds, Vec2 to) {
  return tween(seconds,
               [to](Node& n) { return [from = n.scale, to](Node& m, float t) { m.scale = between(from, to, t); }; });
}
Action scaleTo(float seconds, float to) { return scaleTo(seconds, Vec2{to, to}); }
Action rotateTo(float seconds, float degrees) {  // the shorter way round
  // From 350 to 10, the remainder of -340 is 20: it turns on to 370 and then stores 10.
  return turn(seconds, [=](float from) { return std::pair(from + std::remainder(degrees - from, 360.f), degrees); });
}
Action rotateBy(float seconds, float degrees) {
  return turn(seconds, [=](float from) {
    float to = from + degrees;
    // From 35900 by 200 it turns to 36100 and then stores 100. Large floats have coarser steps,
    // which would make the turn jerky.
    return std::pair(to, std::abs(to) > 36000 ? std::fmod(to, 360.f) : to);  // what turns for hours stays exact
  });
}
Action fadeTo(float seconds, float opacity) {
  return tween(seconds, [opacity](Node& n) {
    return [from = n.opacity, opacity](Node& m, float t) { m.opacity = mix(from, opacity, t); };
  });
}
// Starts from the opacity that the node has, not from 0.
Action fadeIn(float seconds) { return fadeTo(seconds, 255); }
Action fadeOut(float seconds) { return fadeTo(seconds, 0); }
Action tintTo(float seconds, Color to) {
  return tween(seconds, [to](Node& n) {
    return [from = n.color, to](Node& m, float t) {
      // An easing that passes the ends can lead outside a byte; without the clamp, 260 could wrap
      // to 4 instead of staying at 255.
      auto part = [t](uint8_t a, uint8_t b) { return uint8_t(std::lround(std::clamp(mix(a, b, t), 0.f, 255.f))); };
      m.color = {part(from.r, to.r), part(from.g, to.g), part(from.b, to.b), part(from.a, to.a)};
    };
  });
}
Action bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end) {
  return curve(seconds, control1, control2, end, false);
}
Action bezierBy(float seconds, Vec2 control1, Vec2 control2, Vec2 end) {
  return curve(seconds, control1, control2, end, true);
}
Action jumpTo(float seconds, Vec2 end, float height, int jumps) {
  return along(seconds, [=](Vec2 from) {
    return [=](float t) {
      // `hop` is the share of the current jump, and 4 * hop * (1 - hop) is 1 at its middle and 0
      // at its ends. With 2 jumps, t = .25 is the top of the first. At t = 1 it is 0, so the node
      // lands on `end`.
      float hop = t * float(jumps) - std::floor(t * float(jumps));
      return between(from, end, t) + Vec2{0, height * 4 * hop * (1 - hop)};
    };
  });
}
// Picks a new random offset from the starting point at each step before the end. As a `whole`
// action it also returns there when it is abandoned; moves by others are kept.
Action shake(float seconds, Vec2 strength) {
  return along(
      seconds,
      [strength](Vec2 from) {
        return [=](float t) {
          auto off = [](float most) { return gameRandom().real(-most, most); };
          return t == 1 ? from : from + Vec2{off(strength.x), off(strength.y)};
        };
      },
      true);
}
Action show() {
  return instant([](Node& n) { n.visible = true; });
}
Action hide() {
  return instant([](Node& n) { n.visible = false; });
}
// In a sequence, what comes after this is not begun while the node is not awake.
Action removeSelf() {
  return instant([](Node& n) { n.remove(); });
}
Action eachFrame(std::function<bool(float)> f) { return Action(std::make_shared<EachFrame>(std::move(f))); }
Action seq(std::vector<Action> list) { return Action(std::make_shared<Sequence>(std::move(list))); }
Action together(std::vector<Action> list) { return Action(std::make_shared<Together>(std::move(list))); }
// Below 0 means for ever to Repeat, so a negative number is raised to 0 and plays nothing.
Action repeat(int times, Action once) { return Action(std::make_shared<Repeat>(std::max(times, 0), std::move(once))); }
Action forever(Action once) { return Action(std::make_shared<Repeat>(-1, std::move(once))); }
Action ease(Ease e, Action a) {
  return eased(std::move(a), [e](float t) { return eased(e, t); });
}
// With a rate of 2, half the time makes a quarter of the way; a rate of 1 changes nothing.
Action easeIn(float rate, Action a) {
  return eased(std::move(a), [rate](float t) { return std::pow(t, rate); });
}
// The inverse of easeIn: with a rate of 2, a quarter of the time makes half the way. The rate must
// not be 0.
Action easeOut(float rate, Action a) {
  return eased(std::move(a), [rate](float t) { return std::pow(t, 1 / rate); });
}
