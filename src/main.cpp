#include <malloc.h>

#include <csignal>
#include <ctime>
#include <iostream>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "engine/scene/Armature.h"
#include "engine/scene/Window.h"
#include "server/LocalServer.h"
#include "src/app/check/Check.h"
#include "src/app/data/UpdateMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/MyApp.h"
#include "src/app/Script.h"
#include "src/app/Startup.h"
#include "src/app/Stats.h"

namespace fs = std::filesystem;

namespace {

struct Options {
  std::string server, knownAs, platform, script;
  fs::path data;
  bool headless = false, stats = false;
  std::optional<std::string> check;  // "" or "art"
};

constexpr const char* usage =
    "Options: [--server HOST:PORT [--known-as HOST:PORT]] [--data DIR] [--headless] [--platform NAME] [--script FILE] "
    "[--stats] [--check-data [art]]\n";

constexpr const char* noDriver =
    "The game can't draw on this computer: its graphics driver has no OpenGL ES 2. A newer driver may help.";

/// Nothing when the command line is wrong.
std::optional<Options> parse(std::vector<std::string> args) {
  Options options;
  for (size_t i = 0; i < args.size(); i++) {
    auto value = [&](auto& to) {
      if (i + 1 == args.size()) return false;
      to = args[++i];
      return true;
    };
    bool good = args[i] == "--server"     ? value(options.server)
                : args[i] == "--known-as" ? value(options.knownAs)
                : args[i] == "--data"     ? value(options.data)
                : args[i] == "--platform" ? value(options.platform)
                : args[i] == "--script"   ? value(options.script)
                : args[i] == "--headless" ? (options.headless = true)
                : args[i] == "--stats"    ? (options.stats = true)
                                          : args[i] == "--check-data";
    if (!good) return std::nullopt;
    if (args[i] == "--check-data") options.check = i + 1 < args.size() && args[i + 1] == "art" ? args[++i] : "";
  }
  if (options.server.empty() && !options.knownAs.empty()) return std::nullopt;  // it would begin a new game at home
  return options;
}

/// Today at six, so that a script of some hours ends on the day on which it began, whenever it is called.
int64_t thisMorning() {
  constexpr int64_t day = 24 * 60 * 60;
  return std::time(nullptr) / day * day + day / 4;
}

/// Processor time of this thread: the software rasteriser has its own.
double ownTime() {
  timespec t;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
  return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}

class Program {
public:
  Program(const Options& options, const fs::path& home)
      : _options(options),
        _fixedSteps(options.headless && options.server.empty()),
        _window({.title = "Space Strategy",
                 .icon = home / "res/icon.png",
                 .headless = options.headless,
                 .beside = "beside.png",
                 .cantDraw = options.script.empty() ? noDriver : ""}) {
    if (_fixedSteps) setGameClock(_clock);
    armatures::index();
    director = std::make_unique<Director>();
    director->live = !_fixedSteps;
    if (options.server.empty())
      _server =
          std::make_unique<LocalServer>(gameClock(), LocalServer::Options{.data = device().dataDirectory / "server"});
    Settings::dispatcher = _server ? _server->address() : options.server;
    Settings::visited = options.knownAs.empty() ? options.server : options.knownAs;
  }
  ~Program() { director.reset(); }

  int play() {
    if (!_window.good()) return 1;
    initMgr();
    gApp->run();
    if (!_fixedSteps) _window.framesPerSecond = 60;  // also where nobody watches
    _window.toBackground = [] { gApp->onEnterBackground(); };
    _window.toForeground = [] { gApp->onEnterForeground(); };
    if (_options.stats) _stats = std::make_unique<Stats>();
    if (!_options.script.empty())
      _script = std::make_unique<Script>(_options.script,
                                         [this](auto& file) { return _window.frame() && _window.save(file); });

    int result = 0;
    _last = _scriptTime = gameClock().seconds();
    for (bool open = true; open;) {
      double before = gameClock().seconds(), began = SystemClock().seconds(), work = ownTime();
      step(float(before - std::exchange(_last, before)));
      if (_script) {
        auto state = _script->step(_fixedSteps ? frameTime : float(before - _scriptTime));
        _scriptTime = before;
        if (state == Script::failed) std::cerr << _options.script << ": " << _script->failure() << "\n", result = 1;
        if (state != Script::running) break;
      }
      work = ownTime() - work;
      if (!_fixedSteps || !_script || _stats)
        open = _window.frame();  // else a script sees only the pictures that it asks for
      if (_stats) _stats->frame(SystemClock().seconds() - began, work);
    }
    if (_stats) std::cout << _stats->medians() << "\n";
    _stats.reset();
    endMgr();
    return result;
  }

private:
  static constexpr float frameTime = 1 / 60.f;
  void step(float passed) {
    if (_fixedSteps) _clock.advance(passed = frameTime);
    auto serve = [this] {
      if (_server) _server->poll();
    };
    if (_fixedSteps) settle(serve);
    else serve(), http().poll();
    director->step(passed);
    endFrame();
  }

  const Options _options;
  const bool _fixedSteps;  // time is ours: it runs as fast as it can
  ManualClock _clock{thisMorning()};
  Window _window;
  std::unique_ptr<LocalServer> _server;  // the other end, when nobody named one
  std::unique_ptr<Stats> _stats;
  std::unique_ptr<Script> _script;
  double _last = 0, _scriptTime = 0;  // when the steps before began
};

}  // namespace

int main(int count, char** args) {
  auto options = parse({args + 1, args + count});
  if (!options) {
    std::cerr << usage;
    return 2;
  }
  std::signal(SIGPIPE, SIG_IGN);        // whoever read the log may have left
  mallopt(M_TRIM_THRESHOLD, 16 << 20);  // else the heap grows with the pictures that pass through it: 60 MB
  auto home = packageFolder();
  if (home.empty()) {
    std::cerr << "The folder res is missing. It belongs beside the program, or above it.\n";
    return 1;
  }
  logSink = [](bool warning, const std::string& line) {
    (warning ? std::cerr << "warning: " : std::cout) << line << std::endl;
  };
  if (options->check) {
    files().setRoots("", home);
    return checkData(*options->check == "art") ? 0 : 1;
  }
  readDevice(options->data, options->platform);
  files().setRoots(device().dataDirectory, home);
  UpdateMgr::forgetOutdated();
  pictures::index();
  // The first frame waits for the sheets of these. A window takes as long to open as they to be read.
  for (auto* shown : {"splash_bg.png", "bar_cyan.png", "ic_wifi.png"}) pictures::load(shown);
  return Program(*options, home).play();
}
