/*
 * Plays through the screen of daily missions as a user would, with the test in the place of the
 * server. open() prepares a base, a score and the reward boxes and puts the screen over the city.
 * Then the tests tap widgets, look at what was sent, and hand in the answers through
 * networkManager. Much depends on time, as points fly to the score and finished missions change
 * places, so the lengths passed to play() are part of what is tested.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/dailymission_points.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/task/Screens.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

/// The day's missions over the base.
class Missions : public Client {
protected:
  // The whole score comes from the mission upgrade: 90 points mean 3 of them done. The division
  // drops a remainder, so scores should be multiples of 30. Boxes whose score is reached are
  // ready, and none has been opened yet.
  void open(int score, int baseLevel = 9) {
    store().initPlayerData(fullBase(baseLevel));
    DailyTask day;
    auto& row = *tables::dailymission_dailymission.find(upgrade);
    for (auto& mission : tables::dailymission_dailymission)
      day.taskInfo.vTask.push_back({.nExlID = mission.id, .nMax = mission.ParamNums});
    // Relies on the table listing the missions by id from 1 on without gaps, so that number 8 has
    // the index 7.
    day.taskInfo.vTask[upgrade - 1] = {.nExlID = upgrade, .nCur = score / row.integral, .nMax = 99, .bPlay = 1};
    for (auto& box : tables::dailymission_points)
      day.taskRewardInfo.vRewardState.push_back({.nExlID = box.id, .nState = score >= box.Score});
    taskMgr->initDailyData(day);
    playerData().stDaily.nScore = score;
    utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
    utils::pushLayer<DailyTaskLayer>();
    play(.5f);
    // Forgets what opening the screen sent, so that tests see only messages they caused.
    sent.clear();
  }
  void choose(const std::string& title) {
    auto& list = at<Scroll>("ScrollView_task");
    for (auto& tile : list.inner().children()) {
      if (utils::find<Text>(*tile, "Text_name").text() != title) continue;
      // Calls the handler itself, which also works for a mission that is scrolled out of view.
      static_cast<Widget&>(*tile).onRelease();
      return play(.3f);
    }
    ADD_FAILURE() << title;
  }
  static constexpr int upgrade = 8;  // 30 points each
};

TEST_F(Missions, aScoreFillsTheBarBoxByBox) {
  // Each box has an eighth of the bar, 12.5 percent, however many points lie between two. At 90
  // points two boxes are passed, 25 percent, and 20 of the 50 points to the third, another 5, so
  // the bar shows 30.
  for (auto [score, filled] : {std::pair{0, 0.f}, {90, 25 + 12.5f * 20 / 50}, {180, 50}, {600, 100}}) {
    open(score);
    EXPECT_FLOAT_EQ(at<Bar>("Panel_score/ScrollView_box/Panel_bar/Image_bar").percent, filled) << score;
  }
}

TEST_F(Missions, countTheLastPointsOnceTheyHaveFlown) {
  open(30);
  // Without bPlay the mission is done but its points have not been counted. The screen is closed
  // and opened again to begin with this state.
  taskMgr->_dailyContainers[upgrade] = {.nExlID = upgrade, .nCur = 1, .nMax = 1};
  utils::popLayer();
  utils::pushLayer<DailyTaskLayer>();
  play(.5f);
  EXPECT_EQ(text("Panel_score/Text_score"), "0");
  EXPECT_EQ(at<Bar>("Panel_score/ScrollView_box/Panel_bar/Image_bar").percent, 0);
  play(1);
  // The points have flown by now, and the client asks the server to count them. The score changes
  // only after the answer below.
  ASSERT_TRUE(lastSent<CSPlayDailyMoveReq>());
  networkManager->receive(SCPlayDailyMoveResp{.nExcelId = upgrade, .nOk = 1});
  play(1.2f);
  EXPECT_EQ(text("Panel_score/Text_score"), "30");
  EXPECT_FLOAT_EQ(at<Bar>("Panel_score/ScrollView_box/Panel_bar/Image_bar").percent, 12.5f);
}

TEST_F(Missions, changePlacesUnderNoFingerAndNotOverEachOther) {
  open(0);
  constexpr int hunt = 16;
  networkManager->receive(SCPlayerInfoChange{
      .vItems = {
          {.nType = DAILY_TASK_TASK_NUMS_CHANGE, .nID = hunt, .nChangeTo = taskMgr->_dailyContainers[hunt].nMax}}});
  auto& list = at<Scroll>("ScrollView_task");
  // Taps near the upper end of the list, as y grows upwards, and gives the title of the mission
  // that opens, or nothing if none does.
  auto first = [&] {
    director->tap(list.toWorld({100, list.size.y - 100}));
    play(.01f);
    return at("Panel_info").visible ? text("Panel_info/Panel_info/Panel_title/Text_title") : "";
  };
  play(3.1f);
  // The finished mission is changing places at this moment, so a tap must open nothing, or it
  // would hit whatever happens to pass.
  EXPECT_EQ(first(), "");
  for (int frame = 0; frame < 30; frame++, play(1 / 60.f))
    for (auto& tile : list.inner().children())
      for (auto& other : list.inner().children()) {
        Vec2 apart = tile->pos - other->pos;
        // Two tiles are clear of each other if they are a full width or a full height apart. This
        // is checked on each of 30 frames, half a second of the movement.
        ASSERT_TRUE(tile == other || std::abs(apart.x) >= tile->size.x || std::abs(apart.y) >= tile->size.y) << frame;
      }
  EXPECT_EQ(first(), "KILL MONSTER");
}

TEST_F(Missions, hideNoBoxThatIsReady) {
  open(300);
  // Panel_box#2 holds the first box. It is still ready, so the list may not scroll it out past the
  // left edge even when later boxes are reached.
  EXPECT_GE(at("Panel_score/ScrollView_box/Panel_box#2").toWorld({0, 0}).x,
            at("Panel_score/ScrollView_box").toWorld({0, 0}).x);
}

/// GO lies where the mission was tapped.
TEST_F(Missions, areReadBeforeTheyLeadAway) {
  open(0);
  auto& info = at("Panel_info");
  auto& go = at("Panel_info/Panel_info/Button_goto");
  // The panel is still hidden, but its button already has a place. Both taps go there: the first
  // opens the mission beneath, and the second, .2 seconds later, meets the button and must not
  // lead away yet.
  Vec2 place = go.toWorld(go.size * .5f);
  for (int taps = 2; taps > 0; taps--) {
    director->tap(place);
    play(.2f);
  }
  EXPECT_EQ(top(), "DailyTaskLayer");
  EXPECT_TRUE(info.visible);
  tap(go);
  EXPECT_FALSE(shows("DailyTaskLayer"));
}

TEST_F(Missions, tellHowFarTheyAreByNow) {
  open(0);
  choose("Repair Ships");
  auto before = text("Panel_info/Panel_info/Text_finished");
  auto& [id, mission] = *taskMgr->_dailyContainers.find(9);
  networkManager->receive(
      SCPlayerInfoChange{.vItems = {{.nType = DAILY_TASK_TASK_NUMS_CHANGE, .nID = id, .nChangeTo = mission.nMax}}});
  // The panel stays open while the message arrives, so it has to renew its text by itself.
  EXPECT_NE(text("Panel_info/Panel_info/Text_finished"), before);
}

TEST_F(Missions, opensABoxThatIsReady) {
  open(30);
  // Panel_box#3 is the second box, which 30 points do not reach. It opens for a look, but its
  // button cannot be pressed.
  tap("Panel_score/ScrollView_box/Panel_box#3/FileNode_box");
  ASSERT_EQ(top(), "RewardBoxLayer");
  EXPECT_FALSE(at("Panel_reward/Button_reward").touchable);
  utils::clearViews();
  play(.1f);
  tap("Panel_score/ScrollView_box/Panel_box#2/FileNode_box");
  tap("Panel_reward/Button_reward");
  ASSERT_TRUE(lastSent<CSDailyTaskRewardReq>());
  EXPECT_EQ(lastSent<CSDailyTaskRewardReq>()->nExcelId, 1);
}

TEST_F(Missions, leaveNothingToClaimFromYesterday) {
  open(30);
  tap("Panel_score/ScrollView_box/Panel_box#2/FileNode_box");
  EXPECT_TRUE(at("Panel_reward/Button_reward").touchable);
  // Without nChangeTo the state falls to 0 while the dialog is open, so its button has to be
  // disabled at once.
  networkManager->receive(SCPlayerInfoChange{.vItems = {{.nType = DAILY_TASK_REWARD_STATE_CHANGE, .nID = 1}}});
  play(.1f);
  EXPECT_FALSE(at("Panel_reward/Button_reward").touchable);

  utils::clearViews();
  taskMgr->_dailyContainers[upgrade] = {.nExlID = upgrade, .nCur = 1, .nMax = 1};
  utils::popLayer();
  utils::pushLayer<DailyTaskLayer>();
  play(.5f);
  // The reset arrives after half a second, before the points have landed. Without it the request
  // to count them would follow within the next second.
  networkManager->receive(SCPlayerInfoChange{.vItems = {{.nType = DAILY_TASK_TASK_NUMS_CHANGE, .nID = upgrade}}});
  play(2);
  EXPECT_EQ(sentOf<CSPlayDailyMoveReq>(), 0) << "of points that were under way at midnight";
}

TEST_F(Missions, leadToWhereTheyAreDone) {
  open(0);
  // The base opens at level 9, one too low, so a notice appears instead of the mission's panel.
  choose("Gather Gas");  // for bases from level 10
  EXPECT_EQ(top(), "NoticeLayer");
  utils::clearViews();
  choose("Alliance Trade");
  EXPECT_FALSE(at("Panel_info/Panel_info/Button_goto").touchable);
  EXPECT_EQ(text("Panel_info/Panel_info/Text_onfoot"), "Join an Alliance first.");
  shot("daily5");
  choose("Use Resource Items");
  tap("Panel_info/Panel_info/Button_goto");
  EXPECT_EQ(top(), "PackageLayer");
  utils::clearViews();
  // The city is on top again, so following the mission closed the list of missions instead of
  // leaving it below.
  EXPECT_EQ(top(), "MainCityLayer");
}

TEST_F(Client, aSiegeIsBegunOnce) {
  store().initPlayerData(fullBase());
  // Both answers are tried, each on a screen opened anew: the button appears only if no siege has
  // been opened yet.
  for (int opened : {0, 1}) {
    utils::pushLayer<ActivityCenterLayer>();
    networkManager->receive(SCGetGActivtyInfoResp{.gactivtyInfo = {{{.nExcelId = 1, .nState = 1}}}});
    play(.5f);
    tap("Panel_activity/ScrollView/Panel_act1");
    EXPECT_FALSE(at("Panel_bg/Panel_aliensiege/Button_begin").visible) << "nobody knows yet";
    networkManager->receive(SCAliensInvadeInfoResp{.nOpened = opened});
    EXPECT_EQ(at("Panel_bg/Panel_aliensiege/Button_begin").visible, !opened);
    utils::clearViews();
    utils::popLayer();
  }
}
