/*
 * Fills widgets that the layouts already hold, finding them by name and setting their text,
 * picture and visibility. showCosts turns each positive cost into a Need, hands it to showNeed and
 * gathers the answers. fitRows measures the rows that are visible and has makeRoom resize the
 * dialog before it stacks them, so rows must be shown or hidden before it runs. showUseOrBuy
 * builds on showShelf, and showTime uses the text on the bar as its memory of the last call.
 */
#include "src/app/util/Rows.h"

#include "gen/ProtocolConst.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/resData_res.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Player.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/framework/GlobalTools.h"
#include "src/framework/Widgets.h"

namespace utils {

bool showNeed(Scroll& list, const Need& need) {
  auto& row = find<Panel>(list, need.row);
  row.visible = true;
  row.setFrame(need.met ? "bulup_bjk02.png" : "bulup_bjk03.png");
  auto& icon = find<Image>(row, "Image_icon");
  icon.setFrame(need.icon);
  icon.scale = Vec2{1, 1} * (need.icon.starts_with("building_") ? 1.35f : 1.f);  // their pictures have wide margins
  for (auto& [name, text] : {std::pair{"Text_name", &need.name}, {"Text_num", &need.value}}) {
    find<Text>(row, name).setText(*text);
    find<Text>(row, name).setColor(themeText(need.met ? "value" : "lack").color);
  }
  // An unmet row shows its button or Image_notok, not both, and a met one shows neither, even if
  // the Need names a button.
  bool helps = !need.met && !need.button.empty();
  for (auto* button : {"Button_speedup", "Button_goto", "Button_getmore"})
    find(row, button).visible = helps && need.button == button;
  find(row, "Image_ok").visible = need.met;
  find(row, "Image_notok").visible = !need.met && !helps;
  return need.met;
}

bool showCosts(Scroll& list, const Amounts& costs) {
  bool all = true;
  for (auto [row, type] : {std::pair{"Panel_res_need", GAME_RESOURCE_TYPE_CRYSTAL},
                           {"Panel_res_need_0", GAME_RESOURCE_TYPE_ELEC},
                           {"Panel_res_need_1", GAME_RESOURCE_TYPE_GAS},
                           {"Panel_res_need_2", GAME_RESOURCE_TYPE_ANTIMASTER}}) {
    auto cost = costs[size_t(type)];
    find(list, row).visible = cost > 0;
    // A resource that costs nothing is hidden and leaves `all` alone, so empty costs count as
    // paid.
    if (cost <= 0) continue;
    auto& name = tables::resData_res[uiConfig::ResMapExcel[type]].Res;
    bool paid = stockOf(type) >= cost;
    // With &= showNeed runs for each cost. A short-circuiting && would leave the rows after the
    // first unpaid one unfilled.
    all &= showNeed(list, {row, uiConfig::ResIconArray[type], name, formatnumberCharE(cost), paid, "Button_getmore"});
    registerButtonCallBack(find(list, std::string(row) + "/Button_getmore"), [] { pushLayer<ResStationLayer>(); });
  }
  return all;
}

void fitRows(Widget& dialog, Scroll& list) {
  constexpr float gap = 5;
  // Each visible row adds a gap, one too many, hence the start at -5: three rows of 60 need -5 + 3
  // * 65 = 190. Without rows the -5 is clamped to 0 in makeRoom.
  float rows = -gap;
  for (auto& row : list.inner().children()) rows += row->visible ? row->size.y + gap : 0;
  makeRoom(dialog, list, rows);
  list.stack(gap);
}

void makeRoom(Widget& dialog, const Widget& list, float wanted) {
  constexpr float highest = 960;
  // The part of the dialog that isn't list keeps its height. A dialog of 500 with a list of 300
  // has a rest of 200, so the list is granted 760 at most. The rest must not exceed 960, as
  // std::clamp needs its bounds in order.
  float rest = dialog.size.y - list.size.y;
  dialog.resize({dialog.size.x, rest + std::clamp(wanted, 0.f, highest - rest)});
}

void showShelf(Widget& row, int item, int count) {
  auto& cell = find(row, "FileNode_item/Panel_item");
  fillItemWidgets(cell, item, &find<Text>(row, "Text_item_id"));
  // A count of 0 leaves the number blank.
  find<Text>(cell, "item_num").setText(count ? toDiamondChar(count) : "");
  find<Text>(row, "Text_item_des").setText(tables::items_Item[item].Desc);
}

// `owned` is both the number on the item and the switch between the two buttons.
void showUseOrBuy(Widget& row, int item, int owned) {
  showShelf(row, item, owned);
  auto& buy = find(row, "Button_buy");
  find(row, "Button_use").visible = owned;
  buy.visible = !owned;
  find<Text>(buy, "num_gold").setText(toDiamondChar(tables::items_Item[item].item_baseprice));
}

bool showTime(Widget& bar, const Countdown& cd) {
  auto& text = find<Text>(bar, "Text_timeleft");
  auto time = GetTime(cd.nLeftTime);
  // Same text, same second: the bar is left alone too, and callers can skip whatever hangs on the
  // change.
  if (text.text() == time) return false;
  text.setText(time);
  // A countdown without a length has nothing to divide by and shows a full bar.
  find<Bar>(bar, "Image_bar").percent = cd.nAllTime ? 100 * float(cd.done / cd.nAllTime) : 100;
  return true;
}

}  // namespace utils
