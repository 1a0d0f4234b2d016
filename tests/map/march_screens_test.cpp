// Everything about fleets that needs no star map: their dispatch, the player's own, those on their way to him.
#include "gen/protocol/battle.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/tables/map_resource_data.h"
#include "gen/tables/ship_ship.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/HandOver.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Format.h"
#include "src/framework/GlobalTools.h"
#include "tests/Base.h"

// Plays the part of server and player at once for the fleet screens: a test feeds messages in
// through networkManager->receive, touches what the screen shows, and reads back its texts and the
// last request sent. The constructor gives the player two ship types and a limit below their sum,
// so that choosing a fleet means leaving ships behind. prepare() opens the dispatch screen and
// catches the fleet it hands over in marched, while chosen() reads the counts in its rows. Screens
// react during play(), so most checks come after one.
class Marches : public Base {
protected:
  static constexpr int sparrowhawk = 90000001, pike = 90000002;
  Marches() {
    auto& basic = playerData().stBasic;
    // Below the 900 + 300 = 1,200 ships he owns, so the full choice is 300 pikes and 700
    // sparrowhawks. Many expected counts below rest on these three numbers.
    basic.nFMUnitLimit = 1000;
    basic.nTroopOutNum = 2;
    basic.nTili = 20;
    basic.strName = "Vega";
    store.fleets->nForceData = {{sparrowhawk, {.nExlID = sparrowhawk, .nAlive = 900}},
                                {pike, {.nExlID = pike, .nAlive = 300}}};
    handOver.isInResMap = true;  // a march that begins opens it
    play(.1f);                   // the server's clock
  }
  using Fleet = std::map<int, int>;
  // The last arguments go on to the screen as they are: the target's tile, then the room left at a
  // rally, then a campaign's planet. marched is emptied first, so a fleet from an earlier order
  // cannot pass for this one's.
  template <class... A>
  void prepare(March kind, int position, A... rest) {
    marched.reset();
    utils::createView1<BattlePrepareLayer>(SendFleet(&always,
                                                     [this](int, const Formation& fleet, bool) {
                                                       // Set before the ships are copied, so an order with
                                                       // an empty fleet would still differ from no order at
                                                       // all.
                                                       marched.emplace();
                                                       for (auto& part : fleet.vTroop)
                                                         (*marched)[part.nExlID] = part.nCount;
                                                     }),
                                           position, kind, rest...);
    play(.2f);
  }
  // Both amounts get the same value, so the field does not shrink as time passes. The position
  // stays unset; a test that looks the tile up must add it.
  static MapTile point(int type, double left) {
    return {.resType = MapTile::Kind::resource,
            .resPng = type,
            .detail = MapTile::Detail{.resCount = left, .nAllLeft = left}};
  }
  // Top row first, which in these tests is the pikes and then the sparrowhawks. A type with no
  // ship at home has no row, so the number of strings counts too.
  std::vector<std::string> chosen() {
    std::vector<std::string> counts;
    for (auto& row : at<Scroll>("ScrollView_fleet").inner().children())
      counts.push_back(dynamic_cast<Text&>(*findByPath(*row, "Panel_input/TextField_num")).text());
    return counts;
  }
  // Calls the slider's handler itself instead of dragging it. The percentage is of the ships at
  // home, 0 to 100, and the second row of the same name is reached as "Panel_fleet#2".
  void slide(const std::string& row, float percent) {
    at<Slider>("ScrollView_fleet/" + row + "/Slider_useitem").onChange(percent);
    play(.1f);
  }
  void add(Troop troop) { networkManager->receive(SCPushAddTroop{.stTroop = std::move(troop)}); }
  // Owner of the callbacks the tests hand to screens; as a member it lives as long as the test
  // does.
  Owner always;
  // Empty until the dispatch screen gives its order, so EXPECT_FALSE(marched) means that the
  // button did nothing.
  std::optional<Fleet> marched;
};
using Counts = std::vector<std::string>;

