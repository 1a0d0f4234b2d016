#include "tools/crawl/Trials.h"

#include "tools/crawl/Choices.h"

using Todo = Notebook::Todo;

static std::string after(const std::string& line) { return line.substr(line.find(' ') + 1); }

/// The rows of its list, or itself.
static std::vector<Item> rowsLike(const Item& button) {
  auto all = Stage::now().touchables;
  std::erase_if(all, [&](auto& item) { return general(item.path) != general(button.path) || !reachable(item); });
  return all;
}

/// One that lay where what has opened has a button, or else that one.
static std::string rowUnder(const std::vector<Item>& rows, const std::string& otherwise) {
  // The boxes date from before the tap, the touch test from now: it finds a row whose middle is
  // covered by an active button of the new front screen, which a second tap would hit.
  for (auto& row : rows)
    if (auto* hit = dynamic_cast<Button*>(director->touched(middle(row))); hit && !hit->grey && liesOn(hit, *front()))
      return row.path;
  return otherwise;
}

/// What can be done on the screen that stands there; null: nothing that is new.
const Todo* Trials::next() const {
  auto now = choices(_hand);
  auto found = std::ranges::find_if(_notebook.todo, [&](auto& todo) { return now.contains(todo.key); });
  return found == _notebook.todo.end() ? nullptr : &*found;
}

bool Trials::reach(const Todo& todo) {
  bool there = _walker.follow(todo.failed ? todo.full : todo.way);
  _walker.look();  // plans more
  return there && choices(_hand).contains(todo.at());
}

bool Trials::tryNew() {
  // A failed way home also returns true: something may be left, and the caller stops because over
  // is set.
  if ((_walker.hurries || !next()) && (!_walker.goHome() || _walker.over)) return true;
  // A copy, since next() points into the list from which forget() takes it.
  Todo todo;
  if (auto* here = next()) todo = *here;
  else {
    if (_notebook.todo.empty()) return false;
    // Short ways first, failures last: a way of 2 lines with failed at 1 weighs 102 and comes
    // after an untried one of 30.
    todo = *std::ranges::min_element(_notebook.todo, {},
                                     [](auto& todo) { return todo.way.size() + 100 * size_t(todo.failed); });
    if (!reach(todo)) {
      _notebook.failed(todo.key);
      return true;
    }
  }
  auto line = todo.anew() ? todo.line : choices(_hand)[todo.key];
  _notebook.forget(todo.key);
  tryIt(todo, line);
  return true;
}

void Trials::tryIt(const Todo& todo, const std::string& line) {
  bool isTap = line.starts_with("tap");
  // Looked up before the tap, which may destroy the node. Afterwards only the copied path and box
  // are used.
  auto button = touchable(after(line));
  auto* pressed = isTap && button ? dynamic_cast<Button*>(button->node) : nullptr;
  auto picture = pressed && !pressed->grey ? _walker.game.paint() : std::vector<uint32_t>();
  auto* screen = front();
  auto before = screens();
  auto rows = isTap && button ? rowsLike(*button) : std::vector<Item>();
  _heard.asked.clear();
  if (!_hand.perform(line)) return;
  // Before settle(), because the point is to leave while the answer is still out.
  if (line.starts_with("late")) return goElsewhere(line);
  _walker.settle();
  overcharged(line);
  // Filled rows imply a tapped button, so *button has a value here. The front screen must be one
  // that was not there before the line.
  bool opens =
      !rows.empty() && leadsOut(*button) < 2 && front() && !front()->popFlag && !std::ranges::count(before, front());
  auto row = opens ? rowUnder(rows, button->path) : "";
  // Kept now, since look() empties what led() reads.
  auto once = led();
  if (line.starts_with("twice")) askedTwice(line);
  planAnew(todo, line, !rows.empty());
  if (!picture.empty() && screen == front() && _heard.asked.empty() && _heard.log.empty() &&
      _walker.game.paint() == picture)
    _walker.report({"7 no effect",
                    general(button->path),
                    "Nothing is to be seen after a tap on `" + button->path + "`",
                    {button->box}});
  _walker.look();
  if (!opens) return;
  auto& way = todo.failed ? todo.full : todo.way;
  bool same = row == button->path && _hand.way.size() == way.size() + 1;  // a list may have been dragged before
  tapAgain(way, row, same ? std::optional(once) : std::nullopt);
}

/// The same in other ways, for what it has asked of the server.
void Trials::planAnew(const Todo& todo, const std::string& line, bool isButton) {
  auto plan = [&](const std::string& how) {
    _notebook.plan({todo.key + " " + how, how + " " + after(line), todo.way, todo.full});
  };
  auto& asked = _heard.asked;
  if (isButton && !asked.empty()) plan("late");
  if (isButton && std::ranges::any_of(asked, [](auto& asked) { return asked.credits > 0; }))
    for (auto* event : {"poorer", "done", "restocked", "slept", "missed"}) plan(event);
  // From here on only what changed something counts, and a double tap is not varied again.
  if (line.starts_with("twice") || std::ranges::none_of(asked, &Heard::Asked::changed)) return;
  if (line.starts_with("tap")) plan("twice"), plan("refused");
  auto way = todo.way;
  way.push_back(line);
  _notebook.changed(way);
}

Trials::Led Trials::led() const {
  Led all{nameOf(front()), {}};
  for (auto& asked : _heard.asked) all.asked.insert(asked.request);
  return all;
}

