/*
 * Plays real events on a server world and checks that the client can show the reports they leave.
 * The first fixture gives two players equal means, hands their orders straight to the rule book
 * and moves the clock on, after which the client comes back and opens its mails. The second does
 * without events and feeds in hand-written texts with gaps and unknown ids. Orders must come
 * before the return of the client, as the screens show what it holds by then.
 */
#include "gen/protocol/chat.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/tables/building_data_building_order.h"
#include "server/Buffs.h"
#include "server/Fights.h"
#include "server/Rules.h"
#include "server/Siege.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/layers/task/Screens.h"
#include "tests/Play.h"

namespace {

namespace rules = ::server;
using rules::Neighbour, rules::Thing, rules::Tile;

/// What really happens on the star map, as its reports tell it.
class Reports : public Play {
protected:
  void SetUp() override {
    // The main scene comes first, since the player's id is read right after it.
    ASSERT_TRUE(reaches("MainScene"));
    me = player().pid;
    rival = make();
    // Both sides get the same buildings, ships, resources and traps, enough for each of the orders
    // in the tests.
    for (int pid : {me, rival})
      change(pid, [](rules::Player& who) {
        for (auto& place : tables::building_data_building_order) who.building(place.id)->nLevel = 20;
        for (int ship : {90000001, 90000031, 90000032, 90000033, 90000034}) who.force(ship).nAlive = 3000;
        for (int resource = 0; resource < 4; resource++) who.gain(resource, 5'000'000);
        who.data.stData.stTrap.vTrap = {{90000005, 400}, {90000006, 200}};
      });
  }
  rules::World& world() { return server->world; }
  int make() {
    int pid = 0;
    // The comma stores the id and then returns Fine as the result of the turn. The id is read
    // after turn has come back, so the turn must have run by then.
    world().turn([&] { return pid = world().newPlayer().pid, rules::Fine; });
    return pid;
  }
  // The player has to exist, as what find returns is dereferenced at once. Whatever `how` returns
  // is dropped, and the turn counts as fine.
  void change(int pid, const std::function<void(rules::Player&)>& how) {
    world().turn([&] { return how(*world().find(pid)), rules::Fine; });
  }
  // Finds the rule by the request's method and calls it for the given player, without a packet in
  // between. The request goes in as a pointer, so its type has to be the one that method stands
  // for. Three hours then pass, in which fleets can arrive and return before the next order.
  template <class R>
  void order(int pid, const R& request) {
    // Both shields are dropped anew for each order, so that none is up when it is given.
    for (int who : {me, rival}) change(who, rules::dropShield);
    EXPECT_EQ(world().turn([&] { return rules::RuleBook::all().answers.at(R::method)(*world().find(pid), &request); }),
              rules::Fine);
    pass(3 * 3600);
  }
  // The clock jumps in one step and the world then catches up with all that fell due; without the
  // second call the time would have passed for nobody.
  void pass(int64_t seconds) {
    clock.advance(double(seconds));
    world().advance();
  }
  Tile homeOf(int pid) { return Tile(std::as_const(world()).find(pid)->basic().nBasePos); }
  // The id is 10000 and the level, so level 8 is looked for as 10008. One must be in sight of the
  // player's home, since the result is used without a check.
  int aliens(int level) {
    auto things = rules::sky(world()).things({homeOf(me)}, world().now());
    return std::ranges::find(things, 10000 + level, &Thing::id)->tile.position();
  }
  // The first resource that nobody is gathering from, so the fleet does not meet another one
  // there.
  int mine() {
    auto things = rules::sky(world()).things({homeOf(me)}, world().now());
    return std::ranges::find_if(
               things, [&](auto& thing) { return thing.kind == Thing::Resource && !rules::gathererAt(world(), thing); })
        ->tile.position();
  }
  void attack(int who, int target, int type, std::vector<FMItem> ships) {
    order(who, CSTroopGoOutReq{.nTargetPos = target, .nType = type, .stFM = {.vTroop = std::move(ships)}});
  }
  /// The client comes back and has its mails.
  void comeBack() {
    start();
    ASSERT_TRUE(reaches("MainScene"));
  }
  // The arguments go on to the screen as they are: a mail's id, a type, or none. One second is
  // played before the picture is taken under the given name.
  template <class Screen, class... A>
  void look(const std::string& name, A... arguments) {
    utils::createView1<Screen>(arguments...);
    play(1);
    shot(name);
  }
  void closeAll() {
    utils::clearViews();
    play(.5f);
  }
  int me = 0, rival = 0;
};

}  // namespace

