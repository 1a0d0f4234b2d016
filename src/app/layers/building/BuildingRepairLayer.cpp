/*
 * Lets the player choose how many damaged ships of each type to repair and starts the repair,
 * either over time or at once. The rows are built once from the fleet's hurt counts, and each has
 * a picker that calls refresh() on a change. The choice isn't kept in a field: chosen() reads it
 * back from the pickers, and bill() turns it into costs, seconds and remaining balances. The
 * texts, the repair button and the offer for instant repair all take their numbers from bill().
 * The constructor needs its order: layout, rows, preselected counts, then the first refresh().
 */
#include <cmath>

#include "common/Costs.h"
#include "gen/protocol/player.h"
#include "gen/tables/ship_ship.h"
#include "gen/Texts.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/CountPicker.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Prices.h"
#include "src/framework/GlobalTools.h"

using Ship = tables::ship_shipRow;
using utils::toDiamondChar;

/// Damaged ships: how many of each type are repaired, and what that costs. It begins with as many as the resources pay
/// for.
class BuildingRepairLayer : public BuildingLayer {
public:
  explicit BuildingRepairLayer(int slot) {
    initUI("res/ui/Layer/ship_repair.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_damaged/Button_info", [] { utils::createView<DailyRewardInfoLayer>(texts::repairHelpText()); });
    onRelease("Panel_bottom/Button_selectall", [this] { chooseAll(); });
    // The bill is worked out again at the tap, since the stock may have moved after the last
    // refresh(). An empty choice is dropped in repair().
    onRelease("Panel_bottom/Button_repair", [this] {
      if (auto ships = chosen(); isPaid(bill(ships))) repair(ships, false);
    });
    // The choice is copied when the dialog opens, so what gets repaired and what gets priced stay
    // the same ships. isPaid() isn't asked here.
    onRelease("Panel_bottom/Button_repairnow", [this] {
      utils::createView<BuyConfirmCDCreditLayer>(0, own([this, ships = chosen()] { repair(ships, true); }),
                                                 offer(chosen()));
    });
    ui<Text>("Panel_topbar/Text_title")
        .setText(utils::capitals(texts::BuldRepairStationTips()) + std::to_string(slotAt(slot).netData.nLevel));
    showShips();
    choosePaid();
    refresh();
  }

private:
  struct Row {
    const Ship* ship;
    int damaged;
    // Held by pointer, so the picker keeps its address when a Row moves, as it does when _rows
    // grows or is sorted.
    std::unique_ptr<utils::CountPicker> picker = std::make_unique<utils::CountPicker>();
  };

  Scroll& list() { return ui<Scroll>("ScrollView_fleet"); }

