/*
 * Runs the menu that opens over a tapped tile or a flying fleet, and the marker around the tile.
 * nLineID tells the two uses apart: it is -1 for a tile, whose data stay in _tile as they were at
 * the tap, and the line's id for a fleet, which the menu then follows. Opening picks the buttons
 * by menuSets; pressing one reads _tile or nLineID, starts a request or a view and, as a rule,
 * closes the menu. While a tile's menu is open, update compares its offer with the region and
 * closes it when they differ.
 */
#include "src/app/layers/map/MapMenu.h"

#include "common/Buildings.h"
#include "common/Gathering.h"
#include "common/Texts.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/player.h"
#include "gen/Texts.h"
#include "gen/texts/map.h"
#include "src/app/config/guideConfig.h"
#include "src/app/config/mapConfig.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/Player.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/map/BaseMove.h"
#include "src/app/layers/map/Dispatch.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Names.h"
#include "src/app/util/ShipMotion.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/Widgets.h"

using Kind = MapTile::Kind;

MapMenu::MapMenu(ResMapLayer& map)
    : _map(map),
      _menu(map.view.map.add(utils::loadWidget("ui/Node/starmap_actor_select.xml"), mapLayer::menu)),
      _marker(map.view.map.make<Sprite>(mapLayer::marker, "wm_tileselect.png")) {
  _menu.name = "menu";
  _menu.anchor = {};
  _menu.visible = _marker.visible = false;
  _marker.color = {0x98, 0xE8, 0xFF};
  // show() hides whatever is in this list and isn't named, so a new child of the panel stays
  // unseen until a set of menuSets names it. The arc is left out, as it depends on the number of
  // names.
  for (auto& child : utils::find(_menu, "Panel_actor_select").children())
    if (auto* widget = dynamic_cast<Widget*>(child.get()); widget && widget->name != "Image_arc")
      _all.push_back(widget);
  bind();
}

// What shows

Widget& MapMenu::part(const std::string& name) { return utils::find(_menu, "Panel_actor_select/" + name); }

void MapMenu::showPlace(const std::string& place) {
  for (auto* panel : {"Panel_pos", "Panel_pos_res"}) utils::find<Text>(part(panel), "Text_pos").setText(place);
}

void MapMenu::showOwner(const std::string& tag, const std::string& name) {
  utils::find<Text>(part("Panel_playerid"), "Text_name").setText(utils::withTag(tag, name));
}

static std::string write(TilePos tile) { return "X:" + std::to_string(tile.x) + ",Y:" + std::to_string(tile.y); }
static menuSets::Viewer viewer() { return {.ownZone = isOwnZone(), .inAlliance = player().nGangID != 0}; }

void MapMenu::tapped(TilePos at) {
  auto tile = _map.region.at(at);
  bool fresh = std::exchange(_fresh, false);
  // touched has to come first for the same touch: it notes in _shut which tile's menu was open. On
  // empty ground any open menu swallows the tap; on a thing just its own menu does, so a tap on
  // another one opens that at once.
  if (tile.resType == Kind::empty ? _shut || fresh : _shut == tile.nPos) return;  // the tap was meant to close it
  popMenu(at);
}

/// What his base is too small for.
static bool refuses(int resource) {
  bool gas = resource == GAME_RESOURCE_TYPE_GAS && !utils::canSeeGas();
  if (!gas && (resource != GAME_RESOURCE_TYPE_ANTIMASTER || utils::canSeeAni())) return false;
  auto text = gas ? mapConfig::gatherGasLVTips : mapConfig::gatherAniLVTips;
  // True means that the player has been told already, so the caller just stops.
  utils::createView<CommonConfirmView>(
      texts::fill(text, {fleets::levelFor(resource)}), [] {}, "");
  return true;
}

menuSets::Names MapMenu::offers(const MapTile& tile) const {
  auto* owner = _map.region.base(tile.nPos);
  return menuSets::ofTile(tile, owner ? _map.region.whose(*owner) : Whose::nobody, viewer());
}

