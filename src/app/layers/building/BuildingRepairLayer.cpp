#include <cmath>

#include "gen/Texts.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/data/Fleets.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/util/CountPicker.h"
#include "src/app/util/Format.h"
#include "src/app/util/Prices.h"
#include "src/framework/GlobalTools.h"

using Ship = tables::ship_shipRow;
using utils::toDiamondChar;

namespace {
struct Cost {
  const char* panel;
  int resource;
  int Ship::*amount;
};
constexpr Cost costs[] = {{"Panel_crystal", GAME_RESOURCE_TYPE_CRYSTAL, &Ship::crystal_recost},
                          {"Panel_elec", GAME_RESOURCE_TYPE_ELEC, &Ship::elec_recost},
                          {"Panel_gas", GAME_RESOURCE_TYPE_GAS, &Ship::gas_recost},
                          {"Panel_anti", GAME_RESOURCE_TYPE_ANTIMASTER, &Ship::am_recost}};
}  // namespace

/// Damaged ships: how many of each type are repaired, and what that costs. It begins with as many as the resources pay
/// for.
class BuildingRepairLayer : public BuildingLayer {
public:
  explicit BuildingRepairLayer(int slot) {
    initUI("res/ui/Layer/ship_repair.xml");
    auto* station = store()._buildMgr.slot(slot);
    ui<Text>("Panel_topbar/Text_title")
        .setText(texts::BuldRepairStationTips() + std::to_string(station ? station->netData.nLevel : 0));
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_damaged/Button_info", [this] { ui("Panel_tip").visible = true; });
    onRelease("Panel_tip", [this] { ui("Panel_tip").visible = false; });
    onRelease("Panel_bottom/Button_selectall", [this] { chooseAll(); });
    onRelease("Panel_bottom/Button_repair", [this] { repair(false); });
    onRelease("Panel_bottom/Button_repairnow", [this] {
      utils::createView<BuyConfirmCDCreditLayer>(0, own([this] { repair(true); }), _seconds, _price);
    });
    showShips();
    choosePaid();
    listen(UPDATE_RES, [this] { refresh(); });
  }

private:
  struct Row {
    const Ship* ship;
    int damaged;
    std::unique_ptr<utils::CountPicker> picker = std::make_unique<utils::CountPicker>();
  };

  void showShips() {
    auto forces = store().fleets->getForceTotalData();
    _damaged = forces.injured;
    for (auto& [id, count] : forces.hurt)
      if (auto* ship = tables::ship_ship.find(id)) _rows.push_back({ship, count});
    std::ranges::sort(_rows, {}, [](auto& row) { return std::pair(row.ship->ship_tier, -row.ship->Job); });
    auto& list = ui<Scroll>("ScrollView_fleet");
    auto& pattern = ui(list, "Panel_fleet");
    for (auto& row : _rows) showRow(list.inner().add(pattern.clone()), row);
    pattern.remove();
    list.stack(12);
    ui("Text_allgood").visible = _rows.empty();
  }
  void showRow(Widget& panel, Row& row) {
    ui<Image>(panel, "Panel_shipicon/Image_shipicon").setFrame(row.ship->img_resource + ".png");
    ui<Text>(panel, "Panel_shipicon/Text_tier").setText(uiConfig::luoMaNumber[row.ship->ship_tier]);
    ui<Image>(panel, "Image_job").setFrame(uiConfig::shipJobIcon[row.ship->Job]);
    ui<Text>(panel, "Text_shipname").setText(row.ship->ship_name);
    ui<Text>(panel, "Panel_input/text_totalShipNum").setText("/" + toDiamondChar(row.damaged));
    row.picker->bind({&ui<Slider>(panel, "Slider_useitem"), &ui<Edit>(panel, "Panel_input/TextField_num"),
                      &ui(panel, "Button_-"), &ui(panel, "Button_+")},
                     [this] { refresh(); });
    row.picker->setRange(0, row.damaged);
  }

  static double unitCost(const Ship& ship, const Cost& cost) {
    return double(ship.*cost.amount) * player().nRepairCosPara / 1e6;
  }

  void chooseAll() {
    for (auto& row : _rows) row.picker->set(row.damaged);
    refresh();
  }
  /// From the first row on, as long as the resources last.
  void choosePaid() {
    std::map<int, double> left;
    for (auto& cost : costs) left[cost.resource] = store().resource(cost.resource);
    for (auto& row : _rows) {
      double count = row.damaged;
      bool free = true;
      for (auto& cost : costs)
        if (double each = unitCost(*row.ship, cost); each > 0) {
          free = false;
          count = std::min(count, std::floor(left[cost.resource] / each));
        }
      if (free || count < 1) break;
      row.picker->set(int(count));
      for (auto& cost : costs) left[cost.resource] -= count * unitCost(*row.ship, cost);
    }
    refresh();
  }

  void refresh() {
    int chosen = 0;
    double tenthMillis = 0;
    std::map<int, int> balances;
    for (auto& row : _rows) {
      chosen += row.picker->count();
      tenthMillis += double(row.picker->count()) * row.ship->repair_time * player().nRepairSpeedCorPara / 1000;
    }
    _seconds = int(std::ceil(tenthMillis / 10000));
    bool paid = true;
    for (auto& cost : costs) {
      double all = 0;
      for (auto& row : _rows) all += row.picker->count() * unitCost(*row.ship, cost);
      int held = store().resource(cost.resource);
      balances[cost.resource] = int(std::floor(held - all));
      paid &= all <= held;
      auto& text = ui<Text>("Panel_info/" + std::string(cost.panel) + "/Text_num");
      text.setText(utils::formatnumberCharE(int64_t(std::ceil(all))) + "/" + utils::formatnumberCharE(held));
      text.setColor(themeText(all <= held ? "value" : "lack").color);
    }
    _price = utils::computeImmDiamondNeed(_seconds, balances);
    ui<Text>("Panel_bottom/Button_repair/Text_timeleft").setText(GetTime(_seconds));
    ui<Text>("Panel_bottom/Button_repairnow/Text_timeleft").setText(toDiamondChar(_price));
    int room = store()._buildMgr.getRepairCount() + player().nRepairNumCorPara;
    ui<Text>("Panel_damaged/Text_damaged")
        .setText(texts::BuldRepairDamagedTips() + toDiamondChar(_damaged) + "/" + toDiamondChar(room));
    auto allow = [this](const char* name, bool can) {
      auto& button = ui("Panel_bottom/" + std::string(name));
      button.grey = !(button.touchable = can);
    };
    allow("Button_selectall", !_rows.empty());
    allow("Button_repairnow", chosen > 0);
    allow("Button_repair", chosen > 0 && paid);
  }

  void repair(bool atOnce) {
    std::vector<RepairItem> ships;
    for (auto& row : _rows)
      if (int count = row.picker->count()) ships.push_back({.nShipID = row.ship->id, .nCnt = count});
    if (ships.empty()) return;
    store()._buildMgr.repairShip(ships, atOnce);
    close();
  }

  std::vector<Row> _rows;
  int _damaged = 0, _seconds = 0, _price = 0;
};
OPENS(BuildingRepairLayer);
