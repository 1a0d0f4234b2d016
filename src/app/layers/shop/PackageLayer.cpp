/*
 * Shows the player's items and the shop's shelves, one half at a time. bagChanged() brings _items
 * in line with itemMgr, and showBag() lays them out in rows with an extra row under the chosen
 * item, whose button leads to use(). In the shop, showShelves() fills the cells of one tab, and
 * buying leads over the price check to BuyConfirmLayer. The bag is redrawn on entering, on
 * CHECK_BAG_INFO and when an item is chosen.
 */
#include "common/Items.h"
#include "gen/protocol/map.h"
#include "gen/tables/items_Item.h"
#include "src/app/config/uiTasks.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Buffs.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Lists.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Premium.h"
#include "src/framework/DoubleTap.h"

/// The bag, where an item is chosen and used, and the shop beside it.
class PackageLayer : public BasicLayer {
public:
  PackageLayer() {
    initUI("res/ui/Layer/item_myitem.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    for (auto* half : {"Button_item", "Button_shop"}) {
      utils::pointAt(ui(ui(ui("Panel_lable"), half), "Image_arrow"));
      onRelease(ui(ui("Panel_lable"), half), [this, half] { show(half); });
    }
    for (auto& [tab, button] : tabs) onRelease(ui(ui("Panel_shop"), button), [this, tab] { showShelves(tab); });
    utils::fadeInLate(bag());
    listen(CHECK_BAG_INFO, [this] { bagChanged(); });
    listen(REFRESH_MAINCITY_INFO, [this] { utils::fillCredits(ui("Panel_topbar")); });
    show("Button_item");
    showShelves(1);
  }

private:
  static constexpr size_t across = 4;  // items in a row of the bag
  // Stands for no choice; it must not be the id of an item in the bag.
  static constexpr int none = -1;
  static constexpr std::pair<int, const char*> tabs[] = {
      {1, "Button_hot"}, {2, "Button_res"}, {3, "Button_war"}, {4, "Button_buff"}, {5, "Button_other"}};
  List& bag() { return ui<List>("ScrollView_item"); }

  void onEnter() override {
    bagChanged();
    utils::fillCredits(ui("Panel_topbar"));
  }

  // Takes the name of the tab's button. The bag and the shop are never visible together.
  void show(const std::string& half) {
    for (auto* tab : {"Button_item", "Button_shop"}) {
      auto& button = ui<Button>(ui("Panel_lable"), tab);
      button.setFrame(half == tab ? "shop_button01.png" : "shop_button02.png");
      ui(button, "Image_arrow").visible = half == tab;
    }
    bag().visible = half == "Button_item";
    ui("Panel_shop").visible = !bag().visible;
  }

  // The bag

  /// What is used up goes; what is new comes last, until the screen is opened again.
  void bagChanged() {
    // Items that remain keep their places, so the cells do not reshuffle when a new kind arrives.
    bool changed = std::erase_if(_items, [](int item) { return itemMgr->getItemCountByID(item) <= 0; });
    for (auto& owned : itemMgr->getItemList())
      if (owned.nCnt > 0 && std::ranges::find(_items, owned.nItemID) == _items.end()) {
        _items.push_back(owned.nItemID);
        changed = true;
      }
    // The choice is dropped when a kind comes or goes. If 5 of an item become 4, it stays chosen
    // and its row stays open.
    if (changed) _chosen = none;
    showBag();
  }

  /// Rows of four, and below the chosen item's row one that tells about it.
  void showBag() {
    // When the choice is not found this equals the number of items, and no row opens.
    auto chosen = size_t(std::ranges::find(_items, _chosen) - _items.begin());
    bool open = chosen < _items.size();
    // With 10 items and the one at index 5 chosen, told is 2 and there are 4 rows. Without a
    // choice it is the number of items, which no row index reaches.
    size_t told = open ? chosen / across + 1 : _items.size();  // the row that tells
    bag().setRows((_items.size() + across - 1) / across + open, [this, told, open](Widget& row, size_t index) {
      bool tells = open && index == told;
      ui(row, "Panel_use").visible = tells;
      if (tells) tell(row);
      for (size_t i = 0; i < across; i++) {
        // Rows behind the telling one are shifted back by one: row 3 in that example starts with
        // item (3 - 1) * 4 = 8.
        size_t item = (index - (index > told)) * across + i;
        auto& cell = ui(row, "Panel_cell" + std::to_string(i + 1));
        cell.visible = !tells && item < _items.size();
        if (cell.visible) fill(cell, _items[item]);
      }
    });
  }
  void fill(Widget& cell, int item) {
    auto& panel = ui(cell, "FileNode_item/Panel_item");
    utils::fillItemWidgets(panel, item);
    ui<Text>(panel, "item_num").setText(utils::toDiamondChar(itemMgr->getItemCountByID(item)));
    auto& glow = ui(panel, "Image_selection");
    glow.visible = item == _chosen;
    if (glow.visible) utils::pulse(glow, uiConfig::itemChoiceEffect);
    else glow.stopActions();
    onRelease(cell, [this, item, &cell] { choose(item, cell); });
  }
  void choose(int item, const Widget& cell) {
    constexpr float room = 315;  // what tells about it has to fit below
    // Measured before showBag() lays the rows out anew. A cell at height 200 lacks 115.
    float lacks = room - cell.toWorld({}).y;
    _chosen = item;
    showBag();
    shield(*this);  // USE may come under the finger
    // Taken after showBag(), because the extra row lengthens the list. scrollTo() works in percent
    // of this range: lacking 115 of 1150 moves it on by 10.
    float range = bag().inner().size.y - bag().size.y;
    if (lacks > 0 && range > 0) bag().scrollTo({0, bag().percent().y + 100 * lacks / range}, .2f);
  }

