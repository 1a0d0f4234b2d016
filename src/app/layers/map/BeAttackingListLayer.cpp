/*
 * Shows the attacks that battleDataMgr reports and, after a tap on a row, the attacker and ships
 * of one of them in the same layer. Events only set _changed, so tick() rebuilds the list at most
 * once per frame however many arrive, and it redraws the times once per second of server time.
 * _opened keeps the id of the attack in detail view, not its row, so the view survives a rebuild
 * that moves rows.
 */
#include <algorithm>

#include "gen/protocol/battle.h"
#include "gen/Texts.h"
#include "gen/texts/map.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/map/TroopInfoShips.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/Navigation.h"
#include "src/framework/GlobalTools.h"

/// Who is on the way to the player's base or to a fleet that gathers, and with what, as far as the radar tells.
class BeAttackingListLayer : public BasicLayer {
public:
  BeAttackingListLayer() {
    initUI("res/ui/Layer/attack_list.xml");
    // One button for both views: it leads from the details back to the list, and closes the layer
    // only from there.
    onRelease("Panel_top/Button_back", [this] { _opened ? showDetails(0) : close(); });
    for (auto event : {REFRESH_ATTACKLIST, DELETE_ATTACKLIST, REFRESH_RALLY})
      listen(event, [this] { _changed = true; });
    setUpdate([this](float) { tick(); });
  }

private:
  List& list() { return ui<List>("Panel_list/ScrollView_list"); }

  void onEnter() override { show(); }
  void show() {
    auto now = battleDataMgr->getBeAttackingData();
    // The key is the place in the old _attacks, so this must run before they are replaced. With 7,
    // 9 shown and 9, 4, 7 reported the keys are 1, 2, 0, which gives 7, 9, 4. Unknown ids share
    // the highest key and keep their reported order.
    std::ranges::stable_sort(now, {}, [this](auto& attack) {  // new ones come last
      return std::ranges::find(_attacks, attack._id, &BattleIngItem::_id) - _attacks.begin();
    });
    _attacks = std::move(now);
    list().setRows(_attacks.size(), [this](Widget& row, size_t index) {
      auto& attack = _attacks[index];
      showAttacker(row, attack);
      // Captures the id, as the next show() replaces the element behind `attack`.
      onRelease(row, [this, id = attack._id] { showDetails(id); });
    });
    ui("Panel_list/Text_none").visible = _attacks.empty();
    ui("Image_alarm").visible = !_attacks.empty();
    ui<Text>("Panel_top/Text_title").setText(_attacks.empty() ? texts::map::radar() : texts::map::underAttack());
    // Looks the open attack up again, and falls back to the list when it has gone.
    showDetails(_opened);
  }
  void tick() {
    if (std::exchange(_changed, false)) show();  // once, when the server has told all of them anew
    if (int64_t(serverNow()) == _second) return;
    _second = int64_t(serverNow());
    list().refresh();
    if (auto* attack = opened()) showTime(ui("Panel_details/Panel_title"), *attack);
  }

  void showAttacker(Widget& panel, const BattleIngItem& attack) {
    ui<Text>(panel, "Text_playerid").setText(attack.stAttk.strName);
    utils::loadPlayerIcon(ui<Image>(panel, "Panel_head/Image_head"), attack.stAttk.nIconID);
    showTime(panel, attack);
  }
  void showTime(Widget& panel, const BattleIngItem& attack) {
    double all = double(attack.nEndTime) - attack.nStartTime, left = std::max(0., attack.nEndTime - serverNow());
    auto* rally = battleDataMgr->rally(attack._id);
    bool gathers = rally && rally->nState != RALLYSTATE_GOOUT;
    TilePos aim(attack.stDef.nBasePos);
    bool atBase = !attack.stDef.nBasePos || aim == TilePos(player().nBasePos);  // else at a fleet that gathers
    auto until = gathers  ? texts::RallyingTips()
                 : atBase ? texts::FleetsAttkTips()
                          : texts::FleetsAttkPointTips(aim.x, aim.y);
    ui<Text>(panel, "Panel_normalatt/Text_timeleft").setText(until + GetTime(left));
    // With 200 seconds in all and 50 left this is 75. The min keeps it from going below 0 when
    // more is left than the whole way takes.
    ui<Bar>(panel, "Panel_normalatt/Image_countingbar_bg/Image_bar").percent =
        all > 0 ? float(100 * (all - std::min(left, all)) / all) : 100;
  }

  // Points into _attacks, so the result must not be kept beyond the next show().
  const BattleIngItem* opened() const {
    auto found = std::ranges::find(_attacks, _opened, &BattleIngItem::_id);
    return _opened && found != _attacks.end() ? &*found : nullptr;
  }
  // An id that is no longer in _attacks acts like 0.
  void showDetails(int id) {  // 0: the list
    _opened = id;
    auto* attack = opened();
    if (!attack) _opened = 0;
    ui("Panel_list").visible = !attack;
    ui("Panel_details").visible = attack;
    if (!attack) return;
    auto& title = ui("Panel_details/Panel_title");
    showAttacker(title, *attack);
    auto& attacker = attack->stAttk;
    auto &level = ui<Text>(title, "Text_playerlv"), &place = ui<Text>(title, "Text_location");
    level.visible = attacker.nLevel > 0;
    place.visible = attacker.nBasePos > 0;
    level.setText(texts::AttkLevelTips() + std::to_string(attacker.nLevel));
    utils::addPosListenr(place, TilePos(attacker.nBasePos), [] { utils::popLayer(); });

    auto fleet = attack->vAttInfo.empty() ? SAttShip() : attack->vAttInfo[0].stShipInfo;
    auto known = shipRows::of(fleet);
    // Counted before `known` is moved away below.
    int64_t all = shipRows::total(known);
    for (auto& ships : fleet.vAttInfo)
      if (!ships.nID) all += ships.nCnt;  // the radar does not tell of which type
    ui("Panel_details/Image_titlebg").visible = all > 0;
    ui<Text>("Panel_details/Image_titlebg/Text_num").setText(utils::toDiamondChar(all));
    shipRows::show(ui<List>("Panel_details/ScrollView_detail"), shipRows::byTier(std::move(known)),
                   {.plainTier = true});
  }

  std::vector<BattleIngItem> _attacks;
  int _opened = 0;  // the attack whose ships are shown, 0: the list is
  int64_t _second = 0;
  bool _changed = false;
};
OPENS(BeAttackingListLayer);
