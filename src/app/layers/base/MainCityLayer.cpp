/*
 * Builds the base screen and carries it through entering, each frame and leaving. The constructor
 * loads the map, makes the bars and helpers and gives each building with a place on the map its
 * SlotNode. onEnter brings all parts up to date, picks what the camera shows and starts the frame
 * update; onExit quiets the moving parts and returns the map to zoom 1. While `_closeUp` is set,
 * the view instead stays as it is for the building's dialog, and onEnter restores it.
 */
#include "src/app/config/paramsConfig.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/Player.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/BuildTool.h"
#include "src/app/layers/base/Dock.h"
#include "src/app/layers/base/Finger.h"
#include "src/app/layers/base/GuideSteps.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/base/MapNavMgr.h"
#include "src/app/layers/base/Merchant.h"
#include "src/app/layers/base/QuestBar.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/base/SidePanels.h"
#include "src/app/layers/base/TopBar.h"
#include "src/app/layers/base/Wall.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Guide.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"

/// Two fingers may look at the ground below the base.
static MapView::Ways ways() {
  // Both end at the same height: the ground starts 256 lower and is 256 taller, so its top is -256
  // + 2304 = 2048 as well.
  constexpr Rect land{0, 0, 3072, 2048}, ground{0, -256, 3072, 2304};
  return {.limit = MapView::inside(land), .pinchLimit = MapView::inside(ground)};
}

// Members are initialised in the order the class declares them, whatever this list says: the map's
// layers need bgWIdget, and that needs sv.
MainCityLayer::MainCityLayer()
    : sv(make<MapView>(-2, utils::loadWidget("ui/Scene/citymap.xml", display::size), ways())),
      bgWIdget(static_cast<Widget&>(sv.map)),
      LvLayer(bgWIdget.make<Node>(2)),
      cdLayer(bgWIdget.make<Node>(4)),
      parLayer(bgWIdget.make<Node>(6)),
      lvUpLayer(bgWIdget.make<Node>(7)),
      moveShipLayer(bgWIdget.make<Node>(8)),
      addNumLayer(bgWIdget.make<Node>(11)),
      resStatusLayer(bgWIdget.make<Node>(12)),
      mapMenuLayer(bgWIdget.make<Node>(13)),
      shakeNode(make<Node>(-1)),
      swipe(make<Node>(-1)),
      buildMenu(mapMenuLayer.make<MainCityMenu>(10, *this)) {
  sv.name = "map";
  sv.size.y -= uiConfig::mainCity_top_height;
  bgWIdget.name = "city";
  mapMenuLayer.name = "menu";
  mask.visible = false;
  lvUpLayer.cascade = true;
  initUI("ui/Layer/main.xml");
  topBar = &make<TopBar>(4, *this);
  make<SidePanels>(0, *this);
  finger = std::make_unique<Finger>(*this);
  wall = std::make_unique<Wall>(*this);
  mapNavMgr = std::make_unique<MapNavMgr>(*this);
  guide = std::make_unique<GuideSteps>(*this);
  _quest = std::make_unique<QuestBar>(*this);
  _merchant = std::make_unique<Merchant>(*this);
  _dock = std::make_unique<Dock>(*this, ui<Node>(bgWIdget, "Panel_actor/ProjectNode_dock"));
  // The last argument is false for the first bar and true for the extra one, as the list is no
  // longer empty then. onEnter relies on the extra one having index 1.
  for (auto* name : {"Panel_progress_bar", "Panel_progress_bar_extra"})
    _buildTool.push_back(
        std::make_unique<BuildTool>(*this, ui("Panel_progress/" + std::string(name)), !_buildTool.empty()));

  sv.tapped = [this](const Touch&) {
    if (!buildMenu.moves()) buildMenu.close();  // else this very tap has opened it
  };
  initBuilding();
  bindSwipe();
  bindMap();
  bindEvents();
  lookHome();
}
MainCityLayer::~MainCityLayer() = default;

/// What stands further down is drawn over what lies behind, and the robots drive between.
void MainCityLayer::initBuilding() {
  auto& actors = ui(bgWIdget, "Panel_actor");
  // Walks over a copy, so that a change of order by setZ can't disturb the loop. Plain images keep
  // the depth they have.
  for (auto& actor : std::vector(actors.children()))
    if (!dynamic_cast<Image*>(actor.get())) actor->setZ(MapNavMgr::depth(actor->pos));
  // A std::map never moves its elements, so pointers and references to a slot, such as those the
  // ring keeps, survive later insertions.
  for (auto& [position, data] : buildMgr().buildingMap)
    if (auto* node = actors.child(data.posData->Node_mark)) _buildWidgetArray.try_emplace(position, *this, data, *node);
    else warn("base", "the map has no place " + data.posData->Node_mark);
  auto& events = ui(bgWIdget, "Panel_actor/ProjectNode_activity");
  events.borrowTimelines("res/ui/Node/city_building_res_activity.xml");
  events.loop("move");
}

