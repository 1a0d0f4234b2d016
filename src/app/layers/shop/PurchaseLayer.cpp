/*
 * Shows an item, lets a count be picked and keeps the total price in step with it; the subclass
 * supplies the balance and the buying itself. Whenever the picker calls back, and on entry, show()
 * sets the range and then the total. A subclass calls show() again when its balance changes, and
 * celebrate() once the purchase has gone through, which ends by closing the dialog.
 */
#include "src/app/layers/shop/PurchaseLayer.h"

#include "common/Prices.h"
#include "gen/tables/items_Item.h"
#include "gen/Texts.h"
#include "src/app/config/uiConfig.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/framework/audio.h"
#include "src/framework/RichText.h"

PurchaseLayer::PurchaseLayer(int item, int price) : _item(item), _price(price) {
  initUI("res/ui/Layer/buy_confirm.xml");
  auto& panel = ui("Panel_buyconfirm");
  ui(panel, "Panel_buyhint").visible = false;
  utils::fillItemWidgets(ui(panel, "FileNode_item/Panel_item"), item, &ui<Text>(panel, "Text_itemid"));
  ui<Text>(panel, "Text_itemdes").setText(tables::items_Item[item].Desc);

  auto& choice = ui(panel, "Panel_buy_count");
  _picker.bind({.slider = &ui<Slider>(choice, "Slider_useitem"),
                .field = &ui<Edit>(choice, "Panel_input/Image_inputbg/TextField_num"),
                .less = &ui(choice, "Slider_useitem/Button_-"),
                .more = &ui(choice, "Slider_useitem/Button_+")},
               [this] { show(); });
  for (auto* way : {&panel, &ui(panel, "Button_close")}) onRelease(*way, [this] { close(); });
  onRelease(ui(panel, "Button_buy"), [this] { buy(); });
}

void PurchaseLayer::show() {
  // A balance of 100 at a price of 30 allows 3, unless mostAtOnce is lower. The divisor is at
  // least 1, so a price of 0 does not divide by zero. The range comes before the total, which
  // reads the picker's count.
  _picker.setRange(1, std::min(prices::mostAtOnce, balance() / std::max(_price, 1)));
  ui<Text>("Panel_buyconfirm/Button_buy/num_gold").setText(utils::toDiamondChar(total()));
}

void PurchaseLayer::celebrate(int bought, std::optional<Vec2> bag) {
  audio::playSound("sound/common_buyitem.wav");
  auto& panel = ui("Panel_buyconfirm");
  for (auto* done : {"Panel_buy_count", "Button_buy", "Text_itemid", "Text_itemdes"}) ui(panel, done).visible = false;
  auto& name = tables::items_Item[_item].name;
  ui(panel, "Panel_buyhint").visible = true;
  auto& hint = ui(panel, "Panel_buyhint/Panel_buy_hint");
  ui<RichText>(hint, "Text_use_confirm")
      .setString(texts::BuyConfirmCountTips(bought > 1 ? name + " x" + utils::toDiamondChar(bought) : name));
  hint.scale.y = .01f;
  hint.run(seq({scaleTo(uiConfig::buyEndShowHintTime, 1), delay(uiConfig::buyShowHintTime),
                scaleTo(uiConfig::buyEndShowHintTime, {1, .01f}), hide()}));

  auto& item = ui(panel, "FileNode_item");
  // The place of the bag is turned into the panel's own coordinates, because the item moves inside
  // the panel.
  auto leave = !bag ? delay(uiConfig::itemPropertyBuyConfirmDelayTime)
                    : seq({delay(uiConfig::buyDisplayItemTime),
                           together({utils::flyTo(panel.toNode(*bag), uiConfig::buyItemMoveTo2, {-20, -30}, {-15, -15}),
                                     easeIn(.5f, scaleTo(uiConfig::buyItemMoveTo2, uiConfig::buyItemMoveTo2Scale))})});
  float fade = uiConfig::buyItemFadeOutTime;
  item.setZ(100);
  // Closing is the last step of this sequence: if the item's actions were stopped halfway, the
  // dialog would stay open.
  item.run(seq({utils::flyTo(panel.size * .5f, uiConfig::buyItemMoveTo1),
                call([&panel] { utils::shine(panel, panel.size * .5f); }), leave,
                call([this, fade] { ui("img_bg").run(fadeOut(fade)); }),
                together({fadeOut(fade), scaleTo(fade, uiConfig::buyItemFadeOutScale)}), call([this] { close(); })}));
}