// Pikes come first and sparrowhawks fill up to the limit, unless the target needs less. A field is
// matched by cargo and a rally by its room, but an empty field gives no measure and gets the full
// fleet.
TEST_F(Marches, opensWithTheFleetThatSuitsTheTarget) {
  struct Case {
    const char* what;
    March kind;
    MapTile tile;
    // Room left at the rally. 0 sets no bound of its own, as the cases with 1,000 ships show, and
    // -1 below means that there is no room.
    int most;
    Counts counts;
  };
  // At least 1, since the next line divides by it.
  auto cargo = [](int ship) { return std::max(1, tables::ship_ship.find(ship)->ResWeight); };
  // Rounded up, so that the last units find a ship too: with a cargo of 7, (300 + 6) / 7 is 43
  // ships, while 42 would carry 294.
  auto few = std::to_string((300 + cargo(pike) - 1) / cargo(pike));
  for (auto& c : std::vector<Case>{
           {"aliens", March::battle, {.resType = MapTile::Kind::monster}, 0, {"300", "700"}},
           {"a wormhole", March::gather, {.resType = MapTile::Kind::wormhole}, 0, {"300", "700"}},
           {"a field that fills few ships", March::gather, point(GAME_RESOURCE_TYPE_CRYSTAL, 300), 0, {few, "0"}},
           {"an empty field", March::gather, point(GAME_RESOURCE_TYPE_CRYSTAL, 0), 0, {"300", "700"}},
           {"a rally with little room", March::mass, {}, 50, {"50", "0"}}}) {
    SCOPED_TRACE(c.what);
    prepare(c.kind, 1230050, c.tile, c.most);
    EXPECT_EQ(chosen(), c.counts);
    // Leaves one dispatch screen for chosen() to read in the next round.
    utils::clearViews();
  }
  // With no room the screen shows its message in place of the controls below.
  prepare(March::mass, 0, MapTile(), -1);
  picture("dispatch-nobody");
  EXPECT_TRUE(at("Text_notroop").visible);
  EXPECT_FALSE(at("Panel_bottom").visible);
}

TEST_F(Marches, takesNoMoreThanFits) {
  prepare(March::battle, 1230050, MapTile{.resType = MapTile::Kind::monster});
  // The screen opens with 300 and 700. Emptying the first row makes room for all 900 of the
  // second.
  slide("Panel_fleet", 0);
  slide("Panel_fleet#2", 100);
  EXPECT_EQ(chosen(), (Counts{"0", "900"}));
  // He has 300 of them, but 1,000 - 900 leaves room for 100.
  slide("Panel_fleet", 100);
  EXPECT_EQ(chosen(), (Counts{"100", "900"}));
  // This frees one place, yet the other type cannot take it: its 900 are all there are. The total
  // therefore stays at 999.
  tap("ScrollView_fleet/Panel_fleet/Button_-");
  tap("ScrollView_fleet/Panel_fleet#2/Button_+");
  EXPECT_EQ(chosen(), (Counts{"99", "900"}));
  EXPECT_EQ(text("Panel_view/Panel_total/Text_num"), "999/1,000");
  // The first press chooses a fleet, because 999 is not yet a full one; the second takes it back.
  tap("Panel_bottom/Button_quickselect");
  tap("Panel_bottom/Button_quickselect");  // again: nobody
  EXPECT_EQ(chosen(), (Counts{"0", "0"}));
  tap("Panel_bottom/Button_march");
  EXPECT_FALSE(marched);
}

// Seven types are at hand and the limit on types is six, whatever room the limit on ships still
// leaves.
TEST_F(Marches, aCampaignTakesSixTypes) {
  int types = 0;
  // Types without speed cannot march and are passed over. The comma keeps the counting under the
  // same condition as the adding, so it stops after seven.
  for (auto& ship : tables::ship_ship)
    if (types < 7 && ship.MoveSpeed > 0)
      store.fleets->nForceData[ship.id] = {.nExlID = ship.id, .nAlive = 100}, types++;
  store.fleets->nForceData[sparrowhawk].nAlive = 800;  // most of the fleet, but the smallest ships
  constexpr int planet = 110104;                       // it costs 10 energy
  prepare(March::other, 0, MapTile(), 0, planet);
  EXPECT_EQ(chosen().back(), "0");
  // The seventh type was left at 0 by the screen's own choice, and moving its slider by hand
  // changes nothing either.
  slide("Panel_fleet#7", 5);
  EXPECT_EQ(chosen().back(), "0");
  EXPECT_EQ(top(), "NoticeLayer") << "he is told why";
  picture("dispatch-campaign");
  tap("Panel_bottom/Button_march");
  ASSERT_TRUE(marched);
  EXPECT_EQ(marched->size(), 6u);
  // The screen is still open after this order, so the second press must be told apart from the
  // first.
  marched.reset();
  // One less than the planet costs. The message also has to reach the open screen, whose shown
  // energy is checked before the button.
  change({{PlayInfoChange_TILI, 9}});
  EXPECT_EQ(text("Panel_view/Panel_enegrycost/Text_owned"), "9");
  tap("Panel_bottom/Button_march");
  EXPECT_FALSE(marched);  // tired
  EXPECT_EQ(top(), "NoticeLayer");
}

