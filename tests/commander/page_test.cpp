/*
 * Walks through the player's page and the windows reached from it: statistics, another player's
 * page, a new name and a new portrait. The same server answer opens the own statistics or another
 * player's page, depending on the pid it carries. Pages that are already open must follow later
 * changes without being opened again. Purchases are checked for what is sent, for what a refusal
 * leaves behind and for a price that changes between two taps.
 */
#include "common/Names.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/player.h"
#include "src/app/layers/commander/Screens.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

/// The player's page, and what is opened from it.
class Commander : public Client {
protected:
  Commander() { become(fullBase()); }
  void become(const SCUserData& data) { store().initPlayerData(data); }
  // Reads the list as the player sees it, one string for a row. A row holds both a title panel and
  // an attribute panel, and the visible one decides which is read.
  std::vector<std::string> rows() {
    std::vector<std::string> rows;
    for (auto& row : at<List>("ScrollView").inner().children()) {
      auto read = [&](const char* path) { return dynamic_cast<Text&>(*findByPath(*row, path)).text(); };
      bool title = findByPath(*row, "Panel_title")->visible;
      rows.push_back(title ? read("Panel_title/Text_title")
                           : read("Panel_attr/Text_name") + " " + read("Panel_attr/Text_num"));
    }
    return rows;
  }
};

TEST_F(Commander, statisticsFollowTheirFormats) {
  utils::pushLayer<CommanderLayer>();
  tap("Panel_bottom/Button_info");
  ASSERT_TRUE(lastSent<CSCheckCommanderInfoReq>());
  EXPECT_EQ(lastSent<CSCheckCommanderInfoReq>()->pid, 7);

  // The pid is the player's own, so the statistics open. The values are formatted by attribute:
  // 655 becomes 65.5%, 100 becomes 10% and 40 becomes +40. The unknown 999999 adds no row, and
  // titles without values stay.
  networkManager->receive(SCOtherCommanderInfoResp{
      .strName = "Vega",
      .pid = 7,
      .attrs = {.vAttr = {{1006, 100}, {7006, 655}, {2001, 40}, {6001, 1234567}, {999999, 5}}}});
  play(.5f);
  ASSERT_EQ(top(), "CommanderInfoLayer");
  EXPECT_EQ(text("Panel_commanderinfo/Panel_power/Text_num"), "1,234,567");
  EXPECT_EQ(text("Panel_commanderinfo/Panel_kills/Text_num"), "0");
  EXPECT_EQ(text("Panel_commanderinfo/Panel_exp/Text_num"), "700/1,000");
  EXPECT_EQ(rows(), (std::vector<std::string>{"POWER", "Total Power 1,234,567", "COMBAT STATUS", "Victory Rate 65.5%",
                                              "MILITARY", "Marching Speed 10%", "BASE DEFENSE", "Base Defense +40",
                                              "BASE DEVELOPMENT", "RESOURCE"}));
  shot("statistics");
  networkManager->receive(SCPlayerInfoChange{.vOnlines = {{STATE_nChance, 700}}});  // a fight has ended meanwhile
  // Row 3 is the line after POWER, its value and COMBAT STATUS. The 700 is shown as 70%, without
  // an empty decimal.
  EXPECT_EQ(rows()[3], "Victory Rate 70%");
}

TEST_F(Commander, pagesFollowHisExperience) {
  auto gain = [](int level, int value) {
    networkManager->receive(SCPlayerInfoChange{.vLevelDatas = {{LEVEUP_TYPE_LEVEL, LEVEL_CHANGE_LEVEL, level},
                                                               {LEVEUP_TYPE_LEVEL, LEVEL_CHANGE_VALUE, value}}});
  };
  utils::pushLayer<CommanderLayer>();
  gain(28, 10);
  EXPECT_TRUE(text("Panel_commanderinfo/Text_lv").ends_with("28"));
  EXPECT_EQ(text("Panel_commanderinfo/Panel_exp/Text_num"), "10/1,000");
  networkManager->receive(SCOtherCommanderInfoResp{.pid = 7});
  // The experience goes beyond its limit: 1500 of 1,000 would be 150 percent, and the bar must
  // stop at 100.
  gain(29, 1500);
  EXPECT_EQ(text("Panel_commanderinfo/Text_lv"), "29");
  EXPECT_EQ(at<Bar>("Panel_commanderinfo/Panel_exp/Bar").percent, 100);
}

