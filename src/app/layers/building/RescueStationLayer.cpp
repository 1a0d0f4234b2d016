/*
 * Offers rescue missions, sends one out at a time, and collects or hurries it. The missions live
 * in the player's store; the rows keep only position and id and look the mission up again when
 * needed. Changed data goes through show(), which keeps the rows if it can, while a new offer goes
 * through build(), which makes them all again. refresh() then sets buttons and texts, and tick()
 * repeats that for the rows as the countdown moves. Taps send requests and leave the missions'
 * states alone, so the rows turn only when the store does.
 */
#include <cmath>

#include "common/Items.h"
#include "common/Parameters.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/rescuemission_rescuemission.h"
#include "gen/Texts.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/Events.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Lists.h"
#include "src/app/util/Premium.h"
#include "src/app/util/Prices.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/GlobalTools.h"

namespace {
// Compared with nState as it arrives, so the numbers 0 to 3 are fixed by this order.
enum { offered, out, finished, collected };  // states of a mission
// Sent as nReqType, so these values are fixed too.
enum { start = 1, collect = 2 };             // what is asked for
// Null while no mission's countdown runs. That is how the rows know whether another one may start.
const Countdown* work() { return playerDataMgr->productionCountdown(buildings::TeleportPlace); }
// A second that has begun is charged in full.
int finishPrice(const Countdown& cd) { return int(prices::toSkip(std::ceil(cd.nLeftTime))); }
}  // namespace

/// Rescue missions on offer: one at a time is out, and comes home with rewards.
class RescueStationLayer : public BuildingLayer {
public:
  RescueStationLayer() {
    initUI("res/ui/Layer/city_build_teleport_station.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_refresh/Button_refresh", [this] { redraw(); });
    ui<Text>("Panel_refresh/Button_refresh/Text_refresh_gold/num_gold")
        .setText(utils::toDiamondChar(utils::getParaValue(para::RescuePrice)));
    _folds.bind(list(), {.gap = 12, .single = true});
    // The patterns must be taken out before the first build(), which clones both of them for each
    // mission.
    _row = utils::takeOut(ui(list(), "Panel_task"));
    _description = utils::takeOut(ui(list(), "Panel_des"));
    follow(*this, [this] { show(); });
    listen(REFRESH_RESCUE_ALL, [this] { build(); });
    listen(onSCUseItemResp, [](const SCUseItemResp& r) { utils::createView<TaskResult>(r.vItems); });
    // Only ids up to Credits get the flying animation; other rewards are passed over here.
    listen(ADD_TASK_REWARD, [this](const RewardFlight& reward) {
      if (reward.itemID <= rewards::Credits)
        add(utils::makeScreen<ItemAnimationView>(reward.scrPos, reward.itemID, reward.count), 10);
    });
    setUpdate([this](float) { tick(); });
  }

private:
  using Mission = RescuemissionItem;
  // No pointer to the mission, because the store's list can change while the rows stand. The panel
  // belongs to the list.
  struct Row {
    int pos, id;
    Widget* panel;
  };
  static const RescuemissionInfo& offer() { return store()._playerData.stRescue; }
  // Null when no mission stands at that place, which callers have to check.
  static const Mission* mission(int pos) {
    auto found = std::ranges::find(offer().vRescure, pos, &Mission::nPos);
    return found == offer().vRescure.end() ? nullptr : &*found;
  }
  static auto& about(const Mission& mission) { return tables::rescuemission_rescuemission[mission.nId]; }
  Scroll& list() { return ui<Scroll>("ScrollView_task"); }

  void onEnter() override { show(); }