  void tell(Widget& row) {
    // An id that the table does not know gives empty texts and no button. A mark of -1 hides the
    // button as well.
    auto* item = tables::items_Item.find(_chosen);
    auto& button = ui(row, "Panel_use/Button_use");
    button.visible = item && item->item_useable_mark != -1;
    ui<Text>(row, "Panel_use/Text_item_id").setText(item ? item->name : "");
    ui<Text>(row, "Panel_use/Text_item_des").setText(item ? item->Desc : "");
    if (item) onRelease(button, [item] { use(*item); });
  }
  // The special items are tested first, so one that changes the name opens its own screen whatever
  // its mark is. Of the rest, mark 1 opens UseItemLayer and mark 2 uses one piece by way of
  // beforeBuff(). Other marks do nothing.
  static void use(const ItemMgr::Row& item) {
    enum { asksHowMany = 1, atOnce };
    if (item.id == items::AllianceRelocation) networkManager->send2Socket(CSGangBossPosReq{.nOk = 1});
    else if (item.item_paratype == items::NameChange) utils::createView1<CommanderRenameView>();
    else if (item.item_paratype == items::PortraitChange) utils::createView1<ChangeCommanderIconLayer>();
    else if (item.item_useable_mark == asksHowMany) utils::createView1<UseItemLayer>(item.id);
    else if (item.item_useable_mark == atOnce)
      utils::beforeBuff(item, {itemMgr.get(), [&item] { itemMgr->useItem(item.id, 1); }});
  }

  // The shop

  void showShelves(int shown) {
    for (auto& [tab, button] : tabs)
      ui<Button>(ui("Panel_shop"), button).setFrame(tab == shown ? "shop_button03b.png" : "shop_button03.png");
    auto& shelves = ui<List>("Panel_shop/ScrollView_shop");
    // A tab without goods gets an empty list here. The cells may keep the reference, since a
    // std::map does not move its entries when others are added.
    auto& goods = _goods[shown];
    utils::setCells(shelves, {"Panel_item1", "Panel_item2"}, goods.size(),
                    [this, &goods](Widget& place, size_t index) { offer(place, *goods[index]); });
    shelves.scrollTo({0, 0});
  }
  void offer(Widget& place, const ItemMgr::Row& item) {
    utils::fillItemWidgets(ui(place, "node/Panel_item"), item.id, &ui<Text>(place, "Text_item_id"));
    ui(place, "Image_hot").visible = item.item_lable == 1;
    ui<Text>(place, "Button_buy/num_gold").setText(utils::toDiamondChar(item.item_baseprice));
    // The price of one piece is checked before the dialog opens. Handing over the centre of the
    // bag's tab makes BuyConfirmLayer buy into the bag; without a position it would use the item
    // at once.
    onRelease(ui(place, "Button_buy"), [this, &item] {
      utils::costDiamond(item.item_baseprice, own([this, &item] {
                           auto& tab = ui("Panel_lable/Button_item");
                           utils::createView1<BuyConfirmLayer>(item.id, tab.toWorld(tab.size * .5f));
                         }));
    });
  }

  std::map<int, std::vector<const ItemMgr::Row*>> _goods = ItemMgr::getShopItemList();  // by tab
  // Ids, each at most once; how many there are is asked of itemMgr when a cell is filled.
  std::vector<int> _items;                                                              // as the bag shows them
  int _chosen = none;
};
OPENS(PackageLayer);
