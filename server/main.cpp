#include <csignal>
#include <cstdlib>
#include <iostream>
#include <thread>

#include "engine/core/Files.h"
#include "server/LocalServer.h"

static volatile std::sig_atomic_t stopped = 0;

/// The game server by itself, for several clients: gameserver --port N --data DIR [--host NAME] [--outside]
/// [--free-store] [--package DIR]
int main(int count, char** values) {
  LocalServer::Options options{.data = "server-data", .port = 7600};
  auto package = packageFolder();
  for (int i = 1; i < count; i++) {
    std::string name = values[i], value = i + 1 < count ? values[i + 1] : "";
    if (name == "--outside") options.fromOutside = true;
    else if (name == "--free-store") options.givesProducts = true;
    else if (i + 1 == count) return std::cerr << "gameserver: " << name << " needs a value\n", 2;
    else if (i++; name == "--port") options.port = std::atoi(value.c_str());
    else if (name == "--data") options.data = value;
    else if (name == "--host") options.host = value;
    else if (name == "--package") package = value;
    else return std::cerr << "gameserver: unknown option " << name << "\n", 2;
  }
  if (!std::filesystem::exists(package / "res/bin"))
    return std::cerr << "gameserver: no tables in " << package / "res/bin"
                     << "\n",
           2;
  logSink = [](bool warning, const std::string& line) { (warning ? std::cerr : std::cout) << line << std::endl; };
  files().setRoots(options.data, package);
  std::signal(SIGPIPE, SIG_IGN);  // whoever read the log may have left
  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { stopped = 1; });

  SystemClock clock;
  LocalServer server(clock, options);
  if (!server.port()) return 1;  // either is taken
  info("server", "clients ask " + server.address());
  while (!stopped) {
    server.poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
}
