/*
 * Runs the star map screen: a camera view over a tile map, with parts for objects, marches, menu,
 * base move and guide that share the view and the region. Input and events come in through the
 * handlers set by bind(), and update() drives the parts every frame from the tile in the middle.
 * Whatever has to be shown later waits in _entry or soughtOnMap until follow() takes it, after the
 * screen has arrived and the region knows enough. A change of zone goes through
 * handOver.nowServerID together with a CSEnterServerReq, and the region is emptied for it.
 */
#include "src/app/layers/map/ResMapLayer.h"

#include "engine/scene/TileMap.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/Texts.h"
#include "src/app/config/guideConfig.h"
#include "src/app/config/mapConfig.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/SidePanels.h"
#include "src/app/layers/base/TopBar.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/layers/map/BaseMove.h"
#include "src/app/layers/map/MapGuide.h"
#include "src/app/layers/map/MapMarchBars.h"
#include "src/app/layers/map/MapMarches.h"
#include "src/app/layers/map/MapMenu.h"
#include "src/app/layers/map/MapScenery.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/modules/map/Sought.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Guide.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"
#include "src/framework/DoubleTap.h"

// Both limits ignore their second argument, so the same corner is bounded in the same way during a
// drag and a pinch.
static MapView::Ways ways() {
  return {.limit = [](Vec2 corner, float) { return mapMath::cameraCorner(corner); },
          .pinchLimit = [](Vec2 corner, float) { return mapMath::cameraCorner(corner); },
          .flingTime = mapConfig::scrollSpeedTime,
          .flingGrows = false,
          .refuses = true};
}

ResMapLayer::ResMapLayer(const MapEntry& entry)
    : view(make<MapView>(-1, std::make_shared<TileMap>("map/star.tmx"), ways())), _entry(entry) {
  handOver.nowServerID = GlobalVar->ConnectServerID;
  handOver.isInResMap = true;
  mask.visible = false;
  view.name = "map", view.map.name = "sky";
  make<Backdrop>(-2).covers = true;
  view.map.add(makeBorder());
  initUI("ui/Layer/worldmap.xml");
  make<TopBar>(4, *this);
  make<SidePanels>(0, *this);
  _bars = &make<MapMarchBars>(-1, *this);  // below the way home
  objects = std::make_unique<MapObjects>(view, region);
  menu = std::make_unique<MapMenu>(*this);
  marches = std::make_unique<MapMarches>(*this);
  baseMove = std::make_unique<BaseMove>(*this);
  guide = std::make_unique<MapGuide>(*this);
  // The parts have to exist by now: the handlers call them, and gotoTile() closes the menu right
  // away.
  bind();
  // This only places the camera. The entry itself stays in _entry, and follow() opens its menu
  // after the arrival.
  gotoTile(entry.mainPos.value_or(home()));
}
ResMapLayer::~ResMapLayer() { handOver.isInResMap = false; }  // also when it slept below another screen

void ResMapLayer::bind() {
  onRelease("Panel_bottom/Button_base", [this] { goHome(); });
  onRelease("Panel_coordinate", [this] { utils::createView<MapPosInputLayer>(middle()); });
  onRelease("Button_starmap", [this] {
    utils::pushLayer<MiniMapView>(display::centre - view.mapPoint(display::centre), view.map.size,
                                  mapMath::centreOf(home()), own([this](TilePos tile) { gotoTile(tile); }));
  });
  auto& arrow = ui("starmap_poshint_1");
  arrow.onPhase = [this](TouchPhase phase, const Touch&) {
    if (phase == TouchPhase::began) audio::playSound(audio::clickSound);
    if (phase == TouchPhase::ended) gotoTile(home());
  };

  view.carries = [this](TouchPhase phase, const Touch& touch) {
    // A new touch drops what still waits in _entry, so a delayed follow() doesn't open a menu
    // under the player's finger.
    if (phase == TouchPhase::began) menu->touched(), _entry = {};
    return baseMove->carry(phase, touch);
  };
  // One taker gets the tap: the tile the guide asks for, else a march that accepts it, else what
  // the objects find at that point. GUIDE_END goes out in each case.
  view.tapped = [this](const Touch& touch) {
    Vec2 at = view.mapPoint(touch.at);
    shield(*this);                                           // the next tap there would close what this one opens
    if (auto asked = guide->asked()) menu->popMenu(*asked);  // whatever flies over it
    else if (!marches->tap(at)) menu->tapped(objects->touched(at));
    eventMgr->sendMessage(GUIDE_END, guideConfig::clickMapObjectEnd);
  };

  listen(GUIDE_END, [this](const GuideTriggers& done) {
    utils::afterPause(*this, done, [this, done] {
      // If this ended a step, the next one begins. Otherwise inGuide is reset, which lets
      // pointHome() show its arrow again.
      if (guideManager->endGuideManager(done)) guide->gudieStep();
      else guide->inGuide = false;
    });
  });
  listen(GUIDE_START, [this](const GuideTriggers& starts) {
    utils::afterPause(*this, starts, [this, starts] {
      if (!guide->leads()) guide->gudieStep(starts);
    });
  });
  listenAsleep(ADD_TROOP, [this] {  // and sees it off
    showOwnZone();
    gotoTile(home());
  });
  listenAsleep(SHOW_TILE, [this](TilePos tile) { gotoTile(tile); });
  listen(GOTO_TILE, [this](TilePos tile) {
    // The zone comes first: showOwnZone() empties the region, so the menu asked for by gotoTile()
    // waits for tiles of the right zone.
    showOwnZone();
    gotoTile(tile, true);
  });
  listenAsleep(SHOW_BASE_MOVE, [this](const MoveNear& offer) {
    // If another screen lies on top, the offer stays in _entry until onEnter() runs follow()
    // again.
    _entry = {.moveNear = offer};
    if (awake()) follow();
  });
  // What the region held belongs to the zone that was left.
  listenAsleep(onSCEnterServerResp, [this] { region.clear(); });
  listenAsleep(onSCErrorMsg, [this] {
    // After a refusal nowServerID may name a zone that was never entered. showOwnZone() sets it
    // back and asks for the player's own.
    if (networkManager->refused<CSEnterServerReq>()) showOwnZone();
  });
  listenAsleep(onSCWeakLoginData, [this] {  // the line was broken, and the server begins with the player's own zone
    if (!isOwnZone()) networkManager->send2Socket(CSEnterServerReq{.nID = handOver.nowServerID});
    region.lookAgain();
  });
  for (auto event : {REFRESH_ATTACKLIST, REFRESH_NICKNAME}) listenAsleep(event, [this] { objects->refresh(); });
  listenAsleep(UNION_CHANGE, [this] { objects->refresh(); });
  listenAsleep(UP_LEVEL_CHANGE, [this] { objects->refresh(); });  // his fleets may now gather elsewhere, too
}