  /// Rows of collected missions leave; other missions than those that are shown are a new offer.
  void show() {
    std::set<std::pair<int, int>> open, shown;
    for (auto& one : offer().vRescure)
      if (one.nState != collected) open.emplace(one.nPos, one.nId);
    for (auto& row : _rows) shown.emplace(row.pos, row.id);
    // Both are sets because includes() needs sorted ranges. If (1, 7) and (2, 9) are shown and
    // only (2, 9) is open, the first row just leaves. If (1, 4) has come to the first place,
    // everything is built again.
    if (!std::ranges::includes(shown, open)) return build();
    size_t gone = std::erase_if(_rows, [&](auto& row) {
      if (open.contains({row.pos, row.id})) return false;
      // Taken from the folding list while the row still knows its panel.
      _folds.remove(*row.panel);
      return true;
    });
    if (gone) enterRows();
    refresh();
  }
  void build() {
    std::vector<const Mission*> missions;
    for (auto& one : offer().vRescure)
      if (one.nState != collected) missions.push_back(&one);
    // The mission that is out comes first, as -99 lies below the negated colours. The others
    // follow from the highest missioncolor down, and equal ones keep the order of the offer.
    std::ranges::stable_sort(missions, {},
                             [](auto* one) { return one->nState == out ? -99 : -about(*one).missioncolor; });
    _folds.clear();
    _rows.clear();
    for (auto* one : missions) {
      auto& panel = list().inner().add(_row->clone());
      auto& text = list().inner().add(_description->clone());
      ui<Text>(text, "Text_des").setText(about(*one).missiondescription);
      _rows.push_back({one->nPos, one->nId, &panel});
      // Ties the description to its panel, so that folding and remove() treat the two as a pair.
      _folds.add(panel, {&text});
      fill(panel, *one);
    }
    enterRows();
    audio::playSound("sound/common_shop_refresh_success.mp3");
    refresh();
  }
  void enterRows() {
    for (size_t i = 0; i < _rows.size(); ++i) {
      auto& panel = *_rows[i].panel;
      // Rows start flat and invisible and open one after another: the first at once, the third
      // after twice rescueDelayTime.
      panel.scale.y = .01f;
      panel.opacity = 0;
      panel.run(seq({delay(float(i) * uiConfig::rescueDelayTime),
                     together({scaleTo(uiConfig::rescueScaleToTime, 1), fadeIn(uiConfig::rescueScaleToTime)})}));
    }
  }

  void fill(Widget& panel, const Mission& one) {
    auto& row = about(one);
    int pos = one.nPos;
    ui<Image>(panel, "Image_title").setFrame(uiConfig::rescueTitleColor[row.missioncolor]);
    ui<Image>(panel, "Image_lvicon").setFrame(uiConfig::rescueBallColor[row.missioncolor]);
    ui<Text>(panel, "Text_title").setText(row.missionname);
    ui<Text>(panel, "Text_timeleft").setText(GetTime(row.missionduration));
    for (size_t i = 0; i < 5; ++i) {
      auto& cell = ui(panel, "Panel_reward/Panel_item" + std::to_string(i + 1));
      // Cells beyond the mission's rewards, and rewards that the item table doesn't know, are
      // hidden.
      auto* item = i < one.rewards.vRewards.size() ? tables::items_Item.find(one.rewards.vRewards[i].nExlID) : nullptr;
      cell.visible = item;
      if (!item) continue;
      ui<Image>(cell, "img_icon").setFrame(item->item_icon + ".png");
      ui<Image>(cell, "icon_bg_color").setFrame(ItemMgr::colorFrame(item->quality_color));
      ui<Text>(cell, "Text_item_num").setText(utils::toDiamondChar(one.rewards.vRewards[i].nCnt));
    }
    // The handlers keep the position and not the mission, which may have been replaced in the
    // store by the time of the tap.
    onRelease(ui(panel, "Button_start"), [this, pos] { begin(pos); });
    onRelease(ui(panel, "Button_collect"), [this, pos] { collectOrFinish(pos); });
  }

