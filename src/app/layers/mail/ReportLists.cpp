/*
 * Two mail screens whose rows hold whole reports: what fleets gathered or fought, and the waves of
 * an alien siege. ReportList loads the layout, calls sendCheckEmail for its type and lays out the
 * rows; a subclass supplies fill and heightOf, which show() hands to the list. Both subclasses
 * read the report as JSON from the mail's text. EmailResMonsterLayer keeps mail ids and renews
 * them on entering and on REFRESH_EMAIL_INFO, while EmailAlienInfoLayer takes its mails once, in
 * its constructor.
 */
#include "gen/protocol/mail.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/map_monster_map_monster_appearence.h"
#include "gen/Texts.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/mail/Mails.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Times.h"

namespace {

/// Reports that are short enough to stand in their list as a whole. Whoever opens it has read them.
class ReportList : public BasicLayer {
protected:
  ReportList(const char* layout, int type) {
    initUI(layout);
    onRelease("Panel_topbar/Button_back", [this] { close(true); });
    emailMgr->sendCheckEmail(type);
  }
  virtual void fill(Widget& row, const EMail&) = 0;
  virtual float heightOf(const EMail&) const = 0;  // of its row
  List& list() { return ui<List>("ScrollView_reports"); }
  // The fill callback owns a copy of the mails, so rows may be filled after show() has returned.
  // The height callback refers to the argument, so setRows must be done with it by then. Do not
  // call this from ReportList's own constructor: fill and heightOf are still pure there.
  void show(const std::vector<EMail>& mails) {
    ui("Text_nomail").visible = mails.empty();
    list().setRows(
        mails.size(), [this, mails](Widget& row, size_t i) { fill(row, mails[i]); },
        [this, &mails](size_t i) { return heightOf(mails[i]); });
  }

  void showTime(Widget& row, int64_t time) {
    utils::doLabelTime(ui<Text>(row, "Text_Date"), ui<Text>(row, "Text_Time"), time);
  }
  void showPlace(Widget& row, int x, int y) {
    auto& label = ui<Text>(row, "Text_pos");
    utils::addPosListenr(label, {x, y});
    label.setText("X:" + std::to_string(x) + "  Y:" + std::to_string(y));
  }
  void showAliens(Widget& row, int aliens, const std::string& level = "") {
    auto* look = tables::map_monster_map_monster_appearence.find(aliens);
    // The frame name stops at the first '#': "a#b" gives "a.png", and a name without one is kept
    // whole. Unknown aliens leave the picture as it stands and show the level alone.
    if (look)
      ui<Image>(row, "Image_head")
          .setFrame(look->map_monster_smallhead.substr(0, look->map_monster_smallhead.find('#')) + ".png");
    ui<Text>(row, "Text_name").setText((look ? look->map_monstername : "") + level);
  }
  void showOutcome(Widget& row, bool won, const std::string& lost) {
    auto& text = ui<Text>(row, "Text_outcome");
    text.setText(won ? texts::VictoryTips() : lost);
    text.setColor(themeText(won ? "gold" : "lack").color);
  }
  void showNumbers(Widget& row, std::initializer_list<std::pair<const char*, std::string>> numbers) {
    for (auto& [panel, number] : numbers) ui<Text>(ui(row, panel), "Text_num").setText(number);
  }
};

}  // namespace

