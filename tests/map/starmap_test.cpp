// The star map and what can be done on its tiles, with a server that says what the test wants.
#include "gen/protocol/chat.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/GuideManager.h"
#include "src/app/HandOver.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/map/BaseMove.h"
#include "src/app/layers/map/MapGuide.h"
#include "src/app/layers/map/MapMenu.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/util/MapLinks.h"
#include "tests/Base.h"

// Opens the map over a small staged region and checks the menu, the moving of the base and the
// talk with the server. tell() sends the region as the server would, with the enemy's status and
// the mine's worker taken from the fixture, so a test changes these fields and tells again.
// touch() brings a tile into view and taps it, offered() lists the open menu's entries, and
// press() uses one. The constructor has told the region once before a test begins.
class StarMap : public Base {
protected:
  // A base covers its own tile and those one less in x, in y and in both. The enemy at {126, 44}
  // thus reaches to {125, 43} and leaves the mine at {125, 45} uncovered.
  static constexpr TilePos home{123, 45}, point{125, 45}, gas{125, 47}, monster{121, 45}, enemy{126, 44}, ally{121, 48},
      hole{123, 49}, nothing{123, 47};
  StarMap() {
    playerData().stBasic.strName = "Vega";
    playerData().stBasic.nGangID = 5;
    playerData().stBasic.nTroopOutNum = 1;
    store.fleets->nTroopdata.clear();
    // The screens own the map; the pointer here is good until another layer takes its place.
    map = &static_cast<ResMapLayer&>(utils::screens().createLayer(utils::makeScreen<ResMapLayer>(MapEntry{})));
    play(.1f);
    tell();
    play(1);
  }
  // Type 0 sends the region again and leaves known things looking as they did; 2 is a change and
  // does alter them. That is why tests which set worker or status call tell(2).
  void tell(int type = 0) {
    SCLoadRMapResp all{.nDataType = type};
    all.stInfo.vShip = {
        {.nPos = home.position(), .nID = 7, .nLevel = 12, .nWaiguan = 12, .nGangID = 5, .sGangName = "NVA"},
        {.nPos = enemy.position(), .nID = 8, .nLevel = 3, .nWaiguan = 3, .nStatus = status, .sName = "Drifter"},
        {.nPos = ally.position(), .nID = 9, .nLevel = 30, .nWaiguan = 30, .nGangID = 5, .sName = "Lyra"}};
    all.stInfo.vRes = {{.nPos = point.position(), .nID = 3, .sName = worker},
                       {.nPos = gas.position(), .nID = 25},
                       {.nPos = hole.position(), .nID = 41}};
    all.stInfo.vMons = {{.nPos = monster.position(), .nID = 10001}};
    networkManager->receive(all);
  }
  void touch(TilePos tile) {
    // A map still in motion would carry the tile away from under the finger. The point to tap is
    // worked out after the view has been moved.
    map->view.halt();
    map->view.show(map->view.framed(mapMath::centreOf(tile)));
    tap(map->view.seenAt(mapMath::centreOf(tile)));
  }
  /// The names of what the menu shows, without "Button_" and "Panel_".
  std::string offered() {
    std::string all;
    auto& menu = *map->view.map.child("menu");
    // A closed menu may still hold its parts, so being open is asked first.
    if (!map->menu->isOpen()) return "";
    // The parts keep the menu's own order, and each name ends with a space. The cut is at the
    // first underscore, so "Button_scout_mid" gives "scout_mid ".
    for (auto& part : menu.child("Panel_actor_select")->children())
      if (part->visible && part->name != "Image_arc") all += part->name.substr(part->name.find('_') + 1) + ' ';
    return all;
  }
  void press(const std::string& button) { tap(*findByPath(map->view.map, "menu/Panel_actor_select/Button_" + button)); }

  ResMapLayer* map;
  // The enemy's status in the next tell(); 10 puts him under a shield.
  int status = 0;
  // Who mines at the point: nobody if empty, the player himself if "Vega", somebody else
  // otherwise.
  std::string worker;
};