SlotNode* MainCityLayer::slot(int position) {
  auto found = _buildWidgetArray.find(position);
  return found == _buildWidgetArray.end() ? nullptr : &found->second;
}

void MainCityLayer::onEnter() {
  sv.release();
  guide->enter();
  handOver.canTouchSM = true;
  _glow = 0;
  buildSoundTime = 5;
  if (audio::musicFileName() != "sound/main_city.mp3") audio::playMusic("sound/main_city.mp3");

  for (auto& [position, slot] : _buildWidgetArray) slot.forgetHarvest();
  hasInjoury = ownFleets().getForceTotalData().injured > 0;
  // The close-up is checked after the update, so a dialog closed in this frame already brings the
  // camera back.
  setUpdate([this](float dt) {
    update(dt);
    if (_closeUp && utils::isBare(*this)) scaleSmallBuilding();
  });
  update(0);  // the first picture is complete
  _quest->refresh();
  wall->refresh();
  refreshTeleport();
  refreshFlag();
  utils::shakeIcon(shakeNode);
  finger->release();
  _merchant->call();
  mapNavMgr->refreshMapShip(true);
  mapNavMgr->refreshRobotBuilding();
  if (player().stBuildPos2.nBaseCD != 0) _buildTool[1]->displayLeftTime();
  if (_closeUp) sv.show(_closeUp->view);
  else runLayerAction();
  // Both wishes are taken out as they are read, so the next entering doesn't go to the same
  // building again. The buttons are cleared even if no position came with them.
  auto buttons = paramsConfig::taskMenuMap(std::exchange(handOver.mainCityQuest, 0));
  if (auto position = std::exchange(handOver.mainCityBuildingPos, {})) scroll2Pos(*position, Goal::task, buttons);
  else guide->lookAtStart();
  // celebrateLevel has to take a value out each time, as nothing else ends this loop.
  run(call([] {  // once the dialogs are back that a full screen has covered
    while (!handOver.curCommanderLevelUpValue.empty()) commander::celebrateLevel();
  }));

  settle(.5f);
  // The tour gets its turn half a second before welcome may bring a popup.
  after(.5f, [this] { guide->arrive(); });
  after(1, [this] { welcome(); });
  after(2, utils::loadStarMap);
}

void MainCityLayer::onExit() {
  stopActions();
  finger->release();
  addNumLayer.removeChildren();
  stopLayerAction();
  mapNavMgr->releaseShip();
  for (auto& [position, slot] : _buildWidgetArray) slot.rest();
  sv.halt();
  if (_closeUp) return;  // its dialog comes back with the base
  // Has to be read before show moves the map. `nowPostion` is from the last leaving, so being
  // equal means the map still lies where it was put then.
  bool untouched = bgWIdget.pos == nowPostion;
  // Goes back to zoom 1 around the point that is in the middle of the screen now.
  sv.show(sv.framed(sv.mapPoint(display::centre), display::centre, 1));
  if (std::exchange(needResetPos, false) && untouched) lookHome();
  nowPostion = bgWIdget.pos;
}

void MainCityLayer::lookHome() {
  if (auto* centre = slot(buildings::CentrePlace)) sv.show(sv.framed(centre->templatePos, display::centre, 1));
}

void MainCityLayer::update(float dt) {
  _glow += dt;
  // Most buildings lie beside the stage: they cost nothing there.
  constexpr Vec2 low{160, 250}, high{160, 110};  // how far one reaches from its place, up and down turned round
  // The view is widened in map units. With its lower edge at 500 the limit is 250: a building
  // placed at 260 may still reach up into the picture and is drawn, one at 240 is hidden. Hidden
  // slots are still updated.
  Vec2 from = sv.mapPoint({}) - low, to = sv.mapPoint(display::size) + high;
  for (auto& [position, slot] : _buildWidgetArray) {
    slot.node.visible = Rect{from.x, from.y, to.x - from.x, to.y - from.y}.contains(slot.templatePos);
    slot.update();
  }
  guide->update(dt);
  _dock->update();
  _merchant->update();
  for (auto& tool : _buildTool) tool->update();
  buildMenu.update();
  mapNavMgr->update();
  updateSound(dt);
  // Comes after the tour and the ring, which may silence the finger or let it go in this same
  // frame.
  finger->update(dt);
}
OPENS(MainCityLayer);
