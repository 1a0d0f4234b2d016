// How a map follows the fingers, and where its camera flies.
#include "src/framework/MapView.h"
#include "tests/Client.h"

// Each test starts at zoom 1 with map point {1500, 1000} in the middle of the display, and then
// sends touches through the director as a device would. The map is 3072 by 2048, so there is land
// on every side of that start. A finger that goes left uncovers land on the right: x of the map
// point in the middle grows by what the finger's x loses.
class MapFingers : public Client {
protected:
  MapFingers() {
    auto map = std::make_shared<Node>();
    map->size = display::size;
    map->anchor = {.5f, .5f};
    map->pos = display::centre;
    // A pinch has a wider limit than other moves, one that begins 256 beside the land in y.
    view = &director->scene()->make<MapView>(0, map,
                                             MapView::Ways{.limit = MapView::inside({0, 0, 3072, 2048}),
                                                           .pinchLimit = MapView::inside({0, -256, 3072, 2304})});
    view->tapped = [this](const Touch&) { taps++; };
    go({1500, 1000});
  }
  void go(Vec2 m) { view->show(view->framed(m, display::centre, 1)); }
  // The reverse of go(): after go(m) and no further move this is m again.
  Vec2 seen() { return view->mapPoint(display::centre); }
  // Moves finger 1 in equal parts, one for each frame of 1/60 s, and leaves it down so that the
  // caller can look at the drag before lift(). The speed follows from both numbers: -120 in 6
  // frames is 20 a frame.
  void swipe(Vec2 from, Vec2 by, int frames) {
    director->touchBegan(1, from);
    for (int i = 1; i <= frames; i++) {
      director->touchMoved({{1, from + by * (float(i) / float(frames))}});
      director->step(1 / 60.f);
    }
  }
  /// Two fingers that stand `from` apart, and then `to`.
  void pinch(Vec2 middle, float from, float to) {
    director->touchBegan(1, middle - Vec2{from / 2, 0});
    director->touchBegan(2, middle + Vec2{from / 2, 0});
    // Both fingers move in one event, so the zoom asked for is simply to / from.
    director->touchMoved({{1, middle - Vec2{to / 2, 0}}, {2, middle + Vec2{to / 2, 0}}});
  }
  // Ends both fingers, whether or not the second ever came down. The default place is far from the
  // swipe, yet a tap must stay a tap: what counts is how the finger moved before.
  void lift(Vec2 at = {}) {
    director->touchEnded(1, at);
    director->touchEnded(2, at);
  }
  MapView* view;
  int taps = 0;
};

TEST_F(MapFingers, followsAFingerAndFliesOnWhenItLets) {
  swipe({320, 500}, {-120, 60}, 6);
  EXPECT_TRUE(view->dragging());
  EXPECT_NEAR(seen().x, 1620, .1f);
  EXPECT_NEAR(seen().y, 940, .1f);
  play(.2f);  // it rests there for a moment
  lift();
  play(1);
  // 120 in 6 frames is 20 a frame, and the flight adds 15 times that: 1500 + 120 + 300 = 1920. The
  // rest before the lift takes nothing away.
  EXPECT_NEAR(seen().x, 1620 + 20 * 15, 1);  // by what it did in a frame
  EXPECT_EQ(taps, 0);
}

TEST_F(MapFingers, alsoFollowsASlowFingerAndStaysThere) {
  // Only 1.2 a frame, too slow for a flight, so the map must stand exactly where the finger left
  // it.
  swipe({320, 500}, {-120, 0}, 100);
  EXPECT_NEAR(seen().x, 1620, 15);
  float before = seen().x;
  lift();
  play(1);
  EXPECT_EQ(seen().x, before);
}

TEST_F(MapFingers, forgetAPalmThatRestsAtTheEdge) {
  director->touchBegan(2, {12, 300});
  play(1);
  director->touchBegan(1, {320, 500});
  EXPECT_TRUE(view->isTap());
  director->touchEnded(1, {320, 500});
  EXPECT_EQ(taps, 1);
  director->touchBegan(1, {320, 500});
  // If the palm counted, this would be a pinch and change the zoom. Only finger 1 does: it goes
  // from 320 to 200, which makes 1500 + 120 = 1620.
  director->touchMoved({{2, {13, 301}}, {1, {200, 500}}});
  EXPECT_NEAR(seen().x, 1620, .1f);
  EXPECT_EQ(view->zoom(), 1);
  lift();
  EXPECT_EQ(taps, 1);
}

TEST_F(MapFingers, takesAnUnsteadyTapForATap) {
  // The finger strays by 5 in all, which neither spoils the tap nor moves the map.
  swipe({320, 500}, {4, 3}, 3);
  EXPECT_TRUE(view->isTap());
  lift();
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(seen(), (Vec2{1500, 1000}));
}

TEST_F(MapFingers, neverShowsWhatLiesBesideTheLand) {
  for (Vec2 to : {Vec2{9000, 9000}, Vec2{-9000, -9000}}) {
    swipe({320, 500}, to, 4);
    lift();
    play(1);
  }
  // The last swipe pulled toward the far corner, so the display's far corner must lie exactly on
  // the land's.
  EXPECT_EQ(view->mapPoint(display::size), (Vec2{3072, 2048}));
}

