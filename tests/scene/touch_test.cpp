/*
 * Plays fingers and the wheel into a Director and checks which nodes hear them, in which order.
 * box() makes squares that log their name and a sign: ( began, ~ moved, ) ended, x cancelled.
 * heard() hands out the log and empties it, so each check sees only what came since the last one.
 * A warning fails the test unless the test puts in a sink of its own.
 */
#include <gtest/gtest.h>

#include "engine/scene/Director.h"

namespace {
struct Touches : ::testing::Test {
  Touches() {
    logSink = [](bool warning, const std::string& line) {
      if (warning) ADD_FAILURE() << line;
    };
    director = std::make_unique<Director>();
    director->replaceScene(root = std::make_shared<Node>());
  }
  ~Touches() override {
    root.reset();
    director.reset();
    logSink = nullptr;
  }
  /// A square that writes down what it hears.
  Node& box(Node& on, const std::string& name, Rect r, bool swallow = true, bool claims = true) {
    auto& n = on.make<Node>(0);
    n.name = name;
    n.pos = {r.x, r.y};
    n.size = {r.width, r.height};
    // name is copied into the closures because the caller's string may be a temporary; what may
    // stay a pointer, since it is given literals only.
    auto say = [this, name](const char* what) {
      return [this, name, what](const Touch&) { log += name + what + " "; };
    };
    n.onTouch({.began =
                   [this, name, claims](const Touch&) {
                     log += name + "( ";
                     return claims;
                   },
               .moved = say("~"),
               .ended = say(")"),
               .cancelled = say("x"),
               .swallow = swallow});
    return n;
  }
  std::string heard() { return std::exchange(log, {}); }
  std::shared_ptr<Node> root;
  std::string log;
};
}  // namespace

TEST_F(Touches, goFromTheTopUntilSwallowed) {
  auto& screen = box(*root, "screen", {0, 0, 640, 1136});
  auto& button = box(screen, "button", {0, 0, 100, 100});
  // "through" claims the touch without swallowing it, so the button below hears it as well. "deaf"
  // would swallow but claims nothing, so it hears the beginning and no more.
  box(screen, "through", {0, 0, 50, 50}, false);
  box(screen, "deaf", {0, 0, 50, 50}, true, false);
  director->tap({10, 10});
  EXPECT_EQ(heard(), "deaf( through( button( through) button) ");
  director->tap({300, 300});
  EXPECT_EQ(heard(), "screen( screen) ");
  EXPECT_EQ(director->touched({80, 80}), &button);
  button.visible = false;
  director->tap({80, 80});
  EXPECT_EQ(heard(), "screen( screen) ");
}

TEST_F(Touches, endWhenTheirNodeVanishes) {
  auto& a = box(*root, "a", {0, 0, 100, 100}, false);
  auto& b = box(*root, "b", {0, 0, 100, 100}, false);
  director->touchBegan(1, {5, 5});
  // A node that turns invisible gets a cancel instead of the next move. a, removed from the stage,
  // gets one instead of the end.
  b.visible = false;
  director->touchMoved({{1, {6, 6}}});
  a.remove();
  director->touchEnded(1, {6, 6});
  EXPECT_EQ(heard(), "b( a( bx a~ ax ");
}

TEST_F(Touches, stayClosedAsLongAsWhoClosedThemWants) {
  box(*root, "a", {0, 0, 100, 100});
  auto& flying = root->make<Node>(0);
  // The closure does nothing but hold what closeTouches() returns. When the action ends or is
  // stopped the closure goes, and touches open again without any call.
  auto fly = [&] { flying.run(seq({delay(1), call([closed = director->closeTouches(flying)] {})})); };
  auto tap = [&] {
    director->tap({5, 5});
    return heard() != "";
  };
  director->touchBegan(1, {5, 5});
  fly();
  director->step(.01f);
  EXPECT_EQ(heard(), "a( ax ") << "also the one under way";
  EXPECT_FALSE(tap());
  // Letting go of the first hold must not open what the second one has closed.
  flying.stopActions();  // broken off, and another one follows
  fly();
  director->step(.01f);
  EXPECT_FALSE(tap());
  auto kept = flying.hold();
  // remove(false) keeps the action, and with it the hold, which is why touches are closed again as
  // soon as the node is back.
  kept->remove(false);
  EXPECT_TRUE(tap()) << "who sleeps closes nothing";
  root->add(kept);
  EXPECT_FALSE(tap());
  // Together 1.1 s, more than the action's delay of 1 s, so it ends by itself.
  for (int i = 0; i < 11; i++) director->step(.1f);
  EXPECT_TRUE(tap());
}

TEST_F(Touches, areOverForWhoeverLeavesTheStageByThem) {  // or he would wait for their end when he comes back
  auto door = std::make_shared<Node>();
  door->size = {100, 100};
  // door is captured by reference: a copy of the shared pointer in the node's own handler would
  // keep the node alive for good.
  door->onTouch({.began = [&](auto&) { return door->remove(false), log += "opens ", true; },
                 .cancelled = [this](auto&) { log += "over "; }});
  root->add(door, 0);
  director->tap({50, 50});
  EXPECT_EQ(heard(), "opens over ");
}

