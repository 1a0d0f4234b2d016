/*
 * Checks two services that share things between screens: a pool that hands removed nodes out
 * again, and a loader that keeps files for named groups. Both are tested by identity or by the
 * order in which callbacks report.
 */
#include "engine/scene/Armature.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/ResLoader.h"
#include "tests/Client.h"

class Kept : public Client {
protected:
  Node& stage() { return *director->scene(); }
  Sprite& star(Node& on) { return poolManager->getFromContainer<Sprite>(on, "fx_star.png"); }
};

TEST_F(Kept, nodesComeBackAsNew) {
  auto& layer = stage().make<Node>(0);
  auto &first = star(layer), &second = star(layer);
  EXPECT_NE(&first, &second);
  // Left transparent and in endless motion on purpose: the reused node must have lost both.
  first.opacity = 0;
  first.run(forever(moveBy(1, {10, 0})));
  first.remove();
  auto& again = star(stage());
  EXPECT_EQ(&again, &first);
  EXPECT_EQ(again.opacity, 255);
  EXPECT_EQ(again.parent(), &stage());
  play(.5f);
  EXPECT_EQ(again.pos, Vec2{});

  layer.remove();  // and all on it
  play(.1f);
  EXPECT_EQ(&star(stage()), &second);
  poolManager->clear();
  EXPECT_EQ(again.parent(), &stage());  // what is shown stays
}

TEST_F(Kept, aFileStaysWhileSomebodyHoldsIt) {
  std::string told;
  auto say = [&](const char* what) { return Callback(&stage(), [&told, what] { told += what; }); };
  const char* figures = "anim/city_res_collect.skel.xml";
  ResLoaderMgr->addAnimRes(figures, "map", say("a"));
  // No "x" turns up in told, even after the group is loaded.
  ResLoaderMgr->addSoundRes("sound/-1", "map", say("x"));
  EXPECT_EQ(told, "");
  ResLoaderMgr->loadExcute("map");
  ResLoaderMgr->addAnimRes(figures, "map", say("b"));
  ResLoaderMgr->addAnimRes(figures, "battle", say("c"), true);
  EXPECT_EQ(told, "abc");
  ResLoaderMgr->releaseExcute("map");
  // "battle" was given the file too, but holding counts per group, so "map" would have to load
  // again.
  ResLoaderMgr->addAnimRes(figures, "map", say("d"));  // no longer held there
  EXPECT_EQ(told, "abc");
}
