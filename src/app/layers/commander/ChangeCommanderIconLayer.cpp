/*
 * Lets the player leaf through the portraits of the table and change to another one, for an item
 * or for credits. The constructor makes one page and one dot for each portrait, so the page number
 * is also the index into _portraits, and chosen() rests on that. Turning a page, entering the
 * layer and REFRESH_PLAYER_ICON all lead to refresh(), which redraws the dots, the button and the
 * price. A confirmed purchase sends the request and closes the layer.
 */
#include "common/Items.h"
#include "gen/protocol/commander.h"
#include "gen/tables/player_protrait_potrait.h"
#include "gen/Texts.h"
#include "gen/texts/commander.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"

/// All portraits to choose from, a page each.
class ChangeCommanderIconLayer : public BasicLayer {
public:
  ChangeCommanderIconLayer() {
    initUI("res/ui/Layer/commander_changeappearance.xml");
    onRelease("panel_bg", [this] { close(); });
    onRelease("Panel_buy_confirm/Button_buy", [this] { buy(); });
    listen(REFRESH_PLAYER_ICON, [this] { refresh(); });
    for (auto& row : tables::player_protrait_potrait)
      if (row.id < 1000) _portraits.push_back(&row);  // the others are nobody's to choose
    fill(pages().inner(), [this](Widget& page, size_t index) {
      utils::loadPlayerPortrait(ui<Image>(page, "Image_portrait"), _portraits[index]->id);
    });
    // Spreads the dots evenly around the place of the first: five portraits give offsets of -52,
    // -26, 0, 26 and 52.
    fill(dots(),
         [this](Widget& dot, size_t index) { dot.pos.x += 26 * (float(index) - float(_portraits.size() - 1) / 2); });
    pages().threshold = 30;
    pages().onPage = [this](size_t) { refresh(); };
    // Opens at the portrait in use, or at the first page when that one is not among the choices.
    auto current = std::ranges::find(_portraits, mine(), &Row::id);
    pages().turnTo(current == _portraits.end() ? 0 : size_t(current - _portraits.begin()), 0);
  }

private:
  using Row = tables::player_protrait_potraitRow;
  static int mine() { return player().nIconID; }
  Pages& pages() { return ui<Pages>("Panel_buy_confirm/PageView"); }
  Widget& dots() { return ui("Panel_buy_confirm/Panel_dots"); }
  const Row& chosen() { return *_portraits[pages().page()]; }

  /// One copy of the first child for each portrait.
  void fill(Node& parent, const std::function<void(Widget&, size_t)>& show) {
    // The copies need a first child to be cloned from, so an empty parent gets a plain one.
    if (parent.children().empty()) parent.make<Widget>(0);
    for (size_t i = 1; i < _portraits.size(); i++) parent.add(static_cast<Widget&>(*parent.children()[0]).clone());
    // Runs only after all the copies are made: show() may move or change the first child, and
    // later clones would take that over.
    for (size_t i = 0; i < _portraits.size(); i++) show(static_cast<Widget&>(*parent.children()[i]), i);
  }
  void onEnter() override { refresh(); }
  void refresh() {
    auto& all = dots().children();
    for (size_t i = 0; i < all.size(); i++) static_cast<Widget&>(*all[i]).grey = i != pages().page();
    auto& button = ui("Panel_buy_confirm/Button_buy");
    button.visible = chosen().id != mine();
    // The text and the button exclude each other: the portrait in use cannot be bought again.
    ui("Panel_buy_confirm/Text_current").visible = !button.visible;
    int owned = commander::showItemInsteadOfCredits(button, "Image_gold_0", items::NewPortrait);
    ui<Text>(button, "num_gold")
        .setText(owned ? "x" + std::to_string(owned) : utils::toDiamondChar(chosen().protrait_price));
  }
  void buy() {
    // The id is copied at the tap, so the request names the portrait that was confirmed, whatever
    // page is open by then.
    auto change = own([this, id = chosen().id] {
      networkManager->send2Socket(CSRepairIconReq{.nIcon = id});
      close();
    });
    if (itemMgr->getItemCountByID(items::NewPortrait))
      return utils::createView<CommonConfirmView>(texts::changeCommanderIconText(), change);
    utils::createView1<BuyConfirmCommonView>(texts::changeCommanderBuyConfirmText(), texts::commander::changePortrait(),
                                             chosen().protrait_price, change);
  }

  std::vector<const Row*> _portraits;
};
OPENS(ChangeCommanderIconLayer);