TEST_F(Commander, othersShowHowTheyFightOnly) {
  SCOtherCommanderInfoResp r{
      .strName = "WWWWWWWWWWWWWWWWWWWW",
      .pid = 8,
      .nGangId = 3,
      .nIconID = 4,
      .nLevel = 100,
      .nExp = 12345678,
      .nExpMax = 98765432,
      .attrs = {
          .vAttr = {{6001, 12345678}, {1006, 100}, {7001, 98765432}, {7006, 655}, {6008, 12345678}, {7008, 12345678}}}};
  // With pid 8, which is not the player, the same message opens the other page. Power and marching
  // speed are sent as well, but the list below must leave them out.
  networkManager->receive(r);
  play(.5f);
  ASSERT_EQ(top(), "CommanderOtherLayer");
  EXPECT_TRUE(at("Panel_commanderinfo/Button_alliance").visible);
  shot("other");
  tap("Panel_bottom/Button_info");
  ASSERT_EQ(top(), "CommanderOtherInfoLayer");
  EXPECT_EQ(rows(), (std::vector<std::string>{"COMBAT STATUS", "Combat Victories 98,765,432", "Victory Rate 65.5%",
                                              "Kills 12,345,678"}));
  shot("other_info");

  // The second answer comes while pages for this player are open, and without an alliance the
  // button has to disappear.
  r.nGangId = 0;
  networkManager->receive(r);
  play(.5f);
  EXPECT_FALSE(at("Panel_commanderinfo/Button_alliance").visible);
}

TEST_F(Commander, nameIsCheckedBeforeItIsSent) {
  utils::pushLayer<CommanderLayer>();
  tap("Panel_commanderinfo/Image_changename");
  ASSERT_EQ(top(), "CommanderRenameView");
  auto& name = at<Edit>("Panel_buy_confirm/editbox");
  auto& confirm = at("Panel_buy_confirm/Button_confirm");
  // Too short, with a space or empty: none may reach the server. The last name has 11 letters but
  // takes 22 bytes in UTF-8.
  for (auto* bad : {"", "ab", "two words", "\u00e9\u00e9\u00e9\u00e9\u00e9\u00e9\u00e9\u00e9\u00e9\u00e9\u00e9"}) {
    name.setText(bad);
    confirm.onRelease();
  }
  EXPECT_TRUE(sent.empty());
  name.setText("Nova");
  confirm.onRelease();
  ASSERT_TRUE(lastSent<CSChangeNameReq>());
  networkManager->receive(SCErrorMsg{.sError = "Taken"});
  // The refused name is kept outside the view, so a newly created one begins with it.
  utils::createView1<CommanderRenameView>();
  EXPECT_EQ(at<Edit>("Panel_buy_confirm/editbox").text(), "Nova") << "can be changed a little";
  utils::clearViews();
  // An answer with nOK = 0 must change nothing; if it did, the name of the next answer would hide
  // it, but both are processed without a window open.
  networkManager->receive(SCChangeNameResp{.nOK = 0, .strName = "Nobody"});
  networkManager->receive(SCChangeNameResp{.nOK = 1, .strName = "Nova"});
  play(4);  // the toasts go
  ASSERT_EQ(top(), "CommanderLayer");
  EXPECT_EQ(text("Panel_commanderinfo/Text_id"), "Nova");
}

