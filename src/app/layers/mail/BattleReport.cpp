/*
 * Fills the report screen of one battle from the JSON text of a mail. The constructor parses it
 * into a CFightResultInfo and hands the parts to helpers: showResources for what was won or lost,
 * showSide for each of the two columns of the table of losses, and showBonuses for the bonuses of
 * both sides. The panels are found through part inside ScrollView_report, and are stacked after
 * the helpers have hidden or resized them.
 */
#include "common/Buildings.h"
#include "gen/protocol/mail.h"
#include "gen/tables/battle_report_Sheet1.h"
#include "gen/tables/items_Item.h"
#include "gen/Texts.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Times.h"

/// One battle: how it ended and why, what it brought, and what each side lost.
class EmailBattleInfoLayer : public BasicLayer {
public:
  explicit EmailBattleInfoLayer(int id) {
    initUI("res/ui/Layer/mail_battle_rep.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    auto* found = emailMgr->find(id);
    auto mail = found ? *found : EMail();
    // A mail that is gone or whose text does not parse becomes a default report, so the code below
    // needs no checks for null.
    auto battle = fromJson<CFightResultInfo>(mail.text).value_or(CFightResultInfo());
    // The report is captured by value, since the local one is gone by the time the button is
    // released.
    onRelease("Panel_bottom/Button_details", [battle] { utils::createView1<EmailBattleDetailView>(battle); });

    ui<Text>("Panel_topbar/Text_title")
        .setText(utils::capitals((battle.isDefense ? texts::DefenseTips() : texts::AttackTips()) + " " +
                                 (battle.isWin ? texts::WinTips() : texts::FailedTips())));
    auto& outcome = part("Panel_outcome");
    ui(outcome, "Panel_win").visible = battle.isWin;
    ui(outcome, "Panel_lose").visible = !battle.isWin;
    utils::doLabelTime(ui<Text>(outcome, "Text_Date"), ui<Text>(outcome, "Text_Time"), mail.nCreateTime);
    // The place is the defender's: the player's own position after a defense, the enemy's after an
    // attack.
    auto place = TilePos(battle.isDefense ? battle.mineInfo.nPos : battle.enemyInfo.nPos);
    ui<Text>(outcome, "Text_location").setText(texts::BattleAtTips() + " [" + utils::coordinates(place) + "]");
    part("Panel_lesson").visible = !mail.title.empty();
    ui<Text>(part("Panel_lesson"), "Text_lesson").setText(mail.title);

    showResources(battle.mineResInfo.vGainInfo);
    showSide("mine", "Panel_mine", battle.mineInfo);
    showSide("enemy", "Panel_enemy", battle.enemyInfo);
    showBonuses(battle.mineForcesAttr.vAttr, battle.enemyForcesAttr.vAttr);
    ui<Scroll>("ScrollView_report").stack(5);
    if (found && !mail.bRead) emailMgr->sendSingleEmail(id);
  }

private:
  Widget& part(const char* name) { return ui(ui("ScrollView_report"), name); }

  // Goes through the resources in the order of buildings::resources, not in the order of the
  // report. A slot is taken only by a resource that is shown, so the cells fill without gaps, and
  // those left over up to the fourth are hidden.
  void showResources(const std::vector<BattleSideGainInfo>& gains) {
    auto& panel = part("Panel_resource");
    panel.visible = !gains.empty();
    int slot = 0;
    for (int resource : buildings::resources) {
      auto gain = std::ranges::find(gains, resource, &BattleSideGainInfo::id);
      auto* item = tables::items_Item.find(resource);
      if (gain == gains.end() || !item) continue;
      auto& cell = ui(panel, "Panel_res" + std::to_string(++slot));
      ui<Image>(cell, "Image_icon").setFrame(item->item_icon + ".png");
      ui<Text>(cell, "Text_name").setText(item->name);
      auto& number = ui<Text>(cell, "Text_num");
      number.setText(utils::toDiamondChar(gain->plunderNum));
      if (gain->plunderNum < 0) number.setColor(themeText("lack").color);
      // The bar shows how large the change is against bNum, whatever its sign: -300 of 400 gives
      // 75, and 900 of 400 stops at 100. A bNum of zero leaves the bar empty instead of dividing
      // by it.
      float share = gain->bNum ? std::abs(float(gain->plunderNum) / float(gain->bNum)) : 0;
      ui<Bar>(cell, "Panel_track/Bar_share").percent = 100 * std::min(1.f, share);
    }
    while (slot < 4) ui(panel, "Panel_res" + std::to_string(++slot)).visible = false;
  }

  void showSide(const char* column, const char* head, const BattleSideInfo& side) {
    auto& panel = part("Panel_sides");
    auto& who = ui(panel, head);
    utils::loadPlayerIcon(ui<Image>(who, "Image_head"), side.nIcon);
    ui<Text>(who, "Text_name").setText(side.name);
    utils::addPosListenr(ui<Text>(who, "Text_pos"), TilePos(side.nPos));
    // A power loss of zero leaves the cell blank, whereas the counts below do show a zero.
    ui<Text>(ui(panel, "powerLoss"), column).setText(side.powerLoss ? utils::toDiamondChar(side.powerLoss) : "");
    for (auto [row, number] : {std::pair{"killNum", side.killNum},
                               {"lossNum", side.lossNum},
                               {"hurtNum", side.hurtNum},
                               {"surviveNum", side.surviveNum},
                               {"lossTrapNum", side.lossTrapNum}})
      ui<Text>(ui(panel, row), column).setText(utils::toDiamondChar(number));
  }

  using Bonuses = std::vector<TroopForcesAttrItem>;
  /// Each side's own, from the top.
  void showBonuses(const Bonuses& mine, const Bonuses& enemy) {
    auto& panel = part("Panel_attributes");
    constexpr float pitch = 42;
    size_t rows = std::max(mine.size(), enemy.size());
    panel.visible = rows > 0;
    // The panel has room for one line as it is. With three bonuses on one side and two on the
    // other, rows is 3 and the panel grows by 2 * 42 = 84.
    if (rows > 1) panel.resize(panel.size + Vec2{0, pitch * float(rows - 1)});
    for (auto& [name, bonuses] : {std::pair{"Panel_mine", &mine}, {"Panel_enemy", &enemy}}) {
      auto& pattern = ui(panel, name);
      float down = 0;
      for (auto& bonus : *bonuses) {
        auto* row = tables::battle_report_Sheet1.find(bonus.nExclID);
        if (!row) continue;
        auto& line = panel.add(pattern.clone());
        // exchange hands back the old offset and moves it on for the next line, so lines sit 0,
        // 42, 84 below the pattern. A bonus without a table row has been skipped before this and
        // takes up no line.
        line.pos.y -= std::exchange(down, down + pitch);
        // The name ends at the first '&'. Without one, find gives npos, min turns that into the
        // length, and the whole text is the name.
        auto cut = std::min(row->en_text.find('&'), row->en_text.size());
        ui<Text>(line, "Text_name").setText(row->en_text.substr(0, cut));
        // Only the part from the '&' on is counted: "A&%d%%" has three percent signs and shows a
        // percentage, "A&%d" has one and shows a plain number.
        bool percent = std::count(row->en_text.begin() + ptrdiff_t(cut), row->en_text.end(), '%') > 1;
        ui<Text>(line, "Text_num").setText(percent ? inPercent(bonus.nValue) : utils::toDiamondChar(bonus.nValue));
      }
      // Hidden only after the loop, because the lines are cloned from it while it is still
      // visible.
      pattern.visible = false;
    }
  }
  static std::string inPercent(int tenths) {  // "+12.5%", "+12%"
    char text[24];
    // The plus flag signs zero and gains too, and %g drops a decimal of zero: 0 gives "+0%" and
    // -30 gives "-3%".
    std::snprintf(text, sizeof text, "%+g%%", tenths / 10.);
    return text;
  }
};
OPENS(EmailBattleInfoLayer);
