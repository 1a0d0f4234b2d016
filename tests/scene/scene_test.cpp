/*
 * Drives a Director without a window through fixed time steps and checks actions, timers, node
 * lifetimes, scene changes and coordinates. Probe writes its name and a sign into a shared log for
 * each hook it gets: + entered, - left, x cleaned up, ! shown, so a test compares the whole order
 * of events as one string. The fixture puts a root node on the stage, and play() moves the time
 * on. A test that provokes a warning has to set expected beforehand, or the log sink fails it.
 */
#include <gtest/gtest.h>

#include "engine/draw/Canvas.h"
#include "engine/scene/Director.h"

namespace {
/// Writes down what happens to it.
struct Probe : Node {
  explicit Probe(std::string n, std::string* to = nullptr) : log(to) { name = std::move(n); }
  std::string* log;
  std::function<void()> entered, left;
  void note(const std::string& what) {
    if (log) *log += name + what + " ";
  }
  void onEnter() override {
    note("+");
    if (entered) entered();
  }
  void onExit() override {
    note("-");
    if (left) left();
  }
  void onCleanup() override { note("x"); }
  void onShown() override { note("!"); }
};

/// A stage without a window. A warning that no test announced fails it.
struct Scene : ::testing::Test {
  // The sink comes before the Director, so that warnings from its making count too.
  Scene() {
    logSink = [this](bool warning, const std::string& line) {
      if (warning && (expected.empty() || line.find(expected) == line.npos)) ADD_FAILURE() << line;
      warned += warning;
    };
    director = std::make_unique<Director>();
    root = std::make_shared<Node>();
    root->size = {640, 1136};
    director->replaceScene(root);
  }
  // The sink goes last: it captures this, and what the teardown logs must still reach it.
  ~Scene() override {
    root.reset();
    director.reset();
    logSink = nullptr;
  }
  void play(float seconds) {
    // Rounds instead of cutting, so that a float product just below a whole number loses no frame;
    // play(.25f) makes 25 steps.
    for (int i = 0, n = int(std::lround(seconds * 100)); i < n; i++) director->step(.01f);
  }
  std::shared_ptr<Node> root;
  std::string expected, log;
  int warned = 0;
};
}  // namespace

TEST_F(Scene, movesOnOneNodeAddUp) {
  auto& n = root->make<Node>(0);
  n.run(moveBy(1, {100, 0}));
  n.run(ease(Ease::circOut, moveTo(.5f, {0, 40})));
  n.run(shake(.5f, {5, 5}));
  play(.25f);
  n.pos.x += 7;  // by hand, on the way
  play(1);
  // moveTo begins at x 0 and aims at 0, so it adds nothing here, and the finished shake leaves
  // nothing behind. What remains is 100 from moveBy and the 7 set by hand.
  EXPECT_NEAR(n.pos.x, 107, .01f);
  EXPECT_NEAR(n.pos.y, 40, .01f);
  n.run(moveTo(.1f, {12.3f, 45.6f}), 5);
  play(.2f);
  EXPECT_EQ(n.pos, (Vec2{12.3f, 45.6f}));  // alone: exact
  n.rotation = 350;
  n.run(rotateTo(1, 10));
  play(.5f);
  // From 350 to 10 it is 20 degrees forward over 360, but 340 back. Half of the shorter way ends
  // at 360.
  EXPECT_NEAR(n.rotation, 360, 1);  // the shorter way
  play(.6f);
  // The end is the angle that was asked for, 10, and not 370.
  EXPECT_EQ(n.rotation, 10);
}

TEST_F(Scene, endsAShakeWhereItBeganAlsoWhenItIsStopped) {
  auto& n = root->make<Node>(0);
  auto shaking = shake(1, {5, 5});
  // One and the same shake runs alone and inside each wrapper: a stop has to reach the innermost
  // action, or its offset would stay in the position.
  for (auto& action :
       {shaking, seq({shaking}), together({shaking, delay(2)}), forever(shaking), ease(Ease::sineIn, shaking)}) {
    n.run(action);
    play(.1f);
    EXPECT_NE(n.pos, Vec2{});
    n.stopActions();
    EXPECT_EQ(n.pos, Vec2{});
  }
}