TEST_F(Touches, beginOnTheStageOnly) {
  bool turned = false;
  root->onTouch({.began = [this](auto&) { return log += "tap ", true; },
                 .moved = [this](auto&) { log += "drag "; },
                 .wheel = [&](float) { return turned = true; }});
  // One point 5 units beyond each edge of the 640 by 1136 stage.
  for (Vec2 bar : {Vec2{-5, 500}, {645, 500}, {300, -5}, {300, 1141}}) {
    director->tap(bar);
    director->wheel(bar, 1);
  }
  EXPECT_EQ(heard(), "");
  EXPECT_FALSE(turned);
  director->touchBegan(1, {5, 500});
  director->touchMoved({{1, {-5, 500}}});
  EXPECT_EQ(heard(), "tap drag ") << "a finger may leave it";
}

TEST_F(Touches, handlersMayDoAnything) {
  auto& a = box(*root, "a", {0, 0, 100, 100});
  // The handler takes its own node and the whole scene away while the touch is still being handed
  // out.
  a.onTouch({.began = [&](auto&) {
    a.remove();
    director->replaceScene(std::make_shared<Node>());
    return true;
  }});
  director->tap({5, 5});
  director->step(.01f);
  director->replaceScene(root);
  auto& b = box(*root, "b", {0, 0, 100, 100});
  auto& forward = root->make<Node>(0);  // a guide's hole: taps what lies elsewhere
  forward.size = {640, 1136};
  forward.onTouch({.began = [](auto&) { return true; },
                   .ended =
                       [&](auto&) {
                         // Steps aside first, since forward covers {5, 5} too and would get the
                         // tap itself. The handler replaces itself here while it is running and
                         // still needs what it captured.
                         forward.onTouch({});
                         director->tap({5, 5});
                       }});
  director->tap({600, 600});
  EXPECT_EQ(heard(), "b( b) ");
  b.onTouch({.began = [](auto&) -> bool { throw std::runtime_error("late"); }});
  int warnings = 0;
  // Counts each line, warning or not, so the exception may leave exactly one, and it must not get
  // out of tap().
  logSink = [&](bool, auto&) { warnings++; };
  director->tap({5, 5});
  EXPECT_EQ(warnings, 1);
}

TEST_F(Touches, twoFingersPinchAndASecondOneIsNoTap) {
  size_t fingers = 0;
  float apart = 0;
  root->onTouches({.moved = [&](const std::vector<Touch>& t) {
    fingers = t.size();
    // The distance now against the one before: fingers at 200 and 300 go to 190 and 310, so 120 /
    // 100 = 1.2.
    if (t.size() == 2) apart = (t[0].at - t[1].at).length() / (t[0].previous - t[1].previous).length();
  }});
  box(*root, "house", {0, 0, 100, 100});
  box(*root, "button", {0, 0, 100, 100});
  director->touchBegan(1, {200, 200});
  director->touchBegan(2, {300, 200});
  director->touchBegan(3, {5, 5});  // on the button: the map never hears of it
  director->touchBegan(4, {6, 6});  // and the button has one already
  director->touchMoved({{1, {190, 200}}, {2, {310, 200}}, {3, {6, 6}}});
  // Three fingers moved, but the third belongs to the button, so the map is told of two.
  EXPECT_EQ(fingers, 2u);
  EXPECT_NEAR(apart, 1.2f, .001f);
  EXPECT_EQ(heard(), "button( button~ ");
  director->wheel({50, 50}, 1);  // a button on the map doesn't keep the wheel from it
  // The wheel comes as a pinch of two touches whose distance grows by a tenth.
  EXPECT_NEAR(apart, 1.1f, .001f);
  apart = 0;
  auto& cover = root->make<Node>(0);
  box(cover, "popup", {0, 0, 640, 1136});
  // This handler alone keeps the wheel from the map below, so apart stays 0.
  cover.onTouches({.moved = [](auto&) {}});
  director->wheel({50, 50}, 1);
  EXPECT_EQ(apart, 0);
}

TEST_F(Touches, areHandedOver) {
  auto& list = box(*root, "list", {0, 0, 100, 100});
  auto& row = box(list, "row", {0, 0, 100, 100});
  row.onTouch({.began = [](auto&) { return true; },
               .moved = [&](auto& t) { director->handOver(t.id, list); },
               .cancelled = [&](auto&) { log += "rowx "; }});
  director->touchBegan(1, {5, 5});
  director->touchMoved({{1, {5, 25}}});
  director->touchMoved({{1, {5, 35}}});
  director->touchEnded(1, {5, 35});
  EXPECT_EQ(heard(), "rowx list~ list) ");
}

TEST_F(Touches, outsideAClipReachNobody) {
  struct Clip : Node {
    bool clipsTouches() const override { return true; }
  };
  auto& clip = root->make<Clip>(0);
  clip.size = {50, 50};
  box(clip, "row", {0, 0, 100, 100});
  // Inside the row, which is 100 wide, but outside its parent, which is 50 wide and clips.
  director->tap({80, 20});
  EXPECT_EQ(heard(), "");
  director->tap({20, 20});
  EXPECT_EQ(heard(), "row( row) ");
}
