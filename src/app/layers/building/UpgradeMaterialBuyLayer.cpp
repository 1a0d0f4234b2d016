/*
 * Lists the packs in which one item can be bought and sends a shopping request for the pack that
 * is pressed. The constructor builds the rows once from a parameter list, giving each its own
 * price and button handler. The owned and needed amounts and the credits are filled apart from
 * that in show(), which runs on entry and on each callback from follow while the rows stay as they
 * are.
 */
#include "common/Parameters.h"
#include "gen/protocol/items.h"
#include "gen/tables/items_Item.h"
#include "gen/Texts.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Premium.h"
#include "src/app/util/Prices.h"

/// Sells the material that a building's next level needs, in packs.
class UpgradeMaterialBuyLayer : public BuildingLayer {
public:
  UpgradeMaterialBuyLayer(int item, int needed) : _item(item), _needed(needed) {
    initUI("res/ui/Layer/item_upgradematerial_buyitem.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    // An id that the item table lacks gets no rows, so showPack never prices it.
    if (tables::items_Item.find(item))
      ui<List>("ScrollView_shop")
          .setRows(utils::getParaList(para::MaterialPacks).size(), [this](Widget& row, size_t index) {
            showPack(row, utils::getParaList(para::MaterialPacks)[index]);
          });
    follow(*this, [this] { show(); });
  }

private:
  void onEnter() override { show(); }
  void show() {
    ui<Text>("Panel_tips/Text_title").setText(texts::LinkNodeUnionNeedTips(itemMgr->getItemCountByID(_item), _needed));
    utils::fillCredits(ui("Panel_topbar"));
  }

  void showPack(Widget& row, int count) {
    int price = utils::computeItemNeedDiamond1(_item, count);
    utils::showShelf(row, _item, count);
    ui<Text>(row, "Button_buy/num_gold").setText(utils::toDiamondChar(price));
    // The handler keeps the count and price the row was drawn with, so costDiamond is given the
    // amount on the button.
    onRelease(ui(row, "Button_buy"), [this, count, price] {
      utils::costDiamond(price, own([this, count] {
                           networkManager->send2Socket(CSShoppingReq{.nExcelId = _item, .nCount = count, .nSpType = 1});
                         }));
    });
  }

  const int _item, _needed;
};
OPENS(UpgradeMaterialBuyLayer);
