/*
 * Builds a scouting report out of whatever pieces the server sent. The constructor parses the mail
 * into _report, fills the fixed panels for outcome, player and resources, then takes the pattern
 * widgets out of the scroll view and adds a clone for each heading, ship or explanation. Sections
 * are added in the order of the calls, so that order is the order on the screen, and stack comes
 * after the last of them. Figures, forces and notes about what stayed unseen are looked up by
 * kind, and a kind that is absent adds nothing.
 */
#include "common/Buildings.h"
#include "common/Scouting.h"
#include "common/Texts.h"
#include "gen/protocol/mail.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/ship_ship.h"
#include "gen/Texts.h"
#include "gen/texts/mail.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Times.h"

/// What a scout has seen, as far as the server tells; or who has sent one to the player's base.
class EmailScoutLayer : public BasicLayer {
public:
  explicit EmailScoutLayer(int id) {
    initUI("res/ui/Layer/mail_scout_rep.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    auto* mail = emailMgr->find(id);
    // Without a mail, or with text that does not parse, _report keeps default values and the
    // screen is still filled.
    if (mail) _report = fromJson<EmailDetectPara>(mail->text).value_or(EmailDetectPara());
    showOutcome();
    showResources();

    // This has to come before the first head, tellUnseen or showForce, which clone these patterns.
    _heading = take("Panel_heading"), _ship = take("Panel_ship"), _unseen = take("Panel_unseen");
    // Needed for a single call, so this pattern is handed to showTurrets and not kept as a field.
    auto turrets = take("Panel_turrets");
    tellUnseen(scouting::Resources, texts::mail::scoutedResources(), texts::mail::resourcesUnseen);
    tellUnseen(scouting::Wall, getText("4.0"), texts::mail::wallUnseen);
    if (auto* wall = figure(scouting::Wall)) {
      auto* full = figure(scouting::FullWall);
      // The full strength follows after a slash only if the report has it, and without a mark for
      // a guess: a guessed 500 of 800 reads "~500/800".
      head(getText("4.0"), number(*wall) + (full ? "/" + utils::toDiamondChar(full->value) : ""));
    }
    showForce(scouting::Fleets, getText("6.0"), texts::mail::shipsUnseen);
    showForce(scouting::Reinforcements, getText("7.0"), texts::mail::shipsUnseen);
    showForce(scouting::Facilities, getText("8.0"), texts::mail::defensesUnseen);
    showTurrets(turrets);

    scroll().stack();
    utils::fadeInLate(scroll());
    if (mail && !mail->bRead) emailMgr->sendSingleEmail(id);
  }

private:
  Scroll& scroll() { return ui<Scroll>("ScrollView_report"); }
  std::shared_ptr<Widget> take(const char* name) { return utils::takeOut(ui(scroll(), name)); }
  /// Guesses are marked.
  static std::string number(int value, int guessed) { return (guessed ? "~" : "") + utils::toDiamondChar(value); }
  static std::string number(const EMailDetectPropertyItem& figure) { return number(figure.value, figure.nBlur); }

  // The player's own scouting is told by EMAIL_SUB_TYPE_DETECT; any other subType is shown as
  // having been scouted, with the mark on the other player.
  void showOutcome() {
    bool own = _report.subType == EMAIL_SUB_TYPE_DETECT;
    auto& outcome = ui(scroll(), "Panel_outcome");
    ui(outcome, "Panel_success").visible = own;
    ui(outcome, "Panel_scouted").visible = !own;
    utils::doLabelTime(ui<Text>(outcome, "Text_Date"), ui<Text>(outcome, "Text_Time"), _report.time);
    auto& who = ui(scroll(), "Panel_player");
    utils::loadPlayerIcon(ui<Image>(who, "Image_head"), _report.icon);
    ui<Text>(who, "Text_name").setText(_report.playerName);
    utils::addPosListenr(ui<Text>(who, "Text_pos"), {_report.x, _report.y});
    ui(who, "Panel_mark").visible = !own;
  }

  void showResources() {
    auto& resources = _report.resData.vResUnit;
    auto& panel = ui(scroll(), "Panel_resource");
    panel.visible = !resources.empty();
    int slot = 0;
    for (int resource : buildings::resources) {
      // Searched from the back, so that of several entries for one resource the last one counts,
      // as in figure.
      auto seen = std::ranges::find(resources.rbegin(), resources.rend(), resource, &EMailResUnit::id);
      auto* item = tables::items_Item.find(resource);
      if (seen == resources.rend() || !item) continue;
      // The slot moves on only for a resource that is shown, so the cells fill from the first
      // without gaps and the rest are hidden below.
      auto& cell = ui(panel, "Panel_res" + std::to_string(++slot));
      ui<Image>(cell, "Image_icon").setFrame(uiConfig::ResIconArray[resource]);
      ui<Text>(cell, "Text_name").setText(item->name);
      ui<Text>(cell, "Text_had").setText(number(seen->had, seen->nBlur));
      // One nBlur covers both numbers of a resource, so they are marked as guesses together or not
      // at all.
      ui<Text>(cell, "Text_uncollected").setText(number(seen->unCollect, seen->nBlur));
    }
    while (slot < 4) ui(panel, "Panel_res" + std::to_string(++slot)).visible = false;
  }

  // Sections with a heading

  /// Of several of a kind the last one counts.
  const EMailDetectPropertyItem* figure(int kind) const {
    // The result points into _report, so it is good only as long as _report is left unchanged.
    auto& all = _report.vProperty.vProperty;
    auto found = std::ranges::find(all.rbegin(), all.rend(), kind, &EMailDetectPropertyItem::id);
    return found == all.rend() ? nullptr : &*found;
  }
  // Unlike figure, this takes the first match.
  const EMailForce* force(int kind) const {
    auto& all = _report.vforces.vForces;
    auto found = std::ranges::find(all, kind, &EMailForce::id);
    return found == all.end() ? nullptr : &*found;
  }
  void head(const std::string& caption, const std::string& value) {
    auto& panel = ui(scroll().inner().add(_heading->clone()), "Panel_section");
    ui<Text>(panel, "Text_name").setText(utils::capitals(caption));
    ui<Text>(panel, "Text_num").setText(value);
  }
  // A part that stayed unseen is reported as a figure of its own, whose id is the section plus
  // scouting::unseen. Its value is the level that why puts into the explanation. Without such a
  // figure the section was not withheld, and nothing is added.
  void tellUnseen(int section, const std::string& caption, std::string (*why)(texts::Whole level)) {
    auto* level = figure(scouting::unseen + section);
    if (!level) return;
    head(caption, "?");
    ui<Text>(scroll().inner().add(_unseen->clone()), "Text_why").setText(why(level->value));
  }
  // The three pieces are independent: the note about what is unseen, the total, and the ships
  // themselves. The total can stand without a list of ships when the report gives no more than
  // that.
  void showForce(int kind, const std::string& caption, std::string (*unseen)(texts::Whole level)) {
    tellUnseen(kind, caption, unseen);
    if (auto* total = figure(kind)) head(caption, number(*total));
    if (auto* seen = force(kind))
      for (auto& [id, count] : seen->vTeam)
        if (auto* row = tables::ship_ship.find(id)) {
          auto& cell = scroll().inner().add(_ship->clone());
          utils::doShipUI(cell, *row, count, true);
          ui<Text>(cell, "Text_name").setText(row->ship_name);
        }
  }
  void showTurrets(const std::shared_ptr<Widget>& panel) {
    auto* seen = force(scouting::Turrets);
    if (!seen) return;
    auto& pair = scroll().inner().add(panel->clone());
    // The pattern has two slots. With one turret the second is hidden, and the test against the
    // size also guards the index into vTeam.
    for (size_t i = 0; i < 2; i++) {
      auto& slot = ui(pair, "Panel_turret" + std::to_string(i + 1));
      slot.visible = i < seen->vTeam.size();
      if (slot.visible)
        ui<Text>(slot, "Text_level").setText(texts::AttkLevelTips() + std::to_string(seen->vTeam[i].nValue));
    }
  }

  EmailDetectPara _report;
  std::shared_ptr<Widget> _heading, _ship, _unseen;  // patterns
};
OPENS(EmailScoutLayer);