TEST_F(StarMap, offersWhatCanBeDoneOnATile) {
  struct {
    TilePos tile;
    std::string offers, worker = "";
  } cases[] = {{home, "pos infouser citybuff_self intocity_self "},
               {{122, 44}, "pos infouser citybuff_self intocity_self "},  // the furthest of its four tiles
               {enemy, "pos info scout declarewar attack "},
               {ally, "pos info reshelp reinforce "},
               {hole, "pos info aliensiege explore "},
               {nothing, "pos movecity occupy invitetele place "},
               {point, "pos_res info gather "},
               {point, "pos_res playerid info infofleet back ", "Vega"},
               {point, "pos playerid infouser scout attack info_br ", "Rivet"}};
  for (auto& c : cases) {
    worker = c.worker;
    // The worker differs from case to case on the same tile, which a plain tell() would not show.
    tell(2);
    touch(c.tile);
    play(.5f);
    EXPECT_EQ(offered(), c.offers);
    touch(c.tile);  // the same again
    EXPECT_EQ(offered(), "");
  }
  touch(enemy);
  // The open menu offers things that need an alliance, so it closes instead of keeping them.
  // Opened anew, it has no declarewar.
  playerData().stBasic.nGangID = 0;  // he must leave his alliance
  play(.1f);
  EXPECT_EQ(offered(), "");
  touch(enemy);
  EXPECT_EQ(offered(), "pos info attack scout_mid ");
  touch(nothing);  // closes it, and no more
  EXPECT_EQ(offered(), "");
}

TEST_F(StarMap, tellsWhyNothingCanBeDone) {
  touch(gas);  // antimatter, in truth
  EXPECT_TRUE(shows("CommonConfirmView"));
  utils::clearViews();
  play(.5f);
  status = 10;
  // With the building there, the enemy's shield is what stops the rally.
  store._buildMgr->buildingMap[37].netData.nLevel = 1;  // the Hall of War
  tell(2);
  touch(enemy);
  press("attack");
  EXPECT_TRUE(shows("NoticeLayer"));
  press("scout");
  EXPECT_EQ(sentOf<CSDetectReq>(), 0);
  press("declarewar");
  EXPECT_FALSE(shows("MassChoiceTimeLayer"));
  status = 0;
  // The menu stayed open through the refusals and follows the news: the same button now sends the
  // request.
  tell(2);
  press("scout");
  EXPECT_EQ(sentOf<CSDetectReq>(), 1);
}

TEST_F(StarMap, opensItsMenuWholeAndWhereverALinkLeads) {
  touch(point);
  play(.5f);
  // Its opening overlaps the other's closing, which must not leave the menu shrunk.
  touch(enemy);  // the last one still closes
  play(.5f);
  EXPECT_EQ(findByPath(map->view.map, "menu/Panel_actor_select")->scale.x, 1);
  director->touchBegan(1, {320, 500});
  // Eleven small moves, 200 points in all, which count as a drag and close the menu.
  for (float y = 500; y <= 700; y += 20) director->touchMoved({{1, {320, y}}}), play(.02f);
  director->touchEnded(1, {320, 700});
  EXPECT_EQ(offered(), "");
  // A link opens the menu of its tile like a tap does, here with the region told again on the way.
  eventMgr->sendMessage(GOTO_TILE, enemy);
  play(.3f);
  tell();
  play(.3f);
  EXPECT_EQ(offered(), "pos info scout declarewar attack ");

  touch(point);
  play(.5f);
  worker = "Rivet";  // he was faster
  // The tile of the open menu has been taken, so gathering is no longer on offer and the menu
  // closes.
  tell(2);
  play(.2f);
  EXPECT_EQ(offered(), "");

  // He looks at another zone, and the link leads to a tile of his own. The map must go back there
  // and tell the server.
  handOver.nowServerID = 2;
  eventMgr->sendMessage(GOTO_TILE, enemy);
  play(.1f);
  EXPECT_TRUE(isOwnZone());
  EXPECT_EQ(sentOf<CSEnterServerReq>(), 1);
}

/// Also when it is sent again with the whole region.
TEST_F(StarMap, drawsThingsAsTheyWereUntilTheyChange) {
  worker = "Rivet";
  tell();
  EXPECT_EQ(map->region.at(point).tileType, MapTile::Occupant::none);
  tell(2);
  EXPECT_EQ(map->region.at(point).tileType, MapTile::Occupant::other);
}

