/*
 * Shows one bundle of the product table, the given one or the recommended one for 0, and starts
 * its purchase. The constructor fills in what stays the same: texts, prices and the grid of items.
 * onEnter() adds the limit, which depends on the player's current offers. After that every change
 * of the offers runs check(), which closes the popup once the bundle is gone from the offers or
 * the table, while the update callback keeps the countdown going.
 */
#include <cmath>

#include "gen/tables/productid_data.h"
#include "src/app/data/Offers.h"
#include "src/app/Events.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/layers/shop/StoreLayer.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/framework/GlobalTools.h"

/// A bundle of the store in full, and its purchase for real money.
class ProductPopupView : public StoreLayer {
public:
  explicit ProductPopupView(int product) : _product(product ? product : ownOffers().nTuijian) {
    layerOrder = 1000;
    initUI("res/ui/Layer/product_popup.xml");
    for (auto* way : {"Panel_bg", "Panel_product/Button_close"}) onRelease(way, [this] { close(true); });
    if (auto* row = tables::productid_data.find(_product)) {
      describe(*row);
      fillItems(*row);
    }
    listen(REFESH_PACKAGE, [this] { check(); });
    listen(RMBSHOP_PKG_DEL_EVENT, [this] { check(); });
    setUpdate([this](float) { showTime(); });
  }

private:
  template <class T>
  T& part(const std::string& name) {
    return ui<T>("Panel_product/" + name);
  }

  void onEnter() override {
    auto offer = ownOffers().pkgRmbList.find(_product);
    auto* row = tables::productid_data.find(_product);
    if (row && offer != ownOffers().pkgRmbList.end())
      part<Text>("Text_limit").setText(limit(*row, offer->second.nCanBuyCnt));
    check();
  }
  /// Nobody shall pay for what has been taken off.
  void check() {
    bool sold = ownOffers().pkgRmbList.contains(_product) && tables::productid_data.find(_product);
    // Put off with after(0), so that the popup is not closed from inside its own onEnter() or an
    // event still being delivered.
    if (!sold) after(0, [this] { close(); });
  }
  void describe(const Product& row) {
    part<Text>("Panel_title/Text_title").setText(utils::capitals(row.product_title));
    part<Image>("Image_popup").setFrame(row.popup_image + ".png");
    part<Text>("Panel_ratio/Text_ratio").setText(utils::toDiamondChar(row.Ratio) + "%");
    part<Text>("Text_credits").setText(utils::toDiamondChar(row.credits));
    part<Text>("Button_buy/Text_price").setText(dollars(row.price));
    auto& worth = part<Text>("Button_buy/Text_worth");
    // The price is in cents and Ratio in percent: 499 at 300 makes 1497, shown as $14.97.
    worth.setText(dollars(row.price * row.Ratio / 100.));
    part<Widget>("Button_buy/Panel_line").resize({worth.measured().x + 8, 2});
    onRelease("Panel_product/Button_buy", [this, &row] {
      buy(row);
      close(true);
    });
  }

  /// Rows of three, at the places that the layout gives.
  void fillItems(const Product& row) {
    auto& list = part<Scroll>("ScrollView_items");
    // Pattern and column places are taken before removeChildren() empties the list.
    auto pattern = utils::takeOut(ui(list, "Panel_item1"));
    const float columns[] = {pattern->pos.x, ui<Node>(list, "Node_column2").pos.x,
                             ui<Node>(list, "Node_column3").pos.x};
    list.inner().removeChildren();
    size_t count = std::min(row.idis.size(), row.num.size());
    constexpr float step = 180, room = 186;
    list.setInnerSize({list.size.x, room * float((count + 2) / 3)});
    for (size_t i = 0; i < count; i++) {
      auto& cell = list.inner().add(pattern->clone());
      // Places count from the bottom, so the inner size must be set first. Seven items make 3 rows
      // and a height of 558, with the rows at 468, 288 and 108.
      cell.pos = {columns[i % 3], list.inner().size.y - step * (float(i / 3) + .5f)};
      utils::fillItemWidgets(ui(cell, "FileNode_item/Panel_item"), row.idis[i], &ui<Text>(cell, "Text_name"));
      ui<Text>(cell, "FileNode_item/Panel_item/item_num").setText(utils::toDiamondChar(row.num[i]));
    }
  }

  void showTime() {
    int left = int(std::ceil(ownOffers().packageLeft(_product)));
    // The text is written only when the whole second changes; -1 at the start lets a first 0
    // through.
    if (std::exchange(_shows, left) != left) part<Text>("Text_time").setText(GetTime(left));
  }

  const int _product;
  int _shows = -1;  // seconds left
};
OPENS(ProductPopupView);
