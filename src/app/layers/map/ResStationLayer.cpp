/*
 * Lists item packs for one resource at a time and offers to use or buy them. The constructor shows
 * a tab for each unlocked resource and selects the first in the table; select() then builds the
 * rows, and fill() sets each from the player's current item count. Changes to resources, credits
 * or the bag run refresh(), which updates the numbers and keeps the chosen tab.
 */
#include "gen/ProtocolConst.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/Player.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"

/// More of a resource: packs that the player owns are used, others bought for credits and used at once.
class ResStationLayer : public BasicLayer {
public:
  ResStationLayer() {
    initUI("res/ui/Layer/item_resource_property.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    auto open = playerDataMgr->getResUnlockList();
    for (auto& tab : tabs) {
      button(tab).visible = open.contains(tab.resource);
      // The reference outlives the constructor because tabs is static.
      onRelease(button(tab), [this, &tab] { select(tab); });
    }
    for (auto event : {UPDATE_RES, REFRESH_DIAMOND}) listen(event, [this] { refresh(); });
    listen(CHECK_BAG_INFO, [this] { refresh(); });
    select(tabs[0]);
  }

private:
  struct Tab {
    const char* button;
    int resource;
  };
  static constexpr Tab tabs[] = {{"Button_hot", GAME_RESOURCE_TYPE_CRYSTAL},
                                 {"Button_res", GAME_RESOURCE_TYPE_ELEC},
                                 {"Button_war", GAME_RESOURCE_TYPE_GAS},
                                 {"Button_buff", GAME_RESOURCE_TYPE_ANTIMASTER}};
  Button& button(const Tab& tab) { return ui<Button>(ui("Panel_lable"), tab.button); }
  List& packs() { return ui<List>("Panel_list/ScrollView_shop"); }

  void onEnter() override { refresh(); }
  void refresh() {
    for (auto& tab : tabs) ui<Text>(button(tab), "Text").setText(utils::formatnumberCharE(stockOf(tab.resource)));
    utils::fillCredits(ui("Panel_topbar"));
    packs().refresh();
  }

  void select(const Tab& chosen) {
    // Compares addresses, not contents, so chosen has to be an element of tabs and not a copy.
    for (auto& tab : tabs) button(tab).setFrame(&tab == &chosen ? "shop_button01.png" : "shop_button02.png");
    auto rows = ItemMgr::getUseResList()[size_t(chosen.resource)];
    // The elements are pointers: sorting moves these and leaves the item rows where they are.
    std::ranges::sort(rows, {}, &ItemMgr::Row::id);
    packs().setRows(rows.size(), [this, rows](Widget& row, size_t i) { fill(row, *rows[i]); });
    packs().scrollTo({0, 0});
  }

  void fill(Widget& row, const ItemMgr::Row& pack) {
    auto& cell = ui(row, "Panel_item1/node/Panel_item");
    utils::fillItemWidgets(cell, pack.id, &ui<Text>(row, "Panel_item1/Text_item_id"));
    ui<Text>(row, "Panel_item1/Text_item_des").setText(pack.Desc);
    int owned = itemMgr->getItemCountByID(pack.id);
    auto &count = ui<Text>(cell, "item_num"), &price = ui<Text>(row, "Button_buy/num_gold");
    count.setText(utils::toDiamondChar(owned));
    price.setText(utils::toDiamondChar(pack.item_baseprice));
    // Exactly one of the two buttons shows: with 3 owned it is "use" along with the count, with 0
    // it is "buy".
    count.visible = ui(row, "Button_use").visible = owned > 0;
    ui(row, "Button_buy").visible = owned <= 0;
    // Both handlers keep a reference to the pack, so the item rows must live as long as the list.
    onRelease(ui(row, "Button_use"), [&pack] { utils::createView1<UseItemLayer>(pack.id); });
    onRelease(ui(row, "Button_buy"), [&pack] { utils::createView1<BuyConfirmLayer>(pack.id); });
  }
};
OPENS(ResStationLayer);
