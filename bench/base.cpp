// The home base with every place built and everything moving: our own work in a frame, its draws, a frame with the
// rasteriser, and what memory an hour of it takes. bench_base [PICTURE.png [SECONDS [X Y ZOOM]]] only draws it then,
// the camera there.
#include <malloc.h>

#include "bench/Game.h"
#include "src/app/layers/base/MainCity.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Navigation.h"

int main(int count, char** words) {
  Game game;
  auto& window = *game.window;
  auto scene = std::make_shared<BaseScene>("bench");
  director->replaceScene(scene);
  auto city = std::static_pointer_cast<MainCityLayer>(utils::makeScreen<MainCityLayer>());
  scene->screens.createLayer(city);

  std::vector<double> own;
  auto play = [&](float seconds, bool seen) {
    for (int i = 0; i < int(seconds * 60); i++) {
      own.push_back(game.frame());
      if (seen) window.frame();
    }
  };
  bool good = true;
  if (count > 1) {
    play(.1f, true);
    if (count > 5) city->sv.zoomAbout(display::centre, float(std::atof(words[5])));
    if (count > 4) city->sv.show(city->sv.framed({float(std::atof(words[3])), float(std::atof(words[4]))}));
    play(count > 2 ? float(std::atof(words[2])) : 1, true);
    window.save(words[1]);
  } else {
    play(1, true);
    own.clear();
    play(10, false);
    good = keeps("our own work in a frame", typical(own), .15);
    own.clear();
    double start = processSeconds();
    play(5, true);
    good &= keeps("a frame with the rasteriser", (processSeconds() - start) / double(own.size()), 60);
    good &= within("draws", director->counts().draws, 40, "");

    auto hour = [&](int minutes) {
      for (int minute = 0; minute < minutes; minute++) {
        store().initPlayerData(fullBase());  // all of it begins anew
        utils::pushLayer<ResStationLayer>();
        utils::popLayer();
        for (auto& [position, slot] : city->_buildWidgetArray)
          if (slot.ready()) slot.greedRes(true);
        for (int i = 0; i < 600; i++) {
          game.clock.advance(.1);
          globalManager->globalUpdate(.1f);
          director->step(.1f);
          endFrame();
        }
      }
      return mallinfo2().uordblks;
    };
    hour(20);
    // The GPU's driver lets go of a picture of the whole stage when it likes. What is lost, is lost in each hour.
    auto before = double(hour(5)), after = double(hour(60)), later = double(hour(60));
    good &= within("an hour's memory", std::min(after - before, later - after) / 1024, 200, "KB");
  }
  city.reset();
  scene.reset();
  endMgr();
  director.reset();
  return good ? 0 : 1;
}
