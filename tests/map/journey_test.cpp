// The star map as a player meets it, with the local server at the other end.
#include "gen/protocol/map.h"
#include "gen/protocol/session.h"
#include "src/app/layers/map/MapMenu.h"
#include "tests/map/MapPlay.h"

class StarMapJourney : public MapPlay {
protected:
  static constexpr int relocation = 14001;  // item

  // The camera goes first, so that the tile is on the stage when its place there is worked out for
  // the tap. The pauses let the camera and then the menu settle.
  void touch(int position) {
    map().gotoTile(TilePos(position));
    play(.3f);
    director->tap(map().view.seenAt(mapMath::centreOf(TilePos(position))));
    play(.6f);
  }
};

TEST_F(StarMapJourney, fromTheBaseToEverythingOnItAndBack) {
  ASSERT_TRUE(reaches("MainScene"));
  server->world.find(player().pid)->addItem(relocation, 1);
  play(1.5f);
  tap("Panel_bottom/Button_base");
  ASSERT_TRUE(shows("ResMapLayer"));
  auto& region = map().region;
  ASSERT_TRUE(until([&] { return !region.bases.empty(); }));
  play(1);
  int home = player().nBasePos;
  ASSERT_TRUE(region.bases.contains(home));

  for (float zoom : {.6f, 1.f, 1.9f}) {
    map().view.zoomAbout(display::centre, zoom);
    play(.5f);
    shot("journey-zoom" + std::to_string(int(zoom * 10)));
  }
  map().view.zoomAbout(display::centre, 1);

  // The base itself has to be left out: at distance 0 it would win over each neighbour.
  int neighbour = nearest<RMap_Ship>(region.bases, [&](auto& base) { return base.nPos != home; });
  int mine = nearest<RMap_Res>(region.points, [](auto& point) { return point.nID <= 16 && point.sName.empty(); });
  int aliens = nearest<RMap_Monster>(region.monsters, [](auto&) { return true; });
  for (int position : {home, neighbour, mine}) {
    ASSERT_GT(position, 0);
    touch(position);
    EXPECT_TRUE(map().menu->isOpen()) << position;
    shot("journey-menu" + std::to_string(position == home ? 1 : position == neighbour ? 2 : 3));
  }
  // The mine was touched last, and its detail comes from the server, so it gets two seconds to
  // arrive.
  EXPECT_TRUE(until([&] { return region.at(TilePos(mine)).detail.has_value(); }, 2));
  // Aliens answer a touch with a layer instead of the menu. It has to be cleared away, or map()
  // would find the wrong layer on top.
  touch(aliens);
  EXPECT_TRUE(shows("MonsterInfoLayer"));
  utils::clearViews();
  play(.5f);

  // The base moves to the nearest place that has room for it.
  auto room = [&](TilePos tile) {
    // A base needs four tiles: this one, the one to its left, and the two with y one higher.
    for (TilePos part : {tile, TilePos{tile.x - 1, tile.y}, {tile.x, tile.y + 1}, {tile.x - 1, tile.y + 1}})
      if (!region.isFree(part)) return false;
    return true;
  };
  TilePos from = TilePos(home), to = from;
  // Goes through columns to the right, three tiles in each: step 3 gives (x + 1, y), step 5 gives
  // (x + 1, y + 2), step 6 gives (x + 2, y). The search starts at the base's own tile, which is
  // taken.
  for (int step = 3; !room(to); step++) to = {from.x + step / 3, from.y + step % 3};
  touch(to.position());
  // Returns nothing, because ASSERT leaves with a bare return.
  auto press = [&](const char* path) {
    auto* widget = findByPath(map().view.map, path);
    ASSERT_TRUE(widget) << path;
    director->tap(widget->toWorld(widget->size * .5f));
    play(.5f);
  };
  press("menu/Panel_actor_select/Button_movecity");
  shot("journey-move");
  press("move/buttons/Panel_teleport/Button_teleport");
  // The base is known by the tile one above the touched one, which is among the four that room()
  // has checked.
  EXPECT_TRUE(until([&] { return player().nBasePos == (TilePos{to.x, to.y + 1}.position()); }, 3));
  play(9);
  shot("journey-moved");

  tap("Panel_bottom/Button_base");
  EXPECT_TRUE(shows("MainCityLayer"));
}

TEST_F(StarMapJourney, visitsAnotherStarZoneAndComesBack) {
  ASSERT_TRUE(reaches("MainScene"));
  play(1.5f);
  tap("Panel_bottom/Button_base");
  ASSERT_TRUE(shows("ResMapLayer"));
  auto& region = map().region;
  ASSERT_TRUE(until([&] { return region.bases.contains(player().nBasePos); }));
  play(1);
  tap("Button_starmap");
  ASSERT_TRUE(shows("MiniMapView"));
  play(1.5f);
  tap("Button_servermap");
  ASSERT_TRUE(shows("WorldMapLayer"));
  // Stage coordinates: 320 above the centre at (320, 568).
  director->tap({320, 568 + 320});  // the zone above
  ASSERT_TRUE(shows("ResMapLayer"));
  EXPECT_FALSE(isOwnZone());
  ASSERT_TRUE(until([&] { return !region.points.empty(); }));  // a base is not always near
  EXPECT_TRUE(std::ranges::none_of(region.bases, [](auto& base) { return base.second.nID == player().pid; }));
  play(1);
  // The way through the city is what ends the visit: when the map opens again, it has to show the
  // player's own base.
  tap("Panel_bottom/Button_base");
  ASSERT_TRUE(shows("MainCityLayer"));
  play(1.5f);
  tap("Panel_bottom/Button_base");
  ASSERT_TRUE(shows("ResMapLayer"));
  EXPECT_TRUE(until([&] { return map().region.bases.contains(player().nBasePos); }));
}

TEST_F(StarMapJourney, knowsWhoseZoneItShowsWhenTheAnswerComesLateOrNever) {
  ASSERT_TRUE(reaches("MainScene"));
  play(1.5f);
  tap("Panel_bottom/Button_base");
  ASSERT_TRUE(shows("ResMapLayer"));
  auto isHomeInSight = [&] { return map().region.bases.contains(player().nBasePos); };
  // Starts with the own base in sight, so it can run a second time only after the map has found
  // its way home.
  auto leavesTheGridAtOnce = [&] {
    ASSERT_TRUE(until(isHomeInSight));
    play(1);
    tap("Button_starmap");
    play(1.5f);
    tap("Button_servermap");
    ASSERT_TRUE(shows("WorldMapLayer"));
    director->tap({320, 568 + 320});  // the zone above
    tap("Button_back");
    ASSERT_TRUE(shows("MiniMapView"));
    tap("Button_back");
    ASSERT_TRUE(shows("ResMapLayer"));
  };
  // The answer to the change of zone is lost. The map stands in the other zone for a while and
  // then has to return to the own one by itself.
  swallows = [](const Packet& packet) { return packet.as<SCEnterServerResp>() != nullptr; };
  leavesTheGridAtOnce();
  EXPECT_FALSE(isOwnZone());
  EXPECT_TRUE(until([] { return isOwnZone(); }));
  swallows = nullptr;
  // Now the answer does come, two seconds late, when the grid is long closed. The map must still
  // follow it: the own base goes out of sight and the zone is a foreign one.
  lag = [] { return 2.f; };
  leavesTheGridAtOnce();
  EXPECT_TRUE(until([&] { return !isHomeInSight(); }));
  EXPECT_FALSE(isOwnZone());
}
