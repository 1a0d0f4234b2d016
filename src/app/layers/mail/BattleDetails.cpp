/*
 * Flattens a battle into one list of rows: a heading for each side, under it the side's fleets
 * with their totals, and under each fleet its ships. The constructor fills _rows before it gives
 * the list its length and callbacks, which look rows up by index. The kind of a row decides both
 * its height and which of its panels is seen.
 */
#include "gen/protocol/mail.h"
#include "gen/tables/ship_ship.h"
#include "gen/Texts.h"
#include "gen/texts/mail.h"
#include "src/app/config/uiConfig.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/util/Format.h"

/// Every fleet of a battle, ship by ship.
class EmailBattleDetailView : public BasicLayer {
public:
  explicit EmailBattleDetailView(const CFightResultInfo& battle) {
    initUI("res/ui/Layer/mail_battle_rep_details.xml");
    onRelease("Panel_mask", [this] { close(); });
    add(texts::mail::attacker(), battle.battleDetail, false);
    add(texts::mail::defender(), battle.defenseDetail, true);
    ui<List>("ScrollView_ships")
        .setRows(
            _rows.size(), [this](Widget& row, size_t i) { show(row, _rows[i]); },
            [this](size_t i) { return _rows[i].kind == Row::Side || _rows[i].kind == Row::Fleet ? 46.f : 86.f; });
  }

private:
  // The kind tells which fields count: name for Side and Fleet, total for Fleet alone, unit for
  // Ship and Cannon.
  struct Row {
    enum Kind { Side, Fleet, Ship, Cannon } kind;
    std::string name;
    int64_t total = 0;
    FightFormationUnit unit;
  };

  void add(const std::string& side, const AllFightFormations& fleets, bool defends) {
    _rows.push_back({.kind = Row::Side, .name = side});
    for (auto& fleet : fleets.vFormation) {
      int64_t total = 0;
      for (auto& unit : fleet.vFormationUnit) total += unit.t;
      _rows.push_back({.kind = Row::Fleet, .name = fleet.name, .total = total});
      for (auto& unit : fleet.vFormationUnit) {
        // The two ids count as cannons on the defending side only; an attacker's unit with such an
        // id gets an ordinary ship row.
        bool cannon = defends && (unit.id == 90000009 || unit.id == 90000019);
        // Units without a table row are left out here, though the fleet's total includes them.
        // showShip and showCannon rely on this, as they dereference the result of find unchecked.
        if (tables::ship_ship.find(unit.id)) _rows.push_back({.kind = cannon ? Row::Cannon : Row::Ship, .unit = unit});
      }
    }
  }

  void show(Widget& row, const Row& what) {
    // Must keep the order of Row::Kind, whose value is the index.
    static constexpr const char* panels[] = {"Panel_side", "Panel_fleet", "Panel_ship", "Panel_cannon"};
    for (auto* name : panels) ui(row, name).visible = name == panels[what.kind];
    auto& panel = ui(row, panels[what.kind]);
    if (what.kind == Row::Side || what.kind == Row::Fleet) ui<Text>(panel, "Text_name").setText(what.name);
    if (what.kind == Row::Fleet) ui<Text>(panel, "Text_num").setText(utils::toDiamondChar(what.total));
    if (what.kind == Row::Ship) showShip(panel, what.unit);
    if (what.kind == Row::Cannon) showCannon(panel, what.unit);
  }
  void showShip(Widget& panel, const FightFormationUnit& unit) {
    auto& ship = *tables::ship_ship.find(unit.id);
    // With "-1" as its resource, a ship keeps the image it has.
    if (ship.img_resource != "-1") ui<Image>(panel, "Image_ship").setFrame(ship.img_resource + ".png");
    ui<Text>(panel, "Text_tier").setText(uiConfig::luoMaNumber[ship.ship_tier]);
    ui<Image>(panel, "Image_job").setFrame(uiConfig::shipJobIcon[ship.Job]);
    for (auto [name, number] :
         {std::pair{"survived", unit.s}, {"damaged", unit.h}, {"kills", unit.k}, {"lost", unit.l}})
      ui<Text>(panel, name).setText(utils::toDiamondChar(number));
  }
  void showCannon(Widget& panel, const FightFormationUnit& unit) {
    auto& cannon = *tables::ship_ship.find(unit.id);
    ui<Image>(panel, "Image_ship").setFrame(cannon.img_resource + ".png");
    ui<Text>(panel, "Text_name").setText(cannon.ship_name);
    // For a cannon, l is shown as its level, while showShip shows the same field as the number
    // lost.
    ui<Text>(panel, "Text_level").setText(texts::AttkLevelTips() + std::to_string(unit.l));
    ui<Text>(panel, "kills").setText(utils::toDiamondChar(unit.k));
  }
  std::vector<Row> _rows;
};
OPENS(EmailBattleDetailView);