TEST_F(StarMap, opensAndClosesNothingByTheSecondTapOfADoubleTap) {
  // Two taps at one point, .3 seconds apart. A second touch after half a second does close the
  // menu, as the first test shows.
  auto twice = [this](Vec2 at) {
    for (int taps = 0; taps < 2; taps++) {
      director->tap(at);
      play(.3f);
    }
  };
  map->view.show(map->view.framed(mapMath::centreOf(enemy)));
  twice(map->view.seenAt(mapMath::centreOf(enemy)));
  EXPECT_NE(offered(), "");
  play(.5f);
  auto& scout = dynamic_cast<Widget&>(*findByPath(map->view.map, "menu/Panel_actor_select/Button_scout"));
  // The first tap sends the scouts and closes the menu. The second falls on the map where the
  // button was and must neither send again nor open that tile's menu.
  twice(scout.toWorld(scout.size * .5f));
  EXPECT_EQ(sentOf<CSDetectReq>(), 1);
  EXPECT_EQ(offered(), "") << "of what lies below the button";

  play(.5f);
  map->baseMove->displayMoveMC(nothing, {});
  play(.5f);
  auto& cancel = dynamic_cast<Widget&>(*findByPath(map->view.map, "move/buttons/Panel_teleport/Button_cancle"));
  twice(cancel.toWorld(cancel.size * .5f));
  EXPECT_FALSE(map->view.map.child("move")->visible);
  EXPECT_EQ(offered(), "");
}

TEST_F(StarMap, hasRoomForItsMenuInEachCorner) {
  constexpr int last = TilePos::side - 1;
  // In each corner the menu has to leave its usual place on two sides.
  for (TilePos corner : {TilePos{0, 0}, {last, last}, {0, last}, {last, 0}}) {
    utils::gotoTile(corner);
    play(1);
    map->menu->popMenu(corner);
    play(1);
    shot("map-corner" + std::to_string(corner.position()));
    for (auto& part : findByPath(map->view.map, "menu/Panel_actor_select")->children()) {
      // Labels and hidden parts take no touch. For the others, asking what a touch at their middle
      // would hit shows whether something lies over them.
      if (!dynamic_cast<Button*>(part.get()) || !part->visible) continue;
      EXPECT_EQ(director->touched(part->toWorld(part->size * .5f)), part.get()) << part->name;
    }
  }
}

TEST_F(StarMap, opensItsMenuBesideFleetsAndButtons) {
  at("Image_help").visible = true;
  // Four fleets at work add their entries to the screen, which leaves less room for the menu.
  for (int id : {1, 2, 3, 4})
    networkManager->receive(SCPushAddTroop{.stTroop = {.nID = id, .nState = TROOP_STATE_MINE, .nAllTime = 600}});
  play(.2f);
  // Places on the screen where the tile is put before its menu opens, so that it comes near
  // different edges.
  for (Vec2 from : {Vec2{320, 568}, Vec2{560, 740}, Vec2{300, 860}, Vec2{210, 400}}) {
    map->view.halt();
    map->view.show(map->view.framed(mapMath::centreOf(enemy), from));
    play(.1f);
    map->menu->popMenu(enemy);
    play(1);
    EXPECT_EQ(offered(), "pos info scout declarewar attack ");
    auto& menu = *findByPath(map->view.map, "menu/Panel_actor_select");
    // A point on the plate with the position; it must lie in none of the areas the map reports as
    // covered.
    Vec2 plate = menu.child("Panel_pos")->toWorld({75, 16});
    EXPECT_TRUE(std::ranges::none_of(map->over(), [&](auto& covered) { return covered.contains(plate); })) << from.y;
    for (auto& part : menu.children()) {
      if (!dynamic_cast<Button*>(part.get()) || !part->visible) continue;
      EXPECT_EQ(director->touched(part->toWorld(part->size * .5f)), part.get()) << part->name;
    }
    map->menu->closeMenu();
  }
}

TEST_F(StarMap, showsNoLineOfAnotherChannel) {
  auto& talk = at("Panel_bottom/Panel_talk");
  // Counted before a line arrives, since the panel has children of its own.
  size_t empty = talk.children().size();
  networkManager->receive(SCGetChatLogsResp{.vChatLogs = {{._id = 5, .nType = CHAT_TYPE_WORLD}}});
  EXPECT_EQ(talk.children().size(), empty + 1);
  // The field alone redraws nothing; the event after it does.
  chatMgr->_curChatType = CHAT_TYPE_UNION;
  eventMgr->sendMessage(REFRESH_CHAT_INFO);
  EXPECT_EQ(talk.children().size(), empty);
  EXPECT_TRUE(talk.child("Text_hint")->visible);
}

