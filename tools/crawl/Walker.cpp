#include "tools/crawl/Walker.h"

#include "tools/crawl/Choices.h"
#include "tools/crawl/differences.h"
#include "tools/crawl/players.h"
#include "tools/crawl/Reading.h"

const std::string home = "MainCityLayer";
bool atHome() { return nameOf(front()) == home; }
static bool atLogin() { return nameOf(director->scene()) == "LoginScene"; }

/// The player's data as each walk finds them.
static std::filesystem::path fresh(const std::filesystem::path& folder) {
  namespace fs = std::filesystem;
  fs::remove_all(folder / "data");
  if (fs::exists(folder / "start")) fs::copy(folder / "start", folder / "data", fs::copy_options::recursive);
  return folder / "data";
}

Walker::Walker(const Options& options)
    : notebook(options.folder / "progress"),
      game(fresh(options.folder), options.time),
      hand(game, options.folder / "script.txt", options.seed),
      _folder(options.folder),
      _report(options.out, options.accepted, options.player) {
  hand.goHome = [this] { return goHome(); };
}

void Walker::report(const Finding& finding) {
  auto opened = _opened.find(front());
  _report.add(finding, game, opened == _opened.end() ? nullptr : &opened->second.way, hand.way, _folder / "script.txt");
}

void Walker::settle() {
  float closed = hand.settle();
  if (closed > 5)
    report({"2 touches closed",
            nameOf(front()) + " " + general(hand.last.path),
            "Touches stay closed for " + std::to_string(int(closed)) + " s after `" + hand.last.path + "`",
            {}});
}

// Ways

bool Walker::reachHome() {
  auto there = [] { return std::ranges::any_of(screens(), [](auto* screen) { return nameOf(screen) == home; }); };
  for (int i = 0; i < 120 * 60 && !there(); i++) game.frame();
  hand.remark("until " + home);
  hand.wait(2);
  look();
  if (atHome()) arrived();  // else something greets the player, and wants to be tried too
  return there();
}

int leadsOut(const Item& item) {
  static const std::regex out("back|close|return|exit|cancel|quit|leave", std::regex::icase),
      on("ok|confirm|sure|get|claim|receive|skip|next|now", std::regex::icase);
  auto name = item.path.substr(item.path.rfind('/') + 1);
  if (item.path.starts_with("ResMapLayer/#")) return 0;  // calls a fleet back
  return std::regex_search(name, out) ? 2 : std::regex_search(name, on) ? 1 : 0;
}

/// What could lead back from the foremost screen, the likeliest first.
static std::vector<std::string> waysOut() {
  std::vector<std::pair<int, std::string>> ways;
  for (auto& item : Stage::now().touchables)
    if (item.screen == front() && reachable(item)) {
      ways.push_back({leadsOut(item), "tap " + item.path});
      if (ways.back().first == 2) ways.push_back(ways.back());  // the first tap may only fold up what lies open
    }
  for (int x : {20, 320})
    for (int y : {40, 1120}) ways.push_back({x == 20, "tap " + std::to_string(x) + "," + std::to_string(y)});
  std::ranges::stable_sort(ways, std::greater(), [](auto& way) { return way.first; });
  std::vector<std::string> lines;
  for (auto& [likely, line] : ways) lines.push_back(line);
  return lines;
}

bool Walker::goBack(const std::string& to) {
  std::map<BasicLayer*, size_t> tries, visits;
  BasicLayer* before = nullptr;
  for (int i = 0; i <= 20; i++) {
    if (nameOf(front()) == to) {
      hand.wait(.5f);
      if (nameOf(front()) == to) return true;
      settle();  // something greets him, and would do so until its gift is taken
      if (hand.perform("tap DailyRewardLayer/Panel_reward/Button_get")) settle();
    }
    if (std::exchange(before, front()) != front() && visits[front()]++ < 3) tries[front()] = 0;  // else it goes round
    auto ways = waysOut();
    bool waits = ways.size() == 4;  // what offers nothing may go by itself
    hand.perform(ways[tries[waits ? nullptr : front()]++ % ways.size()]);
    if (waits) hand.wait(2);
    settle();
    look();
    over |= atLogin();
    for (int i = 0; i < 120 && atLogin(); i++) hand.wait(.5f);
  }
  return false;
}

bool Walker::goHome() {
  if (std::exchange(game.broken, false)) {
    while (game.silent()) hand.wait(.5f);
    hand.wait(45);  // until the loss is noticed, and mended
  }
  size_t tail = hand.way.size();
  if (!goBack(home)) {
    hand.way.resize(std::min(hand.way.size(), tail));
    report(
        {"2 dead end", nameOf(front()), "Nothing leads back to the base from " + nameOf(front()) + " in 20 taps", {}});
    over = true;
    return false;
  }
  over |= !networkManager->isConnected();  // he has closed what told him so
  if (auto [first, all] = differences(game.server->world); !all.empty() && !game.slow && !over)
    report({"2 other than the server",
            masked(first, true),
            "Back at the base, the client and the server hold another player:" + all,
            {}});
  arrived();
  return true;
}

