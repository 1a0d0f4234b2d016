/*
 * Puts the academy and its technologies into various states, opens the screens of research and
 * checks which buttons can be used, which dialog opens and what is sent. A running study consists
 * of a timer and the academy's production fields, which begin() sets together. Several tests keep
 * a screen open while these or the known levels change, since it has to follow them without being
 * reopened.
 */
#include "src/app/data/Research.h"
#include "gen/protocol/buildings.h"
#include "src/app/layers/building/Screens.h"
#include "tests/Base.h"

class Studies : public Base {
protected:
  void learn(int technology, int level) { change({}, {{TECH_LEVEL_CHANGE, technology, level}}); }
  void begin(int technology, int seconds) {
    // A quarter of the time is already over: a study of 100 seconds starts with 75 left, shown as
    // 00:01:15.
    Base::begin(9, CDFUN_TYPE_TECH, academy, seconds, seconds / 4);
    // The id joins technology and level: 102 gives 10201. The other field names the timer 9 begun
    // above, which ties it to the academy.
    change({}, {{BUILDING_PRODU_PdExlID, academy, technology * 100 + 1}, {BUILDING_PRODU_PdCDID, academy, 9}});
  }
  bool can(const char* button) { return at(std::string("Panel_dialog/") + button).touchable; }
  template <class Screen>
  void open(int technology) {
    utils::clearViews();
    utils::createView<Screen>(technology);
    play(.3f);
  }
  void tapUnit(const std::string& node) { tap("Panel_tech_tree/ScrollView_res/Panel_group/" + node + "/Panel_tech1"); }
  const std::string needs = "Panel_dialog/ScrollView_requirement/";
};

TEST_F(Studies, asksForWhatComesBefore) {
  learn(101, 2);
  open<ResearchDataLayer>(103);
  // Technology 101 is far enough, but 102 is still missing, so neither button works; the two rows
  // below show which is which.
  EXPECT_FALSE(can("Button_research") || can("Button_now"));
  EXPECT_TRUE(at(needs + "Panel_former1/Image_ok").visible);
  EXPECT_TRUE(at(needs + "Panel_former2/Image_notok").visible);
  learn(102, 1);
  change({}, {{BUILDING_CGN_LEVEL, academy, 4}});
  open<ResearchDataLayer>(103);
  EXPECT_FALSE(can("Button_research") || can("Button_now"));  // level 5 is needed
  change({}, {{BUILDING_CGN_LEVEL, academy, 5}});
  open<ResearchDataLayer>(103);
  EXPECT_TRUE(can("Button_research") && can("Button_now"));
  // Too little crystal blocks the ordinary start, while the immediate one stays open.
  change({{Online_ResItem_CRYSTAL, 3599}});
  open<ResearchDataLayer>(103);
  EXPECT_TRUE(!can("Button_research") && can("Button_now"));
}

TEST_F(Studies, beginsOnce) {
  open<ResearchDataLayer>(101);
  auto& button = at("Panel_dialog/Button_research");
  // Two releases without a frame between them, as in a quick double tap: the first must already
  // block the second.
  button.onRelease();
  button.onRelease();
  play(.1f);
  ASSERT_EQ(sentOf<CSTechLevelupReq>(), 1);
  // Technology 101, level 1.
  EXPECT_EQ(lastSent<CSTechLevelupReq>()->nID, 10101);
  EXPECT_FALSE(shows("ResearchDataLayer"));
}

TEST_F(Studies, waitsForTheOneUnderWay) {
  begin(102, 100);
  open<ResearchDataLayer>(101);
  EXPECT_FALSE(can("Button_research") || can("Button_now"));
  EXPECT_EQ(text(needs + "Panel_build_undone/Text_name"), "Solar Sail I is upgrading! 00:01:15");
  // The fields of the academy are emptied before the timer ends; the open dialog then has to free
  // its buttons by itself.
  change({}, {{BUILDING_PRODU_PdExlID, academy, 0}, {BUILDING_PRODU_PdCDID, academy, 0}});
  end(9);
  play(.1f);
  EXPECT_TRUE(can("Button_research") && can("Button_now"));
}