TEST_F(MapFingers, zoomsAboutTheFingersAndSpringsBackIntoItsRange) {
  // `reached` is the zoom under the fingers, `rests` the one after they are gone. 390 / 200 = 1.95
  // is let through and falls back to 1.9, while 240 / 100 = 2.4 is already held at 2. At the small
  // end .62 is let through, .5 is held at .6, and both return to .65.
  struct {
    float from, to, reached, rests;
  } cases[] = {{200, 300, 1.5f, 1.5f},
               {200, 390, 1.95f, 1.9f},
               {100, 240, 2, 1.9f},
               {200, 124, .62f, .65f},
               {200, 100, .6f, .65f}};
  for (auto& c : cases) {
    go({1500, 1000});
    Vec2 middle{400, 600}, before = view->mapPoint(middle);
    pinch(middle, c.from, c.to);
    EXPECT_NEAR(view->zoom(), c.reached, .001f);
    EXPECT_FALSE(view->isTap());
    lift();
    play(1.1f);
    EXPECT_NEAR(view->map.scale.x, c.rests, .001f);
    // The land between the fingers stays in its place, also through the spring back.
    EXPECT_LT((view->mapPoint(middle) - before).length(), .1f);
  }
  EXPECT_EQ(taps, 0);
}

TEST_F(MapFingers, forgetsFingersThatAreTakenAway) {
  pinch({320, 500}, 200, 220);
  director->touchCancelled(1);
  director->touchCancelled(2);
  // A finger still remembered from the pinch would turn this drag into another pinch.
  swipe({320, 500}, {-120, 0}, 6);
  EXPECT_TRUE(view->dragging());
  lift();
  view->canTouch = false;
  director->tap({320, 500});
  EXPECT_EQ(taps, 0);
}

TEST_F(MapFingers, zoomsByTheWheel) {
  // Two steps multiply: 1.1 * 1.1 = 1.21.
  director->wheel({320, 500}, 2);
  EXPECT_NEAR(view->zoom(), 1.21f, .01f);
}

TEST_F(MapFingers, openTouchesAgainHoweverAFlightEnds) {
  std::string ends;
  auto there = view->framed({2000, 700}, display::centre, 1.6f);
  auto fly = [&] {
    view->fly(there,
              {.seconds = .5f, .closesTouches = true, .ended = [&](bool arrived) { ends += arrived ? "+" : "-"; }});
    play(.2f);
    EXPECT_TRUE(director->deaf());
  };
  fly();
  play(.4f);
  EXPECT_FALSE(director->deaf());
  EXPECT_EQ(view->view().place, there.place);
  fly();
  view->fly(view->framed({1500, 1000}), {});  // another one comes between
  EXPECT_FALSE(director->deaf());
  fly();
  auto kept = view->hold();
  view->remove(false);  // its screen is left
  EXPECT_FALSE(director->deaf());
  // The first flight arrived and the second was replaced. The third ended with its view and
  // reports nothing, but opens the touches all the same.
  EXPECT_EQ(ends, "+-");
}

TEST_F(MapFingers, dragWhatLiesOnTheMap) {
  std::string heard;
  view->carries = [&](TouchPhase phase, const Touch& touch) {
    heard += std::to_string(int(phase));
    return touch.start.x < 100;
  };
  swipe({50, 500}, {120, 0}, 2);
  lift();
  // Began, moved twice, ended: a touch that is accepted at its start is reported to its end, and
  // the map stays still.
  EXPECT_EQ(heard, "0112");
  EXPECT_EQ(seen(), (Vec2{1500, 1000}));
  swipe({320, 500}, {120, 0}, 2);
  lift();
  // This one starts at 320 and is refused, so only its start is heard and the map takes the rest.
  EXPECT_EQ(heard, "01120");
  EXPECT_EQ(taps, 0);
}

/// A diamond of tiles, as the star map is: a step that would leave it is none.
TEST_F(MapFingers, stayInAWorldOfAnotherForm) {
  auto map = std::make_shared<Node>();
  map->size = {256000, 128000};
  MapView* at = nullptr;
  auto stay = [&](Vec2 corner, float) {
    // For a corner at x 128000 the second term decides: y 127000 gives 63000 / 128000 = .492,
    // inside, and y 128100 gives .501, outside.
    bool inside = std::abs(corner.x - 128000) / 256000 + std::abs(corner.y - 64000) / 128000 < .5f;
    // Outside, the present corner is the answer, so the step is dropped whole and not shortened to
    // the edge.
    return inside ? corner : at->mapPoint({});
  };
  auto& world = director->scene()->make<MapView>(1, map, MapView::Ways{.limit = stay});
  // `stay` needs the view that is made with it. Until this line it must not be asked about a
  // corner outside, since `at` is still null.
  at = &world;
  world.show(world.framed({128000, 127600}));
  Vec2 before = world.mapPoint({});
  swipe({320, 900}, {-20, -50}, 2);
  EXPECT_EQ(world.mapPoint({}), before + (Vec2{20, 50}));
  play(.2f);
  lift();
  // One single step of 1090, far more than the 400 between the start and the tip of the diamond.
  swipe({320, 1100}, {0, -1090}, 1);
  EXPECT_EQ(world.mapPoint({}), before + (Vec2{20, 50}));
  lift();  // while what `stay` refers to is still here
}