void MapMenu::popMenu(TilePos tile) {
  auto& region = _map.region;
  _tile = region.at(tile);
  bool empty = _tile.resType == Kind::empty;
  if (_tile.resType == Kind::wormhole && isOwnZone())
    if (int troop = ownFleets().findTroopByPos(_tile.nPos); troop >= 0)
      return utils::createView<WormholeExploreLayer>(troop);
  // The region has no thing there to take a position from, yet the buttons and tile() work with
  // nPos.
  if (empty) _tile.nPos = tile.position();
  if (empty && !tile.isOnMap()) return;
  if (_tile.resType == Kind::resource && isOwnZone() && refuses(_tile.resPng)) return;
  // What covers four tiles may be tapped at any of them; from here on its own position counts, or
  // the menu would stand beside it.
  tile = TilePos(_tile.nPos);

  bool four = _tile.resType == Kind::base || _tile.resType == Kind::wormhole;
  Vec2 at = four ? mapMath::middleOfFour(tile) : mapMath::centreOf(tile);
  audio::playSound(_tile.resType == Kind::base      ? "sound/map_selectcity.mp3"
                   : _tile.resType == Kind::monster ? "sound/map_selectmonster.wav"
                                                    : "sound/map_selectother.mp3");
  showPlace(empty ? texts::map::to(write(tile)) : write(tile));
  switch (_tile.resType) {
    case Kind::wormhole: networkManager->send2Socket(CSRMapResDetailReq{.nPos = _tile.nPos}); break;
    case Kind::resource: {
      auto& point = region.points.at(_tile.nPos);
      showOwner(point.sGangShortName, point.sName);
      utils::find<Image>(part("Panel_pos_res"), "Image_res_icon").setFrame(uiConfig::ResIconArray[_tile.resPng]);
      // No amount shown is ever -1, so the next update writes the text, even for 0.
      _amount = -1;
      networkManager->send2Socket(CSRMapResDetailReq{.nPos = _tile.nPos});
      break;
    }
    // A monster has a view of its own instead of the menu; the marker stays until cancelChoice,
    // which that view gets as a callback.
    case Kind::monster: mark(at, false); return attackMonster(region.monsters.at(_tile.nPos));
    case Kind::base:
    case Kind::empty: break;
  }
  mark(at, four);
  // _offered must be set before open, whose update could otherwise compare with the tile before
  // and close at once. makeRoom comes after open, since it reads the scale that is set there.
  show(_offered = offers(_tile));
  open(at);
  makeRoom();
}

void MapMenu::popMenu(const RMap_Line& line, Vec2 at) {
  _tile = {};
  nLineID = line.nID;
  showOwner(line.sGangShortName, line.sName);
  _marker.visible = false;
  follow(line, at);
  open(at);
}

void MapMenu::follow(const RMap_Line& line, Vec2 at) {
  // Also called from frame to frame, so a fleet that turns for home changes its buttons under way.
  // A line without an own troop, or with one in another state, gets the set for others.
  _menu.pos = at;
  auto fleet = menuSets::Fleet::others;
  if (auto* troop = ownFleets().troop(ownFleets().findTrapByLineID(line.nID))) {
    if (troop->nState == TROOP_STATE_MOVE) fleet = menuSets::Fleet::out;
    if (troop->nState == TROOP_STATE_BACK) fleet = menuSets::Fleet::back;
  }
  showPlace(texts::map::to(write(TilePos(line.nPos2))));
  show(menuSets::ofMarch(fleet, utils::jiexiMoveLineTroop(line.nTpFlag)[mapConfig::dectLine] == 1, viewer()));
}

void MapMenu::show(menuSets::Names names) {
  for (auto* widget : _all) widget->visible = std::ranges::find(names, widget->name) != names.end();
  part("Image_arc").visible = names.size() > 2;
}

void MapMenu::open(Vec2 at) {
  _menu.stopTimeline("close");
  _open = _menu.visible = true;
  _menu.pos = at;
  update();
  utils::find(_menu, "Panel_actor_select").scale = {1, 1};  // as it was before it closed
  _menu.play("open");
}

void MapMenu::mark(Vec2 at, bool four) {
  _marker.visible = true;
  _marker.pos = at;
  _marker.size = mapMath::tile * (four ? 2.f : 1.f);
  _marker.stopActions();
  _marker.opacity = 0;
  _marker.run(forever(seq({fadeIn(1), fadeOut(1)})));
}

