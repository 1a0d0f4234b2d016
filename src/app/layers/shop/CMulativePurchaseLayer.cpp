/*
 * Builds one panel for each row of the reward table and keeps them in _boxes in table order.
 * show() compares them with the player's purchase sum and number of opened boxes, and runs again
 * on entering and whenever one of three events reports a change. A tap on a collect button sends a
 * request; the panel's state changes with those events, while the server's answer starts the
 * animation.
 */
#include "gen/protocol/items.h"
#include "gen/tables/cumulative_purchase_reward_sheet.h"
#include "gen/Texts.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Navigation.h"

/// Boxes for all the credits that a player has ever bought. They open one after the other.
class CMulativePurchaseLayer : public BasicLayer {
public:
  CMulativePurchaseLayer() {
    initUI("res/ui/Layer/main_cmulative_purchase.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    auto& list = ui<Scroll>("ScrollView_box");
    auto pattern = utils::takeOut(ui(list, "Panel_box"));
    for (auto& row : tables::cumulative_purchase_reward_sheet) makeBox(list.inner().add(pattern->clone()), row);
    list.stack(10);
    listen(CHANGE_BUY_DIAMOND, [this] { show(); });
    listen(CHANGE_BUY_PACKAGE, [this] { show(); });
    listen(UPDATE_RES, [this] { show(); });
    listen(onSCMulativePurchaseBoxOpenResp, [this](const SCMulativePurchaseBoxOpenResp& r) {
      // Box numbers start at 1, so number 1 is _boxes[0]. The request carries the row's id and the
      // answer is used as a place, so the ids have to run 1, 2, 3 in table order.
      if (r.nBoxID >= 1 && size_t(r.nBoxID) <= _boxes.size()) celebrate(_boxes[size_t(r.nBoxID) - 1]);
    });
  }

private:
  using Row = tables::cumulative_purchase_reward_sheetRow;
  // The pointers own nothing: the row lies in the table, and the widgets belong to the list.
  struct Box {
    const Row* row;
    Widget* panel;
    std::vector<Widget*> items;
  };

  void makeBox(Widget& panel, const Row& row) {
    Box box{&row, &panel, {}};
    ui<Text>(panel, "Text_title")
        .setText(utils::capitals(texts::CMulativePurchaseLayerReward()) + std::to_string(row.id));
    ui<Text>(panel, "Text_credits").setText(utils::toDiamondChar(row.credit_purchase));
    auto pattern = utils::takeOut(ui(panel, "FileNode_item"));
    constexpr float step = 104;
    for (auto [item, count] : {std::pair{row.item1, row.itemCount1},
                               {row.item2, row.itemCount2},
                               {row.item3, row.itemCount3},
                               {row.item4, row.itemCount4}}) {
      // -1 marks an unused slot. The position counts the cells made so far, so items in slots 1
      // and 3 stand at offsets 0 and 104 without a gap.
      if (item == -1) continue;
      auto& cell = panel.add(pattern->clone());
      cell.pos.x += step * float(box.items.size());
      utils::fillItemWidgets(ui(cell, "Panel_item"), item);
      ui<Text>(cell, "Panel_item/item_num").setText(utils::toDiamondChar(count));
      box.items.push_back(&cell);
    }
    onRelease(ui(panel, "Button_collect"),
              [&row] { networkManager->send2Socket(CSMulativePurchaseBoxOpenReq{.nBoxID = row.id}); });
    _boxes.push_back(std::move(box));
  }

  void onEnter() override { show(); }
  void show() {
    utils::fillCredits(ui("Panel_topbar"));
    int64_t next = 0;  // what is missing for the first that is out of reach
    // Places count from 1. With four boxes reached and two opened, boxes 1 and 2 show as
    // collected, box 3 can be tapped, and box 4 shows a disabled button.
    for (int place = 1; auto& [row, panel, items] : _boxes) {
      bool reached = player().nBuyDiamondSum >= row->credit_purchase,
           collected = reached && place <= player().nMulativePurchaseBoxOpened;
      // 0 can stand for "none found yet", because the gap to an unreached box is at least 1. With
      // 3200 bought and a box at 5000, next is 1800.
      if (!reached && !next) next = int64_t(row->credit_purchase) - player().nBuyDiamondSum;
      ui(*panel, "Image_collected").visible = collected;
      auto& button = ui(*panel, "Button_collect");
      button.visible = !collected;
      button.enable(reached && place == player().nMulativePurchaseBoxOpened + 1);
      place++;
    }
    ui<Text>("Panel_next/Text_next")
        .setText(next ? texts::CMulativePurchaseLayerNextReward(utils::toDiamondChar(next))
                      : texts::getAllPurchaseaward());
  }

  /// Copies of the items line up, shine, and fall out of the screen.
  void celebrate(const Box& box) {
    constexpr float down = -200;
    float step = box.items.size() == 3 ? 165 : 140 + uiConfig::MulJiangeWidth;
    for (size_t i = 0; i < box.items.size(); i++) {
      auto& item = add(box.items[i]->clone(), 10);
      // The copies are children of the layer and not of the box, so they start from the cell's
      // centre in world coordinates.
      item.pos = box.items[i]->toWorld(box.items[i]->size * .5f);
      // Centres the line on the screen: three items with a step of 165 stand at -165, 0 and 165
      // from the middle.
      Vec2 place{display::centre.x + step * (float(i) - float(box.items.size() - 1) / 2), uiConfig::MulFlyHeight};
      std::vector<Action> steps{together({moveTo(uiConfig::MulMoveUpTime, place), scaleTo(uiConfig::MulMoveUpTime, 1)}),
                                call([this, place] { utils::shine(*this, place, 9); })};
      for (auto& beat : uiConfig::MulScaleAnimArray) steps.push_back(scaleTo(beat.seconds, beat.scale));
      steps.push_back(together(
          {moveTo(1, {place.x, down}), scaleTo(uiConfig::MulDispearTime, uiConfig::MulDispearSize), fadeOut(1)}));
      // Comes last, so that no copies pile up on the layer after several boxes.
      steps.push_back(removeSelf());
      item.run(seq(steps));
    }
  }

  std::vector<Box> _boxes;  // in the order in which they open
};
OPENS(CMulativePurchaseLayer);