void ResMapLayer::onEnter() {
  constexpr float arrival = .8f;
  view.release();
  if (audio::musicFileName() != "sound/starmap.mp3") audio::playMusic("sound/starmap.mp3");
  if (!popFlag) utils::fadeOutLayer(*this);
  settle(arrival);
  setUpdate([this](float dt) {
    update(dt);
    commander::celebrateLevel();
  });
  // One pass at once, so that bars, coordinates and arrow are set before the first timed update.
  update(0);
  guide->enter();
  // Waits as long as settle() takes. What was asked for is followed first, and then the guide
  // takes its step.
  after(arrival, [this] {
    follow();
    guide->gudieStep();
  });
}

// Stops whatever is under way, so the next onEnter() finds no open menu, no base on the move and
// no running camera.
void ResMapLayer::onExit() {
  GlobalVar->MainCityFormUI = true;
  stopActions();
  pos = {};  // a shake that is broken off leaves it anywhere
  menu->closeMenu();
  baseMove->hideMC();
  view.halt();
}

void ResMapLayer::onCleanup() {
  // A search that was never followed up must not fire when the map is opened the next time.
  soughtOnMap.reset();
  networkManager->send2Socket(CSLeaveRMap{.nOk = 1});
}

/// What the map was opened for, once it stands. Until the server has told what is there, no menu fits.
void ResMapLayer::follow() {
  // Asks about the middle tile because gotoTile() has aimed the camera at the target. It tries
  // again every tenth of a second, and _entry stays untouched until then.
  if (_entry.clickPos && !region.knows(middle())) return after(.1f, [this] { follow(); });
  // Emptied before anything is opened, so a second follow() that is already scheduled finds
  // nothing to repeat.
  auto entry = std::exchange(_entry, {});
  if (entry.clickPos && entry.mainPos) menu->popMenu(*entry.mainPos);
  if (entry.moveNear) baseMove->displayMoveMC(entry.moveNear->place, entry.moveNear->leader);
  if (!soughtOnMap) return;
  constexpr float again = .5f;  // until the server has told what lies here
  // soughtOnMap is still set here, so the retry finds it, while the entry is already used up and
  // isn't shown twice.
  if (!region.version) return after(again, [this] { follow(); });
  // The search is taken out even if nearest() finds nothing: it is tried once and then forgotten.
  if (auto tile = nearest(region, *std::exchange(soughtOnMap, {}), home()))
    scroll2Pos(*tile, [this, tile = *tile] { menu->popMenu(tile); });
}

// Camera

TilePos ResMapLayer::home() const {
  // In a foreign zone the player has no base, so the middle of the map stands in for it.
  return isOwnZone() ? TilePos(player().nBasePos) : TilePos{TilePos::side / 2, TilePos::side / 2};
}
TilePos ResMapLayer::middle() const { return mapMath::tileAt(view.mapPoint(display::centre)); }

// With opensMenu the tile is left in _entry for follow(), which runs a moment later, or after the
// next onEnter() if the screen is asleep. Without it, _entry keeps what it had.
void ResMapLayer::gotoTile(TilePos tile, bool opensMenu) {
  menu->closeMenu();
  view.halt();
  view.show(view.framed(mapMath::centreOf(tile)));
  if (opensMenu) _entry = {.mainPos = tile, .clickPos = true};
  if (opensMenu && awake()) after(.1f, [this] { follow(); });
}

