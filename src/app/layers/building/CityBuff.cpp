/*
 * Lists the timed effects for the base, and for a chosen one the items that give it, to be used or
 * bought on the spot. CityBuffLayer opens CityBuffListLayer with the effect's id. Both call
 * showTimer() from their updates, so running times count down without any event. Both keep
 * pointers to table rows and not copies of them.
 */
#include <cmath>

#include "gen/tables/city_buff_sheet.h"
#include "gen/tables/items_Item.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/util/Buffs.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Labels.h"

using Buff = tables::city_buff_sheetRow;

/// It lasts until its last second is over. False when it does not run.
static bool showTimer(Widget& timer, int buff) {
  auto* work = utils::runningBuff(buff);
  timer.visible = work;
  if (!work) return false;
  // A copy, so that rounding up changes the display and not the running countdown: 59.2 seconds
  // left shows as 60, and 0.3 as 1.
  auto begun = *work;  // with the second that has begun
  begun.nLeftTime = std::ceil(begun.nLeftTime);
  utils::showTime(timer, begun);
  return true;
}

/// What the base can be given for a time.
class CityBuffLayer : public BuildingLayer {
public:
  CityBuffLayer() {
    initUI("res/ui/Layer/city_build_commandcenter_citybuff.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    for (auto& buff : tables::city_buff_sheet) _buffs.push_back(&buff);
    auto& list = ui<List>("ScrollView");
    list.setRows(_buffs.size(), [this](Widget& row, size_t index) {
      auto& buff = *_buffs[index];
      ui<Text>(row, "Text_item_id").setText(buff.buff_name);
      ui<Text>(row, "Text_item_des").setText(buff.des);
      ui<Image>(row, "Panel_item/Image_icon").setFrame(buff.icon_name + ".png");
      onRelease(row, [this, &buff] { utils::createEmailView<CityBuffListLayer>(*this, buff.id); });
      showTimer(ui(row, "Image_countingbar_bg"), buff.id);
    });
    // Refreshing the list is what keeps the timers of its rows moving.
    setUpdate([&list](float) { list.refresh(); });
  }

private:
  std::vector<const Buff*> _buffs;
};
OPENS(CityBuffLayer);

/// The items that give one of them.
class CityBuffListLayer : public BuildingLayer {
public:
  explicit CityBuffListLayer(int buff) : _buff(tables::city_buff_sheet.find(buff)) {
    initUI("res/ui/Layer/city_build_commandcenter_citybuff_list.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    // For an unknown id only the back button works. tick() isn't installed then, and it relies on
    // _buff not being null.
    if (!_buff) return;
    ui<Text>("Panel_topbar/Text_title").setText(utils::capitals(_buff->buff_name));
    // A tip that is empty or holds nothing but spaces counts as missing, and the description takes
    // its place.
    ui<Text>("Panel_tips/Text_title")
        .setText(_buff->tip.find_first_not_of(" ") == std::string::npos ? _buff->des : _buff->tip);
    for (auto& item : tables::items_Item)
      if (item.item_paratype == _buff->item_type) _items.push_back(&item);
    ui<List>("ScrollView_shop").setRows(_items.size(), [this](Widget& row, size_t index) {
      showItem(row, *_items[index]);
    });
    setUpdate([this](float) { tick(); });
  }

private:
  void tick() {
    utils::fillCredits(ui("Panel_topbar"));
    // The tip and the timer take turns: the text shows only while the effect isn't running.
    ui("Panel_tips/Text_title").visible = !showTimer(ui("Panel_tips/Image_countingbar_bg"), _buff->id);
  }

  void showItem(Widget& row, const ItemMgr::Row& item) {
    int owned = itemMgr->getItemCountByID(item.id);
    utils::showUseOrBuy(row, item.id, owned);
    auto &use = ui(row, "Button_use"), &buy = ui(row, "Button_buy");
    onRelease(use, [this, &item] { apply(item, [&item] { itemMgr->useItem(item.id, 1); }); });
    onRelease(buy, [this, &item] { apply(item, [&item] { itemMgr->buyAndUse(item.id, 1); }); });
  }
  // Closes the view first and then hands the action to beforeBuff(). The action holds just the
  // item's table row and nothing of this view, so it can run after the view is gone.
  void apply(const ItemMgr::Row& item, std::function<void()> use) {
    close();
    utils::beforeBuff(item, {itemMgr.get(), std::move(use)});
  }

  const Buff* _buff;
  std::vector<const ItemMgr::Row*> _items;
};
OPENS(CityBuffListLayer);