// A fleet that sets out opens the map if the screen that gave the order is still there. Once the
// player has gone back from it, the news must not pull him away.
TEST_F(Marches, opensTheMapOnlyWhereItWasOrdered) {
  // The constructor says that he is on the map, where there would be nothing to open.
  handOver.isInResMap = false;
  for (bool left : {false, true}) {
    utils::pushLayer<CommanderLayer>();
    reconnect();
    networkManager->send2Socket(CSDetectReq{.nTargetPos = 1230050});
    if (left) utils::popLayer();
    // Read after the possible step back, so it names the screen he is on when the fleet starts.
    auto before = top();
    add({.nID = 1, .nState = TROOP_STATE_MOVE, .nAllTime = 20});
    EXPECT_EQ(top(), left ? before : "LoadingLayer");
    // Answers this round's request before the next round sends its own.
    networkManager->receive(SCDetectResp{.nOK = 1});
    while (utils::screens().pushed()) utils::popLayer();
  }
}

// The time needs the distance, which the server must be asked for, so the button shows none until
// the answer is there.
TEST_F(Marches, tellsTheTimeOnceItIsKnown) {
  prepare(March::battle, 1230050, MapTile{.resType = MapTile::Kind::monster});
  ASSERT_TRUE(lastSent<CSForecastMoveNeedTimeReq>());
  EXPECT_FALSE(at("Panel_bottom/Button_march/Text_timeleft").visible);
  // A fleet is as slow as its slowest ship.
  int slowest = std::min(tables::ship_ship.find(sparrowhawk)->MoveSpeed, tables::ship_ship.find(pike)->MoveSpeed);
  // Chosen so that the way takes 60 seconds at any speed: 60 times the speed, divided by the
  // speed. The text shows 69, so the fight adds 9.
  networkManager->receive(SCForecastMoveNeedTimeResp{.nOK = 1, .nDistance = 60 * slowest});
  EXPECT_EQ(text("Panel_bottom/Button_march/Text_timeleft"), "00:01:09") << "with the fight";
  picture("dispatch");
  tap("Panel_bottom/Button_march");
  // The fleet handed over is the one the screen opened with, untouched. An empty marched would
  // compare unequal and fail here as well.
  EXPECT_EQ(marched, (Fleet{{pike, 300}, {sparrowhawk, 700}}));
  EXPECT_FALSE(shows("BattlePrepareLayer"));
}

// The numbers alive include ships that are under way, so the screen takes those off: 900 - 900
// leaves no sparrowhawk and no row for them, 300 - 100 leaves 200 pikes.
TEST_F(Marches, knowsTheShipsThatComeHomeMeanwhile) {
  add({.nID = 5, .nState = TROOP_STATE_BACK, .nAllTime = 100, .stFM = {.vTroop = {{sparrowhawk, 900}, {pike, 100}}}});
  prepare(March::battle, 1230050, MapTile{.resType = MapTile::Kind::monster});
  EXPECT_EQ(chosen(), (Counts{"200"}));
  slide("Panel_fleet", 10);
  // The server reports a fleet's return by deleting it; its ships then count as being at home.
  auto comesHome = [](int troop) {
    networkManager->receive(SCPlayerInfoChange{.vTroop = {{.nID = troop, .nType = TROOP_CHANGE_DEL}}});
  };
  comesHome(5);
  EXPECT_EQ(chosen(), (Counts{"300", "700"}));  // a new type: the fleet is chosen anew
  // 10 percent of 300 pikes is 30, more than the 20 that will be left.
  slide("Panel_fleet", 10);
  // Without ships, so its return changes no count itself and merely makes the screen look again.
  // The lower number of pikes comes from the next line.
  add({.nID = 6, .nState = TROOP_STATE_BACK, .nAllTime = 100});
  store.fleets->nForceData[pike].nAlive = 20;
  comesHome(6);
  EXPECT_EQ(chosen(), (Counts{"20", "700"}));  // what the player chose stays as far as it can
}