std::optional<Trials::Led> Trials::tapThere(const Way& way, const std::string& line) {
  if (!_walker.goHome() || !_walker.follow(way)) return {};
  // Set only after the way is gone, because goHome() takes it back to false on arrival.
  _walker.hurries = true;
  _heard.asked.clear();
  if (!_hand.perform(line)) return {};
  _walker.settle();
  return led();
}

/// Whatever opens something is tapped twice at one place: the second tap should do nothing.
void Trials::tapAgain(const Way& way, const std::string& path, std::optional<Led> once) {
  if (!once) once = tapThere(way, "tap " + path);
  auto again = once ? tapThere(way, "again " + path) : once;
  if (!again) return;
  auto &between = _hand.last.between, &below = _hand.last.on;
  // The result counts if the first tap opened what it opened before, or if nothing had opened in
  // between and the second tap left another screen than the one below.
  bool opened = between == once->to, opensLater = between == below && again->to != below;
  if (!opened && !opensLater) return;  // the first tap has met something else this time
  // Each part begins with a comma, which substr(1) drops from the first: ", closes it" ends up as
  // "The second tap of a double tap closes it".
  std::string did;
  for (auto& request : again->asked)
    if (!once->asked.contains(request)) did += ", sends " + request;
  if (again->to != once->to) did += again->to == below ? ", closes it" : ", leads to " + again->to;
  if (!did.empty())
    _walker.report({"3 second tap",
                    once->to + did,
                    "`" + path + "` opens " + once->to + ". The second tap of a double tap" + did.substr(1),
                    {}});
  _walker.look();
}

/// The answer comes when he is somewhere else: there it should open nothing and hold nobody.
void Trials::goElsewhere(const std::string& line) {
  _hand.wait(.3f);
  _walker.hurries = true;
  // Saved because arriving at home clears the hand's way. It is put back in front below, so that a
  // report tells the lines from before as well.
  auto way = _hand.way;
  way.push_back("home");
  auto dice = _random() % 4;
  if (!_walker.goHome()) return;
  // Three times in four a battle is tried, else a known way at random. If the battle can't be
  // started, he just waits at home.
  bool there = true, fights = dice > 0 && _hand.perform("battle");
  if (auto& ways = _notebook.ways; dice == 0 && !ways.empty()) {
    auto& [name, wayThere] = *std::next(ways.begin(), long(_random() % ways.size()));
    there = _walker.follow(wayThere) && nameOf(front()) == name;  // or that one waits for an answer, too
  }
  _hand.way.insert(_hand.way.begin(), way.begin(), way.end());
  bool late = std::exchange(_walker.game.slow, false) && there;
  auto* screen = front();
  auto* scene = director->scene();
  auto where = fights ? "BattleScene" : nameOf(screen);
  _hand.wait(3);
  if (late && front() != screen && director->scene() == scene)
    _walker.report({"3 late screen",
                    nameOf(front()) + " " + where,
                    "The answer to `" + line + "` comes late, and " + nameOf(front()) + " opens over " + where,
                    {}});
  _walker.goHome();
}

void Trials::askedTwice(const std::string& line) {
  std::set<std::string> done;
  for (auto& asked : _heard.asked)
    if (asked.changed && !done.insert(asked.request + asked.what).second)
      _walker.report(
          {"3 done twice",
           asked.request + " " + general(_hand.last.path),
           "A double tap sends " + asked.request + " " + asked.what + " twice, and both count: `" + line + "`",
           {}});
}

void Trials::overcharged(const std::string& line) {
  // The sum must match exactly: 50 credits are reported if only 40 and 45 were said.
  for (auto& asked : _heard.asked)
    if (!line.starts_with("twice") && asked.credits > 0 && !_hand.last.said.contains(asked.credits))
      _walker.report({"3 price",
                      asked.request + " " + general(_hand.last.path),
                      "`" + line + "` takes " + std::to_string(asked.credits) + " credits, which nothing said before",
                      {}});
}

void Trials::hurry() {
  auto atLogin = [] { return nameOf(director->scene()) == "LoginScene"; };
  _walker.hurries = true;
  for (int i = 0, acts = 4 + int(_random() % 10); i < acts; i++) {
    std::vector<std::string> can;
    for (auto& [key, line] : choices(_hand, false)) can.push_back(line);
    // One throw settles the whole act: 0 and 1 touch anywhere, 2 and 3 repeat the line, 4 waits 60
    // s, and 5 breaks something half the time, so about once in 40 acts.
    auto dice = _random() % 20;
    auto anywhere = [&] { return std::to_string(_random() % 640) + "," + std::to_string(_random() % 1136); };
    std::string line = can.empty() || dice == 0 ? "tap " + anywhere()
                       : dice == 1              ? "drag " + anywhere() + " " + anywhere() + " 0.3"
                                                : can[_random() % can.size()];
    if (dice == 5 && _random() % 2 && !_walker.game.silent()) {
      static const std::vector<std::string> breaks{"cut 4",    "cut 15",     "cut 30",      "cut 90",
                                                   "stop 1",   "stop 8",     "stop 40",     "clock 72",
                                                   "clock -1", "clock 8760", "clock -8760", "other 1"};
      _hand.perform(breaks[_random() % breaks.size()]);
    }
    if (!_hand.perform(line)) continue;
    if (dice == 2 || dice == 3) _hand.perform(line);  // twice at once
    static constexpr float pauses[] = {0, .02f, .1f, .3f, .8f, .8f};
    _hand.wait(dice == 4 ? 60 : pauses[_random() % 6]);
    if (atLogin()) break;
  }
  _walker.settle();
  _walker.look();
  if (_hand.way.size() > 25 || atLogin()) _walker.goHome();
}
