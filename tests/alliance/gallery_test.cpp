// Every screen about alliances, full and empty: GALLERY=DIR build/dev/test_alliance --gtest_filter='*Picture*'
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/map.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/technology_data.h"
#include "src/app/data/CDMgr.h"
#include "src/app/layers/alliance/Screens.h"
#include "tests/alliance/Allied.h"

// Takes pictures and asserts nothing about them, so a wrong layout does not fail here; somebody
// has to look at the results.
class Pictures : public Allied {
protected:
  // GTEST_SKIP returns from SetUp before the window opens, and GoogleTest then leaves out the body
  // of the test, so an ordinary run costs next to nothing.
  void SetUp() override {
    if (!folder) GTEST_SKIP() << "GALLERY names no folder";
    openWindow();
  }
  // Clears the earlier views, so that no leftover dialog gets into the picture, then builds the
  // screen from the forwarded arguments and lets half a second pass. An empty name opens the
  // screen without a shot, for pages that are of interest only after an answer.
  template <class Screen, class... A>
  void picture(const std::string& name, A&&... args) {
    utils::clearViews();
    utils::createView1<Screen>(std::forward<A>(args)...);
    play(.5f);
    if (!name.empty()) shot(name);
  }
  // Shoots the screen that is already open, after a message or a tap has changed it. A longer wait
  // is for changes that take more than half a second to settle.
  void next(const std::string& name, float wait = .5f) {
    play(wait);
    shot(name);
  }
};

TEST_F(Pictures, ofTheAlliance) {
  int now = int(store()._curTime);
  picture<UnionLayer>("home_empty");
  changes(CHANGE_nNeedGangHelp, 0, 5);
  SCGetGangOptLogResp log;
  // Chosen to strain the layout: short lines, one with colour markup, and one long enough to wrap.
  // Each goes with the entry of the same index in kinds.
  const char* lines[] = {"Lyra joined the Alliance", "Lyra won a battle against [IRN]Ironclaw",
                         "<color=255,0,0,255>Vega</color> left the Alliance",
                         ("Orion: Tonight at nine we gather beside the third gate. Bring whatever flies, leave your "
                          "mines to the robots, and do not be late again.")};
  int kinds[] = {1, 3, 2, 4};
  // Twenty entries, newest first, each 5000 older than the one before; i % 4 keeps a text together
  // with its kind.
  for (int i = 0; i < 20; i++) log.log.vInfo.push_back({lines[i % 4], kinds[i % 4], now - 5000 * i});
  networkManager->receive(log);
  next("home");
  tap("Panel_log");
  next("home_log");

  picture<UnionTerritoryLayer>("territory");
  picture<UnionManagerLayer>("manage", own);
  // The rank is written straight into the data, and the next picture builds the screen anew, so it
  // finds the leader's rank from the start.
  playerData().stBasic.nGangRLevel = 5;
  picture<UnionManagerLayer>("manage_leader", own);
  picture<UnionViewBannerLayer>("badge", own);
  picture<UnionManageChangeInfoLayer>("settings", own);
  for (auto* head : {"Panel_changenick", "Panel_changename", "Panel_changeopenrecruitment", "Panel_changeslogan"})
    tap(std::string("ScrollView_menu/") + head);
  next("settings_open");
  // The same taps again fold the four sections, which makes room for the one with the rank titles.
  for (auto* head : {"Panel_changenick", "Panel_changename", "Panel_changeopenrecruitment", "Panel_changeslogan"})
    tap(std::string("ScrollView_menu/") + head);
  tap("ScrollView_menu/Panel_changerankname");
  next("settings_titles");
}

TEST_F(Pictures, ofMembers) {
  picture<UnionMemberLayer>("members_closed", own, false);
  networkManager->receive(SCGetGangMemResp{.list = {members(42)}});
  next("members_closed");
  // From the third head to the first, so that a group unfolds below the heads still to be tapped.
  for (int head : {3, 2, 1}) tap("ScrollView_menu/Panel_head#" + std::to_string(head));
  next("members");
  picture<UnionMemberManageLayer>("member_r4", members(9)[6], own);
  playerData().stBasic.nGangRLevel = 5;
  picture<UnionMemberManageLayer>("member_r5", members(9)[4], own);
  // The same member as in the picture before, but of another alliance, so any difference between
  // the two comes from that alone.
  picture<UnionMemberManageLayer>("member_foreign", members(9)[4], other);
  picture<UnionMemberRankInfoLayer>("ranks");
  picture<SearchPlayerLayer>("invite_empty", own);
  SCRecommendPlayerToGangResp found;
  // The first has a power of 0, and the icons run from 1 to 10 and start again: the eleventh
  // stranger has icon 1 once more.
  for (int i = 0; i < 15; i++)
    found.list.vResult.push_back(
        {.pid = i + 1, .nFP = 12345 * i, .nIcon = 1 + i % 10, .strName = "Stranger_" + std::to_string(i)});
  networkManager->receive(found);
  next("invite");
}