// The screens know a fleet by its own number, 5, and by that of its line, 6. The requests must
// carry the line's, and the two differ so that a mix-up shows.
TEST_F(Marches, speedsUpAndRecallsWhatIsOnItsWay) {
  MarchLine line{.troop = 5, .line = 6};
  auto begin = [&] {
    add({.nID = 5, .nState = TROOP_STATE_MOVE, .nAllTime = 100, .stFM = {.vTroop = {{pike, 1}}}, .nLineID = 6});
  };
  // A fleet already on its way home can be neither recalled nor hurried by these screens, so both
  // must close at this news.
  auto turn = [] {
    networkManager->receive(
        SCPlayerInfoChange{.vTroop = {{.nID = 5, .nType = TROOP_CHANGE_STATE, .nChangeTo = TROOP_STATE_BACK}}});
  };
  begin();
  utils::createView1<BattleRecallLayer>(line);
  play(.2f);
  picture("recall");
  tap("ScrollView_shop/Panel_shelf/Button_buy");
  ASSERT_TRUE(lastSent<CSTroopCallBackReq>());
  EXPECT_EQ(lastSent<CSTroopCallBackReq>()->nID, 6);
  EXPECT_EQ(lastSent<CSTroopCallBackReq>()->nType, 1);
  EXPECT_FALSE(shows("BattleRecallLayer"));

  utils::createView1<BattleSpeedUpLayer>(line);
  play(.2f);
  picture("speed-up");
  tap("ScrollView_shop/Panel_shelf#2/Button_buy");
  ASSERT_TRUE(lastSent<CSTroopSpeedToolReq>());
  EXPECT_EQ(lastSent<CSTroopSpeedToolReq>()->nLineID, 6);
  EXPECT_EQ(lastSent<CSTroopSpeedToolReq>()->nExlID, 11902);

  // Both are opened at once, to see that one message closes the two of them.
  utils::createView1<BattleSpeedUpLayer>(line);
  utils::createView1<BattleRecallLayer>(line);
  turn();
  play(.2f);
  EXPECT_FALSE(shows("BattleSpeedUpLayer") || shows("BattleRecallLayer"));
}

/// Also when the computer has slept while the player was choosing.
TEST_F(Marches, exploresNoWormholeForLongerThanItLasts) {
  constexpr int place = 1230049;
  utils::createView<YiJiInfoView>(MapTile{.resType = MapTile::Kind::wormhole, .nPos = place},
                                  Callback<int>(&always, [](int) {}));
  // The screen runs for a moment without knowing the time left, before the answer brings it.
  play(.2f);
  networkManager->receive(SCRMapResDetailResp{.stInfo = {.nPos = place, .nYijiLeft = 4000}});  // it comes late
  // Looks a choice up by the end of its button's name.
  auto offers = [this](const std::string& time) {
    return at("Panel_instruction/Panel_info/Image_bottom/Button_" + time).visible;
  };
  play(.2f);
  EXPECT_TRUE(offers("easy") && offers("normal") && !offers("hard"));
  // The clock jumps with no frame in between, so the screen has to work from the time and not from
  // counted frames. About 3,000 seconds are left, enough for easy but no longer for normal.
  clock.sleep(1000);
  play(.2f);
  EXPECT_TRUE(offers("easy") && !offers("normal"));
  // Some 500 seconds are left now, too few for easy, and the text takes the place of the buttons.
  clock.sleep(2500);
  play(.2f);
  EXPECT_FALSE(offers("easy"));
  EXPECT_TRUE(at("Panel_instruction/Panel_info/Image_bottom/Text_tooLate").visible);
  // This uses up the 4,000 seconds: 1,000 + 2,500 + 500. The wormhole is gone, and its screen with
  // it.
  clock.sleep(500);
  play(.2f);
  EXPECT_FALSE(shows("YiJiInfoView"));
}

