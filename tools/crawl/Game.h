#pragma once
#include <GLES2/gl2.h>

#include <ctime>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "engine/draw/Canvas.h"
#include "engine/scene/Armature.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"
#include "server/LocalServer.h"
#include "src/app/GlobalVar.h"
#include "src/app/MyApp.h"
#include "src/app/Startup.h"

/// The client with its server, on a clock that runs as fast as it can.
class Game {
public:
  explicit Game(const std::filesystem::path& data) : _window({.headless = true}) {
    setGameClock(_clock);
    readDevice(data, "linux");
    files().setRoots(device().dataDirectory, ".");
    pictures::index();
    armatures::index();
    director = std::make_unique<Director>();
    director->live = false;
    server =
        std::make_unique<LocalServer>(gameClock(), LocalServer::Options{.data = device().dataDirectory / "server"});
    Settings::dispatcher = server->address();
    initMgr();
    gApp->run();
    _canvas = std::make_unique<Canvas>(true);
  }
  ~Game() {
    endMgr();
    _canvas.reset();
    director.reset();
    server.reset();  // it still asks for the time
  }
  void frame(float seconds = 1 / 60.f) {
    GlobalVar->checkTutorialFlag = GlobalVar->checkGuideFlag = true;  // the story and the tour let nobody walk about
    _clock.advance(seconds);
    if (_held = slow ? _held + seconds : 0; _held > 9) slow = false;  // later it would be no answer at all
    ::settle([this] {
      if (!slow) server->poll();
    });
    director->step(seconds);
    endFrame();
  }
  void sleep() { _clock.sleep(26 * 3600); }  // as a computer does
  bool slow = false;                         // the server does not answer for now
  std::vector<uint32_t> paint() {
    _canvas->begin(design);
    director->draw(*_canvas);
    _canvas->end();
    std::vector<uint32_t> pixels(size_t(design.width * design.height));
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, int(design.width), int(design.height), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return pixels;
  }
  /// With red frames around what it is about.
  void save(const std::filesystem::path& png, const std::vector<Rect>& marked = {}) {
    std::vector<std::shared_ptr<Node>> lines;
    for (auto& r : marked)
      for (Rect line : {Rect{r.x - 3, r.y - 3, r.width + 6, 2}, Rect{r.x - 3, r.y + r.height + 1, r.width + 6, 2},
                        Rect{r.x - 3, r.y - 3, 2, r.height + 6}, Rect{r.x + r.width + 1, r.y - 3, 2, r.height + 6}}) {
        auto node = std::make_shared<ColorLayer>(Color{255, 0, 0}, Vec2{line.width, line.height});
        node->pos = {line.x, line.y};
        director->overlay().add(node, 1000000);
        lines.push_back(node);
      }
    _window.frame();
    _window.save(png);
    for (auto& line : lines) line->remove();
  }
  std::unique_ptr<LocalServer> server;

private:
  ManualClock _clock{std::time(nullptr)};
  float _held = 0;
  Window _window;
  std::unique_ptr<Canvas> _canvas;
};
