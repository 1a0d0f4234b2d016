/*
 * Runs the merchant's shop and the question before a purchase, two screens that work together
 * through events. The shop keeps a copy of each offer it draws in _shown and hands that copy to
 * the question, so what is asked about is what was seen. While the question is open the shop
 * ignores BUY_SM_ITEM; the question passes the slot on as CHANGE_SM_COMMON_ITEM instead, at once
 * or, for its own purchase, when it exits after celebrating. The shop then swaps the slot to the
 * new offer.
 */
#include <cmath>

#include "common/Merchant.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/tables/items_Item.h"
#include "gen/Texts.h"
#include "gen/texts/common.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/config/uiTasks.h"
#include "src/app/data/Offers.h"
#include "src/app/Events.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Premium.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"
#include "src/framework/GlobalTools.h"

/// What the merchant's screen and the question before a purchase share.
class MerchantLayer : public BuildingLayer {
protected:
  static auto& nameOf(const SMShopItem& offer) { return tables::items_Item[offer.nItemID].name; }
  /// He wants to see more than he takes.
  static bool affordable(const SMShopItem& offer) { return stockOf(offer.nResType) > offer.nPrice; }
  // A stock equal to the price counts as too little: 100 against a price of 100 gets the colour
  // for what cannot be bought. The question's buy() uses the same test, so colour and button
  // agree.
  static Color priceColor(const SMShopItem& offer) {
    return affordable(offer) ? uiConfig::canBuyColor : uiConfig::canotBuyColor;
  }
  static std::string currencyIcon(const SMShopItem& offer) {
    return offer.nResType == GAME_RESOURCE_TYPE_RMB ? "res_credit.png" : uiConfig::resPng[offer.nResType];
  }
  /// An Include of Node/merchant_goods.xml.
  void showGoods(Widget& goods, const SMShopItem& offer) {
    utils::fillItemWidgets(ui(goods, "FileNode_item/Panel_item"), offer.nItemID);
    auto& halo = ui<Image>(goods, "Image_halo");
    halo.setFrame(uiConfig::haloQuity[offer.nQuanlity]);
    utils::pulse(halo, uiConfig::itemChoiceEffect);
    auto& glow = ui<Panel>(goods, "Panel_glow");
    glow.setFrame(uiConfig::guangyunQuity[offer.nQuanlity]);
    utils::pulse(glow, uiConfig::smRectEffect);
  }
};

/// The merchant's goods: four, and one that is shown apart.
class SmShopLayer : public MerchantLayer {
public:
  SmShopLayer() {
    initUI("res/ui/Layer/city_build_merchant.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_refresh/Button_refresh", [this] { askForRefresh(); });
    onRelease("Panel_refresh/Button_info",
              [] { utils::createView<DailyRewardInfoLayer>(texts::merchantHelpText(), true); });
    for (auto* name : {"Button_refresh", "Button_info"}) utils::shrinkUnderFinger(ui(ui("Panel_refresh"), name));
    for (int id = 1; id <= specialOffer; id++) {
      slot(id).visible = false;  // until there is an offer
      auto& button = ui(slot(id), "Button_buy");
      utils::shrinkUnderFinger(button);
      onRelease(button, [this, id] {
        // A tap is dropped while a refresh is on its way, or when the live offer differs from the
        // one drawn. Both sides come from offerIn(), so they can be compared directly.
        bool goes = networkManager->ordered<CSFlushSMShopReq>() || offerIn(id) != _shown[id];
        if (goes) return;  // others are about to lie there
        auto& goods = ui(slot(id), "FileNode_goods");
        utils::createView1<BuySmConfirmLayer>(_shown[id], goods.toWorld(goods.size * .5f));
      });
    }
    listen(CHANGE_SM_COMMON_ITEM, [this](const ShopSlots& changed) { swap(changed.idArray); });
    listen(BUY_SM_ITEM, [this](const ShopSlot& changed) {
      // Whoever is about to buy sees first that it is theirs: then the question tells when to swap.
      auto asks = [](auto* screen) { return className(typeid(*screen)) == ScreenOf<BuySmConfirmLayer>::name; };
      if (std::ranges::none_of(utils::screens().shown(), asks)) swap({changed.id});
    });
    listen(CHANGE_SM_FLUSH_COST, [this] { showCost(); });
    listen(UPDATE_RES, [this] { showBalance(); });
    setUpdate([this](float) { tick(); });
    widget().play("appear");
  }

private:
  static const SMShop& stock() { return ownOffers().stSmShop; }
  Widget& slot(int id) { return id == specialOffer ? ui("Panel_super") : ui("Panel_slot" + std::to_string(id)); }
  // For the special slot the first entry of vSupverItem wins over the map. nID is set to the slot
  // number in either case, and this is the number that a purchase sends and that BUY_SM_ITEM is
  // compared with.
  static SMShopItem offerIn(int id) {
    SMShopItem offer;
    auto found = ownOffers().nSmShopData.find(id);
    if (found != ownOffers().nSmShopData.end()) offer = found->second;
    if (id == specialOffer && !stock().vSupverItem.empty()) offer = stock().vSupverItem[0];
    offer.nID = id;
    return offer;
  }