TEST_F(Marches, showsWhoIsOnHisWay) {
  // An attack on the player, whose own number is 7. Positions hold x times 10,000 plus y, so
  // 1200047 is shown as X: 120 Y: 47.
  auto attack = [&](int id, int seconds, std::vector<SAttUint> ships = {}) {
    BattleIngItem item{._id = id, .nStartTime = int(store._curTime), .nEndTime = int(store._curTime) + seconds};
    item.stAttk = {
        .pid = 8, .nBasePos = 1200047, .strName = "Ironclaw " + std::to_string(id), .nLevel = 9, .nIconID = 2};
    item.stDef.pid = 7;
    if (!ships.empty()) item.vAttInfo = {{.stShipInfo = {.vAttInfo = ships}}};
    return item;
  };
  utils::pushLayer<BeAttackingListLayer>();
  EXPECT_TRUE(at("Panel_list/Text_none").visible);
  networkManager->receive(SCBatIngListResp{
      .stInfo = {.vBattle = {attack(1, 300), attack(2, 60, {{500, sparrowhawk}, {40, pike}, {7, 1}})}}});
  play(.2f);
  // The rows' name ends with a space, which belongs to the path; "#2" picks the second of them.
  // They stand in the order they came, so the attack that arrives sooner is still second.
  std::string second = "Panel_list/ScrollView_list/Panel_attackinfo #2",
              last = "Panel_list/ScrollView_list/Panel_attackinfo #3";
  EXPECT_EQ(text(second + "/Text_playerid"), "Ironclaw 2");
  // Just the beginning is compared, as the rest of the line holds a time that runs.
  EXPECT_EQ(text(second + "/Panel_normalatt/Text_timeleft").find("Fleets will"), 0u);
  auto atPoint = attack(4, 30);
  // A target away from his base, so the line names the place where his fleet stands.
  atPoint.stDef.nBasePos = 1250047;
  networkManager->receive(SCBatIngListResp{.stInfo = {.vBattle = {atPoint}}});
  play(.2f);
  picture("attacks");
  EXPECT_EQ(text(last + "/Panel_normalatt/Text_timeleft").find("They attack your fleet at X: 125 Y: 47 in "), 0u);
  networkManager->receive(SCPlayerInfoChange{.vItems = {{BattleIngInfo_DEL, 4, 0}}});
  play(.2f);
  tap(second);
  picture("attack-ships");
  EXPECT_EQ(text("Panel_details/Panel_title/Text_location"), "X: 120 Y: 47");
  // 500 + 40. The 7 ships of type 1 are not counted.
  EXPECT_EQ(text("Panel_details/Image_titlebg/Text_num"), "540");
  // The details belong to this attack, so the screen must fall back to the list.
  networkManager->receive(SCPlayerInfoChange{.vItems = {{BattleIngInfo_DEL, 2, 0}}});
  play(.2f);
  EXPECT_TRUE(at("Panel_list").visible);  // it has ended while its ships were shown
  EXPECT_EQ(text("Panel_list/ScrollView_list/Panel_attackinfo /Text_playerid"), "Ironclaw 1");

  int now = int(store._curTime);
  BattleIngRallyItem rally{._id = 3, .nStartTime = now, .nEndTime = now + 30};
  rally.stAttk = {.nLeaderPid = 9, .nPos = 1200049, .strName = "Redhand", .nCurShipNum = 700};
  rally.stAttk.vUnit = {{.nTpID = 1, .nIconID = 3, .nPid = 9}};
  // He is one of the defenders here, which makes the rally one against him.
  rally.stDef.vUnit = {{.nPid = 7}};
  networkManager->receive(SCBatIngListResp{.stInfo = {.vRally = {rally}}});
  play(.2f);
  EXPECT_EQ(text(second + "/Text_playerid"), "Redhand");
  EXPECT_EQ(text(second + "/Panel_normalatt/Text_timeleft").find("Rallying: "), 0u);
  tap(second);
  picture("attack-rally");
  EXPECT_EQ(text("Panel_details/Panel_title/Text_location"), "X: 120 Y: 49");
  // The members bring no ship list, so the total is the rally's own number.
  EXPECT_EQ(text("Panel_details/Image_titlebg/Text_num"), "700");  // of which types no radar tells

  rally.nState = RALLYSTATE_GOOUT, rally.stDef.nPos = 1250047;  // he stands by an ally there
  // The reset and the new list come with no play between them. The open details must find the
  // rally again by its number instead of closing.
  networkManager->receive(SCBatIngListResp{.bReset = 1});       // somebody has joined the alliance: all are told anew
  networkManager->receive(SCBatIngListResp{.stInfo = {.vRally = {rally}}});
  play(.2f);
  EXPECT_TRUE(at("Panel_details").visible);
  EXPECT_EQ(text("Panel_details/Panel_title/Panel_normalatt/Text_timeleft").find("They attack your fleet at"), 0u);
}

