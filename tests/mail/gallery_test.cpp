// Reports that say as much as they can, and as little: GALLERY=DIR build/dev/test_mail --gtest_filter='Gallery*'
#include "tests/Gallery.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/gameMaster.h"
#include "gen/protocol/mail.h"
#include "gen/tables/battle_report_Sheet1.h"
#include "gen/tables/ship_ship.h"
#include "src/app/layers/mail/Screens.h"

namespace {

constexpr const char* longName = "WWWWWWWWWWWWWWWWWWWW";
// Nine digits, and still within a 32-bit int when negated.
constexpr int much = 987654321;

// Mails are put into the client as the server's answer would bring them, then their screens are
// opened and photographed. The tests hold no expectations of their own: their yield is the
// pictures, taken with the longest names and largest numbers or with next to nothing.
class GalleryMail : public Gallery {
protected:
  static constexpr int dayAgo = 86400;
  // Returns the id of the new mail, which the screens for a single mail need. The id is raised in
  // the first initialiser, so the icon at the end already uses the new one: mail 10 gets icon 1,
  // mail 11 icon 2.
  int arrive(int type, const std::string& text, const std::string& title = "") {
    EMail mail{._id = ++_last,
               .nType = type,
               .nCreateTime = int32_t(clock.unixTime()) - dayAgo,
               .sender = longName,
               .title = title,
               .text = text,
               .nIconID = 1 + _last % 10};
    networkManager->receive(SCGetEmailListResp{.stList = {.vEmail = {mail}}});
    return _last;
  }
  // Takes the screen as it opens, and once more under the name with "_end" after scrolling down. A
  // screen with none of these lists gives one picture, as the cast of a null pointer is null
  // again.
  void picture(const std::string& name) {
    play(1);
    shot(name);
    for (auto* list : {"ScrollView_report", "ScrollView_reports", "ScrollView_ships"})
      if (auto* scroll = dynamic_cast<Scroll*>(findByPath(utils::screens().top()->widget(), list))) {
        scroll->scrollTo({0, 100});
        play(.3f);
        shot(name + "_end");
      }
  }
  void closeAll() {
    utils::clearViews();
    play(.3f);
  }

private:
  // Runs on through a whole test, so mails sent for one screen do not take the ids of those sent
  // for another.
  int _last = 0;
};

const std::string lesson =
    "They were 12 times as strong. Scout first, and begin with somebody smaller. A shield keeps such fleets off.";

// One value fills all the figures, so a report is either at its widest or all zeros.
BattleSideInfo side(int value) {
  return {.name = longName,
          .nPos = 9990999,
          .nIcon = 3,
          .killNum = value,
          .lossNum = value,
          .hurtNum = value,
          .lossTrapNum = value,
          .surviveNum = value,
          .powerLoss = value};
}

// Each fleet holds the table's ships with a Job up to 8, so the lists grow with the table. The two
// cannons are added by id and carry a value for l that the ships leave at its default.
AllFightFormations everyShip(int fleets, bool cannons) {
  AllFightFormations all;
  for (int i = 0; i < fleets; i++) {
    FightFormation fleet{.name = longName};
    for (auto& ship : tables::ship_ship)
      if (ship.Job <= 8) fleet.vFormationUnit.push_back({ship.id, much, much, much, much, much});
    if (cannons)
      for (int id : {90000009, 90000019}) fleet.vFormationUnit.push_back({.id = id, .k = much, .l = 30});
    all.vFormation.push_back(fleet);
  }
  return all;
}

}  // namespace

TEST_F(GalleryMail, battles) {
  CFightResultInfo all{.subType = EMAIL_SUB_TYPE_FIGHT,
                       .isWin = 1,
                       .isDefense = 1,
                       .mineInfo = side(much),
                       .enemyInfo = side(much),
                       .battleDetail = everyShip(2, false),
                       .defenseDetail = everyShip(2, true)};
  // Resources 0 and 2 are gained, 1 and 3 lost, so both signs are in the picture.
  for (int resource = 0; resource < 4; resource++)
    all.mineResInfo.vGainInfo.push_back({resource, resource % 2 ? -much : much, much});
  // The enemy has just the bonuses with odd ids, which leaves rows where one side has nothing to
  // show.
  for (auto& bonus : tables::battle_report_Sheet1) {
    all.mineForcesAttr.vAttr.push_back({bonus.id, 1234});
    if (bonus.id % 2) all.enemyForcesAttr.vAttr.push_back({bonus.id, 99999});
  }
  CFightResultInfo nothing{.subType = EMAIL_SUB_TYPE_FIGHT, .mineInfo = side(0), .enemyInfo = side(0)};
  // The same steps run for the fullest and the emptiest report: first the summary, then the ships
  // behind the details button. Views are closed after each, so that the next report starts on a
  // clear screen.
  for (auto& [name, report] : std::map<std::string, CFightResultInfo>{{"battle_all", all}, {"battle_none", nothing}}) {
    utils::createView1<EmailBattleInfoLayer>(arrive(EMAIL_TYPE_FIGHT, toJson(report), lesson));
    picture(name);
    tap("Panel_bottom/Button_details");
    picture(name + "_ships");
    closeAll();
  }
}

