// The star map with 500 things and 100 marches around a camera that flies over it, something on every tile in view: our
// own work in a frame and its draws, a frame with the rasteriser, and what it costs from the tap in the base to its
// first picture. bench_starmap PICTURE.png [ZOOM] only draws it.
#include <thread>

#include "bench/Game.h"
#include "gen/protocol/map.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/Navigation.h"

/// As the server answers: everything near a tile, here as dense as it can be.
static SCLoadRMapResp region(TilePos middle) {
  SCLoadRMapResp all;
  int things = 0;
  for (int down = -18; down <= 18; down++)
    for (int across = -15; across <= 15; across++) {
      if ((down + across) % 2) continue;
      TilePos tile{middle.x + (down + across) / 2, middle.y + (down - across) / 2};
      int kind = (tile.x * 7 + tile.y * 13) % 9, position = tile.position();
      if (things >= 500 || kind > 7) continue;
      things++;
      if (kind < 2 && tile.x % 2 && tile.y % 2)
        all.stInfo.vShip.push_back({.nPos = position,
                                    .nID = position,
                                    .nLevel = 1 + position % 30,
                                    .nWaiguan = 1 + position % 30,
                                    .nStatus = position % 3 ? 0 : 10,
                                    .nGangID = position % 4,
                                    .sGangName = "IRN",
                                    .nIcon = position % 4,
                                    .sName = "Player " + std::to_string(position),
                                    .country = "US"});
      else if (kind < 4) all.stInfo.vRes.push_back({.nPos = position, .nID = 1 + position % 40});
      else all.stInfo.vMons.push_back({.nPos = position, .nID = 10001 + position % 30});
    }
  for (int i = 0; i < 100; i++)
    all.stInfo.vLine.push_back({.nID = i + 1,
                                .nPos1 = TilePos{middle.x - 6 + i % 12, middle.y - 9 + i / 9}.position(),
                                .nPos2 = TilePos{middle.x + 8 - i % 7, middle.y + 9 - i / 12}.position(),
                                .nAllTime = 400,
                                .nCurTime = i * 3,
                                .nSrcGang = i % 4,
                                .nPointType = 10001,
                                .nTpFlag = 103233100,
                                .sName = "Player " + std::to_string(i)});
  return all;
}

int main(int count, char** words) {
  Game game;
  auto& window = *game.window;
  auto scene = std::make_shared<BaseScene>("bench");
  director->replaceScene(scene);
  scene->screens.createLayer(utils::makeScreen<MainCityLayer>());
  for (int i = 0; i < 240; i++) {  // as long as a player looks at the base at least
    director->step(1 / 60.f);
    window.frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(12));
  }

  double start = processSeconds();
  director->tap({70, 76});
  ResMapLayer* map = nullptr;
  while (!map) {
    director->step(1 / 60.f);
    window.frame();
    map = dynamic_cast<ResMapLayer*>(scene->screens.layer());
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  double opened = processSeconds() - start;
  map->gotoTile({500, 500});
  networkManager->receive(region({500, 500}));

  std::vector<double> own;
  auto told = map->middle();
  auto play = [&](float seconds, Vec2 way, bool seen) {
    for (int i = 0; i < int(seconds * 60); i++) {
      double start = threadSeconds();
      map->view.show(map->view.framed(map->view.mapPoint(display::centre) + way));
      if (auto now = map->middle(); now != told && i % 12 == 0) networkManager->receive(region(told = now));
      double moved = threadSeconds() - start;
      own.push_back(moved + game.frame());
      if (seen) window.frame();
    }
  };
  bool good = true;
  if (count > 1) {
    if (count > 2) map->view.zoomAbout(display::centre, float(std::atof(words[2])));
    play(1.5f, {}, true);
    window.save(words[1]);
  } else {
    map->view.zoomAbout(display::centre, .65f);
    play(2, {4, 3}, true);
    own.clear();
    play(10, {6, 4}, false);
    good = keeps("our own work in a frame", typical(own), .4);
    std::vector<double> whole;  // of half seconds: the rasteriser works on while the next frame begins
    for (int i = 0; i < 12; i++) {
      start = processSeconds();
      play(.5f, {-6, -4}, true);
      whole.push_back((processSeconds() - start) / 30);
    }
    good &= within("draws", director->counts().draws, 60, "");
    good &= keeps("a frame with the rasteriser", quiet(whole), 160);
    good &= keeps("from the tap to its first picture", opened, 1500);
  }
  scene.reset();
  endMgr();
  director.reset();
  return !good;
}
