// Fleets on the star map: their way, their fights, and what the player sees of them.
#include "gen/protocol/battle.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "src/app/config/mapConfig.h"
#include "src/app/data/Fleets.h"
#include "src/app/HandOver.h"
#include "src/app/layers/map/MapMarchBars.h"
#include "src/app/layers/map/MapMenu.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/modules/map/MarchFight.h"
#include "src/app/util/MapLinks.h"
#include "tests/Base.h"

namespace marchesMap {

static constexpr int outward = LINE_TROOPFLAG_WAYOUT, fight = LINE_TROOPFLAG_FIGHT;
// Each digit from the hundreds up counts the ships of one class: 223100 holds 1 + 3 + 2 + 2 = 8.
// Flags such as outward are added to this sum, and taking away 1000 removes one interceptor.
static constexpr int fleet = 100 + 3000 + 20000 + 200000;  // a lead ship, three interceptors, two of two other classes
// A position is x * 10000 + y, so home is (512, 488) and the aliens are at (515, 485).
static constexpr int home = 5120488, aliens = 5150485;

static RMap_Line line(int id, int from, int to, int seconds, int flags, int kinds = 10003) {
  return {.nID = id, .nPos1 = from, .nPos2 = to, .nAllTime = seconds, .nPointType = kinds, .nTpFlag = flags};
}

TEST(MarchWay, fliesEachLegAtItsOwnSpeed) {
  auto march = line(1, home, aliens, 100, fleet + outward);
  // The second argument shortens the flight: with one second off, 50 of 100 seconds are 50 / 99 of
  // the way.
  EXPECT_DOUBLE_EQ(MarchWay(march).done(50, 1), 50. / 99);
  march.moveLineInfo.vTroopMoveInfo = {{.nNeedTime = 10, .nProportion = 30000},
                                       {.nNeedTime = 10, .nProportion = 70000}};
  march.nAllTime = 20;
  // The proportions are parts of 100000. After 15 seconds the first leg gives .3 and half of the
  // second .35, together .65; an even speed would give .75.
  EXPECT_NEAR(MarchWay(march).done(15, 0), .65, 1e-6);
  EXPECT_NEAR(MarchWay(march).done(20, 0), 1, 1e-6);
  // No time, equal ends, places off the map or a negative time must still give a finite point, as
  // a division by zero would spoil whatever is drawn from it.
  for (auto& broken :
       {line(1, home, home, 0, fleet + outward), line(1, home, aliens, 1, 10), line(1, -5, 99999999, -9, 0)})
    for (double passed : {-1., 0., .5, 1., 90.}) EXPECT_TRUE(std::isfinite(MarchWay(broken).at(passed).length()));
}

TEST(MarchWay, comesHomeFromAFightWithThoseThatAreLeft) {
  auto out = line(7, home, aliens, 60, fleet + outward + fight);
  MarchWay there(out);
  EXPECT_EQ(there.at(60), there.halt());
  // The 71 seconds are 11 for the fight and 60 for the way back. So at 5 the fleet still stands at
  // its halt, and at 71 it is home.
  auto back = turnedBack(out, {.nLnID = 7, .nWin = 1, .nTpFlag = fleet - 1000, .nRetTime = 71});
  MarchWay way(back);
  EXPECT_FALSE(way.out);
  // The target stays the place of the fight even on the way back; only the direction changes.
  EXPECT_EQ(way.target, aliens);
  EXPECT_NEAR((way.at(5) - there.halt()).length(), 0, 1);  // it still fights
  EXPECT_NEAR((way.at(71) - there.from).length(), 0, 20);
  EXPECT_EQ(shipsOf(back.vResult[0].nTpFlag).size(), 7u);
}

TEST(MarchWay, shipsFlyInRowsBehindTheirLead) {
  auto ships = shipsOf(fleet);
  ASSERT_EQ(ships.size(), 8u);
  EXPECT_EQ(ships[0].offset, Vec2());
  EXPECT_EQ(ships[2].offset, (Vec2{0, -65}));
  // A row is centred behind the lead with 30 between ships: three stand at -30, 0 and 30, two at
  // -15 and 15.
  EXPECT_EQ(ships[1].offset, (Vec2{-30, -65}));
  EXPECT_EQ(ships[4].offset, (Vec2{-15, -105}));
  auto turned = ships;
  // The lead keeps its place and the rows behind it change order: the last one comes to -65 and
  // the interceptors take the last one's place.
  turnRows(turned);
  EXPECT_EQ(turned[0].offset, Vec2());
  EXPECT_EQ(turned[2].offset.y, ships.back().offset.y);
  EXPECT_EQ(turned.back().offset.y, -65);
  EXPECT_EQ(shipsOf(900).size(), 9u);
  // Directions are numbered from 1 to 8, clockwise from straight down, with y growing upwards.
  int expected = 1;
  for (Vec2 way : {Vec2{0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}})
    EXPECT_EQ(facing(way), expected++) << way.x << ' ' << way.y;
}

TEST(MarchFight, losesTheShipsThatTheServerCounts) {
  MarchFight show({0, 0}, {-220, 0}, shipsOf(fleet));
  size_t shots = show.shots().size();
  std::array<int, 9> left{};
  // The server's count is per class, and what isn't named here is 0. One lead ship and two of the
  // gun line are left, so five of the eight must fall.
  left[mapConfig::heroLine] = 1, left[mapConfig::gunLine] = 2;
  show.end(left, false, 6);
  int fallen = 0;
  for (auto& ship : show.ships()) {
    fallen += ship.falls < MarchFight::never;
    // Nobody may fall before the end begins at 6. Survivors pass as well, since their time is
    // never.
    EXPECT_GE(ship.falls, 6);
    for (float time = 0; time < 16; time += .1f) EXPECT_LT(show.place(ship, time).length(), 500);
  }
  EXPECT_EQ(fallen, 5);
  EXPECT_LT(show.shots().size(), shots);
}

TEST(MarchFight, hasPlacesForMoreShipsThanThree) {
  // Nine ships in each of five classes, 45 in all. Their slots must stay within 220 of the target,
  // the distance at which the fleet arrives.
  MarchFight show({0, 0}, {-220, 0}, shipsOf(9999900));
  for (auto& ship : show.ships()) EXPECT_LE(ship.slot.length(), 220);
}

TEST(MarchFight, isWellUnderWayForWhoeverComesLater) {
  constexpr float joined = 4;
  // The last argument is the second at which the viewer joins. By then the ships must be in their
  // slots already, with the lead ship still at its start, instead of flying in anew.
  MarchFight show({0, 0}, {-220, 0}, shipsOf(fleet), joined);
  for (auto& ship : show.ships())
    EXPECT_EQ(show.place(ship, joined), ship.line == mapConfig::heroLine ? ship.start : ship.slot);
  EXPECT_EQ(std::ranges::count(show.shots(), 0, &MarchFight::Shot::line), 6) << "of the target";
}

TEST(MarchFight, eachSecondShipThatCirclesFliesTheOtherWayRound) {
  bool flipped = true;
  MarchFight show({0, 0}, {-220, 0}, shipsOf(fleet));
  for (auto& ship : show.ships())
    if (ship.line == mapConfig::gunLine || ship.line == mapConfig::tropedoLine) {
      // The exchange gives the old value and stores its opposite, so the wanted row is true,
      // false, true and so on. It runs on across both classes and doesn't start again with the
      // second.
      EXPECT_EQ(ship.flipped, std::exchange(flipped, !flipped));
    }
}

TEST(MarchFight, aTargetMayHoldItsFire) {
  auto ofTarget = [](const MarchFight& show) { return std::ranges::count(show.shots(), 0, &MarchFight::Shot::line); };
  MarchFight show({0, 0}, {-220, 0}, shipsOf(fleet));
  auto own = std::ssize(show.shots()) - ofTarget(show);
  EXPECT_GT(ofTarget(show), 0);
  show.holdFire(0);
  EXPECT_EQ(ofTarget(show), 0);
  // Silence on one side must not cost the fleet a shot of its own.
  EXPECT_EQ(std::ssize(show.shots()), own);
}

// Feeds the map with server messages made by hand and lets time pass, so each test decides what
// the client hears and when.
class MarchesMap : public Base {
protected:
  MarchesMap() {
    // The player's data is filled in before the layer is made, so the map opens with a base to
    // start from. Name and gang are the ones that own() puts on a march.
    auto& basic = playerData().stBasic;
    basic.nBasePos = home;
    basic.strName = "Vega";
    basic.nGangID = 3;
    basic.nTroopOutNum = 3;
    utils::pushLayer<ResMapLayer>(MapEntry());
    map = dynamic_cast<ResMapLayer*>(utils::screens().layer());
    play(.1f);  // the server's clock
  }
  // Data and picture move on in turns of a thirtieth of a second, so that arrivals and fights come
  // due in small steps as in play.
  void run(float seconds) {
    for (; seconds > 0; seconds -= 1 / 30.f) {
      store.update(1 / 30.f);
      play(1 / 30.f - .001f);
    }
  }
  // Type 1 adds to what the region holds: aliens told of earlier are still there after it, which
  // goesOnWhileTheMapIsCovered relies on.
  void tell(std::vector<RMap_Line> lines, int type = 1) {
    networkManager->receive(SCLoadRMapResp{.nDataType = type, .stInfo = {.vLine = std::move(lines)}});
  }
  RMap_Line own(int id, int to, int seconds, int flags = fleet + outward) {
    auto march = line(id, home, to, seconds, flags);
    march.sName = "Vega", march.nSrcGang = 3;
    return march;
  }
  ResMapLayer* map;
};

TEST_F(MarchesMap, pictures) {
  networkManager->receive(
      SCLoadRMapResp{.stInfo = {.vMons = {{.nPos = aliens, .nID = 10014}},
                                .vShip = {{.nPos = home, .nID = 7, .nLevel = 18, .nGangID = 3, .sName = "Vega"},
                                          {.nPos = 5140481, .nID = 8, .nLevel = 22, .nGangID = 4, .sName = "Ironclaw"},
                                          {.nPos = 5160489, .nID = 9, .nLevel = 15, .nGangID = 3, .sName = "Lyra"}},
                                .vLine = {own(1, aliens, 30), own(2, 5100484, 30, 10 + outward)}}});
  auto ally = line(3, 5160489, home, 40, 100 + 2000 + outward, 10001),
       enemy = line(4, 5140481, home, 40, fleet + outward, 10001);
  // The player's gang is 3, so Lyra's fleet is drawn as a friend's and Ironclaw's, of gang 4, as a
  // stranger's. The fifth line belongs to neither.
  ally.nSrcGang = 3, ally.sName = "Lyra", enemy.nSrcGang = 4, enemy.sName = "Ironclaw";
  tell({ally, enemy, line(5, 5140481, 5180489, 60, LINE_TROOPFLAG_1 + outward, 10001)});
  map->gotoTile({513, 486});
  // The shortest way takes 30 seconds, so after 12 the five fleets are still flying.
  run(12);
  picture("map");
}

TEST_F(MarchesMap, followsAFleetUntilItHasArrived) {
  tell({own(1, aliens, 20, 10 + outward)});
  run(3);
  Vec2 before = map->view.mapPoint(display::centre);
  networkManager->receive(SCLineDetailResp{.nLnID = 1});
  run(5);
  EXPECT_EQ(map->menu->nLineID, 1);
  EXPECT_GT((map->view.mapPoint(display::centre) - before).length(), 100);
  // This makes 22 seconds for a way of 20: the fleet has arrived, and the menu that followed it
  // has to close. The second fleet's menu closes for another reason, as the server deletes its
  // line in mid-flight.
  run(14);
  EXPECT_FALSE(map->menu->isOpen());
  tell({own(2, aliens, 20)});
  networkManager->receive(SCLineDetailResp{.nLnID = 2});
  run(1);
  EXPECT_EQ(map->menu->nLineID, 2);
  networkManager->receive(SCRMapDelete{.vLine = {{2}}});
  run(.5f);
  EXPECT_FALSE(map->menu->isOpen());
}

TEST_F(MarchesMap, showsNoShipsOfAnotherStarZone) {
  // Set before the line arrives, so the map takes itself to be in a foreign zone when the menu is
  // opened.
  handOver.nowServerID = 2;
  tell({line(1, 5140481, home, 40, fleet + outward, 10001)}, 0);
  run(1);
  networkManager->receive(SCLineDetailResp{.nLnID = 1});
  run(1);
  tap(*findByPath(map->view.map, "menu/Panel_actor_select/Button_infofleet"));
  EXPECT_TRUE(shows("MerchantLock"));
}

TEST_F(MarchesMap, offersNoRecallToWhoTurnsAlready) {
  auto recalls = [&] {
    EXPECT_TRUE(map->menu->isOpen());
    return findByPath(map->view.map, "menu/Panel_actor_select/Button_fleetreturn")->visible;
  };
  auto change = [](int type, int to) {
    networkManager->receive(SCPlayerInfoChange{.vTroop = {{.nID = 5, .nType = type, .nChangeTo = to}}});
  };
  networkManager->receive(
      SCPushAddTroop{.stTroop = {.nID = 5, .nState = TROOP_STATE_MOVE, .nAllTime = 20, .nLineID = 1}});
  tell({own(1, aliens, 20)});
  run(1);
  networkManager->receive(SCLineDetailResp{.nLnID = 1});
  run(1);
  EXPECT_TRUE(recalls());
  change(TROOP_CHANGE_STATE, TROOP_STATE_BACK);
  // The same line number with its ends swapped and without the outward flag: the menu stays open
  // and has to drop the button by itself.
  tell({line(1, aliens, home, 20, fleet)});
  run(1);
  EXPECT_FALSE(recalls());
}

TEST_F(MarchesMap, goesOnWhileTheMapIsCovered) {
  networkManager->receive(SCLoadRMapResp{.nDataType = 1, .stInfo = {.vMons = {{.nPos = aliens, .nID = 10014}}}});
  tell({own(1, aliens, 20, fleet + outward + fight)});
  run(1);
  utils::pushLayer<FleetInfoLayer>();
  // At 26 seconds the fleet has been at its target for six, and the map has seen none of it from
  // under the other layer.
  run(25);
  networkManager->receive(SCPushBatRelt{.stInfo = {.nLnID = 1, .nWin = 1, .nTpFlag = fleet, .nRetTime = 31}});
  run(2);
  utils::popLayer();
  run(.1f);
  ASSERT_TRUE(map->region.lines.contains(1));
  EXPECT_EQ(map->region.lines.at(1).nPos1, aliens);
  EXPECT_TRUE(map->region.monsters.contains(aliens));
  // At 37.6 seconds the 11 of the fight are over even if counted from the result at 26, so the
  // aliens must be gone. At 58.6 the 31 of the way back are over too, as they end at 57.
  run(9.5f);
  EXPECT_FALSE(map->region.monsters.contains(aliens));
  run(21);
  EXPECT_FALSE(map->region.lines.contains(1));  // it is home
}

TEST_F(MarchesMap, aFleetWithoutWordOfItsFightComesBack) {
  tell({own(1, aliens, 20, fleet + outward + fight)});
  // Twenty seconds of flight, 11 of fight and one to spare. With no result from the server the
  // line must have turned by itself, and the 21 after it cover the way back.
  run(20 + 11 + 1);
  EXPECT_EQ(map->region.lines.at(1).nPos2, home);
  run(21);
  EXPECT_FALSE(map->region.lines.contains(1));
}

TEST_F(MarchesMap, nobodyComesHomeWithoutTheLeadShip) {
  constexpr int leadShip = 100;
  tell({own(1, aliens, 20, fleet + outward + fight)});
  run(21);
  // The result leaves out the lead ship, though other ships have survived. The line must last
  // through the fight, still there at 30 seconds, and be gone at 32, long before a way back of 20
  // could end.
  networkManager->receive(SCPushBatRelt{.stInfo = {.nLnID = 1, .nTpFlag = fleet - leadShip, .nRetTime = 31}});
  run(9);
  EXPECT_TRUE(map->region.lines.contains(1));
  run(2);
  EXPECT_FALSE(map->region.lines.contains(1));
}

TEST_F(MarchesMap, listsThePlayersFleetsWithWhatTheyCanBeTold) {
  struct Case {
    int state;
    const char* text;
    bool back, faster;
  } cases[] = {{TROOP_STATE_MOVE, "On the way to (515, 485)", false, true},
               {TROOP_STATE_MINE, "Gathering", true, false},
               {TROOP_STATE_GangGivenOver, "In reinforcements", true, false},
               {TROOP_STATE_RallyWaiting, "Rallying: ", false, false},
               {TROOP_STATE_BACK, "Coming home", false, false}};
  // Looks the bar up afresh at each call, as the bars change when fleets come and go. Numbers
  // follow the order in which the fleets were told of.
  auto bar = [&](int number) -> Node& {
    Node* bars = nullptr;
    for (auto& child : map->children())
      if (dynamic_cast<MapMarchBars*>(child.get())) bars = child.get();
    return *bars->children().at(size_t(number));
  };
  int id = 0;
  for (auto& c : cases) {
    Troop troop{.nID = ++id, .nState = c.state, .nAllTime = 600, .nCurTime = 450, .nTargetPos = aliens};
    // The same fleet is told of twice, yet the count of requests must equal the number of fleets:
    // its line is asked for once.
    for (int told : {1, 2}) {
      networkManager->receive(SCPushAddTroop{.stTroop = troop});
      run(.1f);
      EXPECT_EQ(sentOf<CSLineDetailReq>(), id) << told;
    }
    auto& shown = bar(id - 1);
    EXPECT_EQ(dynamic_cast<Text&>(*shown.child("Text_action")).text(), c.text);
    EXPECT_EQ(shown.child("Button_back")->visible, c.back) << c.text;
    EXPECT_EQ(shown.child("Button_acc")->visible, c.faster) << c.text;
    // With 450 of 600 seconds gone, 150 are left, which is 2:30, and the bar stands at 75 percent.
    EXPECT_EQ(dynamic_cast<Text&>(*shown.child("text_count")).text(), "00:02:30");
    EXPECT_NEAR(dynamic_cast<Bar&>(*shown.child("clockProgressTimer")).percent, 75, 1);
  }
  Vec2 first = bar(0).pos;
  networkManager->receive(SCPlayerInfoChange{.vTroop = {{.nID = 1, .nType = TROOP_CHANGE_DEL}}});
  run(.1f);
  EXPECT_EQ(bar(0).pos, first);  // the next one has moved up
  EXPECT_EQ(dynamic_cast<Text&>(*bar(0).child("Text_action")).text(), "Gathering");
  // Emptied so that the count below starts from 0. Once the first fleet is deleted, bar 1 belongs
  // to the third, the one in reinforcements.
  sent.clear();
  run(1);
  tap(*bar(1).child("action_moving_icon"));  // stationed: the camera goes there, and nobody is asked
  EXPECT_EQ(sentOf<CSLineDetailReq>(), 0);
  EXPECT_EQ(map->middle(), TilePos(aliens));
}

TEST_F(MarchesMap, pointsHomeBesideFleetsAndMenus) {
  // Five fleets make a tall stack of bars, the worst case for a hint that has to find room beside
  // them.
  for (int id = 1; id <= 5; id++)
    networkManager->receive(
        SCPushAddTroop{.stTroop = {.nID = id, .nState = TROOP_STATE_MOVE, .nAllTime = 600, .nTargetPos = aliens}});
  map->gotoTile({520, 480});  // right of the base
  run(1);
  auto& hint = *findByPath(map->widget(), "starmap_poshint_1");
  EXPECT_TRUE(hint.visible);
  for (auto& child : map->children())
    if (dynamic_cast<MapMarchBars*>(child.get())) {
      for (auto& bar : child->children()) EXPECT_FALSE(bar->worldBox().meets(hint.worldBox()));
    }
  shot("way-home");
  // An open menu hides the hint; moving the camera below brings it back.
  map->menu->popMenu({519, 481});
  run(1);
  EXPECT_FALSE(hint.visible);
  for (TilePos above : {TilePos{500, 470}, {506, 470}, {500, 476}}) {
    map->gotoTile(above);
    run(.1f);
    ASSERT_TRUE(hint.visible);
    for (auto* bar : {"Panel_bottom", "Panel_coordinate", "Button_starmap"}) {
      Rect hidden = common(findByPath(map->widget(), bar)->worldBox(), hint.worldBox());
      // The common part may be a bare line, so boxes that touch pass; an overlap needs both width
      // and height.
      EXPECT_LT(std::min(hidden.width, hidden.height), .01f) << bar;
    }
  }
  tap(hint);
  EXPECT_EQ(map->middle(), TilePos(home));
}

TEST_F(MarchesMap, picturesOfAFight) {
  networkManager->receive(
      SCLoadRMapResp{.stInfo = {.vMons = {{.nPos = 5100484, .nID = 10014}},
                                .vShip = {{.nPos = home, .nID = 7, .nLevel = 18, .nGangID = 3, .sName = "Vega"}},
                                .vLine = {own(1, 5100484, 5, fleet + 1000000 + outward + fight)}}});
  map->gotoTile({511, 486});
  int number = 0;
  // The way takes 5 seconds, so the result comes half a second into the fight.
  run(5.5f);
  networkManager->receive(SCPushBatRelt{.stInfo = {.nLnID = 1, .nWin = 1, .nTpFlag = fleet - 1000, .nRetTime = 31}});
  // The pauses add up to 16 seconds after the result. The sixth picture is taken at 10.5 and the
  // seventh at 12, so the last two lie beyond the 11 seconds of the fight and show the fleet
  // leaving.
  for (float pause : {2.f, 2.2f, 1.7f, 2.2f, 2.25f, .15f, 1.5f, 4.f}) {
    run(pause);
    shot("fight-" + std::to_string(number++));
  }
}

}  // namespace marchesMap