// 0 of 2 fleets are out, and the first section holds both types together: 900 + 300.
TEST_F(Marches, showsAllForcesAsTheyAre) {
  utils::pushLayer<FleetInfoLayer>();
  play(.2f);
  EXPECT_EQ(text("Panel_details/Panel_fleetinfo/Panel_march/Text_num"), "0/2");
  EXPECT_EQ(text("Panel_details/ScrollView_details/Panel_section/Text_num"), "1,200");
  EXPECT_TRUE(at("Panel_details/ScrollView_details/Panel_infodetail").visible);  // where most are is open
  picture("forces");
  play(.6f);
  auto& head = at("Panel_details/ScrollView_details/Panel_section#2");
  // Taken once, before the list moves. Both taps hit the same spot on the screen, whatever the
  // first one has shifted there.
  Vec2 finger = head.toWorld(head.size * .5f);
  for (int taps = 0; taps < 2; taps++) {
    director->tap(finger);
    play(.2f);
    EXPECT_FALSE(at("Panel_details/ScrollView_details/Panel_infodetail").visible);
  }
}

TEST_F(Marches, leadsThroughARally) {
  auto& basic = playerData().stBasic;
  basic.nGangID = 3;
  int now = int(store._curTime);
  // The state decides whether a member's fleet can still be hurried: it is under way for 60
  // seconds or has arrived.
  auto unit = [&](int id, int pid, int state) {
    return RallyIngUnit{.nTpID = id,
                        .nPid = pid,
                        .strName = "Member " + std::to_string(pid),
                        .stShipInfo = {.vAttInfo = {{20, pike}}},
                        .state = state,
                        .nMoveStartTime = now,
                        .nMoveEndTime = now + 60};
  };
  BattleIngRallyItem rally{._id = 9, .nStartTime = now, .nEndTime = now + 300};
  rally.stAttk = {
      .nLeaderPid = 7, .strName = "Vega", .nCurShipNum = 40, .nMaxShipNum = 100, .nMaxCnt = 7, .nGangID = 3};
  rally.stAttk.vUnit = {unit(1, 7, RALLYSTATE_DONE), unit(2, 8, RALLYSTATE_MOVEING)};
  rally.stDef = {.nPos = 1200047, .strName = "Ironclaw"};
  networkManager->receive(SCBatIngListResp{.stInfo = {.vRally = {rally}}});
  // Counts rows by their bare name, which the rows of one kind share.
  auto places = [&](const std::string& name) {
    return std::ranges::count_if(at<Scroll>("ScrollView_member").inner().children(),
                                 [&](auto& row) { return row->name == name; });
  };
  utils::createView1<MassDetailLayer>(9);
  play(.2f);
  EXPECT_EQ(places("Panel_member"), 2);
  // 7 places less the 2 members.
  EXPECT_EQ(places("Panel_empty"), 5);  // the alliance has researched some of them
  EXPECT_EQ(places("Panel_locked"), 1);
  EXPECT_EQ(places("Panel_action"), 1);  // the leader's own fleet stays
  tap("ScrollView_member/Panel_member#2");
  picture("rally");
  networkManager->receive(SCBatIngListResp{.bReset = 1});  // all are told anew
  networkManager->receive(SCBatIngListResp{.stInfo = {.vRally = {rally}}});
  play(.2f);
  // The reset above must leave the member's actions usable. A member's fleet is hurried through
  // the rally's number and its own within it, not through a line.
  tap("ScrollView_member/Panel_action/Button_speedup");
  play(.5f);
  tap("ScrollView_shop/Panel_shelf/Button_buy");
  ASSERT_TRUE(lastSent<CSTroopSpeedToolReq>());
  EXPECT_EQ(lastSent<CSTroopSpeedToolReq>()->nRallyID, 9);
  EXPECT_EQ(lastSent<CSTroopSpeedToolReq>()->nTpID, 2);
  play(.5f);
  // Once the rally sets out nobody can join, hurry to it or disband it, so those rows and the
  // button go.
  networkManager->receive(SCPlayerInfoChange{.vItems = {{RallyChange_State, 9, RALLYSTATE_GOOUT}}});
  play(.2f);
  EXPECT_EQ(places("Panel_empty") + places("Panel_locked") + places("Panel_action"), 0);
  EXPECT_FALSE(at("Panel_bottom/Button_disband").visible);
  networkManager->receive(SCPlayerInfoChange{.vItems = {{BattleRallyInfo_DEL, 9, 0}}});
  play(.2f);
  EXPECT_FALSE(shows("MassDetailLayer"));

  // The same number is used again for a rally led by somebody else, where the player is not yet a
  // member and can take an empty place.
  rally.stAttk.nLeaderPid = 8, rally.stAttk.nPos = 1200050;  // now an ally's
  rally.stAttk.vUnit = {unit(2, 8, RALLYSTATE_DONE)};
  networkManager->receive(SCBatIngListResp{.stInfo = {.vRally = {rally}}});
  // Puts him under a shield, which joining an attack would end; he must agree before he gets to
  // choose ships.
  basic.nShipStatus = 10;
  utils::createView1<MassDetailLayer>(9);
  play(.2f);
  tap("ScrollView_member/Panel_empty/Text_join");
  ASSERT_TRUE(shows("CommonConfirmView")) << "his shield would fall";
  tap("Panel_buy_confirm/Button_confirm");
  ASSERT_TRUE(shows("BattlePrepareLayer"));
  // The rally ends while he chooses. The dispatch screen stays and still sends the request.
  networkManager->receive(SCPlayerInfoChange{.vItems = {{BattleRallyInfo_DEL, 9, 0}}});  // the server will say so
  play(.2f);
  tap("Panel_bottom/Button_march");
  EXPECT_EQ(lastSent<CSRallyAddUnitReq>()->nRallyID, 9);
}