TEST_F(Scene, keepsTimeOverSequencesAndRepetitions) {
  int seconds = 0, fast = 0;
  float ended = 0, now = 0;
  root->every(1, [&] { seconds++; });
  root->every(.004f, [&] { fast++; });  // at most once a frame
  // The four delays add up to .06 s, so the call comes in the ninth frame, at .063. If each delay
  // began afresh at a frame, each would take three frames, and the call would come at .084.
  root->run(seq({delay(.015f), repeat(3, delay(.015f)), call([&] { ended = now; })}));
  for (int i = 1; i <= 1500; i++) {
    now = float(i) * .007f;
    director->step(.007f);
  }
  EXPECT_EQ(seconds, 10);  // 10.5 s
  EXPECT_LE(fast, 1500);
  EXPECT_GE(fast, 1490);
  EXPECT_NEAR(ended, .063f, .0001f);
}

TEST_F(Scene, stoppingTakesEffectAtOnce) {
  int after = 0;
  auto& n = root->make<Node>(0);
  // The stop comes from inside a running sequence. Neither its own next call nor the second
  // sequence, due in the same frame, may still run.
  n.run(seq({delay(.1f), call([&] { n.stopActions(); }), call([&] { after++; })}));
  n.run(seq({delay(.1f), call([&] { after++; })}));
  n.run(forever(together({rotateBy(1, 90), call([&] { n.stopActions(7); })})), 7);
  play(.5f);
  EXPECT_EQ(after, 0);
  EXPECT_FALSE(n.running(7));
  // The first call starts a new action, which adds 1 although the sequence that started it throws
  // next. The throw ends that sequence, so the 10 are never added.
  n.run(seq({call([&] { n.run(call([&] { after++; })); }), call([] { throw std::runtime_error("oops"); }),
             call([&] { after += 10; })}));
  expected = "oops";
  play(.1f);
  EXPECT_EQ(after, 1);  // one thrown: the others go on
}

TEST_F(Scene, detachedNodesRestAndRemovedOnesEnd) {
  int updates = 0, done = 0;
  auto& n = root->add(std::make_shared<Probe>("n", &log));
  n.add(std::make_shared<Probe>("c", &log));
  n.setUpdate([&](float) { updates++; });
  n.after(.1f, [&] { done++; });
  play(.05f);
  auto held = n.hold();
  n.remove(false);
  play(1);
  // Five frames passed before the node was detached; the second off the stage adds none.
  EXPECT_EQ(updates, 5);
  root->add(held);
  // Half of the .1 s was over when the node left. Another .03 s isn't enough, but the .04 s after
  // that are.
  play(.03f);
  EXPECT_EQ(done, 0);
  play(.04f);
  EXPECT_EQ(done, 1);
  n.after(.1f, [&] { done++; });
  // Unlike remove(false), this ends the timers, so the new one doesn't fire after the node has
  // come back. In the log only this removal brings the x.
  n.remove();
  root->add(held);
  play(1);
  EXPECT_EQ(done, 1);
  EXPECT_EQ(log, "n+ c+ n- c- c+ n+ n- c- nx cx c+ n+ ");
}

TEST_F(Scene, aNodeLivesUntilTheFrameEnds) {
  std::weak_ptr<Node> gone;
  auto& n = root->make<Node>(0);
  gone = n.hold();
  // The callback removes the node it runs on and goes on using it, so the node has to last until
  // the step is over.
  n.run(seq({call([&] {
               n.remove();
               EXPECT_EQ(n.parent(), nullptr);
               n.name = "still here";
             }),
             delay(1)}));
  n.setUpdate([&](float) { n.setUpdate({}); });  // ends itself
  director->step(.01f);
  EXPECT_TRUE(gone.expired());
  auto& keeper = root->make<Node>(0);  // an action that holds its own node is no leak
  gone = keeper.hold();
  // The node holds the action and the action's closure holds the node. This circle opens only if
  // removal gets rid of the action.
  keeper.run(forever(seq({delay(1), call([own = keeper.hold()] {})})));
  keeper.remove();
  director->step(.01f);
  EXPECT_TRUE(gone.expired());
}

TEST_F(Scene, hooksMayUndoWhatCalledThem) {
  auto a = std::make_shared<Probe>("a", &log), b = std::make_shared<Probe>("b", &log),
       c = std::make_shared<Probe>("c", &log);
  // Leaves from inside its own onEnter(), so add() returns with the node already off the stage.
  a->entered = [&] { a->remove(); };
  root->add(a);
  EXPECT_EQ(a->parent(), nullptr);
  b->left = [&] { b->remove(); };
  root->add(b);
  b->remove();
  EXPECT_TRUE(root->children().empty());
  c->entered = [&] { director->replaceScene(b); };  // a scene that leaves for another at once
  b->entered = b->left = {};
  log.clear();
  director->replaceScene(c);
  EXPECT_EQ(director->scene(), b.get());
  // c hands over while it is still entering, so it is never shown: there is no "c!".
  EXPECT_EQ(log, "c+ c- cx b+ b! ");
}