TEST_F(GalleryMail, scouts) {
  EmailDetectPara all{
      .subType = EMAIL_SUB_TYPE_DETECT, .time = 1767258245, .x = 999, .y = 999, .playerName = longName, .icon = 4};
  for (int resource = 0; resource < 4; resource++) all.resData.vResUnit.push_back({resource, much, much, 1});
  for (int kind : {4, 5, 6, 7, 8}) all.vProperty.vProperty.push_back({kind, much, 1});
  // Kinds 6 and 7 list the ships with a Job below 5, kind 8 those from 5 to 8.
  for (int kind : {6, 7, 8}) {
    all.vforces.vForces.push_back({.id = kind});
    for (auto& ship : tables::ship_ship)
      if (kind == 8 ? ship.Job > 4 && ship.Job < 9 : ship.Job < 5)
        all.vforces.vForces.back().vTeam.push_back({ship.id, much});
  }
  // These entries have no ship id: the key is 0, and the values alone tell them apart.
  all.vforces.vForces.push_back({.id = 9, .vTeam = {{0, 30}, {0, 29}, {0, 28}}});
  utils::createView1<EmailScoutLayer>(arrive(EMAIL_TYPE_FIGHT, toJson(all)));
  picture("scout_all");
  closeAll();
  // A report of being scouted knows who came and nothing more, so the rest stays at its defaults.
  utils::createView1<EmailScoutLayer>(arrive(
      EMAIL_TYPE_FIGHT, toJson(EmailDetectPara{.subType = EMAIL_SUB_TYPE_BEDETECT, .playerName = "Vega", .icon = 2})));
  picture("scouted");
}

TEST_F(GalleryMail, lists) {
  auto texts = std::vector<std::string>{
      toJson(CFightResultInfo{.subType = EMAIL_SUB_TYPE_FIGHT, .isWin = 1, .mineInfo = side(much)}),
      toJson(CFightResultInfo{.subType = EMAIL_SUB_TYPE_FIGHT, .isDefense = 1, .mineInfo = side(0)}),
      toJson(EmailDetectPara{.subType = EMAIL_SUB_TYPE_DETECT, .playerName = longName}),
      toJson(EmailDetectPara{.subType = EMAIL_SUB_TYPE_BEDETECT, .playerName = longName})};
  // Twelve mails over four texts: each kind comes three times.
  for (int i = 0; i < 12; i++) arrive(EMAIL_TYPE_FIGHT, texts[size_t(i) % texts.size()]);
  utils::createView1<EmailBattleLayer>();
  picture("battles");
  tap("Panel_topbar/Button_newmail");
  tap("Panel_bottom/CheckBox_all");
  picture("battles_chosen");
  closeAll();

  // Row 10001 is odd and makes a victory with items, 10030 a defeat without any. The remainder by
  // 4 gives the two gathering reports different resources, 1 and 2.
  for (int row : {10001, 10030}) {
    MonsterReport fight{.x = 999, .y = 999, .MonsterID = row, .Level = 30, .Win = row % 2, .Damage = much};
    fight.Power = -much, fight.Alive = much;
    if (fight.Win) fight.dropGroup.vItems = {{11101, 12}, {35001, 1234567}, {14004, 3}, {14007, 1}};
    arrive(EMAIL_TYPE_MonsterReport, toJson(fight), lesson);
    arrive(EMAIL_TYPE_ResReport, toJson(GatherReport{999, 999, row % 4, 9, much}));
    AlienInvadeReport wave{.nWin = row % 2, .nTimeStamp = 1767258245, .MonsterID = 20001, .x = 999, .y = 999};
    wave.nTotalAliens = wave.nKills = wave.nHurt = wave.nPower = wave.nDamage = much, wave.nKillRate = 100;
    arrive(EMAIL_TYPE_AlienInvade, toJson(wave), lesson);
  }
  for (int type : {EMAIL_TYPE_MonsterReport, EMAIL_TYPE_ResReport}) {
    utils::createView1<EmailResMonsterLayer>(type);
    picture(type == EMAIL_TYPE_ResReport ? "gathered" : "aliens");
    closeAll();
  }
  utils::createView1<EmailAlienInfoLayer>();
  picture("siege");
  closeAll();
  std::string line;
  for (int i = 0; i < 12; i++) line += "a long line ";
  // A title of two letters, one of 144 with spaces to break at, one of 120 without any, and one
  // with a second line.
  for (auto& title : {std::string("Hi"), line, std::string(120, 'W'), line.substr(0, 100) + "\n (To All)"}) {
    arrive(EMAIL_TYPE_USR, toJson(ChatID{.chatid = 7}), title);
    arrive(EMAIL_TYPE_SYSTEM, toJson(EmailAttachments{.content = line, .isCanGet = int32_t(title.size() % 2)}), title);
    arrive(EMAIL_TYPE_UNION, toJson(InvitationJoinNotice{.UnionName = longName}), title);
  }
  utils::createView1<EmailUsrListLayer>();
  picture("messages");
  closeAll();
  utils::createView1<EmailSystemListLayer>();
  picture("letters");
  closeAll();
  utils::createView1<EmailUnionListLayer>();
  picture("alliance");
  closeAll();
  utils::createView1<EmailLayer>();
  picture("home");
}