TEST_F(StarMap, asksBeforeThePeaceShieldFalls) {
  playerData().stBasic.nShipStatus = 10;
  store._buildMgr->buildingMap[37].netData.nLevel = 1;  // the Hall of War
  for (auto* button : {"attack", "scout", "declarewar"}) {
    touch(enemy);
    press(button);
    ASSERT_TRUE(shows("CommonConfirmView")) << button;
    tap(Vec2{20, 300});  // beside it
    EXPECT_FALSE(shows("MassChoiceTimeLayer"));
    // Touching the same tile with its menu open would close it, and the next button could not be
    // pressed.
    map->menu->closeMenu();
    play(.5f);
  }
  EXPECT_EQ(sentOf<CSDetectReq>(), 0);
  // The three rounds above showed that declining does nothing; here agreeing leads on to the
  // choice of time.
  touch(enemy);
  press("declarewar");
  tap("Panel_buy_confirm/Button_confirm");
  EXPECT_TRUE(shows("MassChoiceTimeLayer"));
}

TEST_F(StarMap, sendsNoGatherersIntoAFight) {
  constexpr int sparrowhawk = 90000001;
  playerData().stBasic.nFMUnitLimit = 100;
  store.fleets->nForceData = {{sparrowhawk, {.nExlID = sparrowhawk, .nAlive = 100}}};
  // The numbers count requests over both rounds, so the round that must send nothing comes first.
  for (auto& [whoCame, marches] : {std::pair{"Rivet", 0}, {"", 1}}) {
    worker = "";
    tell(2);
    touch(point);
    press("gather");
    ASSERT_TRUE(shows("BattlePrepareLayer"));
    // The mine is taken after the dispatch screen has opened, so the check has to happen when the
    // march is ordered.
    worker = whoCame;  // while the ships are chosen
    tell(2);
    play(.5f);
    tap("Panel_bottom/Button_march");
    EXPECT_EQ(sentOf<CSTroopGoOutReq>(), marches);
    utils::clearViews();
    play(1);
  }
}

// On a map not touched before, a tap on an empty tile opens no menu, so one is spent before the
// loop.
TEST_F(StarMap, saysWhatComesLater) {
  touch(nothing);  // the first tap
  for (auto* button : {"occupy", "invitetele", "place"}) {
    touch(nothing);
    press(button);
    EXPECT_TRUE(shows("MerchantLock")) << button;
    utils::clearViews();
    play(.5f);
  }
}

TEST_F(StarMap, opensAMonstersDialog) {
  // Aliens have no menu on the map: the tap leads straight to their dialog, and one beside it
  // closes that.
  touch(monster);
  play(.5f);
  ASSERT_TRUE(shows("MonsterInfoLayer"));
  EXPECT_EQ(text("Panel_monster/Panel_show/Text_id"), "Lost Drifters");
  shot("map-monster");
  tap({320, 100});
  EXPECT_FALSE(shows("MonsterInfoLayer"));
}

TEST_F(StarMap, countsARichesAmountDown) {
  touch(point);
  // The mine goes from 72,000 to 62,000 in 100 seconds, 100 a second, and then stops.
  networkManager->receive(SCRMapResDetailResp{
      .stInfo = {.nPos = point.position(), .nResLeft = 72000, .nTimeLeft = 100, .nAllLeft = 62000}});
  play(.1f);
  auto amount = [&] {
    return dynamic_cast<Text*>(findByPath(map->view.map, "menu/Panel_actor_select/Panel_pos_res/res_num"))->text();
  };
  EXPECT_EQ(amount(), "72,000");
  // Twice the time it takes. Counting on without a stop would already give 52,000.
  clock.advance(200);
  play(.1f);
  store._curTime += 200;
  EXPECT_EQ(amount(), "62,000");
}

TEST_F(StarMap, movesTheBaseToFreeTiles) {
  touch(nothing);
  EXPECT_EQ(offered(), "") << "with the first tap";
  touch(nothing);
  press("movecity");
  play(.5f);
  shot("map-move");
  auto& button = dynamic_cast<Widget&>(*findByPath(map->view.map, "move/buttons/Panel_teleport/Button_teleport"));
  // The base would stand partly on the wormhole's tiles.
  EXPECT_TRUE(button.grey);  // a wormhole is in the way
  Vec2 at = map->view.seenAt(mapMath::centreOf({123, 47}));
  director->touchBegan(1, at);
  // From the tile first shown to the one where the base shall go, walked in 20 steps as a finger
  // would.
  Vec2 way = mapMath::centreOf({125, 49}) - mapMath::centreOf({123, 47});
  for (int i = 1; i <= 20; i++) {
    director->touchMoved({{1, at + way * (float(i) / 20)}});
    play(.01f);
  }
  director->touchEnded(1, at + way);
  play(.3f);
  shot("map-moved");
  ASSERT_FALSE(button.grey);
  tap(button);
  ASSERT_EQ(sentOf<CSMoveCityReq>(), 1);
  // The finger's tile was {125, 49}; the base's position is one further in y, which is the last of
  // the tiles it covers.
  EXPECT_EQ(lastSent<CSMoveCityReq>()->nPos, (TilePos{125, 50}.position()));
}