TEST_F(Marches, cannotDisbandARallyAgainstHim) {
  BattleIngRallyItem rally{._id = 9, .nEndTime = int(store._curTime) + 300};
  // Both sides have places, so the screen could mistake one for the other. He leads the defenders,
  // and disbanding belongs to the attackers' leader.
  rally.stAttk.nMaxCnt = rally.stDef.nMaxCnt = 4;
  rally.stDef.nLeaderPid = 7;
  networkManager->receive(SCBatIngListResp{.stInfo = {.vRally = {rally}}});
  utils::createView1<MassDetailLayer>(9);
  play(.2f);
  EXPECT_FALSE(at("Panel_bottom/Button_disband").visible);
  EXPECT_FALSE(at("Panel_target/Text_coord").visible) << "nobody knows where it comes from";
}

/// A server of another version may say anything.
TEST_F(Marches, bearsNumbersBeyondAllBounds) {
  // One zone has a number below zero, and the world map must open all the same.
  networkManager->receive(SCServerListResp{.stList = {.vItem = {{.ID = 1}, {.ID = -1}}}});
  utils::createView<WorldMapLayer>();
  play(.2f);
  EXPECT_TRUE(shows("WorldMapLayer"));
  playerData().stBasic.nGangID = 3;
  // Taken at its word, this would build 20,000 rows; the screen has to stop far earlier.
  BattleIngRallyItem rally{._id = 9, .stAttk = {.nMaxCnt = 20000, .nGangID = 3}};
  networkManager->receive(SCBatIngListResp{.stInfo = {.vRally = {rally}}});
  utils::createView1<MassDetailLayer>(9);
  play(.2f);
  EXPECT_LT(at<Scroll>("ScrollView_member").inner().children().size(), 110u);
}

