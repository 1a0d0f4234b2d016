/*
 * Asks a second time before several of one item are paid for, at the base price times the count.
 * PayLayer checks the balance and then calls paid(), which hands the order to itemMgr and leaves
 * the dialog open. Either shopping answer closes it, provided nOk is 1.
 */
#include "gen/protocol/items.h"
#include "gen/tables/items_Item.h"
#include "gen/Texts.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/layers/shop/PayLayer.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Labels.h"
#include "src/framework/RichText.h"

/// Whoever buys several of an item is asked twice.
class BuyConfirmAgainView : public PayLayer {
public:
  BuyConfirmAgainView(int item, int count, bool usesIt)
      : PayLayer("res/ui/Layer/buy_confirm_again.xml", "Button_now", tables::items_Item[item].item_baseprice * count),
        _item(item),
        _count(count),
        _usesIt(usesIt) {
    part<RichText>("Text_use_confirm").setString(texts::BuyConfirmContentTips(tables::items_Item[item].name, count));
    part<Text>("Button_now/Text_upgradenow_0").setText(utils::capitals(texts::BuyConfirmAgainTips()));
    part<Text>("Text_time").visible = false;
    // Generic, because the two answers are different types that share the field nOk. Another value
    // than 1 keeps the dialog open.
    auto answered = [this](auto& answer) {
      if (answer.nOk == 1) close();
    };
    listen(onSCShoppingResp, [answered](const SCShoppingResp& r) { answered(r); });
    listen(onSCShoppingItemResp, [answered](const SCShoppingItemResp& r) { answered(r); });
  }

private:
  void paid() override { _usesIt ? itemMgr->buyAndUse(_item, _count) : itemMgr->buyItem(_item, _count); }
  const int _item, _count;
  const bool _usesIt;
};
OPENS(BuyConfirmAgainView);
