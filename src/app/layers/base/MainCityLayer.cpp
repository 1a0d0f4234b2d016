#include "engine/scene/Director.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/GuideManager.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/BuildTool.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/base/MapNavMgr.h"
#include "src/app/layers/base/SidePanels.h"
#include "src/app/layers/base/TopBar.h"
#include "src/app/util/Effects.h"
#include "src/app/util/ScreenStack.h"
#include "src/framework/audio.h"
#include "src/framework/Widgets.h"

/// Two fingers may look at the ground below the base.
static MapView::Ways ways() {
  constexpr Rect land{0, 0, 3072, 2048}, ground{0, -256, 3072, 2304};
  return {.limit = MapView::inside(land), .pinchLimit = MapView::inside(ground)};
}

MainCityLayer::MainCityLayer()
    : sv(make<MapView>(-2, utils::loadWidget("ui/Scene/citymap.xml", display::size), ways())),
      bgWIdget(static_cast<Widget&>(sv.map)),
      LvLayer(bgWIdget.make<Node>(2)),
      moveRobotLayer(bgWIdget.make<Node>(3)),
      cdLayer(bgWIdget.make<Node>(4)),
      parLayer(bgWIdget.make<Node>(6)),
      lvUpLayer(bgWIdget.make<Node>(7)),
      moveShipLayer(bgWIdget.make<Node>(8)),
      addNumLayer(bgWIdget.make<Node>(11)),
      resStatusLayer(bgWIdget.make<Node>(12)),
      mapMenuLayer(bgWIdget.make<Node>(13)),
      UIResLayer(make<Node>(2)),
      UIParLayer(make<Node>(3)),
      UIResAddLayer(make<Node>(4)),
      UIPowerParLayer(make<Node>(5)),
      buildMenu(mapMenuLayer.make<MainCityMenu>(10, *this)),
      mapNavMgr(std::make_unique<MapNavMgr>(*this, ui<Node>(bgWIdget, "Panel_ship"))),
      shakeNode(make<Node>(-1)),
      touchCheckLayer(make<Node>(800)),
      _swipe(make<Node>(-1)) {
  sv.name = "map";
  sv.size.y -= uiConfig::mainCity_top_height;
  bgWIdget.name = "city";
  mapMenuLayer.name = "menu";
  ui(bgWIdget, "Panel_ship").remove();
  mask.visible = false;
  lvUpLayer.cascade = true;
  initUI("ui/Layer/main.xml");
  _topBar = std::make_unique<TopBar>(*this, ui("Panel_top"));
  _panels = std::make_unique<SidePanels>(*this);
  for (auto* name : {"Panel_progress_bar", "Panel_progress_bar_extra"})
    _buildTool.push_back(
        std::make_unique<BuildTool>(*this, ui("Panel_progress/" + std::string(name)), !_buildTool.empty()));
  _dock.templatePos = ui<Node>(bgWIdget, "Panel_actor/ProjectNode_dock").pos;

  sv.tapped = [this](const Touch&) { buildMenu.close(); };
  initBuilding();
  jiexiWall();
  bindSwipe();
  bindTaps();
  bindMap();
  bindEvents();
  blockTouches();
  setTheStage();
  lookHome();
}
MainCityLayer::~MainCityLayer() = default;

SlotNode* MainCityLayer::slot(int position) {
  auto found = _buildWidgetArray.find(position);
  return found == _buildWidgetArray.end() ? nullptr : &found->second;
}

/// The guided tour may keep every touch. Any touch sends the idle finger away.
void MainCityLayer::blockTouches() {
  touchCheckLayer.onTouch({.began = [](const Touch&) { return true; }});
  touchCheckLayer.visible = false;
  make<Node>(801).onTouch({.began =
                               [this](const Touch&) {
                                 if (!noNeedFinger) releaseFinger();
                                 return false;
                               },
                           .swallow = false});
}

/// Ships and waves wait where the tour begins.
void MainCityLayer::setTheStage() {
  if (guideManager->guideIsEnd()) return ui(bgWIdget, "Node_tutorial").remove();
  bgWIdget.play("tutorial_enter2");
  bgWIdget.pauseTimeline("tutorial_enter2");
  if (guideManager->guideIsStart()) {
    ui(bgWIdget, "Node_tutorial").visible = false;
    return;
  }
  bgWIdgetAnim = &bgWIdget.add(utils::loadWidget("ui/Scene/main_anim1.xml", display::size));
  bgWIdgetAnim->play("tutorial_enter1");
  bgWIdgetAnim->pauseTimeline("tutorial_enter1");
}

void MainCityLayer::onEnter() {
  sv.release();
  guideCounter = 0;
  handOver.canTouchSM = true;
  buildSoundTime = 5;
  if (audio::musicFileName() != "sound/main_city.mp3") audio::playMusic("sound/main_city.mp3");

  for (auto& [position, slot] : _buildWidgetArray) slot.harvested = 0;
  hasInjoury = store().fleets->getForceTotalData().injured > 0;
  setUpdate([this](float dt) { update(dt); });
  update(0);  // the first picture is complete
  _topBar->enter();
  _panels->enter();
  refreshWall();
  refreshTeleport();
  refreshFlag();
  runLayerAction();
  utils::shakeIcon(shakeNode);
  releaseFinger();
  displayHintBubble();
  mapNavMgr->refreshMapShip(true);
  mapNavMgr->refreshRobotBuilding();
  if (player().stBuildPos2.nBaseCD != 0) _buildTool[1]->displayLeftTime();
  showCommanderLevel();
  lookAround();

  director->touchesOpen = false;  // what was begun on the last screen shall not end here
  after(.5f, [this] {
    director->touchesOpen = true;
    gudieStep();
  });
  after(1, [this] { welcome(); });
}

/// Where somebody wants to be led, or where the tour begins.
void MainCityLayer::lookAround() {
  if (auto position = std::exchange(handOver.mainCityBuildingPos, {})) {
    scroll2Pos(*position);
  } else if (guideManager->isFirstGuide() && !GlobalVar->checkGuideFlag && !guideConfig::guideArray.empty() &&
             !guideConfig::guideArray[0].empty()) {
    sv.show(sv.framed(ui<Node>(bgWIdget, "Node_tutorial/Node_pos1").pos));
    sv.zoomAbout(display::centre, guideConfig::guideArray[0][0].scaleSize);
  }
}

void MainCityLayer::onExit() {
  director->touchesOpen = true;
  stopActions();
  releaseFinger();
  for (auto* layer : {&addNumLayer, &UIResLayer, &UIResAddLayer, &UIPowerParLayer}) layer->removeChildren();
  _topBar->leave();
  stopLayerAction();
  mapNavMgr->releaseShip();
  sv.halt();
  bool untouched = bgWIdget.pos == nowPostion;
  sv.zoomAbout(display::centre, 1);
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
  Vec2 from = sv.mapPoint({}) - low, to = sv.mapPoint(display::size) + high;
  for (auto& [position, slot] : _buildWidgetArray) {
    slot.node.visible = Rect{from.x, from.y, to.x - from.x, to.y - from.y}.contains(slot.templatePos);
    refreshBuildAnim(slot);
    lookAtWork(slot);
    showTimer(slot);
    showBubble(slot, wantedBubble(slot), &slot);
    showWork(slot);
  }
  touchCheckLayer.visible = NotTouch;
  updateDock();
  for (auto& tool : _buildTool) tool->update();
  _panels->update();
  buildMenu.update(dt);
  updateSound(dt);
  updateFinger(dt);
}
OPENS(MainCityLayer);
