/*
 * Takes pictures of the base at several levels, with rings open and under attack. Each test loads
 * a player, opens the base, lets time pass until things have settled and then calls shot() with a
 * name of its own.
 */
#include "tests/Gallery.h"
#include "gen/protocol/battle.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/base/Screens.h"

/// The base as it grows, and a ring at each of the map's edges.
class BaseGallery : public Gallery {
protected:
  // Data goes in before the layer is created; the long wait lets the opening finish.
  MainCityLayer& open(int level) {
    store().initPlayerData(fullBase(level));
    auto& city = static_cast<MainCityLayer&>(utils::screens().createLayer(utils::makeScreen<MainCityLayer>()));
    play(5);
    return city;
  }
};

TEST_F(BaseGallery, levels) {
  for (int level : {1, 9, 25}) {
    auto& city = open(level);
    shot("base" + std::to_string(level));
    city.sv.show(city.sv.framed({950, 1250}, display::centre, .8f));  // mines, and the robots' ways
    play(4);
    shot("mines" + std::to_string(level));
  }
}

TEST_F(BaseGallery, rings) {
  auto& city = open(25);
  for (int place : {15, 36, 51, 33, 1, 20, 28}) {
    city.scroll2Pos(place);
    play(1.2f);
    city.buildMenu.popMenu(*city.slot(place));
    play(1);
    shot("ring" + std::to_string(place));
    city.buildMenu.close();
    // The ring has to close before the map scrolls on.
    play(.3f);
  }
}

TEST_F(BaseGallery, attacked) {
  auto& city = open(25);
  playerData().stBasic.nNeedGangHelp = 120;
  // The layer redraws on these messages, so the data is set first.
  eventMgr->sendMessage(CHANGE_NEED_HELP);
  playerData().stWallStatusInfo = {.nDefValue = 20, .nMaxDefValue = 100};
  eventMgr->sendMessage(REFRESH_WALL_LAYER);
  networkManager->receive(SCBatIngListResp{.stInfo = {.vBattle = {{._id = 3, .stDef = {.pid = player().pid}}}}});
  play(.5f);
  shot("attacked");
  city.scroll2Pos(buildings::WallPlace, MainCityLayer::Goal::wall);
  play(2);
  shot("wall");
}
