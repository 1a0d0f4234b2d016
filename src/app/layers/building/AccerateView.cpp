/*
 * Lets the player spend items of one kind from the bag on a running countdown. show reads the
 * items and tries to keep the selection, choose changes it, and setRange limits the picker to what
 * is in stock and still helps. USE goes through use, which asks first if time would be wasted, and
 * then send passes the request to itemMgr. The answer arrives in used, which shows the notice,
 * while tick follows the countdown and closes the view. _items, _chosen and _picker together
 * describe the pending choice, so _chosen has a meaning while _items is filled.
 */
#include <cmath>

#include "gen/protocol/buildings.h"
#include "gen/protocol/player.h"
#include "gen/tables/items_Item.h"
#include "gen/Texts.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/CountPicker.h"
#include "src/app/util/Format.h"
#include "src/app/util/Prices.h"
#include "src/app/util/SpeedUps.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/GlobalTools.h"

/// Shortens a countdown with items of the bag. It closes when there is nothing left to shorten, or to shorten it with.
class AccerateView : public BuildingLayer {
public:
  AccerateView(SpeedUp kind, int countdownId) : _kind(kind), _countdown(countdownId) {
    initUI("res/ui/Layer/build_speedup_menu.xml");
    widget().touchable = true;  // beside the dialog
    widget().onPhase = [this](TouchPhase phase, const Touch&) {
      if (phase == TouchPhase::began) audio::playSound(audio::clickSound);
      if (phase == TouchPhase::ended) close();
    };
    onRelease("Panel_dialog/Button_close", [this] { close(); });
    _picker.bind(
        {&ui<Slider>("Panel_dialog/Panel_slider/Slider_useitem"), &ui<Edit>("Panel_dialog/Panel_slider/TextField_num"),
         &ui("Panel_dialog/Panel_slider/Button_-"), &ui("Panel_dialog/Panel_slider/Button_+")},
        [this] { showSaving(); });
    onRelease("Panel_dialog/Button_use", [this] { use(); });
    onRelease("Panel_confirm/Panel_confirmspeedup/Button_upgradenow", [this] { send(); });
    auto decline = [this] { ask(false); };
    ui("Panel_confirm/Image_confirmbg").onRelease = decline;
    onRelease("Panel_confirm/Panel_confirmspeedup/Button_close", decline);
    follow(*this, [this] { show(); });
    listen(onSCUseSpeedToolResp, [this] { used(); });
    setUpdate([this](float) { tick(); });
  }

private:
  void onEnter() override { show(); }

  /// No item is spent on what is free.
  double usable() const {
    // A countdown that is gone counts as 0, which makes tick close the view.
    auto* work = countdown(_countdown);
    return work ? utils::paidSeconds(*work) : 0;
  }
  // Needs an index below _items.size() and an id that has a row in the table.
  const ItemMgr::Row& row(size_t item) const { return *tables::items_Item.find(_items[item].nItemID); }

  void tick() {
    // The maximum sinks as time runs out, so the range is set again when showTime returns true.
    if (auto* work = countdown(_countdown); work && utils::showTime(ui("Panel_dialog/Image_countingbar_bg"), *work))
      setRange();
    // While a request is under way the view stays, even with the bag empty, so its listener is
    // still there when the answer comes.
    bool asked = networkManager->ordered<CSUseSpeedToolReq>();
    if (!asked && (_items.empty() || usable() <= 0)) close();
  }