TEST_F(Marches, showsAFleetAtWork) {
  add({.nID = 5,
       .nState = TROOP_STATE_MINE,
       .nAllTime = 100,
       .nTargetPos = 1230050,
       .stFM = {.vTroop = {{pike, 300}, {sparrowhawk, 40}}}});
  // Two more fleets name the same target but are on their way back. Their numbers lie on both
  // sides of 5, so taking the first or the last match would fail.
  for (int id : {4, 6}) add({.nID = id, .nState = TROOP_STATE_BACK, .nTargetPos = 1230050});
  EXPECT_EQ(store.fleets->findTroopByPos(1230050), 5);
  auto tile = point(GAME_RESOURCE_TYPE_CRYSTAL, 500);
  tile.nPos = 1230050;
  tile.localData = tables::map_resource_data.begin()->id;
  // 1,500 now and 500 in the end, over 100 seconds, makes 10 a second. After 10 seconds that is
  // 100, plus the 10 already mined: 110. The tolerance covers about a second more or less.
  tile.detail->resCount = 1500, tile.detail->timeLeft = 100, tile.detail->nResMined = 10;
  utils::createView<TroopInfoResLayer>(tile, 5);
  play(10);
  picture("gathering");
  EXPECT_NEAR(std::stoi(text("Panel_instruction/Panel_info/Panel_gather/Text_resource_gathered_0")), 110, 12);
  networkManager->receive(
      SCPlayerInfoChange{.vTroop = {{.nID = 5, .nType = TROOP_CHANGE_STATE, .nChangeTo = TROOP_STATE_BACK}}});
  play(.3f);
  EXPECT_FALSE(shows("TroopInfoResLayer"));
}

TEST_F(Marches, tellsWhyNothingHappens) {
  // Counted instead of flagged, so that a confirmation given twice would show.
  int confirmed = 0;
  utils::createView<MarchnumLayer>("Your Marching Armies are full.\nMaximum: 2!",
                                   Callback<>(&always, [&confirmed] { confirmed++; }), "Go to the Academy",
                                   "Get extra Marching Armies by Researching certain technology in the Academy.");
  play(.3f);
  picture("slots-full");
  tap("Panel_dialog/Button_confirm");
  EXPECT_EQ(confirmed, 1);
  EXPECT_FALSE(shows("MarchnumLayer"));
  utils::createView<MassChoiceTimeLayer>(1200047);
  play(.3f);
  tap("Panel_dialog/Image_30min");
  picture("rally-time");
  // The dispatch screen opens on top, and the request goes out with its march button, carrying the
  // time chosen here.
  tap("Panel_dialog/Button_ok");
  tap("Panel_bottom/Button_march");
  ASSERT_TRUE(lastSent<CSRallyReq>());
  EXPECT_EQ(lastSent<CSRallyReq>()->nMinuteType, 3);
  EXPECT_EQ(lastSent<CSRallyReq>()->nTargetPos, 1200047);
  EXPECT_TRUE(shows("MassChoiceTimeLayer"));  // a refusal leaves it
}

TEST_F(Marches, callsAFleetOutOfAWormhole) {
  add({.nID = 5, .nState = TROOP_STATE_MINE, .nAllTime = 100, .nCurTime = 40, .stFM = {.vTroop = {{pike, 300}}}});
  utils::createView<TroopInfoLayer>(5);
  picture("own-fleet");
  utils::createView<WormholeExploreLayer>(5);
  play(.3f);
  picture("wormhole");
  tap("Panel_dialog/Button_recall");
  ASSERT_TRUE(lastSent<CSTroopCallBackReq>());
  // This recall has type 0, unlike the one bought in the shop, which sends 1.
  EXPECT_EQ(lastSent<CSTroopCallBackReq>()->nType, 0);
  utils::createView<WormholeExploreLayer>(5);
  // The time spent goes from 40 to the whole 100, so the exploration is over and the screen closes
  // without a touch.
  networkManager->receive(SCPlayerInfoChange{.vTroop = {{5, TROOP_CHANGE_CurTime, 0, 100}}});
  play(1);
  EXPECT_FALSE(shows("WormholeExploreLayer"));
}
