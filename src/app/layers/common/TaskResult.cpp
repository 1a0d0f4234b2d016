/*
 * Shows a row of rewards and sends each to its destination. The constructor drops empty items,
 * picks a row and calls show() for each item that is left. After its appearance a reward is either
 * announced as a RewardFlight message or moved by fly(), depending on its ID. Both ways end in
 * landed(), which counts _left down and closes the screen with the last one.
 */
#include "common/Items.h"
#include "engine/scene/Particles.h"
#include "gen/protocol/player.h"
#include "gen/tables/items_Item.h"
#include "src/app/config/uiConfig.h"
#include "src/app/Events.h"
#include "src/app/HandOver.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"

/// The rewards of a quest: resources fly to the top bar, experience to the commander, all else to the bag.
class TaskResult : public BasicLayer {
public:
  explicit TaskResult(std::vector<itemData> items) {
    layerOrder = 1000;
    noScaleAnim = true;
    swallowTouch = false;
    mask.opacity = 0;
    // Done before the cut to the available places, so that empty items neither take one nor count
    // in _left.
    std::erase_if(items, [](auto& item) { return item.nCnt <= 0; });
    items.resize(std::min(items.size(), uiConfig::taskRewadPos.size()));  // there is room for no more
    _left = items.size();
    // With no items landed() would never be called, so the screen has to close itself.
    if (_left > 0) audio::playSound("sound/city_taskcomplete.mp3");
    else after(0, [this] { close(); });
    constexpr int rows = 3;  // whoever claims quickly sees several at once
    constexpr float apart = 135;
    // The last TaskResult found decides, and this one takes the row after it: 0, 1, 2, then 0
    // again. At 135 apart, row 2 lies 270 from row 0.
    for (auto* screen : utils::screens().shown())
      if (auto* earlier = dynamic_cast<TaskResult*>(screen)) _row = (earlier->_row + 1) % rows;
    // The number of items selects the set of positions: three items use entry 2, and its elements
    // 0 to 2.
    for (size_t i = 0; i < items.size(); i++)
      show(items[i], {uiConfig::taskRewadPos[items.size() - 1][i], uiConfig::task_tem_height + apart * float(_row)});
  }

private:
  void show(const itemData& item, Vec2 place) {
    auto& reward = add(utils::loadWidget("res/ui/Node/node_reward_item.xml"));
    reward.pos = place;
    if (auto* row = tables::items_Item.find(item.nItemID))
      ui<Image>(reward, "Panel_item/Panel_icon/Image_icon").setFrame(row->item_icon + ".png");
    ui<Text>(reward, "Panel_item/item_single_num")
        .setText(item.nItemID < 200 ? utils::formatnumberCharE(item.nCnt) : "X " + utils::toDiamondChar(item.nCnt));
    reward.make<Particles>(0, "anim/task_reward_par.plist").pos = reward.size * .5f;
    if (item.nItemID > rewards::Credits)
      return reward.play("reward_show_exp", [this, &reward, id = item.nItemID] { fly(reward, id); });
    // Copied into the handler, which runs when the appearance has ended. The reward counts as
    // landed as soon as the message is sent.
    RewardFlight flight{item.nItemID, place, item.nCnt};
    reward.play("reward_show", [this, flight] {
      eventMgr->sendMessage(ADD_TASK_REWARD, flight);
      landed();
    });
  }

  void fly(Widget& reward, int item) {
    using namespace uiConfig;
    struct Way {
      Vec2 to;
      float seconds, scale, vanishes;
    };
    bool exp = item == rewards::OldExperience || item == rewards::Experience;
    // Stays set once an experience item has flown, so landed() sends TASK_FLY_ITEM whichever item
    // comes last.
    _expFlown |= exp;
    auto way =
        exp ? Way{handOver.HeadPos, Task_Exp_move_time, Task_Exp_end_Scale_size, Task_Exp_scale_small_time}
            : Way{handOver.PackagePos, Task_item_move_time, Task_item_end_Scale_size, Task_item_scale_small_time};
    reward.run(seq({together({ease(Ease::circOut, moveTo(way.seconds, way.to)),
                              ease(Ease::sineOut, ::scaleTo(way.seconds, way.scale))}),
                    ease(Ease::sineOut, ::scaleTo(way.vanishes, 0)), call([this] { landed(); })}));
  }

  void landed() {
    // Has to be called exactly once for each item shown: with one call too few the screen would
    // stay open.
    if (--_left > 0) return;
    close();
    if (_expFlown) eventMgr->sendMessage(TASK_FLY_ITEM);
  }

  size_t _left = 0;
  int _row = 0;
  bool _expFlown = false;
};
OPENS(TaskResult);