  void refresh() {
    ui<Text>("Panel_image/Text_remain").setText(texts::RescueStationTips() + std::to_string(offer().nEnableDoNums));
    bool free = offer().nFreeNums > 0;
    ui("Panel_refresh/Button_refresh").enable(free || offer().nEnableDoNums > 0);  // nobody pays for what he can't do
    ui("Panel_refresh/Button_refresh/Text_refresh").visible = free;
    ui("Panel_refresh/Button_refresh/Text_refresh_gold").visible = !free;
    for (auto& row : _rows) refreshRow(row);
    _folds.arrange();
  }
  void refreshRow(const Row& row) {
    auto* found = mission(row.pos);
    // The mission may be gone already; the row then stays as it is until show() removes it.
    if (!found) return;
    auto& one = *found;
    auto &begins = ui(*row.panel, "Button_start"), &ends = ui(*row.panel, "Button_collect");
    begins.visible = one.nState == offered;
    // A running countdown blocks the start of all others, which keeps it to one mission at a time.
    begins.enable(!work());
    ends.visible = one.nState == out || one.nState == finished;
    ui(ends, "Text_collect").visible = one.nState == finished;
    ui(ends, "Text_finishnow").visible = one.nState == out;
    auto& time = ui<Text>(*row.panel, "Text_timeleft");
    time.visible = one.nState != finished;
    // Only the mission that is out shows the countdown. An offered one keeps the duration that
    // fill() wrote.
    if (auto* cd = work(); cd && one.nState == out) {
      time.setText(GetTime(cd->nLeftTime));
      ui<Text>(ends, "Text_finishnow/num_gold").setText(utils::toDiamondChar(finishPrice(*cd)));
    }
  }
  /// Once a second, and when a mission has left or come home.
  void tick() {
    auto* cd = work();
    // 0 stands for no countdown, and a running one gives at least 1, so one that has reached zero
    // still differs from one that is gone. With 12.3 seconds left the value is 14. The rows are
    // renewed only when it changes.
    int shows = cd ? 1 + int(std::ceil(cd->nLeftTime)) : 0;
    if (std::exchange(_shows, shows) == shows) return;
    for (auto& row : _rows) refreshRow(row);
  }

  // Taps

  void begin(int pos) {
    if (networkManager->ordered<CSRescueFlashReq>()) return;  // others are about to stand there
    if (offer().nEnableDoNums < 1) {
      utils::toast(texts::rescueUseUpTips(), uiConfig::dungeonNoticeIcon);
      audio::playSound("sound/city_buzzerror.wav");
      return;
    }
    ask(pos, start);
    audio::playSound("sound/city_teleporting.wav");
    utils::popLayer();
  }
  void ask(int pos, int what) {
    // Takes the id from the mission that stands there now, and sends nothing if there is none.
    if (auto* one = mission(pos))
      networkManager->send2Socket(CSRescueReq{.nExcelId = one->nId, .nPos = pos, .nReqType = what});
  }
  void collectOrFinish(int pos) {
    auto* one = mission(pos);
    if (one && one->nState == finished) {
      shield(*this);  // another mission's START comes to that place
      return ask(pos, collect);
    }
    auto* cd = work();
    if (!cd) return;  // it has just ended: the row turns in a moment
    // Keeps the id and not the pointer, as the countdown can end while the dialog is open. The
    // sound is played only if finishCountdown() succeeds.
    auto finish = own([id = cd->_id] {
      if (utils::finishCountdown(id)) audio::playSound("sound/common_buyitem.wav");
    });
    utils::createView1<BuyConfirmCommonView>(texts::rescueConfirmSpeedUpText(), texts::rescueConfirmSpeedUpTipsText(),
                                             utils::offerToEnd(cd->_id), finish);
  }
  void redraw() {
    auto send = own([] { networkManager->send2Socket(CSRescueFlashReq{.nOk = 1}); });
    // A free redraw is sent without a question. The shield goes up first, so a second tap can't
    // follow before the answer.
    if (offer().nFreeNums > 0) {
      shield(*this);  // the next one may cost
      return send();
    }
    auto paid = []() -> std::optional<Terms> {
      // The paid offer is withdrawn when a free redraw has come up meanwhile, or when no mission
      // can be done any more.
      if (offer().nFreeNums > 0 || offer().nEnableDoNums < 1) return {};
      return Terms{utils::getParaValue(para::RescuePrice)};
    };
    utils::createView1<BuyConfirmCommonView>(texts::rescueConfirmRefreshText(), texts::rescueConfirmRefreshTipsText(),
                                             paid, send);
  }

  std::shared_ptr<Widget> _row, _description;  // patterns
  std::vector<Row> _rows;
  utils::FoldingList _folds;  // a mission's description lies below it
  // Starts at a value that tick() never works out, so the first tick renews the rows in any case.
  int _shows = -1;            // the seconds that are left
};
OPENS(RescueStationLayer);

/// The station can't be used yet.
class TelePortLockLayer : public BuildingLayer {
public:
  // A notice with nothing to choose: a tap on its background closes it.
  TelePortLockLayer() {
    initUI("res/ui/Layer/city_teleport_lock.xml");
    onRelease("panel_bg", [this] { close(); });
  }
};
OPENS(TelePortLockLayer);
