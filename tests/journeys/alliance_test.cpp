// A player joins an alliance, is helped, leaves it and founds his own; and what two of them do for each other.
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/tables/alliance_store_Store.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Chat.h"
#include "server/StarMap.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/UnionMgr.h"
#include "tests/Play.h"

// Plays the client against a server in the same process. What would take a player too long is
// written into server->world inside turn(); the rest is done by taps or requests, and until()
// waits for the answer to show in the client's data or views.
class AllianceJourney : public Play {
protected:
  static constexpr int station = 21;  // a place where work takes long
  static constexpr int gyrfalcon = 90000071;
  // Whoever sends one must own the ships: grow() gives 3000, enough for the 200 and 300 sent here.
  static Formation fleet(int ships) { return {.vTroop = {{gyrfalcon, ships}}}; }
  /// As if he had played for weeks.
  void grow() {
    // The server's player is looked up by the client's pid, so the login has to come first.
    ASSERT_TRUE(reaches("MainScene"));
    server->world.turn([this] {
      // The :: is needed: within its own initialiser, player already means the new variable and no
      // longer the client's function.
      auto& player = *server->world.find(::player().pid);
      constexpr int embassy = 39, hall = 37;  // places
      player.building(buildings::CentrePlace)->nLevel = 12;
      player.building(station)->nLevel = 10;
      player.building(embassy)->nLevel = player.building(hall)->nLevel = 8;
      player.force(gyrfalcon).nAlive = 3000;
      for (int resource = 0; resource < 4; resource++) player.gain(resource, 50'000'000);
      return server::Fine;
    });
    // A fresh login, so that the tests go on with a client that has loaded the grown base.
    start();
    ASSERT_TRUE(reaches("MainScene"));
  }
  // Each name is a directory with the files of one device. A new name logs in as a new player, a
  // name used before brings its player back, and both live in the same world. From then on
  // player() and the stores are those of the one who logged in last.
  void playOn(const char* device) {
    phone = data / device;
    start();
    ASSERT_TRUE(reaches("MainScene"));
  }
  /// What the server does just when the line breaks.
  void whileCut(const std::function<void(server::World&)>& how) {
    // The line is cut first, so the client cannot hear of the change as it happens and has to
    // catch up after it has connected again.
    cut();
    server->world.turn([&] {
      how(server->world);
      return server::Fine;
    });
  }
  /// The neighbours in that alliance begin their next rally now.
  void letAlliesRally(int alliance) {
    server->world.turn([&] {
      auto& world = server->world;
      // The alliance must have such a countdown already, for its id is read here. It is replaced
      // by one of length 1, so the rally no longer waits for what was left.
      world.stop(world.countdown(server::AllyRally, alliance)->id);
      world.start(server::AllyRally, alliance, 1);
      return server::Fine;
    });
  }
  static bool wasSaid(const std::string& text) {
    // Exactly once: a message that is lost fails here, and so does one that is delivered twice.
    return std::ranges::count(chatMgr->getUnionChat(), text, &ChatLog::text) == 1;
  }
  /// From the base to the alliance, or to the search for one.
  void openAlliance() {
    // The button belongs to the base, so whatever lies over it is closed first.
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
  // Taken before joining, since the gift of 200 is measured against it.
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
  // Looks the countdown up anew at each call, through the id in the slot. It yields null until the
  // server has begun the work, which is what until() waits for; the request for help needs the id
  // of that countdown.
  auto work = [] { return store()._cdMgr->getCDByID(store()._buildMgr->slot(station)->netData.nCDID); };
  ASSERT_TRUE(until(work, 5));
  networkManager->send2Socket(CSGangCDAddHelpReq{.nCDID = work()->_id});
  // The helpers come in their own time, hence up to 600 seconds. The text is checked along with
  // the layer, so that a notice about something else does not count.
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
  // Leaving is over when the server's answer has set the id to 0; the pages of the alliance must
  // then close by themselves.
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

TEST_F(AllianceJourney, givesBuysAndFightsWithTheOthers) {
  using namespace server;
  grow();
  auto open = std::ranges::find_if(unionMgr->_containers, [](auto& one) {
    // Anybody may join, and at least six places are free: 44 of 50 will do, 45 will not.
    return !one.second.bTurnOnJoinCond && one.second.nMemNum + 5 < one.second.nMemMax;
  });
  ASSERT_NE(open, unionMgr->_containers.end());
  int id = open->first, ally = 0;
  std::vector<std::string> wanted;  // technologies, by their place on the screen
  unionMgr->joinUnion(id);
  ASSERT_TRUE(until([this] { return Client::shows("UnionLayer"); }, 10));
  this->server->world.turn([&] {  // an officer by now, and a technology waits for its research
    auto& world = this->server->world;
    auto& player = *world.find(::player().pid);
    constexpr int market = 36, hall = 37;  // places
    player.building(market)->nLevel = player.building(hall)->nLevel = 10;
    player.force(gyrfalcon).nAlive = 3000;
    player.basic().nGangHonor = 1'000'000;
    // Makes both cases of a technology at once. The first in wanted gets points enough to be
    // researched, the second is emptied so that it can take a donation. If those at 0 and 2 have
    // no next level, wanted begins with "2" and "4", and taking one off gives the indices 1 and 3
    // again.
    change(world, id, [&](Alliance& all) {
      all.member(player.pid)->rank = Alliance::Officer;
      // No research may be under way, or the button could not start one.
      all.studied = 0;
      for (size_t i = 0; i < 7; i++)  // of the first tier
        if (nextLevel(all.technologies[i])) wanted.push_back(std::to_string(i + 1));
      // at() throws if fewer than two technologies can still rise, so the test stops here and not
      // at a wrong row later.
      auto& waits = all.technologies[std::stoul(wanted.at(1)) - 1];
      waits.nCurGongxian = waits.nStar = 0;
      addPoints(all.technologies[std::stoul(wanted[0]) - 1], 100'000'000);
      // One of each article, so that whatever stands first in the store can be bought.
      for (auto& row : tables::alliance_store_Store) all.stock[row.id] = 1;
      ally = all.leader();
    });
    return Fine;
  });
  play(4);

  tap("Panel_menu/ScrollView_menu/Panel_alliancetech");
  play(1);
  tap("ScrollView_item/Panel_techbar#" + wanted[0] + "/Button_research");
  // The id of the technology under research comes with the server's answer; 0 means none.
  ASSERT_TRUE(until([] { return unionMgr->_ganginfo.nTechLeveupDataID != 0; }, 5));
  play(1);
  shot("ally1_research");
  tap("ScrollView_item/Panel_techbar#" + wanted[1]);
  ASSERT_TRUE(shows("UnionTechDonate"));
  play(1);
  shot("ally2_donate");
  int honor = ::player().nGangHonor;
  tap("Panel_donate/Button_donate_1");
  ASSERT_TRUE(until([&] { return ::player().nGangHonor > honor; }, 5));
  play(.5f);
  shot("ally3_donated");

  openAlliance();
  tap("Panel_menu/ScrollView_menu/Panel_alliancestore");
  tap("Panel_classbutton/Button_shop");
  play(1);
  shot("ally4_store");
  // Read again, because the donation has just raised it; buying has to lower it.
  honor = ::player().nGangHonor;
  tap("ScrollView_item/Panel_row/Panel_storeitem1");
  tap("Panel_buyconfirm/Button_buy");
  ASSERT_TRUE(until([&] { return ::player().nGangHonor < honor; }, 5));
  play(1);
  shot("ally5_bought");

  openAlliance();
  unionMgr->getMemberInforceInfo(ally);
  ASSERT_TRUE(shows("UnionReinforceLayer"));
  play(1);
  shot("ally6_reinforce");
  tap("Panel_rally/Button_ok");
  ASSERT_TRUE(shows("BattlePrepareLayer"));
  play(1);
  shot("ally7_ships");
  tap("Panel_bottom/Button_march");
  // He had no fleet out before, so the first entry is the one sent to the leader.
  ASSERT_TRUE(until([] { return !store().fleets->nTroopdata.empty(); }, 10));

  letAlliesRally(id);
  // Whether a rally begins depends on who lives near that alliance. All that was checked up to
  // here still counts.
  if (!until([] { return !battleDataMgr->_rallyContainers.empty(); }, 10))
    GTEST_SKIP() << "in this world nobody near them is weak enough for a rally";
  openAlliance();
  tap("Panel_menu/ScrollView_menu/Panel_alliancebattle");
  play(1);
  shot("ally8_battles");
  tap("ScrollView/Panel_row/Panel_alliancerally_battle/Panel_legion_atk");
  ASSERT_TRUE(shows("MassDetailLayer"));
  shot("ally9_rally");
}

TEST_F(AllianceJourney, twoHelpChatRallyAndReinforceEachOther) {
  // Markup, a percent sign and Chinese characters: the text has to reach the other player
  // unchanged, as wasSaid() compares the whole of it.
  const std::string greeting = "<b>%s</b> 你好, can you help?";
  playOn("one");
  grow();
  unionMgr->createUnion("Two_Suns", "<color=255,0,0,255>Ours</color>");
  ASSERT_TRUE(until([this] { return Client::shows("UnionLayer"); }, 10));
  // Kept now, because after the next playOn() player() is the other one.
  int alliance = player().nGangID, first = player().pid;
  auto home = player().nBasePos;

  playOn("two");
  grow();
  unionMgr->joinUnion(alliance);
  ASSERT_TRUE(until([this] { return Client::shows("UnionLayer"); }, 10));
  auto name = player().strName;
  networkManager->send2Socket(CSBudLevelUpReq{.nPos = station});
  auto work = [] { return store()._cdMgr->getCDByID(store()._buildMgr->slot(station)->netData.nCDID); };
  ASSERT_TRUE(until(work, 5));
  networkManager->send2Socket(CSGangCDAddHelpReq{.nCDID = work()->_id});
  chatMgr->sendChat(CHAT_TYPE_UNION, -1, greeting);
  networkManager->send2Socket(CSTroopGoOutReq{.nTargetPos = home, .nType = TroopOutType_GiveTroop, .stFM = fleet(200)});
  // True once the ships have arrived and stay at the first player's base, not while they are still
  // flying there.
  auto stands = [] {
    auto& fleets = store().fleets->nTroopdata;
    return !fleets.empty() && fleets.begin()->second.nState == TROOP_STATE_GangGivenOver;
  };
  ASSERT_TRUE(until(stands, 1200));
  // The work must outlast the flight, or there would be nothing left to help with. What remains is
  // noted to measure the help by.
  ASSERT_TRUE(work());
  int lasts = int(work()->nLeftTime);

  playOn("one");
  EXPECT_TRUE(until([&] { return wasSaid(greeting); }, 5));
  EXPECT_EQ(battleDataMgr->getTotalReinfoceList().ships[gyrfalcon], 200);
  EXPECT_GE(player().nNeedGangHelp, 1);
  shot("two1_base");
  openAlliance();
  tap("Panel_menu/ScrollView_menu/Panel_alliancehelp");
  play(1);
  shot("two2_help");
  EXPECT_EQ(text("ScrollView_menu/Panel_alliancehelp/Text_alliancename"), name);
  tap("ScrollView_menu/Panel_alliancehelp/Button_help");
  EXPECT_TRUE(until([] { return player().nNeedGangHelp == 0; }, 5));
  // Candidates come from the server's own map around the first base. Those under a shield are
  // dropped, as they cannot be attacked.
  auto victims = server::sky(server->world).neighbours({server::Tile(home), 200, 200}, server->world.now());
  std::erase_if(victims, [&](auto& one) { return server::isShielded(server->world, one); });
  auto begun = [] { return !battleDataMgr->_rallyContainers.empty(); };
  // Tries one after the other from the back, giving each two seconds, and stops at the first rally
  // that begins or when nobody is left.
  for (; !begun() && !victims.empty(); victims.pop_back()) {  // not everybody may be attacked at every hour
    auto place = victims.back().tile.position();
    networkManager->send2Socket(CSRallyReq{.nMinuteType = 4, .nTargetPos = place, .stFM = fleet(300)});
    until(begun, 2);
  }
  ASSERT_TRUE(begun());

  playOn("two");
  // More than a minute must be gone, so that the seconds played as the other do not pass for help:
  // from 3000 it has to fall below 2940.
  EXPECT_LT(work()->nLeftTime, lasts - 60);
  ASSERT_TRUE(until([] { return !battleDataMgr->_rallyContainers.empty(); }, 5));
  // The second player sees the rally, and it is the first one who leads it.
  EXPECT_EQ(battleDataMgr->_rallyContainers.begin()->second.stAttk.nLeaderPid, first);
}

TEST_F(AllianceJourney, missesNothingWhileTheLineIsBroken) {
  grow();
  unionMgr->createUnion("Two_Suns", "");
  ASSERT_TRUE(until([this] { return Client::shows("UnionLayer"); }, 10));
  int alliance = player().nGangID, me = player().pid;
  gApp->interrupted = false;  // as in a battle of the campaign: a new line is had without a word
  whileCut([&](auto& world) { server::sayToAlliance(world, alliance, {.text = "Still there?"}); });
  EXPECT_TRUE(until([] { return wasSaid("Still there?"); }, 10));
  whileCut([&](auto& world) {
    // Takes him out on the server alone. The client still shows the alliance and must learn from
    // the new connection that it is no longer his.
    server::change(world, alliance, [&](server::Alliance& all) {
      std::erase_if(all.members, [&](auto& member) { return member.pid == me; });
    });
  });
  ASSERT_TRUE(until([] { return player().nGangID == 0; }, 10));
  play(4);
  EXPECT_EQ(top(), "MainCityLayer") << "he has no place on the pages of members";
  // The message from before was in there, so this shows that the chat went with the membership.
  EXPECT_TRUE(chatMgr->getUnionChat().empty());
}

TEST_F(AllianceJourney, joinsTheRallyOfANeighbour) {
  using namespace server;
  grow();
  // One whose leader finds somebody to attack, and to whom the flight is shorter than the others wait.
  int id = 0;
  // Takes the first alliance that fits and moves the player's base next to its leader. Passed over
  // are those whose leader is not on the map, that select their members or that are full.
  this->server->world.turn([&] {
    auto& world = this->server->world;
    auto& here = sky(world);
    for (int one : alliances(world)) {
      auto leader = here.neighbour(alliance(world, one).leader(), world.now());
      if (!leader || alliance(world, one).selects ||
          int(alliance(world, one).members.size()) >= alliance(world, one).room())
        continue;
      auto near = here.neighbours({leader->tile, 60, 60}, world.now());
      // A victim is outside the alliance, without a shield and between half the leader's level and
      // the whole of it: for a leader of level 9 that is 4 to 9, as the half is rounded down.
      bool finds = std::ranges::any_of(near, [&](auto& n) {
        return allianceOf(world, n) != one && !isShielded(world, n) && n.level <= leader->level &&
               n.level >= leader->level / 2;
      });
      // Looks for a free tile 3 to 19 to the side of the leader. Once id is set, no later alliance
      // moves the base again.
      for (int x = 3; finds && !id && x < 20; x++)
        if (Tile tile(leader->tile.x + x, leader->tile.y); here.isFree(tile, world.now())) {
          world.find(::player().pid)->basic().nBasePos = tile.position();
          id = one;
        }
    }
    return Fine;
  });
  ASSERT_GT(id, 0);
  // The base was moved on the server, so the client logs in anew at its new place.
  start();
  ASSERT_TRUE(reaches("MainScene"));
  unionMgr->joinUnion(id);
  ASSERT_TRUE(until([this] { return Client::shows("UnionLayer"); }, 10));
  letAlliesRally(id);
  ASSERT_TRUE(until([] { return !battleDataMgr->_rallyContainers.empty(); }, 10));
  play(4);
  tap("Panel_menu/ScrollView_menu/Panel_alliancebattle");
  tap("ScrollView/Panel_row/Panel_alliancerally_battle/Panel_legion_atk");
  ASSERT_TRUE(shows("MassDetailLayer"));
  play(1);
  shot("rally1_detail");
  // Returns a copy of the list at each call, so before and after can be compared. It needs a rally
  // to be there, since it reads the first one.
  auto units = [] { return battleDataMgr->_rallyContainers.begin()->second.stAttk.vUnit; };
  size_t before = units().size();
  tap("ScrollView_member/Panel_empty/Image_plus");
  ASSERT_TRUE(shows("CommonConfirmView"));  // the Peace Shield will fall
  play(1);
  tap("Panel_buy_confirm/Button_confirm");
  ASSERT_TRUE(shows("BattlePrepareLayer"));
  play(1);
  shot("rally2_ships");
  tap("Panel_bottom/Button_march");
  ASSERT_TRUE(until([&] { return units().size() > before; }, 10));
  // Whoever joins is put at the end of the list.
  EXPECT_EQ(units().back().nPid, ::player().pid);
  play(3);
  shot("rally3_flies");
  auto waits = [] {
    auto& fleets = store().fleets->nTroopdata;
    return !fleets.empty() && fleets.begin()->second.nState == TROOP_STATE_RallyWaiting;
  };
  ASSERT_TRUE(until(waits, 1800));
  play(1);
  shot("rally4_waits");
  // The fleet has been seen waiting, so moving now means setting out with the rally and not the
  // flight to its leader.
  EXPECT_TRUE(until([&] { return store().fleets->nTroopdata.begin()->second.nState == TROOP_STATE_MOVE; }, 1800));
  play(5);
  shot("rally5_out");
}
