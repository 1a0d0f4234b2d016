/*
 * Runs the game server as a program of its own. It reads the command line into options, gives the
 * file layer its two roots, makes the server and then polls it from this thread until a signal
 * sets a flag. No server exists until the whole line has been accepted. The exit code is 2 for a
 * refused line, 1 when the server has no port, and 0 after the help text or a normal stop.
 */
#include <csignal>
#include <iostream>
#include <thread>

#include "engine/core/Files.h"
#include "engine/core/Numbers.h"
#include "server/LocalServer.h"

// The handler may interrupt any instruction, so it does no more than set this flag. The loop in
// main looks at it between polls, and a poll under way is finished first.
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

struct CommandLine {
  LocalServer::Options options{.data = "server-data", .port = 7600};
  std::filesystem::path package = packageFolder();
  int players = 0;  // 0: as many as usual
};

/// Nothing when the server can't run with these words, which then has been said.
static std::optional<CommandLine> parse(const std::vector<std::string>& words) {
  auto refuse = [](const std::string& why) {
    std::cerr << "gameserver: " << why << "\n";
    return std::nullopt;
  };
  CommandLine all;
  auto& options = all.options;
  for (size_t i = 0; i < words.size(); i++) {
    auto& name = words[i];
    if (name == "--outside" || name == "--free-store") {
      (name == "--outside" ? options.fromOutside : options.givesProducts) = true;
      continue;
    }
    // The two flags without a value have continued above, so the word after this one is taken as
    // its value, even if it looks like an option.
    if (++i == words.size()) return refuse(name + " needs a value");
    auto& value = words[i];
    if (name == "--port" || name == "--players") {
      // A word that is no whole number becomes 0 and is refused below with zero and negatives. A
      // port ends at 65534 because the game takes the next one, and 65535 is the highest there is.
      int number = wholeNumber(value).value_or(0), most = name == "--port" ? 65534 : INT32_MAX;
      if (number <= 0 || number > most) return refuse(name + " needs a number up to " + std::to_string(most));
      (name == "--port" ? options.port : all.players) = number;
    } else if (name == "--data") options.data = value;
    else if (name == "--host") options.host = value;
    else if (name == "--package") all.package = value;
    else {
      refuse("unknown option " + name);
      std::cerr << usage;
      return std::nullopt;
    }
  }
  // The host counts as given when it differs from the default, so naming the default itself is
  // refused as well.
  if (options.fromOutside && options.host == LocalServer::Options().host)
    return refuse(
        "--outside needs --host NAME, by which players reach this machine. Nothing on the line is encrypted: use a "
        "network that you trust, or a tunnel.");
  // Looked for after the loop, since --package may stand anywhere among the words.
  if (!std::filesystem::exists(all.package / "res/bin"))
    return refuse("no tables in " + (all.package / "res/bin").string());
  return all;
}

int main(int count, char** values) {
  std::vector<std::string> words(values + 1, values + count);
  // Asking for help wins over whatever else is on the line, so wrong options beside it are not
  // reported.
  if (std::ranges::any_of(words, [](auto& word) { return word == "--help" || word == "-h"; }))
    return std::cout << usage, 0;
  auto given = parse(words);
  if (!given) return 2;
  logSink = [](bool warning, const std::string& line) { (warning ? std::cerr : std::cout) << line << std::endl; };
  files().setRoots(given->options.data, given->package);
  std::signal(SIGPIPE, SIG_IGN);  // whoever read the log may have left
  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { stopped = 1; });

  SystemClock clock;
  LocalServer server(clock, given->options);
  if (!server.port()) return 1;  // either is taken
  // 0 means that --players was not given, and the world keeps its own limit.
  if (given->players) server.world.mostPlayers = given->players;
  info("server",
       "clients ask " + server.address() +
           (given->options.fromOutside ? ", and every machine that reaches this one may" : ", on this machine only"));
  // The pause keeps an idle server from using up a core; it also means at most 200 polls a second.
  while (!stopped) {
    server.poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
}