TEST_F(Pictures, ofOthers) {
  picture<ViewUnionLayer>("page_member", other, true);
  playerData().stBasic.nGangID = 0;
  // Without a name nothing is shot yet: the player now belongs to no alliance, and the page is to
  // be seen with the leader that the answer below brings.
  picture<ViewUnionLayer>("", other, true);
  auto about = GangSearchItem{._id = other, .strLeader = "Orion", .nLeardPid = 5};
  networkManager->receive(SCGetPlayerGangInfoResp{about});
  next("page");
  picture<SearchUnionLayer>("search_few");
  SCRecommendGangResp found;
  // The first name is twenty times W, about the widest letter there is, to show whether a long
  // name still fits its box. Power grows up to 11 * 12345678 = 135,802,458, which an int holds.
  for (int i = 0; i < 12; i++)
    found.list.vResult.push_back({._id = 20 + i,
                                  .strName = i ? "Alliance_" + std::to_string(i) : "WWWWWWWWWWWWWWWWWWWW",
                                  .strLeader = "Leader of them",
                                  .nMemNum = 28 + i,
                                  .nMemMax = 50,
                                  .nFP = 12345678 * i,
                                  .nIcon = i + 1});
  networkManager->receive(found);
  next("search", 1);
  tap("Panel_bottom/Button_creatalliance");
  next("found");
  // The empty result arrives while the form for a new alliance covers the list; closing the form
  // uncovers it.
  networkManager->receive(SCSearchGangResp{});
  tap("Panel_creatalliance_bg/Panel_create/Button_close");
  next("search_nobody");
  playerData().stBasic.nJoinedGang = 0;
  picture<SearchUnionLayer>("reward");
}

TEST_F(Pictures, ofTalkAndHelp) {
  int now = int(store()._curTime);
  picture<UnionBBSLayer>("board_empty", own);
  SCGetGangLeavContentResp page;
  // Texts that would show a mistake at once: markup and format characters that must appear as
  // typed, a long one that wraps, and a Cyrillic one without a blank to break at.
  const char* words[] = {
      "Hello!", "<color=255,0,0,255>Red</color> and <img=ic_flag.png>, as it was typed",
      ("Who lives near the third gate? I have more crystal than my depot can hold, and I would rather "
       "give it to somebody than have it taken."),
      "ЙцукенгшщзхъфывапролджэЙцукенгшщзхъфывапролджэЙцукенгшщзхъфывапролджэ", "%s %d %n"};
  // Every fourth post has icon type 0 and every third is by somebody who is no member. The two
  // patterns meet at i = 11, so twelve posts contain all four combinations.
  for (int i = 0; i < 12; i++)
    page.textInfo.vInfo.push_back({.text = words[i % 5],
                                   .nTime = now - 900 * i,
                                   .nIcon = 1 + i,
                                   .nIconType = i % 4 != 3,
                                   .nGangMember = i % 3 != 2,
                                   .sname = "Commander " + std::to_string(i)});
  networkManager->receive(page);
  next("board");

  picture<UnionCDList>("help_empty");
  SCPushGangCDList list;
  // Numbers the requests by their place in the list: the fifth gets cdid 5 and has 4 of 8 helps.
  auto ask = [&](int type, int about, const char* who) {
    int id = int(list.list.vCD.size());
    list.list.vCD.push_back({.cdid = id + 1,
                             .nCDType = type,
                             .nPos = about,
                             .nIcon = id + 1,
                             .nHelpNum = id,
                             .nHelpMax = 8,
                             .strName = who});
  };
  // nPos says what a request is about. For ships and technologies the first id of the table is
  // taken, so that the entry surely exists.
  ask(CDFUN_TYPE_BLDLVUP, 6012, "Lyra"), ask(CDFUN_TYPE_TRAIN, tables::ship_ship.begin()->id, "Vega"),
      ask(CDFUN_TYPE_REPAIR, 0, "Orion");
  ask(CDFUN_TYPE_BLDLVUP, 1012, "Nova"), ask(CDFUN_TYPE_TECH, tables::technology_data.begin()->id, "Deneb");
  networkManager->receive(list);
  next("help");
}