TEST_F(StarMap, movesTheBaseWhereTheServerHasFoundRoom) {
  constexpr TilePos room{125, 50};
  map->region.clear();  // nothing is known yet
  // The second argument is the leader he is moving to. Called this way, the first is the base's
  // position itself, without the step in y that a dragged base has.
  map->baseMove->displayMoveMC({point.x, point.y}, ally);
  auto& button = dynamic_cast<Widget&>(*findByPath(map->view.map, "move/buttons/Panel_teleport/Button_teleport"));
  EXPECT_FALSE(button.grey);
  // With the region known, the mine's tile turns out to be taken and the button goes grey.
  tell();
  play(.1f);
  EXPECT_TRUE(button.grey) << "there is a mine";
  // 35 tiles from the leader is still accepted.
  map->baseMove->displayMoveMC(room, TilePos{room.x + 35, room.y});
  EXPECT_FALSE(button.grey) << "nearer to the leader there is no room";
  map->baseMove->displayMoveMC(room, ally);
  play(.5f);
  tap(button);
  ASSERT_EQ(sentOf<CSMoveCityReq>(), 1);
  EXPECT_EQ(lastSent<CSMoveCityReq>()->nPos, room.position());
}

/// The base often lies in the middle of the minimap, where a finger begins.
TEST_F(StarMap, hasAMinimapThatIsDraggedAlsoByTheBase) {
  tap("Button_starmap");
  play(2);
  Node* base = nullptr;
  // The minimap's view is a child of the top layer without a name used here, so it is found by its
  // type.
  for (auto& part : utils::screens().layer()->children())
    if (auto* view = dynamic_cast<MapView*>(part.get()))
      base = findByPath(view->map, "Panel_mark/starmap_minimap_hint/Panel_Click");
  ASSERT_TRUE(base);
  // Asked anew at each call, as the mark moves with the map.
  auto place = [&] { return base->toWorld(base->size * .5f); };
  Vec2 from = place(), to = from + Vec2{80, 0};
  director->touchBegan(1, from);
  director->touchMoved({{1, to}});
  director->touchCancelled(1);  // else the map flies on
  // The map follows the finger exactly, 80 points for 80.
  EXPECT_EQ(place(), to);
  play(2);
  // Though the finger began on the mark, dragging did not press it; the tap below does.
  ASSERT_EQ(top(), "MiniMapView");
  tap(*base);
  play(1);
  EXPECT_EQ(top(), "ResMapLayer") << "it leads home";
}

TEST_F(StarMap, asksForEachPlaceOnceAndAgainWhenNobodyAnswers) {
  auto asked = [&] { return sentOf<CSLoadRMapReq>(); };
  int before = asked();
  play(5);
  // The place was answered when the test began, so five seconds of looking at it bring no new
  // request.
  EXPECT_EQ(asked(), before);
  map->gotoTile({500, 500});
  play(.5f);
  EXPECT_EQ(asked(), before + 1);
  // x 501 and y 500: the request names a place near the tile, not the tile itself.
  EXPECT_EQ(lastSent<CSLoadRMapReq>()->nPos, 5010500);
  reconnect();  // the answer is lost
  play(4);
  // At least one more, since nothing says how often it asks while no answer comes.
  EXPECT_GE(asked(), before + 2);
}

TEST_F(StarMap, showsABaseThatLeavesAndFreesItsTiles) {
  map->gotoTile(enemy);
  EXPECT_FALSE(map->region.isFree({125, 43}));
  // What is deleted is named by its position, not by the base's own number.
  networkManager->receive(SCRMapDelete{.vMon = {{.nDelID = enemy.position()}}});
  for (int i = 0; i < 4; i++) {
    play(1);
    shot("map-leaves" + std::to_string(i));
  }
  // Four seconds on, the picture is still there and its tiles stay taken; one second later they
  // are free.
  EXPECT_FALSE(map->region.isFree({125, 43})) << "it still fades";
  play(1);
  EXPECT_TRUE(map->region.isFree({125, 43}));
  play(7);
  RMap_Ship base{.nPos = enemy.position(), .nID = 8, .nLevel = 3, .nWaiguan = 3, .nStatus = 10, .sName = "Drifter"};
  networkManager->receive(SCLoadRMapResp{.nDataType = 3, .stInfo = {.vShip = {base}}});
  for (int i = 0; i < 4; i++) {
    play(1.2f);
    shot("map-arrives" + std::to_string(i));
  }
  play(5);
  EXPECT_FALSE(map->region.isFree(enemy));
  // The base carries status 10 in each message since its arrival, yet it reads 0 until type 2
  // brings it as a change.
  for (int news : {0, 1, 2}) {
    networkManager->receive(SCLoadRMapResp{.nDataType = news, .stInfo = {.vShip = {base}}});
    play(.1f);
    shot("map-arrived" + std::to_string(news));
    EXPECT_EQ(map->region.base(enemy.position())->nStatus, news == 2 ? 10 : 0) << "a shield comes with a change";
  }
}

