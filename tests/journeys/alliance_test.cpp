// A player joins an alliance, is helped, leaves it and founds his own.
#include "server/Buildings.h"
#include "src/app/data/UnionMgr.h"
#include "tests/Play.h"

class AllianceJourney : public Play {
protected:
  static constexpr int station = 21;  // a place where work takes long
  /// As if he had played for weeks.
  void grow() {
    ASSERT_TRUE(reaches("MainScene"));
    server->world.turn([this] {
      auto& player = *server->world.find(::player().pid);
      constexpr int embassy = 39;  // a place
      player.building(buildings::CentrePlace)->nLevel = 12;
      player.building(station)->nLevel = 10;
      player.building(embassy)->nLevel = 8;
      for (int resource = 0; resource < 4; resource++) player.gain(resource, 50'000'000);
      return server::Fine;
    });
    start();
    ASSERT_TRUE(reaches("MainScene"));
  }
  /// From the base to the alliance, or to the search for one.
  void openAlliance() {
    utils::clearViews();
    play(.5f);
    tap("Panel_bottom/Button_alliance");
    play(1);
  }
};

TEST_F(AllianceJourney, joinsIsHelpedLeavesAndFounds) {
  grow();
  openAlliance();
  ASSERT_TRUE(shows("UnionJoinRewardLayer"));
  shot("journey1_reward");
  tap("Panel_donate_bg");
  ASSERT_TRUE(shows("SearchUnionLayer"));
  play(1);
  shot("journey2_search");
  int credits = player().nRMB;
  tap("ScrollView_menu/Panel_alliance");
  ASSERT_TRUE(shows("ViewUnionLayer"));
  auto name = text("Panel_info/Text_alliancename");
  EXPECT_NE(name, "");
  shot("journey3_page");
  tap("Panel_bottom/Button_join");
  ASSERT_TRUE(until([this] { return Client::shows("UnionLayer"); }, 10));
  EXPECT_EQ(text("Panel_info/Text_alliancename"), name);
  EXPECT_EQ(player().nRMB, credits + 200);
  play(4);
  shot("journey4_home");
  tap("Panel_bottom/Panel_member");
  play(1);
  for (int head : {5, 4}) tap("ScrollView_menu/Panel_head#" + std::to_string(head));
  shot("journey5_members");

  utils::clearViews();
  networkManager->send2Socket(CSBudLevelUpReq{.nPos = station});
  auto work = [] { return store()._cdMgr.getCDByID(store()._buildMgr.slot(station)->netData.nCDID); };
  ASSERT_TRUE(until(work, 5));
  networkManager->send2Socket(CSGangCDAddHelpReq{.nCDID = work()->_id});
  EXPECT_TRUE(until(
      [this] {
        return top() == "NoticeLayer" && text("Panel_item/Text_des_build").find("lent a hand") != std::string::npos;
      },
      600));
  play(.3f);
  shot("journey6_helped");

  openAlliance();
  tap("Panel_menu/ScrollView_menu/Panel_alliancemessage");
  play(1);
  shot("journey7_board");
  tap("Panel_topbar/Button_back");
  tap("Panel_bottom/Panel_manage");
  tap("Panel_menu/Button_quit");
  tap("Panel_buy_confirm/Button_confirm");
  ASSERT_TRUE(until([] { return player().nGangID == 0; }, 5));
  play(4);
  EXPECT_EQ(top(), "MainCityLayer");

  openAlliance();
  ASSERT_TRUE(shows("SearchUnionLayer")) << "the gift is for the first time";
  tap("Panel_bottom/Button_creatalliance");
  at<Edit>("Panel_creatalliance_bg/Panel_create/TextField_1").setText("Third_Gate");
  tap("Panel_creatalliance_bg/Panel_create/Button_create");
  ASSERT_TRUE(until([this] { return Client::shows("UnionLayer"); }, 10));
  EXPECT_EQ(text("Panel_info/Text_alliancename"), "Third_Gate");
  EXPECT_EQ(player().nGangRLevel, 5);
  play(4);
  shot("journey8_own");
}
