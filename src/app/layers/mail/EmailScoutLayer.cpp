#include "common/Scouting.h"
#include "common/Texts.h"
#include "gen/protocol/mail.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/ship_ship.h"
#include "gen/Texts.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/Services.h"
#include "src/app/util/Cells.h"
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
    auto report = mail ? fromJson<EmailDetectPara>(mail->text).value_or(EmailDetectPara()) : EmailDetectPara();

    bool own = report.subType == EMAIL_SUB_TYPE_DETECT;
    auto& outcome = ui(scroll(), "Panel_outcome");
    ui(outcome, "Panel_success").visible = own;
    ui(outcome, "Panel_scouted").visible = !own;
    utils::doLabelTime(ui<Text>(outcome, "Text_Date"), ui<Text>(outcome, "Text_Time"), report.time);
    auto& who = ui(scroll(), "Panel_player");
    utils::loadPlayerIcon(ui<Image>(who, "Image_head"), report.icon);
    ui<Text>(who, "Text_name").setText(report.playerName);
    utils::addPosListenr(ui<Text>(who, "Text_pos"), {report.x, report.y});
    ui(who, "Panel_mark").visible = !own;
    showResources(report.resData.vResUnit);

    auto heading = take("Panel_heading"), ship = take("Panel_ship"), turrets = take("Panel_turrets"),
         unseen = take("Panel_unseen");
    auto& figures = report.vProperty.vProperty;
    auto figure = [&](int kind) {  // of several the last one counts
      auto found = std::ranges::find(figures.rbegin(), figures.rend(), kind, &EMailDetectPropertyItem::id);
      return found == figures.rend() ? nullptr : &*found;
    };
    auto head = [&](const std::string& caption, const std::string& value) {
      auto& panel = ui(scroll().inner().add(heading->clone()), "Panel_section");
      ui<Text>(panel, "Text_name").setText(utils::capitals(caption));
      ui<Text>(panel, "Text_num").setText(value);
    };
    auto tellUnseen = [&](int section, const std::string& caption, const char* why) {
      auto* level = figure(scouting::unseen + section);
      if (!level) return;
      head(caption, "?");
      ui<Text>(scroll().inner().add(unseen->clone()), "Text_why").setText(texts::fill(why, {level->value}));
    };
    tellUnseen(scouting::Resources, "Resources", "Your Radar Station cannot see them before level %d.");
    tellUnseen(scouting::Wall, getText("4.0"), "Your Radar Station cannot measure it before level %d.");
    if (auto* wall = figure(scouting::Wall)) {
      auto* full = figure(scouting::FullWall);
      head(getText("4.0"), number(wall->value, wall->nBlur) + (full ? "/" + utils::toDiamondChar(full->value) : ""));
    }
    auto& forces = report.vforces.vForces;
    for (auto [kind, caption] :
         {std::pair{scouting::Fleets, "6.0"}, {scouting::Reinforcements, "7.0"}, {scouting::Facilities, "8.0"}}) {
      tellUnseen(kind, getText(caption), "Your Radar Station cannot count them before level %d.");
      if (auto* total = figure(kind)) head(getText(caption), number(total->value, total->nBlur));
      auto force = std::ranges::find(forces, kind, &EMailForce::id);
      if (force == forces.end()) continue;
      for (auto& [id, count] : force->vTeam)
        if (auto* row = tables::ship_ship.find(id)) {
          auto& cell = scroll().inner().add(ship->clone());
          utils::doShipUI(cell, *row, count);
          ui<Text>(cell, "Text_name").setText(row->ship_name);
        }
    }
    if (auto force = std::ranges::find(forces, scouting::Turrets, &EMailForce::id); force != forces.end()) {
      auto& pair = scroll().inner().add(turrets);
      for (size_t i = 0; i < 2; i++) {
        auto& slot = ui(pair, "Panel_turret" + std::to_string(i + 1));
        slot.visible = i < force->vTeam.size();
        if (slot.visible)
          ui<Text>(slot, "Text_level").setText(texts::AttkLevelTips() + std::to_string(force->vTeam[i].nValue));
      }
    }
    scroll().stack();
    scroll().opacity = 0;
    scroll().run(seq({delay(.3f), fadeIn(.3f)}));
    if (mail && !mail->bRead) emailMgr->sendSingleEmail(id);
  }

private:
  Scroll& scroll() { return ui<Scroll>("ScrollView_report"); }
  std::shared_ptr<Widget> take(const char* name) {
    auto& pattern = ui(scroll(), name);
    auto copy = pattern.clone();
    pattern.remove();
    return copy;
  }
  static std::string number(int value, int guessed) { return (guessed ? "~" : "") + utils::toDiamondChar(value); }

  void showResources(const std::vector<EMailResUnit>& resources) {
    auto& panel = ui(scroll(), "Panel_resource");
    panel.visible = !resources.empty();
    int slot = 0;
    for (int resource : {1, 2, 3, 0}) {
      auto seen = std::ranges::find(resources.rbegin(), resources.rend(), resource, &EMailResUnit::id);
      auto* item = tables::items_Item.find(resource);
      if (seen == resources.rend() || !item) continue;
      auto& cell = ui(panel, "Panel_res" + std::to_string(++slot));
      ui<Image>(cell, "Image_icon").setFrame(uiConfig::ResIconArray[resource]);
      ui<Text>(cell, "Text_name").setText(item->name);
      ui<Text>(cell, "Text_had").setText(number(seen->had, seen->nBlur));
      ui<Text>(cell, "Text_uncollected").setText(number(seen->unCollect, seen->nBlur));
    }
    while (slot < 4) ui(panel, "Panel_res" + std::to_string(++slot)).visible = false;
  }
};
OPENS(EmailScoutLayer);
