#pragma once
#include <GLES2/gl2.h>

#include <unistd.h>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "engine/draw/Canvas.h"
#include "engine/scene/Armature.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"
#include "gen/protocol/session.h"
#include "server/LocalServer.h"
#include "src/app/GlobalVar.h"
#include "src/app/MyApp.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/Startup.h"

/// The client with its server, on a clock that runs as fast as it can.
class Game {
public:
  Game(const std::filesystem::path& data, int64_t since) : _clock(since), _window({.headless = true}) {
    setGameClock(_clock);
    readDevice(data, "linux");
    files().setRoots(device().dataDirectory, ".");
    pictures::index();
    armatures::index();
    director = std::make_unique<Director>();
    director->live = false;
    serve();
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
    networkManager->connect = [this](auto& host, int port) { return std::make_unique<Line>(*this, host, port); };
    _clock.advance(seconds);
    if (_silent > 0 && (_silent -= seconds) <= 0 && !server) serve();
    if (_held = slow ? _held + seconds : 0; _held > 9) slow = false;  // later it would be no answer at all
    ::settle([this] {
      std::string heard;
      if (_other) _other->poll(heard);
      if (!slow && server) server->poll();
    });
    director->step(seconds);
    endFrame();
  }
  void sleep(int hours = 26) { _clock.sleep(hours * 3600); }  // as a computer does; its clock may also be set back
  /// For so many seconds no word arrives, neither here nor there.
  void cut(int seconds) { _silent = float(seconds), broken = true; }
  bool silent() const { return _silent > 0; }
  bool broken = false;  // since the last time at home
  bool slow = false;    // the server does not answer for now
  /// What a line of a script can do to it, and how much.
  const std::map<std::string, std::function<void(int)>> breaks{
      {"cut", [this](int seconds) { cut(seconds); }},
      {"stop", [this](int seconds) { server.reset(), cut(seconds); }},  // the server; it starts anew then
      {"clock", [this](int hours) { sleep(hours); }},
      {"other", [this](int) { playElsewhere(); }}};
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
  /// Another device logs in as him, and he is sent away.
  void playElsewhere() {
    _other = std::make_unique<TcpSocket>(GlobalVar->serverIp, GlobalVar->GamePort);
    _other->send(PacketBuffer::createPacket(CSAccountLoginReq{
        .nProtoVer = SERVER_PROTO_VERSION, .sToken = GlobalVar->userToken, .info = {.ver = GlobalVar->Version}}));
  }
  struct Line : TcpSocket {
    Line(Game& game, const std::string& host, int port) : TcpSocket(host, port), game(game) {}
    State poll(std::string& received) override {
      if (game.server && game.silent()) return state;
      if (!held.empty()) TcpSocket::send(std::exchange(held, {}));
      return state = TcpSocket::poll(received);
    }
    void send(std::string_view bytes) override {
      if (game.server && game.silent()) held += bytes;
      else TcpSocket::send(bytes);
    }
    Game& game;
    State state = Connecting;
    std::string held;  // arrives late, or never when he has given up this line
  };
  /// At the same place each time.
  void serve() {
    server = std::make_unique<LocalServer>(gameClock(), LocalServer::Options{.data = device().dataDirectory / "server",
                                                                             .port = 10000 + getpid() % 10000 * 2});
  }
  ManualClock _clock;
  float _held = 0, _silent = 0;
  Window _window;
  std::unique_ptr<TcpSocket> _other;
  std::unique_ptr<Canvas> _canvas;
};
