// How the base's map follows the fingers.
#include "src/app/layers/base/UIScrollView.h"
#include "tests/Client.h"

class MapView : public Client {
protected:
  MapView() {
    auto map = std::make_shared<Node>();
    map->size = display::size;
    map->anchor = {.5f, .5f};
    map->pos = display::centre;
    view = &director->scene()->make<UIScrollView>(0, map, Rect{0, 0, 3072, 2048}, 256.f);
    view->topTouchFunc = [this] { taps++; };
    go({1500, 1000});
  }
  void go(Vec2 m, float zoom = 1) {
    view->map.scale = {zoom, zoom};
    view->scale = zoom;
    view->map.pos = view->framed(m, display::centre, zoom);
  }
  Vec2 seen() { return view->mapPoint(display::centre); }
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
    director->touchMoved({{1, middle - Vec2{to / 2, 0}}, {2, middle + Vec2{to / 2, 0}}});
  }
  void lift(Vec2 at = {}) {
    director->touchEnded(1, at);
    director->touchEnded(2, at);
  }
  UIScrollView* view;
  int taps = 0;
};

TEST_F(MapView, followsAFingerAndFliesOnWhenItLets) {
  swipe({320, 500}, {-120, 60}, 6);
  EXPECT_TRUE(view->dragging());
  EXPECT_NEAR(seen().x, 1620, .1f);
  EXPECT_NEAR(seen().y, 940, .1f);
  lift();
  play(1);
  EXPECT_NEAR(seen().x, 1620 + 20 * 15, 1);  // by what it did in a frame
  EXPECT_EQ(taps, 0);
}

TEST_F(MapView, alsoFollowsASlowFingerAndStaysWhenItHasRested) {
  swipe({320, 500}, {-120, 0}, 100);
  EXPECT_NEAR(seen().x, 1620, 15);
  float before = seen().x;
  play(.2f);
  lift();
  play(1);
  EXPECT_EQ(seen().x, before);
}

TEST_F(MapView, takesAnUnsteadyTapForATap) {
  swipe({320, 500}, {4, 3}, 3);
  EXPECT_TRUE(view->isTap());
  lift();
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(seen(), (Vec2{1500, 1000}));
}

TEST_F(MapView, neverShowsWhatLiesBesideTheLand) {
  for (Vec2 to : {Vec2{9000, 9000}, Vec2{-9000, -9000}}) {
    swipe({320, 500}, to, 4);
    lift();
    play(1);
  }
  EXPECT_EQ(view->mapPoint(display::size), (Vec2{3072, 2048}));
}

TEST_F(MapView, zoomsAboutTheFingersAndSpringsBackIntoItsRange) {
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
    EXPECT_NEAR(view->scale, c.reached, .001f);
    EXPECT_FALSE(view->isTap());
    lift();
    play(1.1f);
    EXPECT_NEAR(view->map.scale.x, c.rests, .001f);
    EXPECT_LT((view->mapPoint(middle) - before).length(), .1f);
  }
  EXPECT_EQ(taps, 0);
}

TEST_F(MapView, forgetsFingersThatAreTakenAway) {
  pinch({320, 500}, 200, 220);
  director->touchCancelled(1);
  director->touchCancelled(2);
  swipe({320, 500}, {-120, 0}, 6);
  EXPECT_TRUE(view->dragging());
  lift();
  view->canTouch = false;
  director->tap({320, 500});
  EXPECT_EQ(taps, 0);
}

TEST_F(MapView, zoomsByTheWheel) {
  director->wheel({320, 500}, 2);
  EXPECT_NEAR(view->scale, 1.21f, .01f);
}