/// It keeps its size on the stage, but gives way to what lies close to the camera. The amount runs down. It goes with
/// what it offers: a base may move away or become an ally's, and somebody may come to a free place or mine.
void MapMenu::update() {
  if (!_map.view.isTap()) _fresh = false;
  if (!_menu.visible) return;
  auto now = tile();
  // The sets are compared by address and not by content: this needs menuSets to give out the same
  // storage for the same case. Otherwise the menu would close as soon as it opens.
  if (_open && nLineID < 0 && offers(now).data() != _offered.data()) return closeMenu();
  // On the stage the size is this times the zoom: at a zoom of 0.5 it is 2 and the menu appears at
  // 1, at a zoom of 2 it is 0.625 and the menu appears at 1.25.
  float zoom = _map.view.map.scale.x, size = std::clamp(zoom, 1.f, 1.25f) / zoom;
  _menu.scale = {size, size};
  if (!_open || _tile.resType != Kind::resource) return;
  int amount = now.detail ? int(std::ceil(now.detail->resCount)) : 0;
  if (std::exchange(_amount, amount) != amount)
    utils::find<Text>(part("Panel_pos_res"), "res_num").setText(utils::toDiamondChar(amount));
}

/// The map gives way until nothing covers it.
void MapMenu::makeRoom() {
  Vec2 from = _map.view.seenAt(_menu.pos), at = roomFrom(from);
  if (at != from) _map.view.fly(_map.view.framed(_menu.pos, at), {.seconds = .3f});
}

/// All of it lies between the bars, and its buttons and its plate beside the fleets and the other buttons there.
Vec2 MapMenu::roomFrom(Vec2 from) const {
  constexpr Rect menu{-205, -200, 410, 390}, buttons{-196, -196, 392, 214}, plate{-85, 88, 170, 60};
  constexpr float width = display::width, low = 200, high = 990;
  const float size = _menu.scale.x * _map.view.zoom();
  auto placed = [&](Rect part, Vec2 at) {
    return Rect{at.x + part.x * size, at.y + part.y * size, part.width * size, part.height * size};
  };
  auto within = [&](Rect part, Vec2 at, float left, float right, float top) {
    // The smallest shift that brings the part inside: 30 over the left edge gives 30, 20 over the
    // right gives -20, and for a part already inside it is 0. A part wider than the room is lined
    // up at the left, and one too tall at low.
    Rect now = placed(part, at);
    return at + Vec2{std::max(left - now.x, std::min(0.f, right - now.x - now.width)),
                     std::max(low - now.y, std::min(0.f, top - now.y - now.height))};
  };
  Vec2 at = within(menu, from, 0, width, high);
  auto over = _map.over();
  auto isFree = [&](Vec2 place, bool wholly = true) {
    Rect now = placed(buttons, place), top = placed(plate, place);
    return now.x + now.width <= width + 1 &&
           std::ranges::none_of(over, [&](auto& r) { return r.meets(now) || (wholly && r.meets(top)); });
  };
  auto beside = [&](float left, float right, float top) {
    return within(plate, within(buttons, at, left, right, top), left, right, top);
  };
  if (isFree(at)) return at;
  // What covers the map is split at the middle of the screen. On either side the innermost edge
  // and the lowest one are kept, so the places below lie beside or under these two blocks.
  float left = 0, right = width, foot = high, top = high;  // fleets end there, and the buttons at the right
  for (auto& r : over)
    if (r.x < display::centre.x) left = std::max(left, r.x + r.width), foot = std::min(foot, r.y);
    else right = std::min(right, r.x), top = std::min(top, r.y);
  std::optional<Vec2> nearest;
  for (bool wholly : {true, false}) {  // with many fleets out only the buttons have room
    // Some of these may be covered, as the room can be too narrow; among the free ones the nearest
    // to the place within the bars wins, so the map moves little.
    for (Vec2 place : {beside(left, width, top), beside(0, right, foot), beside(0, width, std::min(foot, top)),
                       beside(left, width, high), beside(0, right, high), beside(0, width, top)})
      if (isFree(place, wholly) && (!nearest || (place - at).length() < (*nearest - at).length())) nearest = place;
    if (nearest) return *nearest;
  }
  return at;
}

void MapMenu::touched() {
  if (_open) _shut = nLineID < 0 ? _tile.nPos : -1;
  else _shut.reset();
  closeMenu();
}