  void onEnter() override {
    for (int id = 1; id <= specialOffer; id++) show(id);
    showCost();
    showBalance();
    // Last, because it colours the prices of the slots that show() has just put into _shown.
    tick();
  }

  void show(int id) {
    auto offer = offerIn(id);
    // Leaves before anything is touched: a slot that never had an offer stays hidden, and one
    // already drawn keeps its picture and its entry in _shown.
    if (offer.nCnt <= 0 || !tables::items_Item.find(offer.nItemID)) return;
    _shown[id] = offer;
    auto& panel = slot(id);
    panel.visible = true;
    showGoods(ui(panel, "FileNode_goods"), offer);
    if (id != specialOffer) {
      ui<Panel>(panel, "Panel_plate").setFrame(uiConfig::smShopRectQuity[offer.nQuanlity]);
      ui(panel, "Image_rare").visible = offer.nQuanlity >= 4;
    }
    auto count = id == specialOffer ? utils::toDiamondChar(offer.nCnt) : utils::formatnumberCharE(offer.nCnt);
    ui<Text>(panel, "Text_name").setText(nameOf(offer) + " x" + count);
    auto& button = ui(panel, "Button_buy");
    ui<Image>(button, "Image_price").setFrame(currencyIcon(offer));
    ui<Text>(button, "num_price").setText(utils::toDiamondChar(offer.nPrice));
    auto& before = ui<Text>(button, "Panel_before/num_before");
    before.setText(utils::toDiamondChar(offer.nBfPrice));
    // The line is 8 wider than the old price but never wider than its field: in a field of 60, a
    // text of 40 gets 48 and one of 58 gets 60.
    ui(button, "Panel_before/Panel_line").resize({std::min(before.size.x, before.measured().x + 8), 2});
    ui(button, "Panel_before").visible = offer.nResType == GAME_RESOURCE_TYPE_RMB;
  }
  void showCost() {
    auto& button = ui("Panel_refresh/Button_refresh");
    ui(button, "Text_free").visible = stock().nFlushCost == 0;
    ui(button, "Panel_paid").visible = stock().nFlushCost != 0;
    ui<Text>(button, "Panel_paid/num_gold").setText(utils::toDiamondChar(stock().nFlushCost));
  }
  void showBalance() {
    utils::fillTopBar(ui("Panel_resources"));
    utils::fillCredits(ui("Panel_topbar"));
  }
  void tick() {
    double left = ownOffers().merchantFlushLeft();
    ui<Text>("Panel_refresh/Text_time").setText(GetTime(std::ceil(left)));
    // Coloured on every update, since the player's stock can change while the offers stay the
    // same.
    for (auto& [id, offer] : _shown) ui<Text>(slot(id), "Button_buy/num_price").setColor(priceColor(offer));
  }

