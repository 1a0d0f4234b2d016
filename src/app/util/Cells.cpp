/*
 * Fills the pieces that many layouts share, finding each part by its name below the node that it
 * is given. Texts and pictures come from the player's data and from table rows. An item without a
 * row is shown with a default row, while a monster without one leaves its picture as it was; both
 * give a warning. What the top bar shows also depends on the level of the command centre, and its
 * touch strip is cut to match.
 */
#include "src/app/util/Cells.h"

#include "common/Gathering.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/map_monster_map_monster_appearence.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/Player.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/framework/Widgets.h"

namespace utils {
namespace {

bool centreHas(int level) { return buildMgr().levelOf(buildings::CommandCenter) >= level; }

const ItemMgr::Row& itemRow(int item) {
  // Static, because callers keep a reference to the row that is returned.
  static const ItemMgr::Row unknown;
  if (auto* row = tables::items_Item.find(item)) return *row;
  warn("ui", "there is no item " + std::to_string(item));
  return unknown;
}

void showItem(Node& cell, const char* icon, const ItemMgr::Row& row) {
  find<Image>(cell, icon).setFrame(row.item_icon + ".png");
  // The frame of the quality has the same name in each cell, while the name of the icon differs
  // and is passed in.
  find<Image>(cell, "icon_bg_color").setFrame(ItemMgr::colorFrame(row.quality_color));
}

}  // namespace

// The level comes from the fleet rules, so the bar shows gas from the same level on that those
// rules give for it.
bool canSeeGas() { return centreHas(fleets::levelFor(GAME_RESOURCE_TYPE_GAS)); }
bool canSeeAni() { return centreHas(fleets::levelFor(GAME_RESOURCE_TYPE_ANTIMASTER)); }

void fillTopBar(Node& panel) {
  auto& bar = find(panel, "Panel_property_bar");
  // All four numbers are written, also those that are hidden just below, so a hidden one is not
  // out of date within this call.
  for (auto [name, type] : {std::pair{"num_crystal", GAME_RESOURCE_TYPE_CRYSTAL},
                            {"num_elec", GAME_RESOURCE_TYPE_ELEC},
                            {"num_gas", GAME_RESOURCE_TYPE_GAS},
                            {"num_antimatter", GAME_RESOURCE_TYPE_ANTIMASTER}})
    find<Text>(bar, name).setText(formatnumberCharE(stockOf(type)));
  judgeTopBarDisplay(bar);
  setTouchTopBar(bar);
  auto& strip = find(bar, "Panel_openbuymenu");  // ends after the last one that shows
  auto& last = find(bar, canSeeAni() ? "num_antimatter" : canSeeGas() ? "num_gas" : "num_elec");
  constexpr float plus = 42;
  // The right edge of the last number, plus room for the plus sign, measured from where the strip
  // begins. A number at x 500 that is 80 wide with anchor 0 ends at 580; with 42 more and a strip
  // from 100 on, the strip becomes 522 wide.
  strip.resize({last.pos.x + last.size.x * (1 - last.anchor.x) + plus - strip.pos.x, strip.size.y});
}

void fillCredits(Node& topbar) {
  auto& credits = find(topbar, "Image_gold");
  find<Text>(credits, "num_gold").setText(toDiamondChar(player().nRMB));
  registerButtonCallBack(credits, [] { pushLayer<EarnCreditLayer>(); });
}

void setTouchTopBar(Node& bar) {
  registerButtonCallBack(
      find(bar, "Panel_openbuymenu"), [] { pushLayer<ResStationLayer>(); }, true);
}

void judgeTopBarDisplay(Node& bar) {
  find(bar, "Image_gas").visible = find(bar, "num_gas").visible = canSeeGas();
  find(bar, "Image_antimatter").visible = find(bar, "num_antimatter").visible = canSeeAni();
}

void fillItemWidgets(Node& cell, int item, Text* name) {
  auto& row = itemRow(item);
  showItem(cell, "Image_icon", row);
  if (name) name->setText(row.name);
  auto& badge = find(cell, "Image_volume_num_bg");
  // The badge tells how much one item holds, so it is hidden for a single unit and for kinds above
  // 9.
  badge.visible = row.item_paratype <= 9 && row.para_changenum > 1;
  find<Text>(badge, "item_single_num").setText(formatnumberCharE(row.para_changenum));
}

void fillItemList(Widget& dialog, const std::vector<itemData>& items, const std::string& sign) {
  auto& list = find<List>(dialog, "ScrollView_list");
  // The list and the sign are captured as copies, since rows may be filled after the caller's own
  // are gone.
  list.setRows(items.size(), [items, sign](Widget& row, size_t i) {
    fillItemWidgets(find(row, "FileNode_item/Panel_item"), items[i].nItemID, &find<Text>(row, "Text_itemname"));
    find<Text>(row, "Text_itemcount").setText(sign + toDiamondChar(items[i].nCnt));
  });
  constexpr float rowHeight = 100;
  // There is one gap fewer than there are rows. Three rows with a gap of 10 need 3 * 110 - 10 =
  // 320; in a list 500 high the dialog loses 180. Eight rows need 870, and the dialog keeps its
  // height. An empty list counts as one row.
  float needed = float(std::max<size_t>(items.size(), 1)) * (rowHeight + list.gap) - list.gap;
  dialog.resize({dialog.size.x, dialog.size.y - std::max(0.f, list.size.y - needed)});
}

void doItemIconWidget(Node& cell, int item, int amount) {
  auto& row = itemRow(item);
  auto& panel = find(cell, "Panel_item");
  showItem(panel, "img_icon", row);
  find<Text>(panel, "Text_item_id").setText(amount > 1 ? row.name + " +" + toDiamondChar(amount) : row.name);
}

void doShipUI(Node& cell, const tables::ship_shipRow& ship, int count, bool plainTier) {
  find<Image>(cell, "Image_shipicon").setFrame(ship.img_resource + ".png");
  // Tier 1 is "0" in digits, but the other numerals are looked up with the tier itself, without
  // taking one off.
  find<Text>(cell, "Text_tier")
      .setText(plainTier ? std::to_string(ship.ship_tier - 1) : uiConfig::luoMaNumber[ship.ship_tier]);
  auto& job = find<Image>(cell, "Image_job");
  job.setFrame(uiConfig::shipJobIcon[ship.Job]);
  find<Text>(job, "Text_num_0").setText(toDiamondChar(count));
}

void loadMonsterBigIcon(Image& image, int monster) {
  auto* row = tables::map_monster_map_monster_appearence.find(monster);
  if (!row) return warn("ui", "there is no monster " + std::to_string(monster));
  // Only what stands before '#' names the picture: "boss#2" gives "boss.png". Without a '#' the
  // whole text is taken.
  image.setFrame(row->map_monster_bighead.substr(0, row->map_monster_bighead.find('#')) + ".png");
}

}  // namespace utils