void MapMenu::closeMenu() {
  nLineID = -1;
  if (!std::exchange(_open, false)) return;
  cancelChoice();
  // When the menu has been opened again before this ends, _open is true and it stays visible.
  _menu.play("close", [this] { _menu.visible = _open; });
}

void MapMenu::cancelChoice() {
  _marker.visible = false;
  _marker.stopActions();
}

// What the buttons do

void MapMenu::on(const std::string& button, std::function<void()> f) {
  utils::registerButtonCallBack(
      part(button),
      [this, f = std::move(f)] {
        if (!_open) return;  // it is leaving
        eventMgr->sendMessage(GUIDE_END, guideConfig::clickMapMenuEnd);
        audio::playSound("sound/map_selectmenu_confirm.mp3");
        shield(_map);  // the menu closes, and below it lies the map
        f();
      },
      true);
}

void MapMenu::bind() {
  auto then = [this](void (MapMenu::*f)()) { return [this, f] { (this->*f)(); }; };
  on("Button_gather", then(&MapMenu::gather));
  on("Button_explore", then(&MapMenu::explore));
  on("Button_attack", then(&MapMenu::attack));
  on("Button_scout", then(&MapMenu::scout));
  on("Button_scout_mid", then(&MapMenu::scout));
  on("Button_back", then(&MapMenu::recall));
  for (auto* info : {"Button_info", "Button_info_br", "Button_info_r"}) on(info, then(&MapMenu::showInfo));
  on("Button_infouser", then(&MapMenu::showPlayer));
  on("Button_infofleet", then(&MapMenu::showFleet));
  on("Button_declarewar", then(&MapMenu::rally));
  for (auto* back : {"Button_fleetreturn", "Button_fleetreturn_l"}) on(back, [this] { speedUp(true); });
  on("Button_fleetspeedup", [this] { speedUp(false); });
  on("Button_intocity_self", [this] { _map.goHome(); });
  on("Button_citybuff_self", [this] {
    closeMenu();
    utils::pushLayer<CityBuffLayer>();
  });
  on("Button_aliensiege", [this] {
    closeMenu();
    utils::pushLayer<ActivityCenterLayer>();
  });
  on("Button_movecity", [this] {
    auto place = TilePos(_tile.nPos);
    closeMenu();
    _map.baseMove->displayMoveMC(place);
  });
  on("Button_reinforce", [this] {
    // The ally's base may have moved away since; then the press just closes the menu.
    if (auto* ally = base()) unionMgr->getMemberInforceInfo(ally->nID);
    closeMenu();
  });
  on("Button_reshelp", [this] {
    if (auto* ally = base()) utils::createView1<UnionResHelpLayer>(ally->nID, ally->sName, ally->nPos);
    closeMenu();
  });
  for (auto* later : {"Button_occupy", "Button_invitetele", "Button_place"})
    on(later, [this] {
      utils::createView<MerchantLock>(Locked::comingSoon);
      closeMenu();
    });
}

void MapMenu::attackMonster(const RMap_Monster& monster) {
  // The callback keeps just the position, as monster refers into the region, where the entry can
  // be erased while the view is open.
  Callback<const Formation&> attack(
      this, [position = monster.nPos](const Formation& fleet) { dispatch::send(position, fleet, TroopOutType_Mon); });
  utils::createView<MonsterInfoLayer>(monster, attack, Callback<>(this, [this] { cancelChoice(); }), monster.nPos);
}

void MapMenu::gather() {
  if (dispatch::allOut()) return;
  Callback<const Formation&> send(this, [this, tile = _tile](const Formation& fleet) {
    // tile is a copy from when the menu opened, and the region is asked again at sending. A free
    // place that somebody has taken meanwhile has another type.
    if (_map.region.at(TilePos(tile.nPos)).tileType != tile.tileType)  // it would attack
      return utils::toast(texts::map::othersGatherThere());
    dispatch::send(tile.nPos, fleet, TroopOutType_Res);
  });
  dispatch::choose(_tile.nPos, March::gather, tile(), send);
  closeMenu();
}

void MapMenu::explore() {
  if (dispatch::allOut()) return;
  utils::createView<YiJiInfoView>(tile(), Callback<int>(this, [tile = _tile](int time) {
                                    dispatch::choose(tile.nPos, March::gather, tile, TroopOutType_Res, time);
                                  }));
}