/// Its time is over here a moment before the server says what it has brought.
TEST_F(Studies, knowsWhatItHasWaitedFor) {
  learn(101, 1);
  begin(102, 100);
  open<ResearchDataLayer>(103);
  // More than the 75 seconds that were left. The timer is over, but technology 102 is not known
  // yet, so the button stays blocked.
  clock.advance(100);
  play(.1f);
  EXPECT_FALSE(can("Button_research"));
  change({}, {{TECH_LEVEL_CHANGE, 102, 1}, {BUILDING_PRODU_PdCDID, academy, 0}});
  end(9);
  play(.1f);
  EXPECT_TRUE(can("Button_research"));
}

TEST_F(Studies, opensTheDialogThatFits) {
  learn(101, 5);
  begin(102, 100);
  utils::pushLayer<ResearchUnitLayer>(1);
  play(.1f);
  // Technology 101 is at its highest level, 102 is under way, and 103 is neither, so each leads to
  // another dialog.
  for (auto [node, screen] : {std::pair{"FileNode_1", "ResearchDataLayerMax"},
                              {"FileNode_2", "ResearchDataLayerUping"},
                              {"FileNode_3", "ResearchDataLayer"}}) {
    tapUnit(node);
    EXPECT_EQ(top(), screen);
    // This removes the dialog but leaves the pushed tree below, which the next tap needs.
    utils::clearViews();
    play(.1f);
  }
}

TEST_F(Studies, glowsWhileItRuns) {
  begin(102, 100);
  utils::pushLayer<ResearchUnitLayer>(1);
  play(.1f);
  // The reference is used again after the change, so the screen must keep this node and not build
  // a new one.
  auto& badge = at("Panel_tech_tree/ScrollView_res/Panel_group/FileNode_2/Panel_tech1/Image_cdbg");
  EXPECT_TRUE(badge.visible);
  change({}, {{BUILDING_PRODU_PdExlID, academy, 0}, {BUILDING_PRODU_PdCDID, academy, 0}, {TECH_LEVEL_CHANGE, 102, 1}});
  play(.1f);
  EXPECT_FALSE(badge.visible);
}

TEST_F(Studies, closesWithTheResearch) {
  begin(102, 100);
  open<ResearchDataLayerUping>(102);
  end(9);
  play(.1f);
  EXPECT_FALSE(shows("ResearchDataLayerUping"));
}

TEST_F(Studies, countsWhatIsKnown) {
  utils::pushLayer<ResearchInstituteLayer>();
  learn(101, 5);
  play(.1f);
  auto& group = store.research->groupTable[1];
  // Five levels out of all in the group, as a whole percentage rounded down.
  EXPECT_EQ(text("Panel_tech1/Text_persent"), std::to_string(500 / group.totalLv) + "%");
  EXPECT_TRUE(shows("NoticeLayer"));
}

TEST_F(Studies, pictures) {
  learn(101, 5), learn(102, 3), learn(201, 1), learn(301, 4);
  utils::pushLayer<ResearchInstituteLayer>();
  picture("institute-idle");
  // Begun while the institute is open, so the second picture shows the same screen at work.
  begin(103, 100000);
  picture("institute");
  utils::pushLayer<ResearchUnitLayer>(1);
  picture("tree-1");
  utils::pushLayer<ResearchUnitLayer>(3);
  picture("tree-3");
  open<ResearchDataLayer>(104);
  picture("research");
  open<ResearchDataLayerUping>(103);
  picture("research-uping");
  open<ResearchDataLayerMax>(101);
  picture("research-max");
  utils::createView<ResearchTechInfoView>(102);
  picture("research-levels");
}