void Walker::arrived() {
  hurries = false;
  hand.remark("# home");
  hand.way.clear();
  _opened.clear();
  _opened[front()] = {front()->life(), {}};
  if (hand.usual.empty())
    for (auto& item : Stage::now().touchables)
      if (item.node->seen()) hand.usual.insert(place(item.path));
}

bool Walker::follow(const Way& way) {
  for (auto& line : way) {
    if (!hand.perform(line)) return false;
    settle();
    look();  // each screen on the way is where the next one opens
  }
  return true;
}

// What is wrong here

void Walker::look() {
  hear();
  auto* screen = front();
  if (!screen) return;
  std::erase_if(_opened, [](auto& opened) { return opened.second.life.expired(); });
  auto* before = std::exchange(_last, screen);
  if (!_opened.contains(screen)) opens(screen, before);
  else if (before != screen && atHome()) arrived();
  else if (before != screen)
    compareLater(nameOf(screen), _opened[screen].way, _opened[screen].by, _opened[screen].cover);
  auto way = _opened[screen].way;
  if (notebook.sees(nameOf(screen), way)) game.save(_folder / "screens" / (nameOf(screen) + ".png"));
  if (before == screen && !hand.way.empty()) way.push_back(hand.way.back());
  if (!hurries)
    for (auto& [key, line] : choices(hand)) notebook.plan({key, line, way, hand.way});
  std::string said;
  for (auto& [path, what] : says(screen)) said += general(path) + what.text + "\n";
  for (char& c : said)
    if (std::isdigit(uint8_t(c))) c = '0';  // other numbers of the same length look the same
  if (_seen.insert(std::hash<std::string>()(said)).second) judge(screen);
}

void Walker::hear() {
  static const std::regex later("nobody answers"), art("^(pictures|armatures|particles|sound): ");
  for (auto& [warning, line] : std::exchange(heard.log, {}))
    if (std::regex_search(line, art))
      report({"5 missing art", line, "Something is not there to be seen or heard: " + line, {}});
    else if (warning) report({"3 warning", masked(line, true), "The log warns: " + line, {}});
    else if (std::regex_search(line, later)) notebook.later(line);
  auto& tapped = hand.last.path;
  for (auto& asked : std::exchange(heard.asked, {}))
    if (auto refusal = std::to_string(asked.refusal); asked.refusal)
      report({"3 refused",
              asked.request + " " + refusal + " " + general(tapped),
              asked.request + " " + asked.what + " was refused with error " + refusal + " after `" + tapped + "`",
              {}});
}

/// A screen that has not been there before.
void Walker::opens(BasicLayer* screen, const Node* before) {
  auto name = nameOf(screen);
  auto& done = hand.way;
  if (!done.empty()) _opened[before].cover = done.back(), _opened[before].by = name;
  auto way = _opened[before].way;
  if (!done.empty()) way.insert(way.end(), done.end() - (hand.last.offered && done.size() > 1 ? 2 : 1), done.end());
  _opened[screen] = {screen->life(), way};
  if (hurries) return;
  for (auto& event : events) compareLater(name, way, event, event);
  for (auto& [by, cover] : std::map(notebook.covers[name]))  // what covers it for one building does so for all
    if (notebook.changes.contains(by)) compareLater(name, way, by, cover);
}

/// A screen that is seen again after another one should say what it says when it is opened anew. That is looked at in
/// one of the next walks, with the player as he was at first.
void Walker::compareLater(const std::string& name, const Way& way, const std::string& by, const std::string& cover) {
  if (name == home || way.empty() || by.empty() || compares) return;
  auto key = "again " + name + " after " + by;
  if (way.size() > 1 && hand.usual.contains(place(way[0].substr(4))))
    key += " of " + way[0].substr(way[0].find('/') + 1);  // a building's
  notebook.uncovered({key, name, way, cover}, by);
}

void Walker::judge(BasicLayer* screen) {
  auto first = faultsOf(screen, game);
  int waited = 0;
  if (first.empty()) return;
  auto toast = [] { return dynamic_cast<BaseScene*>(director->scene())->screens.top() != front(); };
  do hand.wait(.5f);
  while (toast() && ++waited < 12);
  auto now = faultsOf(screen, game);  // what only passes by is none
  for (auto& fault : first)
    if (std::ranges::find(now, fault.id, &Finding::id) != now.end()) report(fault);
}
