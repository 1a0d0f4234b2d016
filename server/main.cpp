#include <csignal>
#include <iostream>
#include <thread>

#include "engine/core/Files.h"
#include "engine/core/Numbers.h"
#include "server/LocalServer.h"

static volatile std::sig_atomic_t stopped = 0;

static constexpr auto usage = R"(The game server by itself, for several players.
  --port N        the dispatcher's port, and the game's is the next one (7600)
  --data DIR      where the world is kept (server-data)
  --outside       let other machines in. Nothing on the line is encrypted: for networks that you trust
  --host NAME     the name or address by which players reach this machine; --outside needs it
  --players N     how many may have a Base here (200); from one address half of them, or 20
  --free-store    what the store sells for money costs nothing
  --package DIR   where the tables are, if not beside the program
)";

int main(int count, char** values) {
  LocalServer::Options options{.data = "server-data", .port = 7600};
  auto package = packageFolder();
  int players = 0;
  for (int i = 1; i < count; i++) {
    std::string name = values[i], value = i + 1 < count ? values[i + 1] : "";
    if (name == "--help" || name == "-h") return std::cout << usage, 0;
    if (name == "--outside") options.fromOutside = true;
    else if (name == "--free-store") options.givesProducts = true;
    else if (i + 1 == count) return std::cerr << "gameserver: " << name << " needs a value\n", 2;
    else if (i++; name == "--port" || name == "--players") {
      int number = wholeNumber(value).value_or(0);
      if (number <= 0) return std::cerr << "gameserver: " << name << " needs a number\n", 2;
      (name == "--port" ? options.port : players) = number;
    } else if (name == "--data") options.data = value;
    else if (name == "--host") options.host = value;
    else if (name == "--package") package = value;
    else return std::cerr << "gameserver: unknown option " << name << "\n" << usage, 2;
  }
  if (options.fromOutside && options.host == LocalServer::Options().host)
    return std::cerr << "gameserver: --outside needs --host NAME, by which players reach this machine. Nothing on the "
                        "line is encrypted: use a network that you trust, or a tunnel.\n",
           2;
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
  if (players) server.world.mostPlayers = players;
  info("server",
       "clients ask " + server.address() +
           (options.fromOutside ? ", and every machine that reaches this one may" : ", on this machine only"));
  while (!stopped) {
    server.poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
}