/// What fleets have gathered, or how they fared against aliens.
class EmailResMonsterLayer : public ReportList {
public:
  explicit EmailResMonsterLayer(int type)
      : ReportList(type == EMAIL_TYPE_ResReport ? "res/ui/Layer/mail_res_rep.xml" : "res/ui/Layer/mail_mons_rep.xml",
                   type),
        _type(type) {
    onRelease("Panel_bottom/Button_clean", [type] {
      emailMgr->getMoreEmail(type, mail::page);  // older ones take their places
      emailMgr->sendDelAllEmail(type);
    });
    listen(REFRESH_EMAIL_INFO, [this] { update(); });
    mail::bindPages(list(), type);
    utils::fadeInLate(list());
  }

private:
  void onEnter() override { update(); }
  // updateList renews _mails and says whether something arrived. Its ids must be known to
  // emailMgr, as the result of find is dereferenced at once. The arrival is told after show(),
  // when the list has its new rows.
  void update() {
    bool arrived = emailMgr->updateList(_mails, _type);
    std::vector<EMail> mails;
    for (int id : _mails) mails.push_back(*emailMgr->find(id));
    show(mails);
    if (arrived) mail::tellOfArrival(list());
  }
  // Has to agree with what fill puts into the row: a fight with loot takes 307, one without loot
  // or with unreadable text 235.
  float heightOf(const EMail& mail) const override {
    if (mail.nType == EMAIL_TYPE_ResReport) return 116;
    auto fight = fromJson<MonsterReport>(mail.text);
    return fight && !fight->dropGroup.vItems.empty() ? 307 : 235;
  }
  void fill(Widget& row, const EMail& mail) override {
    showTime(row, mail.nCreateTime);
    // Unreadable text yields a default report, so the row still appears, with default values.
    if (mail.nType == EMAIL_TYPE_ResReport) showGain(row, fromJson<GatherReport>(mail.text).value_or(GatherReport()));
    else showFight(row, mail.title, fromJson<MonsterReport>(mail.text).value_or(MonsterReport()));
  }
  void showGain(Widget& row, const GatherReport& report) {
    showPlace(row, report.x, report.y);
    auto* item = tables::items_Item.find(report.ResouceType);
    auto name = item ? item->name : "";
    if (item) ui<Image>(row, "Panel_item/Image_icon").setFrame(item->item_icon + ".png");
    // Level 0 leaves the prefix out. Level 3 of an item called Ore gives the AttkLevelTips text
    // followed by "3 Ore"; Text_name shows Ore alone.
    auto level = report.Level ? texts::AttkLevelTips() + std::to_string(report.Level) + " " : "";  // of a mine
    ui<Text>(row, "Text_point").setText(level + name);
    ui<Text>(row, "Text_name").setText(name);
    ui<Text>(row, "Text_gain").setText("+" + utils::toDiamondChar(report.Gain));
  }
  void showFight(Widget& row, const std::string& lesson, const MonsterReport& report) {
    showPlace(row, report.x, report.y);
    showAliens(row, report.MonsterID, " " + texts::AttkLevelTips() + std::to_string(report.Level));
    showOutcome(row, report.Win == 1, texts::LoseTips());
    ui<Text>(row, "Text_lesson").setText(lesson);
    // The total is a sum: 80 alive and 20 damaged show 100 in Panel_total and 80 in Panel_left.
    showNumbers(row, {{"Panel_damaged", utils::toDiamondChar(report.Damage)},
                      {"Panel_power", utils::toDiamondChar(report.Power)},
                      {"Panel_total", utils::toDiamondChar(report.Alive + report.Damage)},
                      {"Panel_left", utils::toDiamondChar(report.Alive)}});
    auto& loot = report.dropGroup.vItems;
    // Loot beyond the third item is not shown. A cell is hidden when the loot runs out or the item
    // is not in the table; visible is set both ways, so a row that is filled again keeps no old
    // state.
    for (size_t i = 0; i < 3; i++) {
      auto& cell = ui(row, "Panel_loot" + std::to_string(i + 1));
      auto* item = i < loot.size() ? tables::items_Item.find(loot[i].id) : nullptr;
      cell.visible = item;
      if (!item) continue;
      ui<Image>(cell, "Panel_item/Image_icon").setFrame(item->item_icon + ".png");
      ui<Text>(cell, "Text_name").setText(item->name);
      ui<Text>(cell, "Text_num").setText("+" + utils::toDiamondChar(loot[i].num));
    }
  }
  const int _type;
  std::vector<int> _mails;  // as the list shows them
};
OPENS(EmailResMonsterLayer);

/// The waves of the alien siege, as far as they had come when it was opened.
class EmailAlienInfoLayer : public ReportList {
public:
  EmailAlienInfoLayer() : ReportList("res/ui/Layer/mail_aliensiege_rep.xml", EMAIL_TYPE_AlienInvade) {
    // By now the object is an EmailAlienInfoLayer, so the fill and heightOf below are the ones
    // called.
    show(emailMgr->getEmailListByType(EMAIL_TYPE_AlienInvade));
  }

private:
  float heightOf(const EMail&) const override { return 295; }
  void fill(Widget& row, const EMail& mail) override {
    auto report = fromJson<AlienInvadeReport>(mail.text).value_or(AlienInvadeReport());
    showTime(row, report.nTimeStamp);
    showAliens(row, report.MonsterID);
    showOutcome(row, report.nWin == 1, texts::DefeatedTips());
    ui<Text>(row, "Text_pos").setText(utils::coordinates({report.x, report.y}));
    ui<Text>(row, "Text_lesson").setText(mail.title);
    auto& attack = ui(row, "Panel_attack");
    ui<Text>(attack, "Text_aliens").setText(utils::toDiamondChar(report.nTotalAliens));
    ui<Text>(attack, "Text_kills").setText(utils::toDiamondChar(report.nKills));
    ui<Text>(attack, "Text_rate").setText(std::to_string(report.nKillRate) + "%");
    // Some panel names recur from the fight report, but with other numbers: Panel_total takes
    // nHurt and Panel_left nPoints, and nothing is summed.
    showNumbers(row, {{"Panel_total", utils::toDiamondChar(report.nHurt)},
                      {"Panel_left", utils::toDiamondChar(report.nPoints)},
                      {"Panel_power", utils::toDiamondChar(report.nPower)},
                      {"Panel_wounded", utils::toDiamondChar(report.nDamage)}});
  }
};
OPENS(EmailAlienInfoLayer);
