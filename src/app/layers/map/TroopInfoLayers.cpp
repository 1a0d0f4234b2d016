/*
 * Shows popups for one of the player's own fleets, found again by its id whenever it is needed and
 * never held by pointer. The shared base fills the ship list and, once watch() is called, checks
 * the fleet on every update: fits() decides whether the popup stays, and tick() renews what
 * changes with time. The gathering popup adds figures from the server's answer about its tile and
 * carries them forward between answers, while the wormhole popup shows the time left and can send
 * the fleet a recall.
 */
#include <cmath>

#include "gen/protocol/map.h"
#include "gen/tables/map_resource_data.h"
#include "gen/Texts.h"
#include "gen/texts/map.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/map/TroopInfoShips.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Buffs.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Rows.h"
#include "src/framework/GlobalTools.h"

using utils::toDiamondChar;

/// One of the player's own fleets out on the map.
class TroopLayer : public BasicLayer {
protected:
  TroopLayer(const char* layout, int id) : _id(id) { initUI(layout); }
  /// The popup goes when the fleet no longer does what it shows.
  void watch() {
    // The id is looked up each time because the fleet may vanish between two updates. If it is
    // gone, or fits() says no, the popup closes and tick() isn't called.
    setUpdate([this](float) {
      auto* troop = ownFleets().troop(_id);
      if (troop && fits(*troop)) tick(*troop);
      else close();
    });
  }
  // Unless it is overridden, a watched popup closes only when the fleet itself is gone.
  virtual bool fits(const OwnTroop&) const { return true; }
  virtual void tick(const OwnTroop&) {}
  void showShips() {
    auto* troop = ownFleets().troop(_id);
    // With no such fleet the layout is left as it was loaded.
    if (!troop) return;
    auto ships = shipRows::of(troop->stFM.vTroop);
    auto& info = ui("Panel_instruction/Panel_info");
    ui<Text>(info, "Image_infobg/Text_num_fleets")
        .setText(texts::TotalFleetsTips() + toDiamondChar(shipRows::total(ships)));
    auto rows = shipRows::inOrder(ships);
    auto& list = ui<List>(info, "ScrollView");
    // Each row of cells takes 146 in height. With four cells to a row, nine kinds of ship make
    // three rows and ask for 438.
    utils::makeRoom(info, list, 146 * float(rows.size()));
    shipRows::show(list, std::move(rows), {.named = true, .plainTier = true});
  }
  const int _id;
};

// Doesn't call watch(), so it shows the ships as they were when it opened and doesn't follow the
// fleet after that.
class TroopInfoLayer : public TroopLayer {
public:
  explicit TroopInfoLayer(int troop) : TroopLayer("res/ui/Layer/worldmap_fleet_details.xml", troop) {
    onRelease("Panel_instruction", [this] { close(); });
    showShips();
  }
};
OPENS(TroopInfoLayer);

/// A fleet that gathers: how much there was, how much it has, and how fast it is.
class TroopInfoResLayer : public TroopLayer {
public:
  TroopInfoResLayer(const MapTile& tile, int troop)
      : TroopLayer("res/ui/Layer/worldmap_gathering_info.xml", troop), _tile(tile) {
    onRelease("Panel_instruction", [this] { close(); });
    onRelease(gather("Button_bouns"), [this] { utils::createEmailView<CityBuffListLayer>(*this, speedBuff); });
    listen(CHANGE_MINRATE_E, [this] { showSpeed(); });
    listen(onSCRMapResDetailResp, [this](const SCRMapResDetailResp& r) {
      auto& told = r.stInfo;
      // The answer may be about another tile, whose figures must not end up here.
      if (told.nPos != _tile.nPos) return;
      _tile.detail = {.resCount = double(told.nResLeft),
                      .timeLeft = double(told.nTimeLeft),
                      .nAllLeft = double(told.nAllLeft),
                      .nResBegin = double(told.nResBegin),
                      .nResMined = double(told.nResMined)};
      // Has to change together with the detail, since tick() counts the time passed from here.
      _since = serverNow();
    });
    watch();
  }

private:
  static constexpr int speedBuff = 7;

  template <class T = Widget>
  T& gather(const std::string& name) {
    return ui<T>("Panel_instruction/Panel_info/Panel_gather/" + name);
  }
  void say(const std::string& name, const std::string& text) { gather<Text>(name).setText(text); }

