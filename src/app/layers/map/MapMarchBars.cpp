/*
 * Keeps a bar on the star map for each of the player's fleets, with its state, its time and its
 * buttons. update() compares the bars with nTroopdata: it removes those of fleets that have gone,
 * adds new ones, and redraws state and time only where they differ from what is shown. The buttons
 * hold a fleet's id instead of a pointer, and go() and speedUp() look it up again, because the
 * fleet may be gone by the time of the tap.
 */
#include "src/app/layers/map/MapMarchBars.h"

#include <cmath>

#include "common/Texts.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/Texts.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/Fleets.h"
#include "src/app/Events.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Navigation.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/GlobalTools.h"
#include "src/framework/Widgets.h"

/// A fleet that sets out is followed at once: the answer opens its menu.
static void askFor(int troop) { networkManager->send2Socket(CSLineDetailReq{.nLnID = -1, .nTpID = troop}); }

/// Nobody calls a fleet back whose button has just come under his finger, in place of another one.
static void holdBack(Widget& bar) {
  constexpr int held = 1;  // tag
  auto& back = utils::find(bar, "Button_back");
  back.touchable = false;
  // A delay still running from an earlier call would free the button too soon.
  back.stopActions(held);
  back.run(seq({delay(doubleTapSeconds), call([&back] { back.touchable = true; })}), held);
}

MapMarchBars::MapMarchBars(ResMapLayer& map) : _map(map) {
  eventMgr->addEventListener(ADD_TROOP, this, [this](const Troop& troop) {
    // Relies on update() to add the bar later; a fleet that already has one is not asked for
    // again.
    if (!_bars.contains(troop.nID)) askFor(troop.nID);
  });
}

void MapMarchBars::update() {
  auto& troops = ownFleets().nTroopdata;
  bool changed = std::erase_if(_bars, [&](auto& bar) {
    bool gone = !troops.contains(bar.first);
    // The widget goes first, as erasing the entry drops the pointer to it.
    if (gone) bar.second.widget->remove();
    return gone;
  });
  for (auto& [id, troop] : troops) {
    if (!_bars.contains(id)) show(troop), changed = true;
    auto& bar = _bars.at(id);
    if (std::exchange(bar.state, troop.nState) != troop.nState) {
      showState(*bar.widget, troop);
      // A new state may mean a new target, so the place has to be looked up again.
      bar.placeKnown = false;
    }
    // Tried at each update until the region knows the tile, since the fleet may gather where the
    // map has not been loaded yet.
    if (troop.nState == TROOP_STATE_MINE && !bar.placeKnown) bar.placeKnown = showPlace(*bar.widget, troop);
    showTime(*bar.widget, troop);
  }
  if (changed) arrange();
}

void MapMarchBars::show(const OwnTroop& troop) {
  auto& bar = add(loadLayout("ui/Node/march_bar.xml"));
  bar.anchor = {0, 1};
  auto on = [&](Widget& widget, void (MapMarchBars::*f)(int)) {
    utils::registerButtonCallBack(widget, [this, f, id = troop.nID] { (this->*f)(id); });
  };
  on(bar, &MapMarchBars::go);
  on(utils::find(bar, "Button_acc"), &MapMarchBars::speedUp);
  utils::registerButtonCallBack(utils::find(bar, "Button_back"),
                                [id = troop.nID] { networkManager->send2Socket(CSTroopCallBackReq{.nID = id}); });
  _bars[troop.nID] = {&bar};
}

void MapMarchBars::arrange() {
  constexpr float left = 8, top = 990, apart = 125;
  float y = top;
  for (auto& [id, bar] : _bars) {
    // Bars stand at 990, 865, 740. When the first goes, the others move up by 125 and their
    // buttons are held; a bar that keeps its place stays usable.
    if (std::exchange(bar.widget->pos, {left, y}) != Vec2{left, y}) holdBack(*bar.widget);
    y -= apart;
  }
}

void MapMarchBars::showState(Widget& bar, const OwnTroop& troop) {
  int state = troop.nState;
  bool gathers = state == TROOP_STATE_MINE, waits = state == TROOP_STATE_RallyWaiting;
  bool helps = state == TROOP_STATE_GangGivenOver;
  auto target = TilePos(troop.nTargetPos);
  utils::find<Text>(bar, "Text_action")
      .setText(helps                       ? texts::ReinforcementTips()
               : waits                     ? texts::RallyingTips()
               : state == TROOP_STATE_MOVE ? texts::troopAction1(target.x, target.y)
                                           : getText("troopAction" + std::to_string(state)));
  bool canReturn = gathers || helps;
  // Held only when the visibility changes, not at each redraw.
  if (std::exchange(utils::find(bar, "Button_back").visible, canReturn) != canReturn) holdBack(bar);
  utils::find(bar, "Button_acc").visible = state == TROOP_STATE_MOVE;
  utils::find(bar, "action_gathering_icon").visible = gathers;
  utils::find(bar, "action_rally_icon").visible = waits;
  utils::find(bar, "action_moving_icon").visible = !gathers && !waits;
}

/// What it gathers, as far as the map knows.
bool MapMarchBars::showPlace(Widget& bar, const OwnTroop& troop) {
  auto place = _map.region.at(TilePos(troop.nTargetPos));
  bool mines = place.resType == MapTile::Kind::resource, explores = place.resType == MapTile::Kind::wormhole;
  utils::find<Image>(bar, "action_gathering_icon")
      .setFrame(mines      ? uiConfig::ResIconArray[place.resPng]
                : explores ? "ic_search.png"
                           : "item_icon_Gather_Bonus.png");
  // False makes update() ask again; until then the general gathering icon shows.
  return mines || explores;
}

void MapMarchBars::showTime(Widget& bar, const OwnTroop& troop) {
  auto& text = utils::find<Text>(bar, "text_count");
  // Rounded up, so 4.2 seconds show as 5 and zero appears only at the end.
  auto time = GetTime(std::ceil(troop.leftTime));
  // The bar below moves only along with the text, not in every frame.
  if (text.text() == time) return;
  text.setText(time);
  // With 50 of 200 seconds left this is 75; without a duration the bar is full.
  utils::find<Bar>(bar, "clockProgressTimer").percent =
      troop.nAllTime > 0 ? float(100 - 100 * troop.leftTime / troop.nAllTime) : 100;
}

void MapMarchBars::go(int id) {
  auto* troop = ownFleets().troop(id);
  if (!troop) return;
  _map.showOwnZone();
  // Fleets that gather, fight or help are found at their target. The others are shown where they
  // are now, and their details are requested as well.
  switch (troop->nState) {
    case TROOP_STATE_MINE: return _map.gotoTile(TilePos(troop->nTargetPos), true);
    case TROOP_STATE_FIGHT:
    case TROOP_STATE_GangGivenOver: return _map.gotoTile(TilePos(troop->nTargetPos));
  }
  askFor(id);
  _map.gotoTile(ownFleets().getTroopPostion(*troop).tile);
}

void MapMarchBars::speedUp(int id) {
  if (auto* troop = ownFleets().troop(id)) utils::createEmailView<BattleSpeedUpLayer>(_map, lineOf(*troop));
}