  /// One after the other they shrink, and come back with what is new.
  void swap(const std::vector<int>& ids) {
    // The sound is for a change of the whole stock, not for the single slot that follows a
    // purchase.
    if (ids.size() >= SMShopMAXNUM) audio::playSound("sound/common_shop_refresh_success.mp3");
    float wait = 0;
    for (int id : ids) {
      if (id < 1 || id > specialOffer) continue;
      auto& panel = slot(id);
      // Closes the slot while it changes, and opens it again only when the new goods are back at
      // full size.
      auto sell = [this, &panel](bool open) {
        ui(panel, "Button_buy").touchable = ui(panel, "FileNode_goods/Image_halo").visible = open;
      };
      // Cuts off a swap still running in this slot. The new sequence ends at full size and with
      // the slot open, so nothing of the old one is left behind.
      panel.stopActions();
      // show() runs while the slot is at its smallest, so the goods change there and not in full
      // view.
      panel.run(seq({delay(wait), call([sell] { sell(false); }),
                     scaleTo(uiConfig::smShopSmallTime, uiConfig::smShopSmallSize), call([this, id] { show(id); }),
                     scaleTo(uiConfig::smShopSmallTime, 1), call([sell] { sell(true); })}));
      wait += uiConfig::smShopRefreshJianGe;
    }
    auto& refresh = ui("Panel_refresh/Button_refresh");
    refresh.touchable = false;  // nobody pays for others before he has seen these
    // By now wait is one step past the start of the last slot. With a step of .1 and a shrink of
    // .2, four slots are done at .7 and the button returns at .8.
    after(wait + 2 * uiConfig::smShopSmallTime, [&refresh] { refresh.touchable = true; });
  }

  void askForRefresh() {
    constexpr int best = 5;
    // The goods are remembered as they were when the button was pressed. If they differ once the
    // player agrees, nothing is charged or sent. The cost, in contrast, is read only at that
    // moment.
    auto refresh = own([meant = ownOffers().nSmShopData] {
      if (ownOffers().nSmShopData != meant) return;  // others have come by themselves, and nobody has seen them yet
      utils::costDiamond(stock().nFlushCost, [] { networkManager->send2Socket(CSFlushSMShopReq{.nOk = 1}); });
    });
    // Goods of quality 5 or more would be lost by a refresh, so then the player is asked first;
    // otherwise it goes ahead at once.
    if (std::ranges::none_of(ownOffers().nSmShopData, [](auto& slot) { return slot.second.nQuanlity >= best; }))
      return refresh();
    utils::createView<MessageBoxView>(texts::smRefreshTips(), refresh, Color{255, 189, 70}, Vec2{500, 46});
  }

  std::map<int, SMShopItem> _shown;  // by slot; it changes while nobody looks
};
OPENS(SmShopLayer);