TEST_F(Reports, tellOfEachKindOfEvent) {
  auto base = [&](int pid) { return homeOf(pid).position(); };
  // One attack and one scouting in each direction give the player at least the four reports
  // expected below.
  attack(me, base(rival), TroopOutType_Player, {{90000001, 300}});
  attack(rival, base(me), TroopOutType_Player, {{90000034, 3000}, {90000033, 3000}});
  order(me, CSDetectReq{.nTargetPos = base(rival)});
  order(rival, CSDetectReq{.nTargetPos = base(me)});
  attack(me, aliens(1), TroopOutType_Mon, {{90000031, 400}});
  attack(me, aliens(8), TroopOutType_Mon, {{90000001, 400}});
  attack(me, mine(), TroopOutType_Res, {{90000031, 500}});
  // The player is put among the members of gang 20, and the 90 hours that follow have to bring the
  // siege whose reports are opened further down.
  world().turn([&] {
    rules::change(world(), 20, [&](auto& all) { all.members.push_back({.pid = me}); });
    return rules::Fine;
  });
  pass(90 * 3600);
  comeBack();

  look<EmailBattleLayer>("reports");
  EXPECT_GE(at<List>("ScrollView_mailtype").inner().children().size(), 4u);
  closeAll();
  for (auto& mail : emailMgr->getEmailListByType(EMAIL_TYPE_FIGHT)) {
    // Both kinds share one mail type, so the subtype inside the text decides which screen can show
    // it.
    auto scout = fromJson<EmailDetectPara>(mail.text)->subType != EMAIL_SUB_TYPE_FIGHT;
    auto name = std::to_string(mail._id);
    if (scout) look<EmailScoutLayer>("scout" + name, mail._id);
    else {
      look<EmailBattleInfoLayer>("battle" + name, mail._id);
      EXPECT_GT(text("ScrollView_report/Panel_lesson/Text_lesson").size(), 20u);
      Client::tap("Panel_bottom/Button_details");
      play(.5f);
      shot("details" + name);
    }
    closeAll();
  }
  // Each mail has been opened by now, and opening is what marks it as read.
  EXPECT_EQ(emailMgr->getEmailUnReadNum(EMAIL_TYPE_FIGHT), 0);

  for (auto& [type, name] :
       std::map<int, std::string>{{EMAIL_TYPE_ResReport, "gathering"}, {EMAIL_TYPE_MonsterReport, "aliens"}}) {
    look<EmailResMonsterLayer>(name, type);
    EXPECT_FALSE(at("Text_nomail").visible) << name;
    EXPECT_EQ(emailMgr->getEmailUnReadNum(type), 0) << name;
    closeAll();
  }
  for (auto& mail : emailMgr->getEmailListByType(EMAIL_TYPE_MonsterReport)) {
    std::set<int> items;
    auto report = fromJson<MonsterReport>(mail.text).value_or(MonsterReport());
    for (auto& gain : report.dropGroup.vItems)
      EXPECT_TRUE(items.insert(gain.id).second) << "the first victory over a level brings more, not twice the same ";
  }
  look<EmailAlienInfoLayer>("siege");
  EXPECT_FALSE(at("Text_nomail").visible);
  closeAll();

  utils::pushLayer<ActivityCenterLayer>();
  play(1);
  shot("events");
  tap("Panel_activity/ScrollView/Panel_act1");
  ASSERT_TRUE(shows("ActivityCenterAlienSiegeLayer"));
  shot("siege_event");
  tap("Panel_bg/Panel_aliensiege/Button_viewrewards");
  ASSERT_TRUE(shows("ActivityCenterAlienSiegeRewardLayer"));
  shot("siege_rewards");
  tap("Panel_lable/Button_individual_damageranking");
  shot("siege_ranks");
  tap("Panel_title/Button_info");
  shot("siege_damage");
  closeAll();
  look<ActivityCenterHelpInfoLayer>("siege_help");
  closeAll();

  look<EmailResMonsterLayer>("aliens", int(EMAIL_TYPE_MonsterReport));
  tap("ScrollView_reports/Panel_report/Text_pos");
  // The map takes a while to come up, and there may be no layer at all meanwhile, hence the test
  // for null before its type is asked.
  EXPECT_TRUE(until([] {
    auto* layer = utils::screens().layer();
    return layer && className(typeid(*layer)) == "ResMapLayer";
  }));
}

namespace {
// Puts a text into the mail box as it stands, with no server world that would have to produce it.
class OldReports : public Client {
protected:
  static void arrive(int id, int type, const std::string& text) {
    networkManager->receive(SCGetEmailListResp{.stList = {.vEmail = {{._id = id, .nType = type, .text = text}}}});
  }
};
}  // namespace

