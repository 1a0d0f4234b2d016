/*
 * Orders goods with alliance points or with honor. The first dialog takes the count: a single one
 * is ordered directly, several go through the second dialog. Both wait for the same server answer
 * and match it by goods and means of payment; the first then celebrates, while the second closes.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/tables/alliance_store_Store.h"
#include "gen/tables/items_Item.h"
#include "gen/Texts.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/shop/PurchaseLayer.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/framework/RichText.h"

using PaidWith = UnionMgr::PaidWith;
using Goods = tables::alliance_store_StoreRow;

static const Goods& goodsOf(int row) { return tables::alliance_store_Store[row]; }
static PaidWith meansOf(bool stocks) { return stocks ? PaidWith::alliancePoints : PaidWith::honor; }

// Both fields have to match, since the same goods can be ordered with either means.
static bool isAbout(const SCGangShopBuyResp& answer, const Goods& goods, PaidWith means) {
  return answer.nXlsID == goods.id && answer.nBuyType == int(means);
}

/// Some of an item for the alliance's store, or from it.
class BuyUnionConfirmLayer : public PurchaseLayer {
public:
  BuyUnionConfirmLayer(int row, bool stocks)
      : PurchaseLayer(goodsOf(row).store_item_id, goodsOf(row).store_item_price),
        _goods(goodsOf(row)),
        _means(meansOf(stocks)) {
    ui<Image>("Panel_buyconfirm/Button_buy/Image_gold_0").setFrame(alliance::iconOf(_means));
    listen(onSCGangShopBuyResp, [this](const SCGangShopBuyResp& r) {
      // _ordered is 0 until buy() has run, so an answer that comes before any order from this
      // dialog is not celebrated.
      if (_ordered && isAbout(r, _goods, _means)) celebrate(_ordered, {});
    });
  }

private:
  int balance() const override { return alliance::balance(_means); }
  void buy() override {
    // Noted before anything is sent, because the answer is celebrated with this count.
    _ordered = count();
    // The id serves as the row in the second dialog, which looks the goods up again with
    // goodsOf().
    if (_ordered > 1)
      utils::createView1<BuyUnionConfirmAgainView>(_goods.id, _ordered, _means == PaidWith::alliancePoints);
    else if (_means == PaidWith::honor || unionMgr->isCanBuyShopItem()) unionMgr->buyShop(_goods.id, _means, 1);
  }

  const Goods& _goods;
  const PaidWith _means;
  int _ordered = 0;
};
OPENS(BuyUnionConfirmLayer);

/// Whoever wants several is asked twice.
class BuyUnionConfirmAgainView : public BasicLayer {
public:
  BuyUnionConfirmAgainView(int row, int count, bool stocks)
      : _goods(goodsOf(row)), _means(meansOf(stocks)), _count(count) {
    initUI("res/ui/Layer/buy_confirm_again.xml");
    auto& panel = ui("Panel_buy_confirm");
    ui<RichText>(panel, "Text_use_confirm")
        .setString(texts::BuyConfirmContentTips(tables::items_Item[_goods.store_item_id].name, count));
    ui(panel, "Text_time").visible = false;
    auto& button = ui(panel, "Button_now");
    ui<Text>(button, "Text_upgradenow_0").setText(utils::capitals(texts::BuyConfirmAgainTips()));
    ui<Image>(button, "Image_gold_0").setFrame(alliance::iconOf(_means));
    // Widened before the multiplication: 50000 pieces at 50000 each make 2500000000, more than a
    // 32-bit int holds.
    ui<Text>(button, "num_gold").setText(utils::toDiamondChar(int64_t(_goods.store_item_price) * count));
    for (auto* path : {"panel_bg", "Panel_buy_confirm/Button_close"}) onRelease(path, [this] { close(); });
    // Ordering leaves the dialog open. The matching answer closes it.
    onRelease(button, [this] { unionMgr->buyShop(_goods.id, _means, _count); });
    listen(onSCGangShopBuyResp, [this](const SCGangShopBuyResp& r) {
      if (isAbout(r, _goods, _means)) close();
    });
  }

private:
  const Goods& _goods;
  const PaidWith _means;
  const int _count;
};
OPENS(BuyUnionConfirmAgainView);