/// Asks before one of the merchant's goods is bought, which comes over from its slot.
class BuySmConfirmLayer : public MerchantLayer {
public:
  BuySmConfirmLayer(const SMShopItem& offer, Vec2 from) : _offer(offer) {
    initUI("res/ui/Layer/buy_confirm.xml");
    auto& panel = ui("Panel_buyconfirm");
    for (auto* unused : {"Panel_buy_count", "Panel_buyhint", "FileNode_item"}) ui(panel, unused).visible = false;
    // Without a count to choose, the dialog gets shorter by the height of that panel. With 80 to
    // spare the background loses 80 and moves up 40, which keeps its upper edge in place if it is
    // anchored at its centre, and the button moves up by the full 80.
    float spare = ui(panel, "Panel_buy_count").size.y;
    auto& back = ui("img_bg");
    back.resize(back.size - Vec2{0, spare});
    back.pos.y += spare / 2;
    ui(panel, "Button_buy").pos.y += spare;
    ui<Text>(panel, "Text_itemid").setText(nameOf(offer) + " x" + utils::formatnumberCharE(offer.nCnt));
    ui<Text>(panel, "Text_itemdes").setText(tables::items_Item[offer.nItemID].Desc);
    ui<Image>(panel, "Button_buy/Image_gold_0").setFrame(currencyIcon(offer));
    ui<Text>(panel, "Button_buy/num_gold").setText(utils::toDiamondChar(offer.nPrice));

    // Added to the layer and not to the panel, so that it stays in sight when celebrate() hides
    // the panel.
    _goods = &add(utils::loadWidget("res/ui/Node/merchant_goods.xml"), 1);
    showGoods(*_goods, offer);
    ui(*_goods, "Image_halo").visible = false;
    _goods->pos = from;
    constexpr float seconds = uiConfig::smShopMoveToBuyConfirm, size = .85f;
    // Until the goods have arrived, _isHere keeps both closing and buying from doing anything.
    _goods->run(seq({together({utils::flyTo(ui(panel, "FileNode_item").pos, seconds), scaleTo(seconds, size)}),
                     call([this] { _isHere = true; })}));

    for (auto* way : {&panel, &ui(panel, "Button_close")})
      onRelease(*way, [this] {
        if (_isHere) close();
      });
    onRelease(ui(panel, "Button_buy"), [this] { buy(); });
    // Only a refusal of the purchase itself takes the order back; errors about other requests
    // leave _ordered as it is.
    listen(onSCErrorMsg, [this] { _ordered &= !networkManager->refused<CSSMShopBuyReq>(); });
    // passOn() also reaches the listener below. A change of this very slot that was not ordered
    // here therefore closes the question, while changes of other slots only go through to the
    // shop.
    listen(BUY_SM_ITEM, [this](const ShopSlot& changed) {
      if (changed.id == _offer.nID && _ordered) celebrate();  // what is new in its place tells that it was bought
      else passOn(changed.id);
    });
    listen(CHANGE_SM_COMMON_ITEM, [this](const ShopSlots& changed) {
      // During the celebration the event is ignored, as the animation closes the screen at its
      // end.
      if (!_celebrates && std::ranges::find(changed.idArray, _offer.nID) != changed.idArray.end())
        close();  // it is no longer for sale
    });
    setUpdate([this](float) { ui<Text>("Panel_buyconfirm/Button_buy/num_gold").setColor(priceColor(_offer)); });
  }

private:
  void buy() {
    if (!_isHere) return;
    if (!affordable(_offer)) {
      bool credits = _offer.nResType == GAME_RESOURCE_TYPE_RMB;
      return utils::toast(texts::notEnoughTips(credits ? texts::common::rmb() : resourceName(_offer.nResType)));
    }
    // Only a request that was really sent counts as an order, and with |= a second tap that fails
    // to send does not cancel the first.
    _ordered |= networkManager->send2Socket(CSSMShopBuyReq{.nID = _offer.nID});
  }

  void passOn(int id) { eventMgr->sendMessage(CHANGE_SM_COMMON_ITEM, {{id}}); }

  void celebrate() {
    // Set before anything else, since it keeps the screen open until the animation ends and tells
    // onExit() that the slot is still to be passed on.
    _celebrates = true;
    for (auto* done : {"Panel_buyconfirm", "img_bg"}) ui(done).visible = false;
    audio::playSound("sound/common_buyitem.wav");
    auto* row = tables::items_Item.find(_offer.nItemID);
    utils::toast(texts::resultStrings(nameOf(_offer), utils::toDiamondChar(_offer.nCnt)),
                 row ? row->item_icon + ".png" : "", NoticeKind::plain, 2);
    constexpr float away = uiConfig::smBuyItemMoveTo2;
    _goods->stopActions();
    _goods->run(
        seq({utils::flyTo(display::centre, uiConfig::buyItemMoveTo1),
             call([this] { utils::shine(*this, display::centre); }), delay(uiConfig::smBuyDisplayItemTime),
             together({easeIn(.5f, scaleTo(away, uiConfig::smBuyItemMoveTo2Scale)), easeIn(.5f, fadeOut(away))}),
             call([this] { close(); })}));
  }
  /// However it ends: what is new in its place is sold there now.
  void onExit() override {
    // The flag is cleared as it is read, so the slot is announced once. Without a celebration
    // nothing is owed, because such changes were passed on as they came in.
    if (std::exchange(_celebrates, false)) passOn(_offer.nID);
  }

  const SMShopItem _offer;
  Widget* _goods;
  bool _isHere = false, _ordered = false, _celebrates = false;
};
OPENS(BuySmConfirmLayer);