void ResMapLayer::scroll2Pos(TilePos tile, std::function<void()> done) {
  view.fly(view.framed(mapMath::centreOf(tile)),
           {.seconds = mapConfig::scrollSpeedTime, .ended = [done = std::move(done)](bool there) {
              // If the flight is broken off, done is dropped, so no menu opens at a place the
              // camera never reached.
              if (there && done) done();
            }});
}

void ResMapLayer::showOwnZone() {
  if (isOwnZone()) return;
  handOver.nowServerID = GlobalVar->ConnectServerID;
  networkManager->send2Socket(CSEnterServerReq{.nID = handOver.nowServerID});
  // Emptied without waiting for the answer, so that follow() can't take the old zone's tiles for
  // the new one's.
  region.clear();
}

void ResMapLayer::goHome() {
  guideManager->endGuideManager(guideConfig::clickBackCityEnd);
  utils::fadeinLayer(*this, [] { utils::popLayer(); });
}

void ResMapLayer::shake() {
  // The tag lets a new shake stop the one still running without touching the screen's other
  // actions.
  constexpr int shaking = 1;  // tag
  stopActions(shaking);
  pos = {};
  run(::shake(1.2f, {5, 5}), shaking);
}

// The order matters: the objects need the battlefields of marches already updated, and
// clearNames() comes last because it reads the boxes of the bars, the menu and the arrow, which
// may have moved before it.
void ResMapLayer::update(float dt) {
  auto now = middle();
  region.look(now, dt);
  marches->update(dt);
  objects->update(dt, marches->battlefields());
  _bars->update();
  menu->update();
  baseMove->update(dt);
  guide->update(dt);
  // _middle is empty at first, so the first pass writes both numbers. Later ones write only when
  // the middle tile changes.
  if (std::exchange(_middle, now) != now) {
    ui<Text>("Panel_coordinate/Text_x_num").setText(std::to_string(now.x));
    ui<Text>("Panel_coordinate/Text_y_num").setText(std::to_string(now.y));
  }
  pointHome();
  clearNames();
}

/// No name of the map's stands among the texts above it.
void ResMapLayer::clearNames() {
  objects->above.clear();
  auto keep = [this](const Node& node) {
    if (node.visible) objects->above.push_back(node.worldBox());
  };
  for (auto* name : {"Panel_sale", "Panel_alarm", "Image_help", "starmap_poshint_1", "Panel_coordinate",
                     "Button_starmap", "Panel_bottom"})
    keep(ui(name));
  for (auto& child : ui("Panel_top").children())
    if (!child->name.empty()) keep(*child);  // but for its shade
  for (auto& bar : _bars->children()) keep(*bar);
  if (menu->isOpen())
    for (auto* part : menu->parts()) keep(*part);
}

std::vector<Rect> ResMapLayer::over() {
  std::vector<Rect> all;
  for (auto* name : {"Panel_sale", "Image_help"})
    if (auto& button = ui(name); button.visible) all.push_back(button.worldBox());
  for (auto& bar : _bars->children()) all.push_back(bar->worldBox());
  return all;
}

void ResMapLayer::pointHome() {
  auto& hint = ui("starmap_poshint_1");
  Vec2 base = mapMath::centreOf(home());
  bool free = isOwnZone() && !guide->inGuide && !menu->isOpen();  // it would lie on the menu's buttons
  // Measured from the centre of the stage to where the base is seen. With no arrow from arrowTo()
  // the hint stays hidden.
  auto arrow = free ? mapMath::arrowTo(view.seenAt(base) - display::centre) : std::nullopt;
  hint.visible = arrow.has_value();
  if (!arrow) return;
  hint.pos = arrow->pos;
  hint.rotation = arrow->rotation;
  auto& text = ui<Text>(hint, "distanceTxt");
  text.rotation = arrow->upsideDown ? 180.f : 0.f;
  auto above = over();
  if (ui("Panel_alarm").visible) above.push_back(ui("Panel_alarm").worldBox());
  for (auto& other : above)  // it makes way downwards
    if (auto box = hint.worldBox(); box.meets(other)) hint.pos.y -= box.y + box.height - other.y;
  for (auto* name : {"Panel_bottom", "Panel_coordinate", "Button_starmap"}) {  // and upwards
    auto box = hint.worldBox(), other = ui(name).worldBox();
    // The mirror case: a hint starting at 70 over a panel that ends at 100 goes up by 30. This
    // pass runs last, so it has the final say where both apply.
    if (box.meets(other)) hint.pos.y += other.y + other.height - box.y;
  }
  auto here = middle(), there = home();
  // The straight distance in tiles, rounded up: 3 across and 4 up give 5, and 1 and 1 give 2.
  int distance = int(std::ceil(std::hypot(here.x - there.x, here.y - there.y)));
  // _distance begins at -1, which no distance equals, so the text is set the first time.
  if (std::exchange(_distance, distance) != distance)
    text.setText(texts::WorldMapDistanceTips(utils::toDiamondChar(distance)));
}
OPENS(ResMapLayer);