TEST_F(StarMap, tellsTheServerWhenItIsLeftForGood) {
  // A screen laid over the map does not end the visit.
  utils::pushLayer<ResStationLayer>();
  play(.5f);
  EXPECT_EQ(sentOf<CSLeaveRMap>(), 0);
  EXPECT_TRUE(handOver.isInResMap);
  utils::popLayer();
  // Replaces the map instead of covering it. From here on the fixture's pointer must not be used.
  utils::screens().createLayer(std::make_shared<BasicLayer>());
  play(.5f);
  EXPECT_EQ(sentOf<CSLeaveRMap>(), 1);
  EXPECT_FALSE(handOver.isInResMap);
}

/// The tour leads to a mine of which the server has not told yet.
class TourOnTheMap : public StarMap {
protected:
  static constexpr int guide = 12;
  // Far from the region that tell() describes, so the map knows nothing there.
  static constexpr TilePos mine{300, 300};
  TourOnTheMap() {
    GlobalVar->checkGuideFlag = false;
    GlobalVar->guideMapObject[RMAP_ITEM_TYPE_Resource] = mine.position();
    playerData().stBasic.nGuideID2 = guide;
    // Twice, to get past the talk before the step that needs the mine.
    guideManager->nextInDialogue(guide), guideManager->nextInDialogue(guide);
    map->guide->gudieStep();
  }
};
TEST_F(TourOnTheMap, showsThatItWaits) {
  play(3);
  // Something is still waiting after three seconds. The handle is weak, so it runs out when the
  // waiting ends.
  EXPECT_FALSE(handOver.waiting.expired());
  networkManager->receive(SCLoadRMapResp{.nDataType = 1, .stInfo = {.vRes = {{.nPos = mine.position(), .nID = 3}}}});
  play(.2f);
  EXPECT_TRUE(handOver.waiting.expired());
  // The mine's arrival lets the tour go on by itself.
  EXPECT_EQ(guideManager->seqCount(guide), 4);
}
/// He may have rested for longer than the last one was kept.
TEST_F(TourOnTheMap, asksForItsMineAgain) {
  // Drops what the constructor has already asked, so the one counted comes from enter().
  sent.clear();
  map->guide->enter();
  EXPECT_EQ(sentOf<CSNearMapItemReq>(), 1);
}
TEST_F(TourOnTheMap, waitsUnderNoQuestion) {
  play(.5f);
  // Opened before the waiting would show. It must hold back for as long as the player has
  // something to answer.
  utils::createView<MessageBoxView>("The line is broken");
  play(3);
  EXPECT_TRUE(handOver.waiting.expired()) << "it would keep every touch";
}

TEST_F(StarMap, looksOnInAnotherStarZoneAfterABreak) {
  handOver.nowServerID = 2;
  // The login puts him in his own zone, so the map has to ask for the other one again.
  networkManager->receive(SCWeakLoginData{.ver = GlobalVar->Version});
  play(.1f);
  EXPECT_EQ(sentOf<CSEnterServerReq>(), 1);
}

/// The tour looks at them a little later, and the server knows nothing of them.
TEST_F(StarMap, showsTheStagedAliensAsItOpens) {
  constexpr int line = 20;
  GlobalVar->guideTrigerData = std::make_shared<PushGuideKillMos>(PushGuideKillMos{
      .line_Mons = {.nID = line, .nPos1 = enemy.position(), .nPos2 = home.position(), .nAllTime = 900}});
  playerData().stBasic.nGuideID2 = guideConfig::MapGuide1;
  map->guide->enter();
  // The region told here holds no lines, and receiving it must not wipe out the staged one.
  tell();
  EXPECT_TRUE(map->region.lines.contains(line));
}