TEST_F(Pictures, ofWhatItResearchesAndOwns) {
  play(.1f);
  int now = int(store()._curTime);
  // 102 is the technology under research, with cooldown 900; donations wait for cooldown 901,
  // which is marked red.
  auto detail = [](std::vector<GangTechItem> technologies) {
    networkManager->receive(SCGetGangInfoResp{.info = {._id = own,
                                                       .nGangPoint = 1234567,
                                                       .nTechLeveupCDID = 900,
                                                       .nTechLeveupDataID = 102,
                                                       .nTechGongxianCDID = 901,
                                                       .nTechGongxianCDRed = 1,
                                                       .stTech = {.vTech = std::move(technologies)}}});
  };
  changes(GANG_Honor, 0, 12450);
  picture<UnionTech>("tech_new", own);
  // Both cooldowns are added before the detail that refers to them by id.
  store()._cdMgr->add({.vCDs = {{._id = 900, .nCurFinTime = 9000, .nAllTime = 30000},
                                {._id = 901, .nCurFinTime = 500, .nAllTime = 9000}}});
  detail({{101, 2, 12000, 2}, {102, 4, 0, 0}, {103, 1, 78000, 2}, {104, 5, 10000, 1}, {105, 5, 0, 0}, {106, 2, 1, 1}});
  next("tech");
  picture<UnionTechDonate>("donate_asked", 101);
  networkManager->receive(SCGangTechDetailResp{
      .stInfo = {.xlsid = 101, .vGongxianRes = {{1, 3000, 40, 200}, {-1, 0, 0, 0}, {4, 30, 1000, 5000}}}});
  next("donate");
  // Donations are marked red, so this tap asks for payment instead of giving, as
  // whoHasDonatedTooOftenPaysOrWaits checks.
  tap("Panel_donate/Button_donate_1");
  next("donate_again");

  picture<UnionStoreLayer>("store_catalog", own);
  tap("Panel_classbutton/Button_shop");
  networkManager->receive(SCGangShopListResp{});
  next("store_empty");
  // The last row has 99999 pieces, to show how a wide count fits.
  networkManager->receive(SCGangShopListResp{.stShop = {{{1, 12}, {2, 1}, {5, 3}, {9, 99999}}}});
  next("store");
  tap("ScrollView_item/Panel_row/Panel_storeitem1");
  next("store_buy");
  tap("Panel_buyconfirm/Button_buy");
  // One of the twelve pieces of row 1 is bought, so 11 are left.
  networkManager->receive(SCGangShopBuyResp{1, 1, 11});
  next("store_bought", 1);

  picture<UnionDonateRankLayer>("gifts_asked", own);
  networkManager->receive(SCGetGangPointAndHonorRankResp{.nNextRefreshTime = now + 5000});
  next("gifts_empty");
  SCGetGangPointAndHonorRankResp ranking{.nNextRefreshTime = now + 5000};
  // The ids fall from me + 4, which makes i = 4, the fifth place, the player's own line. The first
  // line carries the widest name and the largest numbers.
  for (int i = 0; i < 20; i++)
    ranking.vRankDisplayArray.push_back({me + 4 - i, i ? "Commander " + std::to_string(i) : "WWWWWWWWWWWW", i + 1,
                                         12345678 / (i + 1), 98765432 / (i + 1)});
  networkManager->receive(ranking);
  next("gifts");
}

TEST_F(Pictures, ofWar) {
  play(.1f);
  int now = int(store()._curTime);
  picture<UnionBattle>("battles_empty", own);
  // Each pair of sides is used twice with the roles exchanged, so own attacks and own defences
  // stand next to each other.
  BattleRallySide we{
      .nPos = 1230456, .strName = "Orion", .nMaxCnt = 4, .nGangID = own, .vUnit = {{.nIconID = 1}, {.nIconID = 2}}},
      they{.nPos = 2230456, .strName = "Ironclaw", .nMaxCnt = 4, .nGangID = other, .vUnit = {{.nIconID = 5}}};
  BattleIngSide lyra{.pid = 3, .nGangId = own, .nBasePos = 1230456, .strName = "Lyra", .nIconID = 3},
      iron{.pid = 4, .nGangId = other, .nBasePos = 9990999, .strName = "WWWWWWWWWWWWWWWW", .nIconID = 4};
  networkManager->receive(SCBatIngListResp{
      .stInfo = {.vBattle = {{._id = 1, .nStartTime = now, .nEndTime = now + 300, .stAttk = lyra, .stDef = iron},
                             {._id = 2, .nStartTime = now, .nEndTime = now + 90000, .stAttk = iron, .stDef = lyra}},
                 .vRally = {{._id = 3, .nStartTime = now, .nEndTime = now + 500, .stAttk = we, .stDef = they},
                            {._id = 4, .nStartTime = now, .nEndTime = now + 500, .stAttk = they, .stDef = we}}}});
  next("battles");
  picture<UnionBattleHistory>("history_asked");
  networkManager->receive(SCGetGBattleHistoryInfoResp{});
  next("history_empty");
  SCGetGBattleHistoryInfoResp page;
  // Wins come every third time and the defender's tag every second time, so the first six entries
  // show all four combinations, also that of a name without a tag.
  for (int i = 0; i < 20; i++)
    page.retInfo.historyInfo.push_back({.bAttackWin = i % 3 == 0,
                                        .nTime = now - 4000 * i,
                                        .defInfo = {i % 2 ? "IRN" : "", "Ironclaw"},
                                        .attckInfo = {"NVG", "WWWWWWWWWWWWWWWW"}});
  networkManager->receive(page);
  next("history");

  picture<UnionReinforceLayer>("reinforce", SCYuanJunInfoResp{3000, 12000, 1230456});
  playerData().stBasic.nResTax = 50, playerData().stBasic.nResGiveMax = 100000;
  picture<UnionResHelpLayer>("goods_asked", 3, "Lyra", 1230456);
  networkManager->receive(SCForecastMoveNeedTimeResp{1, 3000});
  // At 9 the member's base is too low for all goods, and fewer rows are offered; 20 below brings
  // the others.
  networkManager->receive(SCGangMemSInfoResp{9});
  next("goods_two");
  networkManager->receive(SCGangMemSInfoResp{20});
  next("goods");
}