  // Once the fleet stops gathering, the next update closes the popup.
  bool fits(const OwnTroop& troop) const override { return troop.nState == TROOP_STATE_MINE; }
  void onEnter() override {
    showShips();
    showSpeed();
    auto at = TilePos(_tile.nPos);
    // If the table doesn't know the point, the title keeps the text of the layout.
    if (auto* point = tables::map_resource_data.find(_tile.localData))
      ui<Text>("Panel_instruction/Panel_info/Image_top/Text_title")
          .setText(utils::capitals(texts::AttkLevelTips() + std::to_string(point->mapres_lv) + " " + point->res_name) +
                   " [" + std::to_string(at.x) + "," + std::to_string(at.y) + "]");
    gather<Image>("Image_cry").setFrame(uiConfig::ResIconArray[_tile.resPng]);
  }
  void showSpeed() {
    auto& basic = player();
    auto [speed, bonus] = [&]() -> std::pair<int64_t, int64_t> {
      switch (_tile.resPng) {
        case GAME_RESOURCE_TYPE_ANTIMASTER: return {basic.nMineSpeed_AM, basic.nMineSpeed_Item_AM};
        case GAME_RESOURCE_TYPE_CRYSTAL: return {basic.nMineSpeed_Crystal, basic.nMineSpeed_Item_Crystal};
        case GAME_RESOURCE_TYPE_ELEC: return {basic.nMineSpeed_Elec, basic.nMineSpeed_Item_Elec};
        case GAME_RESOURCE_TYPE_GAS: return {basic.nMineSpeed_Gas, basic.nMineSpeed_Item_Gas};
        // The remaining case is taken as credits, for which no item bonus is shown.
        default: return {basic.nMineSpeed_RMB, 0};
      }
    }();
    // The speed already contains the bonus, so it is taken off here: a speed of 1200 with a bonus
    // of 200 shows as +1000/h and +200/h.
    say("Text_gatherspeed_0", "+" + toDiamondChar(speed - bonus) + "/h");
    say("Panel_bonus/Text_gatherspeed_bonus", "+" + toDiamondChar(bonus) + "/h");
  }
  void tick(const OwnTroop&) override {
    auto* bonus = utils::runningBuff(speedBuff);
    gather("Panel_bonus").visible = bonus;
    // Rounded up, so a buff that still runs isn't shown with no time left.
    if (bonus) say("Panel_bonus/Text_bonustime_0", GetTime(std::ceil(bonus->nLeftTime)));
    // Until the detail is there, the amounts stay as they are.
    if (!_tile.detail) return;
    auto& told = *_tile.detail;
    // Capped at the time that was left, so the amount stops growing at the end even if no new
    // answer comes.
    double passed = std::min(serverNow() - _since, told.timeLeft);
    // Spreads what is still to be gathered evenly over the time left. With resCount 1000, nAllLeft
    // 400 and timeLeft 600, after 150 it adds 600 * 150 / 600 = 150, and with nResMined at 50 the
    // popup shows 200. With no time left nothing is added, which also avoids a division by zero.
    double more = told.timeLeft > 0 ? (told.resCount - told.nAllLeft) * passed / told.timeLeft : 0;
    say("Text_resource_0", toDiamondChar(int64_t(told.nResBegin)));
    say("Text_resource_gathered_0", toDiamondChar(int64_t(told.nResMined + more)));
  }

  MapTile _tile;
  // Covers a tile that arrives with its detail already filled in. An answer from the server sets
  // it anew.
  double _since = serverNow();  // when the tile was as it stands here
};
OPENS(TroopInfoResLayer);

/// A fleet in a wormhole, which can be called back.
class WormholeExploreLayer : public TroopLayer {
public:
  explicit WormholeExploreLayer(int troop) : TroopLayer("res/ui/Layer/worldmap_wormhole_explore.xml", troop) {
    noScaleAnim = true;
    swallowTouch = false;
    onRelease("Panel_dialog/Button_back", [this] { close(); });
    onRelease("Panel_dialog/Button_recall", [this] {
      networkManager->send2Socket(CSTroopCallBackReq{.nType = 0, .nID = _id});
      close();
    });
    watch();
  }

private:
  // Closes with the last second, so the countdown never gets to zero on screen.
  bool fits(const OwnTroop& troop) const override { return troop.leftTime > 1; }
  void tick(const OwnTroop& troop) override {
    auto& panel = ui("Panel_dialog");
    // The share that is left, not the share done: 45 of 60 gives 75%, and the bar runs down. The
    // lower bound of 1 keeps a total time of zero from dividing.
    double share = troop.leftTime / std::max(1, troop.nAllTime);
    ui<Bar>(panel, "Image_countingbar_bg/Image_bar").percent = float(100 * share);
    ui<Text>(panel, "Image_countingbar_bg/Text_count").setText(std::to_string(int(100 * share)) + "%");
    ui<Text>(panel, "timeleft").setText(GetTime(std::ceil(troop.leftTime)));
    ui<Text>(panel, "Panel_title/Text_title")
        .setText(troop.nState == TROOP_STATE_MINE   ? texts::map::titleExploring()
                 : troop.nState == TROOP_STATE_BACK ? texts::map::titleComingHome()
                                                    : texts::map::titleOnItsWay());
  }
};
OPENS(WormholeExploreLayer);