  void showShips() {
    for (auto& [id, count] : ownFleets().getForceTotalData().hurt)
      if (auto* ship = tables::ship_ship.find(id)) _rows.push_back({ship, count});
    // Low tiers first, and within a tier the higher Job first: Job 3 gives (1, -3), which comes
    // before (1, -2). choosePaid() serves the rows in this order too.
    std::ranges::sort(_rows, {}, [](auto& row) { return std::pair(row.ship->ship_tier, -row.ship->Job); });
    auto pattern = utils::takeOut(ui(list(), "Panel_fleet"));
    for (auto& row : _rows) showRow(list().inner().add(pattern->clone()), row);
    list().stack(20);
    ui("Text_allgood").visible = _rows.empty();
    for (auto* button : {"Button_selectall", "Button_repairnow", "Button_repair"})
      ui("Panel_bottom/" + std::string(button)).enable(!_rows.empty());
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

  // Costs in millionths of a unit: a cost of 200 for 3 ships at a nRepairCosPara of 1,000,000
  // gives 600,000,000, which is 600 units. They stay in this scale so that bill() can add up all
  // types before it calls whole() once.
  static Amounts millionths(const Ship& ship, int64_t count) {
    auto all = repairCostsOf(ship);
    for (auto& cost : all) cost *= count * player().nRepairCosPara;
    return all;
  }

  // Ignores the stock. When the total can't be paid, refresh() greys Button_repair and colours the
  // lacking resources.
  void chooseAll() {
    for (auto& row : _rows) row.picker->set(row.damaged);
    refresh();
  }
  /// From the first row on, as long as the resources last.
  void choosePaid() {
    Amounts left{};
    // Brought to the scale of millionths(). The cast comes first because a stock of 3000 would
    // already overflow an int here.
    for (int type = 0; type < GAME_RESOURCE_TYPE_RMB; type++) left[size_t(type)] = int64_t(stockOf(type)) * 1'000'000;
    for (auto& row : _rows) {
      // The scarcest resource sets the count: with 1000 units in stock, 5 damaged ships at 300
      // each get 3, and 100 units go on to the next row.
      int64_t count = row.damaged;
      auto each = millionths(*row.ship, 1);
      for (size_t type = 0; type < each.size(); type++)
        if (each[type] > 0) count = std::min(count, left[type] / each[type]);
      // The first type that can't be paid for even once, or that costs nothing, ends the whole
      // pass. Later rows aren't tried, even if they are cheaper.
      if (each == Amounts() || count < 1) break;
      row.picker->set(int(count));
      for (size_t type = 0; type < each.size(); type++) left[type] -= count * each[type];
    }
  }

  using Ships = std::vector<RepairItem>;
  Ships chosen() const {
    Ships ships;
    for (auto& row : _rows)
      if (int count = row.picker->count()) ships.push_back({.nShipID = row.ship->id, .nCnt = count});
    return ships;
  }
  struct Bill {
    Amounts costs{};
    int seconds = 0;
    std::map<int, int> balances;  // after it
    int price() const { return utils::computeImmDiamondNeed(seconds, balances); }
  };
  // Each id must be in the ship table, as the result of find() is used unchecked. showShips() sees
  // to that by making rows only for ids it finds.
  static Bill bill(const Ships& ships) {
    Bill all;
    double tenthMillis = 0;
    for (auto& [id, count] : ships) {
      auto& ship = *tables::ship_ship.find(id);
      auto add = millionths(ship, count);
      for (size_t type = 0; type < add.size(); type++) all.costs[type] += add[type];
      // Summed over all types and rounded up once at the end: 3 ships with a repair_time of 2500
      // at a nRepairSpeedCorPara of 10,000 give 75,000, so 7.5 seconds, shown as 8.
      tenthMillis += double(count) * ship.repair_time * player().nRepairSpeedCorPara / 1000;
    }
    all.seconds = int(std::ceil(tenthMillis / 10000));
    // Has to come before the balances, so that the stock is compared with the same costs that are
    // shown.
    all.costs = whole(all.costs);
    all.balances = utils::balancesAfter(all.costs);
    return all;
  }
  /// As long as so many are damaged.
  static Offer offer(const Ships& ships) {
    return [ships]() -> std::optional<Terms> {
      // A copy, so a type that is no longer damaged can be looked up with [] and count as 0
      // without a change to the fleet's data.
      auto hurt = ownFleets().getForceTotalData().hurt;
      if (std::ranges::any_of(ships, [&](auto& ship) { return hurt[ship.nShipID] < ship.nCnt; })) return {};
      // Worked out at each call, because the price depends on balances that can change while the
      // dialog is open.
      auto now = bill(ships);
      return Terms{now.price(), now.seconds};
    };
  }

  static bool isPaid(const Bill& all) {
    return std::ranges::all_of(all.balances, [](auto& left) { return left.second >= 0; });
  }
  void refresh() {
    auto ships = chosen();
    auto all = bill(ships);
    for (auto& [panel, type] : {std::pair{"Panel_crystal", GAME_RESOURCE_TYPE_CRYSTAL},
                                {"Panel_elec", GAME_RESOURCE_TYPE_ELEC},
                                {"Panel_gas", GAME_RESOURCE_TYPE_GAS},
                                {"Panel_anti", GAME_RESOURCE_TYPE_ANTIMASTER}}) {
      auto& text = ui<Text>(ui("Panel_info"), panel + std::string("/Text_num"));
      text.setText(utils::formatnumberCharE(all.costs[size_t(type)]) + "/" + utils::formatnumberCharE(stockOf(type)));
      text.setColor(themeText(all.balances[type] < 0 ? "lack" : "value").color);
    }
    ui("Panel_bottom/Button_repair").grey = ships.empty() || !isPaid(all);  // it does nothing then
    ui<Text>("Panel_bottom/Button_repair/Text_timeleft").setText(GetTime(all.seconds));
    ui<Text>("Panel_bottom/Button_repairnow/Text_timeleft").setText(toDiamondChar(all.price()));
    ui<Text>("Panel_damaged/Text_damaged")
        .setText(texts::BuldRepairDamagedTips() + toDiamondChar(ownFleets().getForceTotalData().injured) + "/" +
                 toDiamondChar(buildMgr().getRepairCount() + player().nRepairNumCorPara));
  }

  void repair(const Ships& ships, bool atOnce) {
    // refresh() doesn't grey Button_repairnow, so an empty choice can get here through the dialog.
    if (ships.empty()) return;
    buildMgr().repairShip(ships, atOnce);
    close();
  }

  std::vector<Row> _rows;
};
OPENS(BuildingRepairLayer);
