/*
 * Links the ten wall segments to the camera's way to the wall, and dresses them by the share of
 * defence that is left. The constructor collects the segments that refresh then goes through.
 */
#include "src/app/layers/base/Wall.h"

#include "src/app/config/uiBase.h"
#include "src/app/data/PlayerStore.h"
#include "src/framework/audio.h"
#include "src/framework/Widgets.h"

Wall::Wall(MainCityLayer& city) : _city(city) {
  for (int i = 1; i <= 10; i++) {
    auto& segment = utils::find(city.bgWIdget, "Panel_actor_above/wall_small" + std::to_string(i) + "/Panel_select");
    auto tapped = [&city] {
      if (!city.sv.isTap()) return;
      audio::playSound(audio::clickSound);
      city.scroll2Pos(buildings::WallPlace, MainCityLayer::Goal::wall);
    };
    utils::registerButtonCallBack(segment, tapped, true);
    segments.push_back(&segment);
  }
}

void Wall::refresh() {
  auto& wall = store()._playerData.stWallStatusInfo;
  constexpr int whole = int(uiConfig::wallDamdage.size());
  // Multiplied in 64 bits, as the product may exceed an int. Rounding down keeps whole for the
  // full value: with 4 stages, 99 of 100 gives 3. Without a maximum the wall counts as whole.
  int stage =
      wall.nMaxDefValue > 0 ? std::clamp(int(int64_t(wall.nDefValue) * whole / wall.nMaxDefValue), 0, whole) : whole;
  static const char* looks[] = {"building", "damaged1", "damaged2", "damaged3"};
  for (size_t i = 0; i < segments.size(); i++)
    for (int look = 0; look < 4; look++)
      utils::find(*segments[i], looks[look]).visible =
          look + 1 == (stage == whole ? 1 : uiConfig::wallDamdage[size_t(stage)][i]);
  auto* generator = _city.slot(buildings::WallPlace);
  if (!generator) return;
  utils::find(generator->node, "building_broken").visible = stage < whole;
  utils::find(generator->node, "building_safe").visible = stage == whole;
}