/// The first name is free: whoever sees his slip at once opens it again before that is answered.
TEST_F(Commander, aNameIsPaidForOnceItsPriceIsRead) {
  auto data = fullBase();
  // A name equal to the one made from the pid counts as not yet chosen, and that makes the first
  // change free.
  data.stData.stBasic.strName = utils::firstName(data.stData.stBasic.pid);
  become(data);
  utils::pushLayer<CommanderLayer>();
  auto rename = [this](const char* name) {
    // The window may still be open from the last attempt; it is opened only when it is not shown.
    if (!shows("CommanderRenameView")) tap("Panel_commanderinfo/Image_changename");
    at<Edit>("Panel_buy_confirm/editbox").setText(name);
    tap("Panel_buy_confirm/Button_confirm");
  };
  rename("Nvoa");
  // The first request is unanswered, so it is still unknown whether this one would be free, and
  // nothing is sent.
  rename("Nova");
  EXPECT_EQ(sentOf<CSChangeNameReq>(), 1);
  networkManager->receive(SCChangeNameResp{.nOK = 1, .strName = "Nvoa"});
  play(.1f);
  EXPECT_EQ(text("Panel_buy_confirm/Button_confirm/num_gold"), "100");
  EXPECT_FALSE(at("Panel_buy_confirm/Button_confirm/Text_free").visible);
  // The price of 100 has just replaced the free label. A tap this soon is ignored, and the same
  // tap a second later sends the request.
  rename("Nova");
  EXPECT_EQ(sentOf<CSChangeNameReq>(), 1);
  play(1);
  rename("Nova");
  EXPECT_EQ(sentOf<CSChangeNameReq>(), 2);
}

TEST_F(Commander, anotherPortraitIsBought) {
  utils::createView1<ChangeCommanderIconLayer>();
  play(.6f);
  // The page shown first is the portrait already in use, so there is nothing to buy.
  EXPECT_FALSE(at("Panel_buy_confirm/Button_buy").visible);
  auto& pages = at<Pages>("Panel_buy_confirm/PageView");
  EXPECT_EQ(pages.count(), 10u);
  // One step of the wheel turns to the next page. Pages count from 0 and portraits from 1, so page
  // 1 is portrait 2, as the request confirms.
  director->wheel({320, 600}, -1);
  play(.5f);
  EXPECT_EQ(text("Panel_buy_confirm/Button_buy/num_gold"), "400");
  tap("Panel_buy_confirm/Button_buy");
  ASSERT_EQ(top(), "BuyConfirmCommonView");
  tap("Panel_buy_confirm/Button_now");
  ASSERT_TRUE(lastSent<CSRepairIconReq>());
  EXPECT_EQ(lastSent<CSRepairIconReq>()->nIcon, 2);
  // A new window is opened on the portrait just ordered, and the offer has to vanish when the
  // change arrives.
  utils::createView1<ChangeCommanderIconLayer>();  // before it has come
  at<Pages>("Panel_buy_confirm/PageView").turnTo(1, 0);
  networkManager->receive(SCPlayerInfoChange{.vOnlines = {{PLAYER_ICON_CHANGED, 2}}});
  EXPECT_FALSE(at("Panel_buy_confirm/Button_buy").visible);
}

TEST_F(Commander, pageHasRoomForLongNamesAndNumbers) {
  auto data = fullBase();
  data.stData.stBasic.strName = "WWWWWWWWWWWWWWWWWWWW";
  data.stData.stBasic.nTili = 12345678, data.stData.stBasic.nTiliMax = 12345678;
  data.stData.stLevelup.vItem[LEVEUP_TYPE_LEVEL] = {.nValue = 12345678, .nMax = 98765432, .nLevel = 100};
  // The data has to be complete before this call, which hands it to the store.
  become(data);
  utils::pushLayer<CommanderLayer>();
  play(.5f);
  shot("commander");
  for (auto* line : {"Text_id", "Panel_exp/Text_num", "Panel_sta/Text_num"}) {
    auto& label = at<Text>("Panel_commanderinfo/" + std::string(line));
    // Measured is the width that the text needs, size the room it has; a longer text would run
    // over its neighbours.
    EXPECT_LE(label.measured().x, label.size.x) << line;
  }
}