/// Of a player who has left, of ships that are no more, from an older version: what is known is shown.
TEST_F(OldReports, showWhatIsKnown) {
  // Among the ids are some that are not expected to be shown, such as resource 77, and most fields
  // are left out.
  static constexpr const char* texts[] = {
      "{}",
      R"({"subType":3,"isWin":1,"mineResInfo":{"vGainInfo":[{"id":1,"plunderNum":5},{"id":77,"plunderNum":5}]},
          "mineForcesAttr":{"vAttr":[{"nExclID":1,"nValue":2},{"nExclID":1009,"nValue":125}]},
          "defenseDetail":{"vFormation":[{"name":"Gone","vFormationUnit":[{"id":1,"t":3},{"id":90000009,"l":4}]}]}})",
      R"({"subType":4,"vProperty":{"vProperty":[{"id":4,"value":1200,"nBlur":1}]},
          "vforces":{"vForces":[{"id":6,"vTeam":[{"nKey":1,"nValue":2}]},{"id":9,"vTeam":[{"nKey":0,"nValue":7}]}]}})",
      R"({"MonsterID":5,"ResouceType":-7,"dropGroup":{"nCnt":3,"vItems":[{"id":-1}]}})"};
  int id = 0;
  for (auto* text : texts) {
    // Each text arrives under four types, whether it suits them or not, so the first text has the
    // ids 1 to 4, the second 5 to 8 and the third 9 to 12.
    for (int type : {EMAIL_TYPE_FIGHT, EMAIL_TYPE_ResReport, EMAIL_TYPE_MonsterReport, EMAIL_TYPE_AlienInvade})
      arrive(++id, type, text);
    // id - 3 is the fight mail of the current text, and 9999 is a mail that does not exist. Both
    // screens are opened for either, though a report suits one of them at most.
    for (int mail : {id - 3, 9999}) {
      utils::createView1<EmailBattleInfoLayer>(mail);
      tap("Panel_bottom/Button_details");
      utils::createView1<EmailScoutLayer>(mail);
      play(.3f);
      utils::clearViews();
    }
  }
  // Mail 5 is the second text as a fight. Its resource 1 is shown and 77 gets no row; the bonus of
  // 125 counts in tenths and reads +12.5%.
  utils::createView1<EmailBattleInfoLayer>(5);
  play(.1f);
  EXPECT_EQ(text("ScrollView_report/Panel_resource/Panel_res1/Text_num"), "5");
  EXPECT_FALSE(at("ScrollView_report/Panel_resource/Panel_res2").visible);
  EXPECT_EQ(text("ScrollView_report/Panel_attributes/Panel_mine#2/Text_num"), "+12.5%");
  // Mail 9 is the third text. The blurred value 1200 is marked with a tilde, and its single entry
  // of kind 9 fills one turret and leaves the next hidden.
  utils::createView1<EmailScoutLayer>(9);
  play(.1f);
  EXPECT_EQ(text("ScrollView_report/Panel_heading/Panel_section/Text_num"), "~1,200");
  EXPECT_TRUE(at("ScrollView_report/Panel_turrets/Panel_turret1").visible);
  EXPECT_FALSE(at("ScrollView_report/Panel_turrets/Panel_turret2").visible);
  // The lists get the same odd texts; here it is enough that they open and run.
  utils::createView1<EmailBattleLayer>();
  utils::createView1<EmailResMonsterLayer>(int(EMAIL_TYPE_ResReport));
  utils::createView1<EmailResMonsterLayer>(int(EMAIL_TYPE_MonsterReport));
  utils::createView1<EmailAlienInfoLayer>();
  play(.3f);
}

TEST_F(Reports, aMailToAllIsThereWhereItIsOpened) {
  change(rival, [](rules::Player& who) { rules::found(who, "Wolves", ""); });
  int id = std::as_const(world()).find(rival)->basic().nGangID;
  // The player joins the gang before the message is sent, as it goes to those who are members.
  world().turn([&] {
    rules::change(world(), id, [&](auto& all) { all.members.push_back({.pid = me}); });
    return rules::Fine;
  });
  play(1);
  closeAll();
  const std::string words = "Tomorrow at nine\n (To All)";
  CSSendChatReq request{.nSendType = SEND_EMIAL_TYPE_MASS, .nChatID = -1, .strText = words};
  // Called without order, so no hours pass and the result is not compared.
  change(rival, [&](rules::Player& who) { rules::RuleBook::all().answers.at(CSSendChatReq::method)(who, &request); });
  play(1);
  look<EmailUsrListLayer>("to_all");
  // The row puts the mark from the second line in front of the first; the chat itself must keep
  // the words unchanged.
  EXPECT_EQ(text("ScrollView_mailtype/Panel_message/Panel_content/Text_des1"), "(To All)Tomorrow at nine");
  ASSERT_EQ(chatMgr->getUsrChatByID(rival).size(), 1u);
  EXPECT_EQ(chatMgr->getUsrChatByID(rival)[0].text, words);
}
