/*
 * Lists credit packs and shows bundles as pages to swipe through, both taken from ownOffers() and
 * joined with the product table. Events refill the part they concern, and onEnter() fills
 * everything from the data at hand before it asks sdkMgr for a refresh. _pages has to keep the
 * order of the page widgets, since the current page number is used as an index into it for the
 * dots, the remaining time and the page to return to.
 */
#include <cmath>

#include "gen/tables/cumulative_purchase_reward_sheet.h"
#include "gen/tables/productid_data.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/Offers.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/layers/shop/StoreLayer.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/GlobalTools.h"

/// Credits and bundles for real money.
class EarnCreditLayer : public StoreLayer {
public:
  EarnCreditLayer() {
    initUI("res/ui/Layer/main_earn_credits.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_reward/Button_reward", [] { utils::pushLayer<CMulativePurchaseLayer>(); });
    // Page and dot are taken out of the layout as patterns, and clones of them are added as
    // needed.
    _pattern = utils::takeOut(ui(pages(), "Panel_page"));
    _dot = utils::takeOut(ui("Panel_dots/Image_dot"));
    pages().threshold = 150;
    pages().onPage = [this](size_t) { showDots(); };
    listen(REFESH_PACKAGE, [this] { showBundles(); });
    listen(REFESH_ITEMS, [this] { showPacks(); });
    // A change of the purchase sum also moves the next reward, which showBundles() refreshes at
    // its end.
    listen(CHANGE_BUY_DIAMOND, [this] { showBundles(); });
    listen(RMBSHOP_PKG_DEL_EVENT, [this] { showBundles(); });
    listen(UPDATE_RES, [this] { showCredits(); });
    setUpdate([this](float) { showTime(); });
  }

private:
  struct Page {
    int bundle;
    Widget* panel;
  };
  Pages& pages() { return ui<Pages>("PageView"); }

  void onEnter() override {
    showCredits();
    showPacks();
    showBundles();
    sdkMgr->refreshPurchase();
  }

  void showCredits() {
    utils::fillCredits(ui("Panel_topbar"));
    ui("Panel_topbar/Image_gold").touchable = false;  // they lead here
  }
  void showPacks() {
    std::vector<std::pair<const Product*, bool>> packs;
    // A pack without a row in the product table is left out. The bonus for a first purchase shows
    // while nothing of the pack has been bought and its plus is above 0.
    for (auto& [id, pack] : ownOffers().itemRmbList)
      if (auto* row = tables::productid_data.find(id)) packs.emplace_back(row, !pack.nBuyed && row->plus > 0);
    ui<List>("ScrollView_pack").setRows(packs.size(), [this, packs](Widget& row, size_t i) {
      auto [pack, first] = packs[i];
      auto& gems = ui(row, "Panel_heap").children();  // the foremost last
      // Each further row shows one more gem, from the foremost backwards. With five gems, row 0
      // shows the last one, row 1 the last two, and from row 4 on all are visible.
      for (size_t gem = 0; gem < gems.size(); gem++) gems[gem]->visible = gem + i + 1 >= gems.size();
      ui<Text>(row, "Text_credits").setText(utils::toDiamondChar(pack->credits));
      ui(row, "Panel_first").visible = first;
      ui<Text>(row, "Panel_first/Text_bonus").setText("+" + utils::toDiamondChar(pack->plus));
      ui<Button>(row, "Button_buy").setText(dollars(pack->price));
      onRelease(ui(row, "Button_buy"), [pack] { buy(*pack); });
    });
  }

