/*
 * Sells alliance goods on two tabs that share one list: on one the catalog is offered for alliance
 * points, on the other the goods in stock for honor. _means holds the chosen tab and governs the
 * purse, the goods, the prices' icon and the checks in choose(). onEnter() asks for the stock and
 * paints at once with what is known; show() then runs again when the store or the alliance is
 * refreshed. A purchase itself is left to BuyUnionConfirmLayer.
 */
#include "gen/tables/alliance_store_Store.h"
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"

/// What members can buy for their honor, and the catalog from which the alliance's points stock it.
class UnionStoreLayer : public BasicLayer {
public:
  explicit UnionStoreLayer(int /*alliance*/) {
    initUI("res/ui/Layer/alliance_store.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    for (auto& [tab, means] : tabs) {
      auto& button = ui(ui("Panel_classbutton"), tab);
      utils::pointAt(ui(button, "Image_arrow"));
      // Only a tap on a tab scrolls back to the top, after show() has put in the other goods. A
      // refresh calls show() alone.
      onRelease(button, [this, means] {
        _means = means;
        show();
        list().scrollTo({0, 0});
      });
    }
    for (auto event : {REFRESH_UNION_STORE, REFRESH_UNION_BASIC_INFO}) listen(event, [this] { show(); });
  }

private:
  using PaidWith = UnionMgr::PaidWith;
  using Row = tables::alliance_store_StoreRow;
  static constexpr std::pair<const char*, PaidWith> tabs[] = {{"Button_item", PaidWith::alliancePoints},
                                                              {"Button_shop", PaidWith::honor}};
  List& list() { return ui<List>("ScrollView_item"); }

  void onEnter() override {
    unionMgr->getShopList();
    show();
  }
  void show() {
    for (auto& [tab, means] : tabs) {
      auto& button = ui<Button>(ui("Panel_classbutton"), tab);
      button.setFrame(means == _means ? "shop_button01.png" : "shop_button02.png");
      ui(button, "Image_arrow").visible = means == _means;
    }
    auto& purse = ui("Panel_topbar/Panel_token");
    ui<Image>(purse, "Image_token").setFrame(alliance::iconOf(_means));
    ui<Text>(purse, "num_token").setText(utils::toDiamondChar(alliance::balance(_means)));

    // Filled anew before setCells() below, since the cells look up their goods by index in this
    // vector. It holds pointers to rows of the table, not copies.
    _goods.clear();
    // The catalog is listed whole. The stock may not have come yet, which leaves the list empty,
    // and an item whose xlsID has no row in the table is passed over.
    if (_means == PaidWith::alliancePoints)
      for (auto& row : tables::alliance_store_Store) _goods.push_back(&row);
    else if (unionMgr->stock)
      for (auto& item : *unionMgr->stock)
        if (auto* row = tables::alliance_store_Store.find(item.xlsID)) _goods.push_back(row);
    // The notice needs a stock that has arrived; otherwise a store still being asked for would be
    // called empty.
    ui("Text_emptystore").visible = unionMgr->stock && _goods.empty();
    utils::setCells(list(), {"Panel_storeitem1", "Panel_storeitem2", "Panel_storeitem3"}, _goods.size(),
                    [this](Widget& cell, size_t index) { fill(cell, *_goods[index]); });
  }
  void fill(Widget& cell, const Row& row) {
    auto& item = ui(cell, "FileNode_item/Panel_item");
    utils::fillItemWidgets(item, row.store_item_id, &ui<Text>(cell, "Text_name"));
    // Only goods for honor have a number in stock to show. The text is cleared on the other tab,
    // which matters if a cell is filled again.
    ui<Text>(item, "item_num")
        .setText(_means == PaidWith::honor ? utils::toDiamondChar(unionMgr->inStock(row.id)) : "");
    ui<Image>(cell, "Image_pricebg/Image_token").setFrame(alliance::iconOf(_means));
    ui<Text>(cell, "Image_pricebg/num_score").setText(utils::toDiamondChar(row.store_item_price));
    // Grey marks what the player's rank doesn't let him buy for the alliance. The cell still
    // reacts, so that choose() can tell him why.
    ui(cell, "Image_pricebg").grey = _means == PaidWith::alliancePoints && !unionMgr->isCanBuyShopItem();
    onRelease(cell, [this, &row] { choose(row); });
  }
  // Rank is checked before price, so a member without the right hears of that and not of missing
  // points. A price equal to the balance passes: 300 with 300 in the purse opens the purchase, 301
  // is refused.
  void choose(const Row& row) {
    bool stocks = _means == PaidWith::alliancePoints;
    if (stocks && !unionMgr->isCanBuyShopItem()) return alliance::refuse(texts::alliance::rankTooLowForStore());
    if (row.store_item_price > alliance::balance(_means)) return alliance::refuse(texts::unionNotEnoughGongXian());
    utils::createView1<BuyUnionConfirmLayer>(row.id, stocks);
  }

  // Must be set before show(), which reads it for both tabs; the constructor's tab handlers keep
  // to that order.
  PaidWith _means = PaidWith::alliancePoints;  // of the tab that is shown
  std::vector<const Row*> _goods;              // on it
};
OPENS(UnionStoreLayer);
