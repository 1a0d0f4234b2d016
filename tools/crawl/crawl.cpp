// Walks through the running client by itself and writes down what a person would stumble over. README.md tells how to
// run it.
#include <execinfo.h>
#include <fcntl.h>
#include <sys/wait.h>

#include <csignal>
#include <iostream>

#include "tools/crawl/Covered.h"
#include "tools/crawl/players.h"
#include "tools/crawl/Trials.h"

namespace fs = std::filesystem;

namespace {

/// The player as each walk finds him.
void prepare(const Walker::Options& options) {
  {
    // The inner block ends the walker, and with it the game, before its data folder is moved. If
    // home is not reached, no start folder is made.
    Walker walker(options);
    if (!walker.reachHome()) return;
    walker.hand.wait(3);
    walker.goHome();
    endow(options.player, walker.game.server->world);
    walker.hand.wait(1);
  }
  // From now on each new Walker copies this folder to data, so the walks begin with the same
  // player.
  fs::rename(options.folder / "data", options.folder / "start");
}

/// Only these lines, and what is wrong then.
void follow(const Walker::Options& options, const fs::path& lines) {
  // trials is there for its two checks, which draw no random numbers, so any seed does.
  Walker walker(options);
  Trials trials(walker, 0);
  if (!walker.reachHome()) return;
  walker.hand.wait(2);  // for what greets the player
  walker.goHome();
  std::ifstream in(lines);
  for (std::string line; std::getline(in, line);) {
    line.erase(0, line.find_first_not_of(' '));
    if (line.empty() || line[0] == '#') continue;
    bool done = walker.hand.perform(line);
    walker.settle();
    std::cout << (done ? "" : "can't ") << line << "\n";
    // Printed and checked before look(), which empties the list of what was asked.
    for (auto& asked : walker.heard.asked)
      std::cout << "    " << asked.request << " " << asked.what
                << (asked.refusal ? " refused: " + std::to_string(asked.refusal) : "")
                << (asked.credits > 0 ? " for " + std::to_string(asked.credits) + " credits" : "") << "\n";
    if (line.starts_with("twice")) trials.askedTwice(line);
    trials.overcharged(line);
    walker.look();
  }
  walker.game.save(options.out / "end.png");
}

void walk(const Walker::Options& options, int episode, double until) {
  Walker walker(options);
  // Seed 2 and episode 5 give 2005: episodes differ, and the same seed repeats the same throws.
  Trials trials(walker, options.seed * 1000 + unsigned(episode));
  if (!walker.reachHome()) return;
  SystemClock clock;
  auto goesOn = [&] { return clock.seconds() < until && !walker.over; };
  bool impatient = trials.random()() % 3 == 0 || walker.notebook.todo.empty();
  // A copy can be shuffled and split without touching the notebook's order.
  auto covered = walker.notebook.toCompare;
  std::ranges::shuffle(covered, trials.random());
  // Entries whose cover is one of the events go to the back, and changes is that rear part.
  auto changes = std::ranges::partition(covered, [](auto& was) { return !std::ranges::count(events, was.cover); });
  auto compareSome = [&](auto from, auto to) {
    for (int i = 0; i < 8 && from != to && goesOn(); i++)
      if (atHome() || walker.goHome()) compare(walker, *from++);
  };
  compareSome(covered.begin(), changes.begin());
  walker.hand.acts = 0;
  // Once tryNew() finds nothing left, the remaining acts of this walk go to hurry().
  while (walker.hand.acts < 250 && goesOn())
    if (impatient) trials.hurry();
    else if (!trials.tryNew()) impatient = true;
  compareSome(changes.begin(), changes.end());  // last: the player is another one then
  if (!walker.over) walker.goHome();
}

// Each walk is a process of its own: a crash ends only that one

std::string crashFile;
// Uses plain open() and backtrace_symbols_fd(), which writes straight to the file without taking
// memory from the heap, since the heap may be what broke.
[[maybe_unused]] void crashed(int signal) {
  if (int file = open(crashFile.c_str(), O_CREAT | O_WRONLY | O_TRUNC, 0644); file >= 0) {
    void* calls[40];
    backtrace_symbols_fd(calls, backtrace(calls, 40), file);
  }
  // The default action is restored and the signal raised again, so that the process dies of it and
  // the parent can read which one it was.
  std::signal(signal, SIG_DFL);
  raise(signal);
}

// The parent gets the raw wait status, 0 for a run that ended by itself. The child never returns
// from here.
int inChild(const std::function<void()>& run) {
  if (pid_t child = fork()) {
    int status = 0;
    waitpid(child, &status, 0);
    return status;
  }
#ifndef __SANITIZE_ADDRESS__
  for (int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS, SIGILL, SIGALRM}) std::signal(signal, crashed);
#endif
  run();
  // _exit() flushes nothing, so this must come first.
  std::cout.flush();
  _exit(0);
}

/// A walk that did not end by itself.
void reportCrash(const Walker::Options& options, int episode, int status) {
  auto name = "1-crash-" + options.player + "-" + std::to_string(episode);
  // Copied now, as the next walk uses the same script.txt.
  fs::copy_file(options.folder / "script.txt", options.out / (name + ".txt"), fs::copy_options::overwrite_existing);
  std::ofstream to(options.out / (name + ".md"));
  to << "## " << name << "\nThe client ended with " << (WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "an error")
     << "\n\n```\n"
     << std::ifstream(crashFile).rdbuf() << "```\n\n";
  std::cout << options.player << ": the client crashed or hung" << std::endl;
}

}  // namespace

int main(int count, char** args) {
  Walker::Options options{.player = "new", .seed = 1, .time = std::time(nullptr)};
  fs::path lines;
  double seconds = 300;
  // Names and values come in pairs; an unknown name, or a last one without a value, is passed
  // over.
  for (int i = 1; i + 1 < count; i += 2) {
    std::string name = args[i], value = args[i + 1];
    if (name == "--out") options.out = value;
    if (name == "--accepted") options.accepted = value;
    if (name == "--lines") lines = value;
    if (name == "--player") options.player = value;
    if (name == "--seconds") seconds = std::stod(value);
    if (name == "--time") options.time = std::stoll(value);
    if (name == "--seed") options.seed = unsigned(std::stoul(value));
  }
  options.folder = options.out / options.player;
  fs::create_directories(options.folder / "screens");
  crashFile = options.folder / "crash";
  SystemClock clock;
  double end = clock.seconds() + seconds;
  if (!fs::exists(options.folder / "start") && inChild([&] { prepare(options); }) != 0)
    return std::cerr << "no start as " << options.player << "\n", 1;
  if (!lines.empty()) return inChild([&] { follow(options, lines); });
  // The walks share one end, so one that begins late stops early.
  for (int episode = 1; clock.seconds() < end; episode++)
    if (int status = inChild([&] { walk(options, episode, end); })) reportCrash(options, episode, status);
}
