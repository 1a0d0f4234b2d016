// Where the taps on what stands on the map beside the buildings lead to.
#include "engine/device/Device.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Player.h"
#include "src/app/data/SdkMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/base/Dock.h"
#include "src/app/layers/base/Merchant.h"
#include "src/app/layers/battle/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"

// The views are cleared before the fade begins. The base's position is read when the fade calls
// back, not at the tap.
void MainCityLayer::goToStarMap() {
  eventMgr->sendMessage(GUIDE_END, guideConfig::ClickGotoBigMapEnd);
  utils::clearViews();
  needResetPos = true;
  utils::fadeinLayer(*this, [] { utils::pushLayer<LoadingLayer>(MapEntry{.mainPos = TilePos(player().nBasePos)}); });
}

// Button_base belongs to the screen and reacts at once. What lies on the map goes through bind,
// which looks it up under bgWIdget and drops a release that sv does not count as a tap.
void MainCityLayer::bindMap() {
  onRelease("Panel_bottom/Button_base", [this] { goToStarMap(); });
  auto bind = [this](const std::string& path, std::function<void()> f, Click click = Click::sounds) {
    onRelease(
        ui(bgWIdget, path),
        [this, f = std::move(f)] {
          if (sv.isTap()) f();
        },
        click);
  };
  // "ProjectNode_shop" becomes "Panel_actor/ProjectNode_shop/Panel_select".
  auto place = [](const char* name) { return std::string("Panel_actor/") + name + "/Panel_select"; };
  bind(place("ProjectNode_stargate"), [] {
    // The buildings pass their position to this guide entry; the stargate passes -1.
    guideManager->endGuideManager(guideConfig::of(guideConfig::clickBuildingEnd, -1));
    utils::pushLayer<ChapterSelectLayer>();
  });
  bind(place("FileNode_deco_centerbbs"), [] {
    // Elsewhere the tap leads nowhere.
    if (device().android()) sdkMgr->showFAQ();
  });
  bind(
      place("ProjectNode_shop"), [this] { _merchant->tap(); }, Click::silent);
  bind(
      place("ProjectNode_activity"), [] { utils::pushLayer<ActivityCenterLayer>(); }, Click::silent);
  bind(
      place("ProjectNode_dock"), [this] { _dock->tap(); }, Click::silent);
  // It plays the click itself and is bound as silent, so the sound comes with a real tap and not
  // with the end of a drag.
  auto showFleets = [] {
    audio::playSound(audio::clickSound);
    utils::pushLayer<FleetInfoLayer>();
  };
  bind("Panel_fleetdetails", showFleets, Click::silent);
}