TEST_F(Scene, pushedOverScenesSleep) {
  int ticks = 0;
  auto lower = std::make_shared<Probe>("lower", &log), upper = std::make_shared<Probe>("upper", &log);
  director->replaceScene(lower);
  lower->every(.1f, [&] { ticks++; });
  director->pushScene(upper);
  play(1);
  EXPECT_EQ(ticks, 0);
  EXPECT_FALSE(lower->awake());
  director->popScene();
  EXPECT_EQ(director->scene(), lower.get());
  // The second spent under the other scene doesn't count towards the timer, so .15 s bring just
  // one tick.
  play(.15f);
  EXPECT_EQ(ticks, 1);
  log.clear();
  director->pushScene(upper);
  director->replaceScene(std::make_shared<Node>());
  // lower has left the stage already and gets only its cleanup, before upper goes.
  EXPECT_EQ(log, "lower- upper+ upper! lowerx upper- upperx ");  // nobody is left to come back to
}

TEST_F(Scene, fadesToTheRealSceneWithoutTouches) {
  auto old = std::make_shared<Probe>("old", &log), next = std::make_shared<Probe>("next", &log);
  int touched = 0;
  next->onTouch({.began = [&](auto&) { return ++touched > 0; }});
  director->replaceScene(old);
  director->fadeTo(next, .6f, colors::white);
  // The scene that was asked for counts as the current one from the start of the fade.
  EXPECT_EQ(director->scene(), next.get());
  director->tap({5, 5});
  EXPECT_EQ(touched, 0);
  play(.4f);
  // After .4 s of .6 the scenes have changed places, but onShown() waits for the end of the fade.
  EXPECT_EQ(log, "old+ old! old- next+ oldx ");
  play(.3f);
  EXPECT_EQ(log, "old+ old! old- next+ oldx next! ");
  director->tap({5, 5});
  EXPECT_EQ(touched, 1);
}

TEST_F(Scene, ordersByDepthThenByAge) {
  for (auto [name, z] : {std::pair("a", 1), {"b", 0}, {"c", 1}, {"d", -5}}) root->add(std::make_shared<Probe>(name), z);
  // b joins depth 1 as the last one and so comes after a and c, although it was added before c.
  root->child("b")->setZ(1);
  std::string order;
  for (auto& c : root->children()) order += c->name;
  EXPECT_EQ(order, "dacb");
}

TEST_F(Scene, convertsPointsThroughTurnedAndSkewedParents) {
  auto& a = root->make<Node>(0);
  a.pos = {100, 200};
  a.size = {40, 20};
  a.anchor = {.5f, .5f};
  a.rotation = 90;  // clockwise: what pointed right points down
  auto& b = a.make<Node>(0);
  b.pos = {30, 10};
  b.scale = {2, 2};
  b.skew = {0, 45};
  // The anchor of a lies at (20, 10), so b stands (10, 0) away from it. A quarter turn clockwise
  // makes that (0, -10), which gives (100, 190).
  EXPECT_NEAR(b.toWorld({}).x, 100, .001f);
  EXPECT_NEAR(b.toWorld({}).y, 190, .001f);
  EXPECT_NEAR(b.toWorld({1, 0}).x, 102, .001f);  // leans up, and up has become right
  EXPECT_NEAR(b.toNode(b.toWorld({3, 4})).x, 3, .001f);
  EXPECT_NEAR(b.toNode(b.toWorld({3, 4})).y, 4, .001f);
  EXPECT_NEAR(a.box().width, 20, .001f);
}

TEST(Ease, startsAtZeroAndEndsAtOne) {
  // The loop ends with bounceOut, so a curve declared after it would go unchecked.
  for (int e = 0; e <= int(Ease::bounceOut); e++) {
    EXPECT_NEAR(eased(Ease(e), 0), 0, .0001f) << e;
    EXPECT_NEAR(eased(Ease(e), 1), 1, .0001f) << e;
    EXPECT_NEAR(eased(Ease(e), .4999f), eased(Ease(e), .5001f), .03f) << e;  // no jump where formulas meet
  }
  EXPECT_EQ(easeNamed("circInOut"), Ease::circInOut);
  EXPECT_EQ(easeNamed("loud"), std::nullopt);
}