  void show() {
    int chosen = _items.empty() ? 0 : _items[_chosen].nItemID;
    auto before = std::exchange(_items, utils::speedUpItems(_kind));
    // The new list is already stored here. An empty one leaves the tiles as they are, and tick
    // does the closing.
    if (_items.empty() || _items == before) return;
    // The selection follows the item's id, as its index may have shifted. If 12 vanishes from 11,
    // 12, 13, index 1 now means 13; if 13 vanishes, index 2 is cut to 1, which is 12.
    auto same = std::ranges::find(_items, chosen, &itemData::nItemID);
    if (same != _items.end()) _chosen = size_t(same - _items.begin());
    else _chosen = std::min(_chosen, _items.size() - 1);  // the next one, or the last
    ui<List>("Panel_dialog/Panel_selectitem/ScrollView_item")
        .setRows(_items.size(), [this](Widget& tile, size_t index) { showItem(tile, index); });
    // The same item gets a new range but keeps the count the player has picked; another item
    // starts with a fresh count.
    if (same != _items.end()) return setRange();
    choose(_chosen);
    // use checks _seen, so renewing it guards against a tap meant for the former item. On the
    // first filling chosen is 0 and there is no former item.
    if (chosen) _seen.renew();  // that one has just been used up
  }
  void showItem(Widget& tile, size_t index) {
    auto& cell = ui(tile, "FileNode_item/Panel_item");
    utils::fillItemWidgets(cell, _items[index].nItemID, &ui<Text>(tile, "Text_itemname"));
    ui<Text>(cell, "item_num").setText(utils::toDiamondChar(_items[index].nCnt));
    ui(cell, "Image_selection").visible = index == _chosen;
    onRelease(tile, [this, index] {
      if (index == _chosen) return;
      widget().play("changeitem");
      // A second tap within the delay replaces the pending change, so the last tile tapped wins.
      stopActions(changing);
      auto chosen = [this, item = _items[index].nItemID] {  // others may have gone by then
        // The id is looked up when the delay is over. If the item has gone, the search yields
        // _items.size(), which choose ignores.
        choose(size_t(std::ranges::find(_items, item, &itemData::nItemID) - _items.begin()));
      };
      run(seq({delay(1 / 6.f), call(chosen)}), changing);
    });
  }
  void choose(size_t index) {
    if (index >= _items.size()) return;
    _chosen = index;
    ui<List>("Panel_dialog/Panel_selectitem/ScrollView_item").refresh();
    // The range comes first, since the count set next is the whole stock and the range is what
    // limits it.
    setRange();
    _picker.set(_items[index].nCnt);  // as many as help
    showSaving();
  }
  void setRange() {
    if (_items.empty()) return;
    // Rounded up so that the last item may overshoot: 1000 seconds with items of 300 allow 4, or
    // fewer if the stock is smaller.
    _picker.setRange(1, std::min(_items[_chosen].nCnt, int(std::ceil(usable() / row(_chosen).para_changenum))));
    showSaving();
  }
  int saving() const { return _picker.count() * row(_chosen).para_changenum; }
  bool wastes() const {
    auto* work = countdown(_countdown);
    // Compares with all the time left, including a free part. With 1000 left, 700 of them paid,
    // three items of 300 save 900 and waste nothing; four would save 1200 and bring up the
    // question.
    return work && saving() > std::floor(work->nLeftTime);
  }
  void showSaving() {
    ui<Text>("Panel_dialog/Panel_slider/Text_acctime").setText(texts::AccelerationTime(GetTime(saving())));
  }

  void use() {
    if (!countdown(_countdown) || _items.empty() || !_seen) return;
    wastes() ? ask(true) : send();
  }
  void ask(bool asks) { reveal(ui("Panel_confirm"), asks); }
  void send() {
    ask(false);
    // The bag can change while the question is open, so the list is tested again here.
    if (_items.empty()) return;
    itemData used{.nItemID = _items[_chosen].nItemID, .nCnt = _picker.count()};
    // Remembered when useSpeedUpTools reports success, because the selection may have moved on by
    // the time used names the item.
    if (itemMgr->useSpeedUpTools(_countdown, used.nItemID, used.nCnt)) _used = used;
  }
  void used() {
    if (auto* item = tables::items_Item.find(_used.nItemID))
      utils::toast(texts::accerate_use_tip(item->name, _used.nCnt), item->item_icon + ".png", NoticeKind::itemUse);
  }

  static constexpr int changing = 1;  // tag of the action
  const SpeedUp _kind;
  const int _countdown;
  std::vector<itemData> _items;
  size_t _chosen = 0;
  Seen _seen;      // the item that USE is about
  itemData _used;  // what the server was last asked to use
  utils::CountPicker _picker;
};
OPENS(AccerateView);