void MapMenu::attack() {
  if (dispatch::allOut() || isShielded()) return;
  bool base = _tile.resType == Kind::base;
  // Taken now, since breakingShield may call back later, when _tile is another.
  auto choose = [tile = tile(), base] {
    if (base) dispatch::choose(tile.nPos, March::battle, tile, TroopOutType_Player);
    else dispatch::choose(tile.nPos, March::gather, tile, TroopOutType_Res);
  };
  base ? dispatch::breakingShield(Callback<>(this, choose)) : choose();
}

// Read from the region each time, so details that came after the tap are in it, unlike in _tile.
MapTile MapMenu::tile() const { return _map.region.at(TilePos(_tile.nPos)); }

const RMap_Ship* MapMenu::base() const { return _map.region.base(_tile.nPos); }

bool MapMenu::isShielded() const {
  auto* other = base();
  // Whole division by 10: a status of 9 gives 0 and lets the attack through, 10 gives 1 and
  // refuses. A place without a base doesn't count as shielded.
  if (!other || other->nStatus / 10 < 1) return false;
  utils::toast(std::string(mapConfig::attackMCTips), "hint_upgrade_disabl.png");
  return true;
}

void MapMenu::scout() {
  if (isShielded()) return;
  auto send = [position = _tile.nPos] { networkManager->send2Socket(CSDetectReq{.nTargetPos = position}); };
  _tile.resType == Kind::base ? dispatch::breakingShield(Callback<>(this, send)) : send();
  closeMenu();
}

void MapMenu::recall() {
  Callback<> callBack(this, [position = _tile.nPos] {
    // Runs at the confirmation, with the position kept from the press, since the menu may stand
    // over another tile by then.
    for (auto& [id, troop] : ownFleets().nTroopdata)  // it may be on its way home already
      if (troop.nTargetPos == position && troop.nState == TROOP_STATE_MINE)
        networkManager->send2Socket(CSTroopCallBackReq{.nID = id});
  });
  utils::createView<CommonConfirmView>(std::string(mapConfig::ResReturnStr), callBack, "");
  closeMenu();
}

void MapMenu::showInfo() {
  if (_tile.resType == Kind::base) return showPlayer();
  utils::createView<ResInstrictLayer>(_tile.resPng);
  closeMenu();
}

void MapMenu::showPlayer() {
  auto* owner = base();
  // The request carries one of two keys: the owner's id with position 0, or id 0 with the position
  // when no base stands there, as at a resource point.
  networkManager->send2Socket(
      CSCheckCommanderInfoReq{.pid = owner ? owner->nID : 0, .nResPos = owner ? 0 : _tile.nPos});
  closeMenu();
}

void MapMenu::showFleet() {
  auto& fleets = ownFleets();
  // Works for both uses of the menu: by position over a tile, by line over a fleet. closeMenu has
  // to stay behind this, as it sets nLineID to -1.
  int troop = nLineID < 0 ? fleets.findTroopByPos(_tile.nPos) : fleets.findTrapByLineID(nLineID);
  if (!isOwnZone()) utils::createView<MerchantLock>(Locked::comingSoon);
  else if (troop >= 0 && nLineID < 0) utils::createView<TroopInfoResLayer>(tile(), troop);
  else if (troop >= 0) utils::createView<TroopInfoLayer>(troop);
  closeMenu();
}

void MapMenu::rally() {
  if (!buildMgr().levelOf(buildings::HallOfWar)) utils::toast(texts::cantRallyText());
  else if (dispatch::allOut() || isShielded()) return;
  else
    dispatch::breakingShield(
        Callback<>(this, [position = _tile.nPos] { utils::createView<MassChoiceTimeLayer>(position); }));
  closeMenu();
}

void MapMenu::speedUp(bool recalls) {
  // The line may no longer belong to an own troop, for example when the fleet has arrived; then
  // nothing but the closing happens.
  if (auto* troop = ownFleets().troop(ownFleets().findTrapByLineID(nLineID))) {
    if (recalls) utils::createEmailView<BattleRecallLayer>(_map, lineOf(*troop));
    else utils::createEmailView<BattleSpeedUpLayer>(_map, lineOf(*troop));
  }
  closeMenu();
}