  /// A page for each bundle. One that comes later stands last. Whoever looks at one keeps it when others go.
  void showBundles() {
    // Read before anything is erased, because the page number fits the old order. The bundle's id
    // still identifies the page afterwards.
    int shown = _pages.empty() ? 0 : _pages[pages().page()].bundle;
    // The widget goes together with its entry, which keeps both in the same order.
    bool someGone = std::erase_if(_pages, [](auto& page) {
      bool gone = !ownOffers().pkgRmbList.contains(page.bundle);
      if (gone) page.panel->remove();
      return gone;
    });
    auto kept = std::ranges::find(_pages, shown, &Page::bundle);
    if (someGone && kept == _pages.end()) shield(*this);  // another one comes under the finger
    else if (someGone) pages().turnTo(size_t(kept - _pages.begin()), 0);
    for (auto& [id, offer] : ownOffers().pkgRmbList) {
      auto* row = tables::productid_data.find(id);
      if (!row) continue;
      auto page = std::ranges::find(_pages, id, &Page::bundle);
      // Inserting at the end matches makePage(), which adds its widget behind the others.
      if (page == _pages.end()) page = _pages.insert(page, {id, &makePage(*row)});
      // Set for old pages too, as the number that can still be bought may have changed.
      ui<Text>(*page->panel, "Text_limit").setText(limit(*row, offer.nCanBuyCnt));
    }
    showDots();
    showNextReward();
  }
  Widget& makePage(const Product& bundle) {
    auto& page = pages().inner().add(_pattern->clone());
    ui<Text>(page, "Text_title").setText(utils::capitals(bundle.product_title));
    ui<Text>(page, "Text_des").setText(bundle.product_des);
    ui<Image>(page, "Image_bundle").setFrame(bundle.product_list_image + ".png");
    ui<Text>(page, "Text_credits").setText(utils::toDiamondChar(bundle.credits));
    ui(page, "Panel_ratio").visible = bundle.Ratio > 0;
    ui<Text>(page, "Panel_ratio/Text_ratio").setText(utils::toDiamondChar(bundle.Ratio) + "%");
    ui<Button>(page, "Button_buy").setText(dollars(bundle.price));
    for (size_t i = 0; i < 4; i++) {
      auto& slot = ui(page, "Panel_item" + std::to_string(i + 1));
      // A slot needs both an item and its number: three ids with two numbers fill two slots. More
      // than four are not shown.
      slot.visible = i < std::min(bundle.idis.size(), bundle.num.size());
      if (!slot.visible) continue;
      auto& item = ui(slot, "FileNode_item/Panel_item");
      utils::fillItemWidgets(item, bundle.idis[i]);
      ui<Text>(item, "item_num").setText(utils::toDiamondChar(bundle.num[i]));
      ui(item, "Image_selection").visible = true;
      utils::pulse(ui(item, "Image_selection"), uiConfig::rmbRectEffect);
      utils::pulse(ui(slot, "Image_glow"), uiConfig::itemRmbShop);
    }
    onRelease(page, [id = bundle.id] { utils::createView1<ProductPopupView>(id); });
    // The bundle is a row of the product table, so the reference stays good after this call.
    onRelease(ui(page, "Button_buy"), [&bundle] { buy(bundle); });
    return page;
  }
  void showDots() {
    auto& row = ui("Panel_dots");
    // The dots are made anew each time, as the number of pages may have changed.
    row.removeChildren();
    constexpr float step = 26;
    for (size_t i = 0; i < _pages.size(); i++) {
      auto& dot = row.add(_dot->clone());
      // Centred around the pattern's place: three dots stand at -26, 0 and 26.
      dot.pos.x += step * (float(i) - float(_pages.size() - 1) / 2);
      dot.grey = i != pages().page();
    }
  }
  void showTime() {
    size_t shown = pages().page();
    // Runs in every frame, also while there are no pages.
    if (shown >= _pages.size()) return;
    auto& [bundle, panel] = _pages[shown];
    // Rounded up, so that 0.4 seconds still show as 1.
    ui<Text>(*panel, "Text_time").setText(GetTime(std::ceil(ownOffers().packageLeft(bundle))));
  }
  void showNextReward() {
    int64_t bought = player().nBuyDiamondSum;
    auto& all = tables::cumulative_purchase_reward_sheet;
    // The first row above the sum is the nearest one as long as the table rises by
    // credit_purchase. A row equal to the sum counts as reached.
    auto next = std::ranges::find_if(all, [&](auto& row) { return row.credit_purchase > bought; });
    ui<Text>("Panel_reward/Text_reward")
        .setText(next == all.end()
                     ? texts::getAllPurchaseaward()
                     : texts::CMulativePurchaseLayerNextReward(utils::toDiamondChar(next->credit_purchase - bought)));
  }

  std::shared_ptr<Widget> _pattern, _dot;
  std::vector<Page> _pages;  // as they stand
};
OPENS(EarnCreditLayer);
