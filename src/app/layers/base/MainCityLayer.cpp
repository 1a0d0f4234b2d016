#include "engine/scene/Director.h"
#include "src/app/data/EventMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/base/MapNavMgr.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"
#include "src/framework/Widgets.h"

MainCityLayer::MainCityLayer()
    : sv(make<UIScrollView>(-2, utils::loadWidget("ui/Scene/citymap.xml", display::size), land, strip)),
      bgWIdget(static_cast<Widget&>(sv.map)),
      LvLayer(bgWIdget.make<Node>(2)),
      moveRobotLayer(bgWIdget.make<Node>(3)),
      cdLayer(bgWIdget.make<Node>(4)),
      cdTextLayer(bgWIdget.make<Node>(5)),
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
      mapNavMgr(std::make_unique<MapNavMgr>(*this, ui(bgWIdget, "Panel_ship"))) {
  ui(bgWIdget, "Panel_ship").remove();
  mask.visible = false;
  initUI("ui/Layer/main.xml");
  sv.topTouchFunc = [this] { buildMenu.close(); };
  initBuilding();
  if (auto* centre = slot(26)) bgWIdget.pos = sv.framed(centre->templatePos, display::centre, 1);
  bindTaps();
  bindMap();
}
MainCityLayer::~MainCityLayer() = default;

SlotNode* MainCityLayer::slot(int position) {
  auto found = _buildWidgetArray.find(position);
  return found == _buildWidgetArray.end() ? nullptr : &found->second;
}

void MainCityLayer::onEnter() {
  sv.release();
  handOver.canTouchSM = true;
  if (audio::musicFileName() != "sound/main_city.mp3") audio::playMusic("sound/main_city.mp3");
  refreshBuildAnim();
  runLayerAction();
  mapNavMgr->refreshMapShip(true);
  mapNavMgr->refreshRobotBuilding();
  if (auto position = std::exchange(handOver.mainCityBuildingPos, {})) scroll2Pos(*position);
  setUpdate([this](float dt) { update(dt); });
  // What was begun below the last screen shall not end here.
  director->touchesOpen = false;
  after(.5f, [] { director->touchesOpen = true; });
}

void MainCityLayer::onExit() {
  director->touchesOpen = true;
  stopActions();
  stopLayerAction();
  mapNavMgr->releaseShip();
}

void MainCityLayer::update(float dt) {
  _glow += dt;
  buildMenu.update(dt);
}

void MainCityLayer::runLayerAction() {}
void MainCityLayer::stopLayerAction() {}

// Taps on the bars

void MainCityLayer::bindTaps() {
  onRelease("Panel_bottom/Button_base", [this] {
    utils::clearViews();
    auto& curtain = make<ColorLayer>(1000, Color{0, 0, 0, 0}, display::size);
    curtain.onTouch({.began = [](const Touch&) { return true; }});
    curtain.run(seq({ease(Ease::sineOut, fadeTo(.3f, 255)), call([&curtain] {
                       curtain.remove();
                       utils::pushLayer<LoadingLayer>();
                     })}));
  });
  onRelease("Panel_bottom/Button_mail", [this] { utils::createEmailView<EmailLayer>(*this); });
  onRelease("Panel_bottom/Button_item", [this] { utils::createEmailView<PackageLayer>(*this); });
  onRelease("Panel_bottom/Button_alliance", [] {
    playerDataMgr->isHaveUnion() ? utils::pushLayer<UnionLayer>() : utils::pushLayer<SearchUnionLayer>();
  });
  onRelease("Panel_bottom/Panel_talk", [] { utils::createView1<ChatMainLayer>(); });
  onRelease("Panel_top/Panel_head", [] { utils::pushLayer<CommanderLayer>(); });
  onRelease("Panel_top/Image_gold", [] { utils::pushLayer<EarnCreditLayer>(); });
  onRelease("Panel_top/Panel_property_bar/Panel_openbuymenu", [] { utils::pushLayer<ResStationLayer>(); }, Click::silent);
  onRelease("Panel_alarm", [] { utils::pushLayer<BeAttackingListLayer>(); });
  onRelease("Panel_task/Button_task", [] { utils::pushLayer<TaskLayer>(); });
  onRelease("Image_help", [] { utils::createView<UnionCDList>(); });
  onRelease("Panel_sale/FileNode_normalpack/Panel_normal_salepack", [] { utils::createView<ProductPopupView>(); });
}

// Taps on what stands on the map beside the buildings

void MainCityLayer::bindMap() {
  auto bind = [this](const std::string& path, std::function<void()> f, Click click = Click::sounds) {
    onRelease(ui(bgWIdget, path), [this, f = std::move(f)] {
      if (sv.isTap()) f();
    }, click);
  };
  auto place = [](const char* name) { return std::string("Panel_actor/") + name + "/Panel_select"; };
  bind(place("ProjectNode_stargate"), [] { utils::pushLayer<ChapterSelectLayer>(); });
  bind(place("ProjectNode_activity"), [] { utils::pushLayer<ActivityCenterLayer>(); }, Click::silent);
  bind(place("ProjectNode_bar"), [] { utils::pushLayer<DailyTaskLayer>(); }, Click::silent);
  bind("Panel_fleetdetails", [] { utils::pushLayer<FleetInfoLayer>(); });
}
OPENS(MainCityLayer);
