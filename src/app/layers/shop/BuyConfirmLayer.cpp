#include "gen/protocol/items.h"
#include "gen/tables/items_Item.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/Player.h"
#include "src/app/layers/shop/PurchaseLayer.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Premium.h"

/// Buys an item for premium currency, into the bag or to use it at once.
class BuyConfirmLayer : public PurchaseLayer {
public:
  BuyConfirmLayer(int item, std::optional<Vec2> bag)
      : PurchaseLayer(item, tables::items_Item[item].item_baseprice), _item(item), _bag(bag) {
    listen(onSCShoppingResp, [this](const SCShoppingResp& r) { answered(r.nOk); });
    listen(onSCShoppingItemResp, [this](const SCShoppingItemResp& r) { answered(r.nOk); });
  }

private:
  int balance() const override { return _balance; }
  void buy() override {
    utils::costDiamond(total(), own([this] {
                         _bought = count();
                         if (_bought > 1) utils::createView1<BuyConfirmAgainView>(_item, _bought, !_bag);
                         else _bag ? itemMgr->buyItem(_item, 1) : itemMgr->buyAndUse(_item, 1);
                       }));
  }
  void answered(int ok) {
    if (ok == 1 && _bought) celebrate(std::exchange(_bought, 0), _bag);
  }
  const int _item, _balance = player().nRMB;  // as it was when he began to choose
  const std::optional<Vec2> _bag;
  int _bought = 0;  // asked for, until the server answers
};
OPENS(BuyConfirmLayer);
