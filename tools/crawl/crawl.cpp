// Walks through the running client by itself and writes down what a person would stumble over. README.md tells how to
// run it.
#include <execinfo.h>
#include <fcntl.h>
#include <SDL_image.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <iostream>
#include <random>
#include <regex>
#include <set>
#include <sstream>

#include "gen/Protocol.h"
#include "server/Rules.h"
#include "src/app/data/LevelMgr.h"
#include "tools/crawl/Faults.h"
#include "tools/crawl/Game.h"
#include "tools/crawl/Stage.h"

namespace fs = std::filesystem;
void endow(const std::string& player, server::World&);  // players.cpp
extern const std::vector<std::string> events;           // on the server's side: there too
void happen(const std::string& event, server::World&);
std::pair<std::string, std::string> differences(const server::World&);  // differences.cpp

namespace {

const std::string home = "MainCityLayer";  // where every way begins and ends
bool atHome() { return nameOf(front()) == home; }

struct Options {
  fs::path out, accepted, lines;
  std::string player = "new";
  double seconds = 300;
  unsigned seed = 1;
};

// The crawler

class Crawler {
public:
  Crawler(const Options& options, int episode)
      : _options(options), _folder(options.out / options.player), _random(options.seed * 1000 + unsigned(episode)) {
    readProgress();
    std::ifstream accepted(options.accepted);
    for (std::string line; std::getline(accepted, line);)
      if (!line.empty() && line[0] != '#') _accepted.emplace_back(line);
    logSink = [this](bool warning, const std::string& line) { _log.push_back({warning, line}); };
    for (auto& [method, answer] : server::RuleBook::all().answers)
      answer = [this, answer, &type = *findRecord(uint16_t(method))](server::Player& player, const void* request) {
        server::PlayerState before = player;
        auto refusal = answer(player, request);
        _asked.push_back({type.name, recordToJson(type, request), refusal, !refusal && !(before == player),
                          before.data.stData.stBasic.nRMB - player.basic().nRMB});
        return refusal;
      };
    fs::remove_all(_folder / "data");
    if (fs::exists(_folder / "start")) fs::copy(_folder / "start", _folder / "data", fs::copy_options::recursive);
    _script.open(_folder / "script.txt");
    _game = std::make_unique<Game>(_folder / "data");
  }

  /// The player as each walk finds him.
  bool prepare() {
    if (!reachHome()) return false;
    wait(3);
    goHome();
    endow(_options.player, _game->server->world);
    wait(1);
    _game.reset();
    fs::rename(_folder / "data", _folder / "start");
    return true;
  }

  /// Only these lines, and what is wrong then.
  void follow(const fs::path& lines) {
    if (!reachHome()) return;
    wait(2);  // for what greets the player
    goHome();
    std::ifstream in(lines);
    for (std::string line; std::getline(in, line);) {
      line.erase(0, line.find_first_not_of(' '));
      if (line.empty() || line[0] == '#') continue;
      bool done = perform(line);
      settle();
      std::cout << (done ? "" : "can't ") << line << "\n";
      for (auto& asked : _asked)
        std::cout << "    " << asked.request << " " << asked.what
                  << (asked.refusal ? " refused: " + std::to_string(asked.refusal) : "")
                  << (asked.credits > 0 ? " for " + std::to_string(asked.credits) + " credits" : "") << "\n";
      if (line.starts_with("twice")) askedTwice(line);
      overcharged(line);
      look();
    }
    _game->save(_options.out / "end.png");
  }

  void walk(double until) {
    if (!reachHome()) return;
    SystemClock clock;
    bool impatient = _random() % 3 == 0 || _todo.empty();
    std::ranges::shuffle(_uncovered, _random);
    auto changes = std::ranges::partition(_uncovered, [](auto& was) { return !std::ranges::count(events, was.cover); });
    auto compareSome = [&](auto from, auto to) {
      for (int i = 0; i < 8 && from != to && clock.seconds() < until && !_over; i++)
        if (atHome() || goHome()) compare(*from++);
    };
    compareSome(_uncovered.begin(), changes.begin());
    for (_acts = 0; _acts < 250 && clock.seconds() < until && !_over;) {
      if (impatient) hurry();
      else if (!tryNew()) impatient = true;
    }
    compareSome(changes.begin(), changes.end());  // last: the player is another one then
    if (!_over) goHome();
  }

private:
  using Way = std::vector<std::string>;  // lines of a script, from home
  struct Todo {
    std::string key, line;
    Way way, full;  // the second when the first, shorter one does not lead there
    int failed = 0;
    bool anew() const { return !line.starts_with("tap") && !line.starts_with("drag"); }  // in another way
    std::string at() const { return anew() ? key.substr(0, key.rfind(' ')) : key; }
  };
  struct Opened {
    std::weak_ptr<const Owner> life;
    Way way;                // as short as it may be
    std::string cover, by;  // the line that opened the next one, and which that is
  };

  // Steps

  /// `exact`: what repeats it to the point, where `line` is for a person.
  void note(const std::string& line, const std::string& exact = {}) {
    _way.push_back(line);
    _script << (exact.empty() ? line : exact) << std::endl;
    watch();
  }
  /// Whoever hangs is ended, and reported by the parent.
  static void watch() { alarm(120); }
  void moveFinger(Vec2 from, Vec2 to, float seconds) {
    _script << "drag " << from.x << "," << from.y << " " << to.x << "," << to.y << " " << seconds << std::endl;
    watch();
    director->touchBegan(1, from);
    for (float passed = 0;; passed += 1 / 60.f) {
      director->touchMoved({{1, passed < seconds ? mix(from, to, passed / seconds) : to}});
      if (passed >= seconds) break;
      _game->frame();
    }
    director->touchEnded(1, to);
    _game->frame();
  }
  static std::optional<Item> find(const std::string& path) {
    auto touchables = Stage::now().touchables;
    std::ranges::reverse(touchables);  // of two equal dialogs the upper one
    auto found = std::ranges::find(touchables, path, &Item::path);
    return found == touchables.end() ? std::nullopt : std::optional(*found);
  }
  /// Frame by frame as the client does it when it plays the script.
  void wait(float seconds) {
    _script << "wait " << seconds << std::endl;
    for (int frames = int(std::lround(seconds * 60)); frames > 0; frames--) _game->frame();
  }
  /// The star map's menu, which closes when the map moves.
  static bool inSky(const std::string& path) { return path.find("/sky/") != path.npos; }
  /// A line of a client's script. False: it can't be done now.
  bool perform(const std::string& line) {
    std::istringstream in(line);
    std::string command, what;
    in >> command >> std::ws;
    std::getline(in, what);
    if (std::ranges::count(events, command)) {
      note(command, "# " + command);
      command == "slept" ? _game->sleep() : happen(command, _game->server->world);
      wait(.5f);
      return what.empty() || perform("tap " + what);
    }
    float x, y, x2, y2, seconds;
    if (command == "drag" && std::sscanf(what.c_str(), "%f,%f %f,%f %f", &x, &y, &x2, &y2, &seconds) == 5) {
      _way.push_back(line);
      moveFinger({x, y}, {x2, y2}, seconds);
    } else if (command == "tap" && std::sscanf(what.c_str(), "%f,%f", &x, &y) == 2) {
      note(line);
      director->tap({x, y});
      _game->frame();
    } else if (command == "home") {
      return goHome();
    } else if (command == "battle") {
      note(line, "# " + line);
      levelMgr->openDun(levelMgr->_curDunID, {{90000001, 10}});
      wait(1.5f);
      return nameOf(director->scene()) == "BattleScene";
    } else if (command == "tap" || command == "twice" || command == "again" || command == "late") {
      auto found = find(what);
      for (int i = 0;
           i < 15 && found && found->onMap && !inSky(what) && !Rect{80, 280, 480, 600}.contains(middle(*found)); i++) {
        Vec2 from{320, 600}, way = from - middle(*found);
        moveFinger(from, from + Vec2{std::clamp(way.x, -280.f, 280.f), std::clamp(way.y, -300.f, 300.f)}, .3f);
        wait(.5f);
        found = find(what);
      }
      if (!found || !reachable(*found)) return false;
      Vec2 at = middle(*found);
      _tapped = what;
      _offered = found->onMap && !_usual.contains(place(what));
      _onMap = found->onMap;
      _said = found->screen ? numbers(*found->screen) : decltype(_said)();  // a battle has none
      auto exact = "# " + what + "\ntap " + std::to_string(int(at.x)) + "," + std::to_string(int(at.y));
      at = {float(int(at.x)), float(int(at.y))};
      note(line, exact);
      _game->slow |= command == "twice" || command == "late";  // the answer is still on its way
      director->tap(at);
      _game->frame();
      if (command == "twice" || command == "again") {
        wait(command == "twice" ? .15f : .2f + .05f * float(_options.seed % 7));
        _between = nameOf(front());
        _game->slow = false;
        _script << exact << std::endl;
        director->tap(at);
        _game->frame();
      } else if (command == "tap" && director->typing) {
        note("type Rigel 77");
        director->typing->typed("Rigel 77");
        _game->frame();
      }
    } else if (command == "type" && director->typing) {
      note(line);
      director->typing->typed(what);
      _game->frame();
    } else {
      return command == "type";
    }
    _acts++;
    return true;
  }
  /// Until what the tap has begun is over.
  void settle() {
    wait(_onMap ? 1.5f : .7f);  // a map may move first
    float closed = _game->slow ? -9 : 0;
    for (; director->deaf() && closed < 20; closed += .25f) wait(.25f);
    if (closed > 5)
      report({"2 touches closed",
              nameOf(front()) + " " + general(_tapped),
              "Touches stay closed for " + std::to_string(int(closed)) + " s after `" + _tapped + "`",
              {}});
  }

  // Ways

  bool reachHome() {
    auto there = [] { return std::ranges::any_of(screens(), [](auto* screen) { return nameOf(screen) == home; }); };
    for (int i = 0; i < 120 * 60 && !there(); i++) _game->frame();
    _script << "until " << home << std::endl;
    wait(2);
    look();
    if (atHome()) arrived();  // else something greets the player, and wants to be tried too
    return there();
  }
  static int leads(const Item& item) {  // how much it looks like the way out; 0: not at all
    static const std::regex out("back|close|return|exit|cancel|quit|leave", std::regex::icase),
        on("ok|confirm|sure|get|claim|receive|skip|next|now", std::regex::icase);
    auto name = item.path.substr(item.path.rfind('/') + 1);
    if (item.path.starts_with("ResMapLayer/#")) return 0;  // calls a fleet back
    return std::regex_search(name, out) ? 2 : std::regex_search(name, on) ? 1 : 0;
  }
  /// Back, cross, beside the dialog, whatever is there.
  bool goBack(const std::string& to) {
    int tries = 0;
    BasicLayer* before = nullptr;
    for (int i = 0; i <= 20; i++) {
      if (nameOf(front()) == to) {
        wait(.5f);
        if (nameOf(front()) == to) return true;
      }
      auto* screen = front();
      if (std::exchange(before, screen) != screen) tries = 0;
      auto stage = Stage::now();
      std::vector<std::pair<int, std::string>> ways;
      for (auto& item : stage.touchables)
        if (item.screen == screen && reachable(item)) ways.push_back({leads(item), "tap " + item.path});
      for (int x : {20, 320})
        for (int y : {40, 1120})
          ways.push_back({x == 20 ? 1 : 0, "tap " + std::to_string(x) + "," + std::to_string(y)});
      std::ranges::stable_sort(ways, std::greater(), [](auto& way) { return way.first; });
      perform(ways[size_t(tries++) % ways.size()].second);
      settle();
      look();
      if (nameOf(director->scene()) == "LoginScene") _over = true;
      for (int wait = 0; wait < 120 && nameOf(director->scene()) == "LoginScene"; wait++) this->wait(.5f);
    }
    return false;
  }
  bool goHome() {
    size_t tail = _way.size();
    if (!goBack(home)) {
      _way.resize(std::min(_way.size(), tail));
      report({"2 dead end",
              nameOf(front()),
              "Nothing leads back to the base from " + nameOf(front()) + " in 20 taps",
              {}});
      _over = true;
      return false;
    }
    if (auto [first, all] = differences(_game->server->world); !all.empty() && !_game->slow)
      report({"2 other than the server",
              masked(first, true),
              "Back at the base, the client and the server hold another player:" + all,
              {}});
    arrived();
    return true;
  }
  void arrived() {
    _hurries = false;
    _script << "# home" << std::endl;
    _way.clear();
    _opened.clear();
    _opened[front()] = {front()->life(), {}};
    if (_usual.empty())
      for (auto& item : Stage::now().touchables)
        if (item.node->seen()) _usual.insert(place(item.path));
  }
  bool follow(const Way& way) {
    for (auto& line : way) {
      if (!perform(line)) return false;
      settle();
    }
    return true;
  }

  // What has not been tried yet, where we are or else nearest to home

  bool tryNew() {
    auto now = here();
    auto next = [&] { return std::ranges::find_if(_todo, [&](auto& todo) { return now.contains(todo.key); }); };
    if (next() == _todo.end()) {
      if (!goHome() || _over) return true;
      now = here();
    }
    Todo todo;
    if (next() != _todo.end()) todo = *next();
    else {
      if (_todo.empty()) return false;
      todo =
          *std::ranges::min_element(_todo, {}, [](auto& todo) { return todo.way.size() + 100 * size_t(todo.failed); });
      bool there = follow(todo.failed ? todo.full : todo.way);
      look();  // plans more
      now = here();
      if (!there || !now.contains(todo.at())) {
        _progress << "failed\t" << todo.key << std::endl;
        if (++std::ranges::find(_todo, todo.key, &Todo::key)->failed == 2) forget(todo.key);
        return true;
      }
    }
    auto line = todo.anew() ? todo.line : now[todo.key];
    forget(todo.key);
    auto button = find(line.substr(line.find(' ') + 1));
    auto* pressed = line.starts_with("tap") && button ? dynamic_cast<Button*>(button->node) : nullptr;
    auto picture = pressed && !pressed->grey ? _game->paint() : std::vector<uint32_t>();
    auto* screen = front();
    auto before = screens();
    auto rows = line.starts_with("tap") && button ? rowsLike(*button) : std::vector<Item>();
    _asked.clear();
    if (!perform(line)) return true;
    if (line.starts_with("late")) return goElsewhere(line), true;
    settle();
    overcharged(line);
    auto anew = [&](const std::string& how) {
      if (!rows.empty()) plan({todo.key + " " + how, how + line.substr(3), todo.way, todo.full});
    };
    if (!_asked.empty()) anew("late");
    if (std::ranges::any_of(_asked, [](auto& asked) { return asked.credits > 0; }))
      for (auto* event : {"poorer", "done", "restocked"}) anew(event);
    bool opens =
        !rows.empty() && leads(*button) < 2 && front() && !front()->popFlag && !std::ranges::count(before, front());
    auto row = opens ? rowUnder(rows, button->path) : "";
    auto once = led();
    if (line.starts_with("twice")) askedTwice(line);
    else if (std::ranges::any_of(_asked, &Asked::changed)) {
      plan({todo.key + " twice", "twice" + line.substr(3), todo.way, todo.full});
      auto way = todo.way;
      way.push_back(line);
      _progress << "change";
      for (auto& step : way) _progress << "\t" << step;
      _progress << std::endl;
      noteChange(way);
    }
    if (!picture.empty() && screen == front() && _asked.empty() && _log.empty() && _game->paint() == picture)
      report({"7 no effect",
              general(button->path),
              "Nothing is to be seen after a tap on `" + button->path + "`",
              {button->box}});
    look();
    if (opens)
      tapAgain(todo.failed ? todo.full : todo.way, row, row == button->path ? std::optional(once) : std::nullopt);
    return true;
  }
  /// The rows of its list, or itself.
  static std::vector<Item> rowsLike(const Item& button) {
    auto all = Stage::now().touchables;
    std::erase_if(all, [&](auto& item) { return general(item.path) != general(button.path) || !reachable(item); });
    return all;
  }
  /// One that lay where what has opened has a button, or else that one.
  static std::string rowUnder(const std::vector<Item>& rows, const std::string& otherwise) {
    for (auto& row : rows)
      if (auto* hit = dynamic_cast<Button*>(director->touched(middle(row))); hit && !hit->grey && liesOn(hit, *front()))
        return row.path;
    return otherwise;
  }
  struct Led {
    std::string to;
    std::set<std::string> asked;
  };  // what a tap has led to
  Led led() const {
    Led all{nameOf(front()), {}};
    for (auto& asked : _asked) all.asked.insert(asked.request);
    return all;
  }
  /// Whatever opens something is tapped twice at one place: the second tap should do nothing.
  void tapAgain(const Way& way, const std::string& path, std::optional<Led> once) {
    std::string below;
    auto then = [&](const std::string& tap) -> std::optional<Led> {
      if (!goHome() || !follow(way)) return {};
      _hurries = true;
      below = nameOf(front());
      _asked.clear();
      if (!perform(tap + path)) return {};
      settle();
      return led();
    };
    if (!once) once = then("tap ");
    auto again = once ? then("again ") : once;
    if (!again) return;
    bool opened = _between == once->to, opensLater = _between == below && again->to != below;
    if (!opened && !opensLater) return;  // the first tap has met something else this time
    std::string did;
    for (auto& request : again->asked)
      if (!once->asked.contains(request)) did += ", sends " + request;
    if (again->to != once->to) did += again->to == below ? ", closes it" : ", leads to " + again->to;
    if (!did.empty())
      report({"3 second tap",
              once->to + did,
              "`" + path + "` opens " + once->to + ". The second tap of a double tap" + did.substr(1),
              {}});
    look();
  }
  /// The answer comes when he is somewhere else: there it should open nothing and hold nobody.
  void goElsewhere(const std::string& line) {
    wait(.3f);
    _hurries = true;
    auto way = _way;
    way.push_back("home");
    auto dice = _random() % 4;
    if (!goHome()) return;
    bool there = true, fights = dice > 0 && perform("battle");
    if (dice == 0 && !_ways.empty()) {
      auto& [name, wayThere] = *std::next(_ways.begin(), long(_random() % _ways.size()));
      there = follow(wayThere) && nameOf(front()) == name;  // or that one waits for an answer, too
    }
    _way.insert(_way.begin(), way.begin(), way.end());
    bool late = std::exchange(_game->slow, false) && there;
    auto* screen = front();
    auto* scene = director->scene();
    auto where = fights ? "BattleScene" : nameOf(screen);
    wait(3);
    if (late && front() != screen && director->scene() == scene)
      report({"3 late screen",
              nameOf(front()) + " " + where,
              "The answer to `" + line + "` comes late, and " + nameOf(front()) + " opens over " + where,
              {}});
    goHome();
  }
  /// All that can be read there.
  static std::set<int64_t> numbers(const BasicLayer& screen) {
    static const std::regex number("\\d[\\d,]*");
    std::set<int64_t> all;
    for (auto& text : Stage::now().texts)
      for (std::sregex_iterator at(text.text.begin(), text.text.end(), number), end;
           text.screen == &screen && at != end; ++at) {
        auto digits = at->str();
        std::erase(digits, ',');
        all.insert(std::atoll(digits.c_str()));
      }
    return all;
  }
  void noteChange(Way way) {
    for (; !way.empty(); way.erase(way.begin())) {
      auto& all = _changes[way[0].substr(0, way[0].find('/')).substr(way[0].find(' ') + 1)];
      if (all.size() < 3 && std::ranges::find(all, way) == all.end()) all.push_back(way);
    }
  }
  void plan(Todo todo) {
    if (_tried.contains(todo.key)) return;
    if (auto known = std::ranges::find(_todo, todo.key, &Todo::key); known != _todo.end()) {
      if (todo.way.size() < known->way.size()) known->way = todo.way;
      return;
    }
    _progress << "todo\t" << todo.key << "\t" << todo.line;
    for (auto& step : todo.way) _progress << "\t" << step;
    _progress << "\t";
    for (auto& step : todo.full) _progress << "\t" << step;
    _progress << std::endl;
    _todo.push_back(std::move(todo));
  }
  void askedTwice(const std::string& line) {
    std::set<std::string> done;
    for (auto& asked : _asked)
      if (asked.changed && !done.insert(asked.request + asked.what).second)
        report({"3 done twice",
                asked.request + " " + general(_tapped),
                "A double tap sends " + asked.request + " " + asked.what + " twice, and both count: `" + line + "`",
                {}});
  }
  void overcharged(const std::string& line) {
    for (auto& asked : _asked)
      if (!line.starts_with("twice") && asked.credits > 0 && !_said.contains(asked.credits))
        report({"3 price",
                asked.request + " " + general(_tapped),
                "`" + line + "` takes " + std::to_string(asked.credits) + " credits, which nothing said before",
                {}});
  }
  void forget(std::string key) {
    _tried.insert(key);
    _progress << "tried\t" << key << std::endl;
    std::erase_if(_todo, [&](auto& todo) { return todo.key == key; });
  }
  /// What can be done with the foremost screen: a key for each thing, and the line of the script that does it.
  std::map<std::string, std::string> here(bool far = true) {
    std::map<std::string, std::string> all;
    auto* screen = front();
    if (!screen) return all;
    std::string context;
    for (auto* shown : screens()) context += nameOf(shown) + ">";
    auto key = [&](const std::string& path) {  // of many rows the first three stand for all
      static const std::regex many("#(\\d{2,}|[4-9])");
      return context + " " + std::regex_replace(path, many, "#3");
    };
    static const std::regex digits("\\d+");
    auto onMap =
        [&](const std::string& path) {  // what is offered for a thing there is something else for another kind of thing
          bool offered = !_way.empty() && _way.back() == "tap " + _tapped && !_usual.contains(place(path)) && _onMap;
          return key(path) +
                 (offered ? " of " + std::regex_replace(_tapped.substr(_tapped.find('/') + 1), digits, "") : "");
        };
    auto stage = Stage::now();
    for (auto& item : stage.touchables)
      if (item.screen == screen &&
          (reachable(item) || (far && item.onMap && !inSky(item.path) && !design.contains(middle(item)))))
        all.try_emplace(item.onMap ? onMap(item.path) : key(item.path), "tap " + item.path);
    for (int i = 0; i < 12 && nameOf(screen) == "ResMapLayer"; i++)  // what lies there has no name of its own
      all.emplace(context + " " + std::to_string(i),
                  "tap " + std::to_string(125 + 130 * (i % 4)) + "," + std::to_string(400 + 130 * (i / 4)));
    for (auto& item : stage.lists) {
      auto& list = dynamic_cast<Scroll&>(*item.node);
      Rect seen = common(common(item.box, item.clip), design);
      if (item.screen != screen || !list.draggable || seen.width < 50 || seen.height < 50) continue;
      Vec2 room = list.inner().size - list.size, c = seen.centre();
      if (room.x < 10 && room.y < 10) continue;
      Vec2 way = room.y >= 10 ? Vec2{0, seen.height * .4f} : Vec2{seen.width * .4f, 0};
      Vec2 from = room.y >= 10 ? c - way : c + way, to = room.y >= 10 ? c + way : c - way;
      char line[100];
      std::snprintf(line, sizeof line, "drag %.0f,%.0f %.0f,%.0f 0.4", from.x, from.y, to.x, to.y);
      for (auto* times : {"", " again"}) all.try_emplace(key(item.path) + " drag" + times, line);
    }
    return all;
  }

  // Somebody who does not wait

  void hurry() {
    _hurries = true;  // the ways that it finds can't be gone again
    for (int i = 0, acts = 4 + int(_random() % 10); i < acts; i++) {
      std::vector<std::string> can;
      for (auto& [key, line] : here(false)) can.push_back(line);
      auto dice = _random() % 20;
      auto anywhere = [&] { return std::to_string(_random() % 640) + "," + std::to_string(_random() % 1136); };
      std::string line = can.empty() || dice == 0 ? "tap " + anywhere()
                         : dice == 1              ? "drag " + anywhere() + " " + anywhere() + " 0.3"
                                                  : can[_random() % can.size()];
      if (!perform(line)) continue;
      if (dice == 2 || dice == 3) perform(line);  // twice at once
      static constexpr float pauses[] = {0, .02f, .1f, .3f, .8f, .8f};
      wait(dice == 4 ? 60 : pauses[_random() % 6]);
      if (nameOf(director->scene()) == "LoginScene") break;
    }
    settle();
    look();
    if (_way.size() > 25 || nameOf(director->scene()) == "LoginScene") goHome();
  }

  // Covered, uncovered, and opened anew

  struct Said {
    std::string text, look;  // look: its colour, and whether it is greyed
    bool operator==(const Said&) const = default;
  };
  using Says = std::map<std::string, Said>;
  static std::string place(const std::string& path) { return path.substr(0, path.rfind('/', path.rfind('/') - 1)); }
  Says says(const Node* screen) {
    Says all;
    for (auto& text : Stage::now().texts)
      if (text.screen == screen && common(text.box, common(text.clip, design)).height > 5)
        all[text.path] = {masked(text.text, false), lookOf(*text.node)};
    return all;
  }
  static std::string lookOf(const Node& node) {
    Color c = node.color;
    if (auto* text = dynamic_cast<const Text*>(&node)) c = text->style().color;
    if (auto* label = dynamic_cast<const Label*>(&node)) c = label->style().color;
    char look[30];
    std::snprintf(look, sizeof look, "#%02x%02x%02x", c.r, c.g, c.b);
    for (auto* n = &node; n; n = n->parent())
      if (auto* widget = dynamic_cast<const Widget*>(n); widget && widget->grey) return std::string(look) + " grey";
    return look;
  }
  struct Uncovered {
    std::string key, name;
    Way way;
    std::string cover;
  };
  /// A screen is seen again after another one: it should say what it says when it is opened anew.
  void uncovered(const BasicLayer* screen) {
    if (auto opened = _opened.find(screen); opened != _opened.end())
      compareLater(nameOf(screen), opened->second.way, opened->second.by, opened->second.cover);
  }
  /// In one of the next walks, as the player was at first.
  void compareLater(const std::string& name, const Way& way, const std::string& by, const std::string& cover) {
    if (name == home || way.empty() || by.empty() || _comparing) return;
    Uncovered now{"again " + name + " after " + by, name, way, cover};
    if (way.size() > 1 && _usual.contains(place(way[0].substr(4))))
      now.key += " of " + way[0].substr(way[0].find('/') + 1);  // a building's
    if (!_tried.insert(now.key).second) return;
    _covers[name][by] = cover;
    _progress << "again\t" << now.key << "\t" << name << "\t" << cover << "\t" << by;
    for (auto& line : way) _progress << "\t" << line;
    _progress << std::endl;
  }
  void compare(const Uncovered& was) {
    auto& key = was.key;
    _progress << "tried\t" << key << std::endl;
    _comparing = true;
    Says said, now[2];
    Way all;
    bool there = follow(was.way) && nameOf(front()) == was.name;
    auto* screen = front();
    there = there && perform(was.cover);
    if (there) {
      settle();
      auto cover = nameOf(front());
      if (cover != was.name)
        for (auto& change : _changes[cover])  // what one comes there for
          if (goBack(cover)) follow(change);
      there = goBack(was.name) && front() == screen;
      wait(8);  // what flies in is counted when it has arrived
      said = says(front());
      all = _way;
    }
    goHome();
    for (int i = 0; i < 2 && there && !_over; i++) {
      there = follow(was.way) && nameOf(front()) == was.name;
      now[i] = says(front());
      if (i == 0) goHome();
    }
    if (there && !_over) {
      std::string differs;
      auto known = [&](const std::string& text) {
        return std::ranges::any_of(now[1], [&](auto& line) { return line.second.text == text; });
      };
      auto near = [](const std::string& a, const std::string& b) {  // what grows with the time
        double x = std::atof(a.c_str()), y = std::atof(b.c_str());
        return x != 0 && std::abs(x - y) <= std::abs(x) * .03;
      };
      static const std::regex alive("/Panel_talk/|^ResMapLayer/#");  // people talk, and fleets fly
      for (auto& [path, anew] : now[1]) {
        auto old = said.find(path);
        if (old == said.end() || now[0][path] != anew || std::regex_search(path, alive)) continue;
        auto& [text, look] = old->second;
        if (text != anew.text && text != "now" && !known(text) && !near(text, anew.text))
          differs += "\n  - `" + path + "`: \"" + text + "\", opened anew \"" + anew.text + "\"";
        else if (text == anew.text && look != anew.look)
          differs += "\n  - `" + path + "`: \"" + text + "\" in " + look + ", opened anew in " + anew.look;
      }
      if (!differs.empty())
        report({"4 stale",
                key.substr(0, key.find(" of ")),
                "After another screen has covered it, " + was.name + " shows" + differs +
                    "\n  - the way before:" + listed(all),
                {}});
    }
    goHome();
    _comparing = false;
  }

  // What is wrong here

  void look() {
    auto* screen = front();
    for (auto& [warning, line] : std::exchange(_log, {})) {
      static const std::regex later("nobody answers"), art("^(pictures|armatures|particles|sound): ");
      if (std::regex_search(line, art))
        report({"5 missing art", line, "Something is not there to be seen or heard: " + line, {}});
      else if (warning) report({"3 warning", masked(line, true), "The log warns: " + line, {}});
      else if (std::regex_search(line, later)) _progress << "later\t" << line << std::endl;
    }
    for (auto& [request, what, refusal, changed, credits] : std::exchange(_asked, {}))
      if (refusal)
        report(
            {"3 refused",
             request + " " + std::to_string(refusal) + " " + general(_tapped),
             request + " " + what + " was refused with error " + std::to_string(refusal) + " after `" + _tapped + "`",
             {}});
    if (!screen) return;
    std::erase_if(_opened, [](auto& opened) { return opened.second.life.expired(); });
    auto* before = std::exchange(_last, screen);
    bool same = before == screen;
    auto last = _way.empty() ? Way() : Way(_way.end() - (_offered && _way.size() > 1 ? 2 : 1), _way.end());
    if (!_opened.contains(screen)) {
      if (!_way.empty()) _opened[before].cover = _way.back(), _opened[before].by = nameOf(screen);
      auto way = _opened[before].way;
      way.insert(way.end(), last.begin(), last.end());
      _opened[screen] = {screen->life(), way};
      for (auto& event : events)
        if (!_hurries) compareLater(nameOf(screen), way, event, event);
      for (auto& [by, cover] : _covers[nameOf(screen)])  // what covers it for one building does so for all
        if (!_hurries && _changes.contains(by)) compareLater(nameOf(screen), way, by, cover);
    } else if (!same) atHome() ? arrived() : uncovered(screen);
    if (_screens.insert(nameOf(screen)).second) {
      _progress << "screen\t" << nameOf(screen);
      for (auto& line : _opened[screen].way) _progress << "\t" << line;
      _progress << std::endl;
      _game->save(_folder / "screens" / (nameOf(screen) + ".png"));
    }
    auto way = _opened[screen].way;
    if (same && !_way.empty()) way.push_back(_way.back());
    if (!_hurries)
      for (auto& [key, line] : here()) plan({key, line, way, _way});
    std::string said;
    for (auto& [path, what] : says(screen)) said += general(path) + what.text + "\n";
    for (char& c : said)
      if (std::isdigit(uint8_t(c))) c = '0';  // other numbers of the same length look the same
    if (_seen.insert(std::hash<std::string>()(said)).second) judge(screen);
  }

  void judge(BasicLayer* screen) {
    auto first = faultsOf(screen, *_game);
    int waited = 0;
    if (first.empty()) return;
    auto toast = [] { return dynamic_cast<BaseScene*>(director->scene())->screens.top() != front(); };
    do wait(.5f);
    while (toast() && ++waited < 12);
    auto now = faultsOf(screen, *_game);  // what only passes by is none
    for (auto& fault : first)
      if (std::ranges::find(now, fault.id, &Finding::id) != now.end()) report(fault);
  }

  static std::string listed(const Way& way) {
    std::string lines = way.size() > 40 ? "\n\n      …" : "\n";
    for (size_t i = way.size() > 40 ? way.size() - 40 : 0; i < way.size(); i++) lines += "\n      " + way[i];
    return lines + "\n";
  }
  void report(const Finding& finding) {
    auto id = finding.kind + " " + finding.id;
    if (std::ranges::any_of(_accepted, [&](auto& accepted) { return std::regex_search(id, accepted); })) return;
    std::set<std::string> known;  // the other players' crawlers find the same
    std::ifstream in(_options.out / "known");
    for (std::string line; std::getline(in, line);) known.insert(line);
    std::ranges::replace(id, '\n', ' ');
    if (known.contains(id)) return;
    std::ofstream(_options.out / "known", std::ios::app) << id << "\n";
    char number[20];
    std::snprintf(number, sizeof number, "%03d", int(known.size()) + 1);
    auto name = finding.kind + " " + number + " " + _options.player;
    std::ranges::replace(name, ' ', '-');
    _game->save(_options.out / (name + ".png"), finding.marked);
    fs::copy_file(_folder / "script.txt", _options.out / (name + ".txt"), fs::copy_options::overwrite_existing);
    std::ofstream to(_options.out / (name + ".md"));
    to << "## " << name << "\n"
       << finding.what << "\n\n  - accept with: `" << finding.kind << " " << finding.id << "`\n";
    if (auto* screen = front(); _opened.contains(screen))
      to << "  - " << nameOf(screen) << " opens so:" << listed(_opened[screen].way) << "\n";
    to << "  - since the base:" << listed(_way);
    to << "\n\n";
    std::cout << _options.player << ": " << finding.kind << ": " << finding.what << std::endl;
  }

  void readProgress() {
    std::ifstream in(_folder / "progress");
    for (std::string line; std::getline(in, line);) {
      std::vector<std::string> part;
      std::istringstream pieces(line);
      for (std::string piece; std::getline(pieces, piece, '\t');) part.push_back(piece);
      if (part.size() < 2) continue;
      if (part[0] == "tried") _tried.insert(line.substr(6));
      if (part[0] == "again" && part.size() > 5) {
        _uncovered.push_back({part[1], part[2], {part.begin() + 5, part.end()}, part[3]});
        _covers[part[2]][part[4]] = part[3];
      }
      if (part[0] == "change") noteChange({part.begin() + 1, part.end()});
      if (part[0] == "failed")
        for (auto& todo : _todo) todo.failed += todo.key == part[1];
      if (part[0] == "screen") _screens.insert(part[1]), _ways[part[1]] = {part.begin() + 2, part.end()};
      if (part[0] == "todo" && part.size() > 2) {
        auto middle = std::find(part.begin() + 3, part.end(), "");
        _todo.push_back(
            {part[1], part[2], {part.begin() + 3, middle}, {middle == part.end() ? middle : middle + 1, part.end()}});
      }
    }
    std::erase_if(_todo, [&](auto& todo) { return _tried.contains(todo.key); });
    std::erase_if(_uncovered, [&](auto& was) { return _tried.contains(was.key); });
    for (auto& was : _uncovered) _tried.insert(was.key);
    in.close();
    _progress.open(_folder / "progress", std::ios::app);
  }

  const Options& _options;
  const fs::path _folder;
  std::mt19937 _random;
  std::unique_ptr<Game> _game;
  std::ofstream _script, _progress;
  std::vector<std::regex> _accepted;
  std::vector<std::pair<bool, std::string>> _log;
  struct Asked {
    std::string request, what;
    int refusal;
    bool changed;
    int credits;
  };  // of the server; changed: the player's state; credits: what it took
  std::vector<Asked> _asked;
  int _acts = 0;
  bool _hurries = false, _over = false, _comparing = false;
  std::string _tapped, _between;                     // last; the screen between its two taps
  std::set<int64_t> _said;                           // numbers that could be read then
  bool _onMap = false, _offered = false;             // whether that lies on a map, and came with the tap before
  std::map<std::string, std::vector<Way>> _changes;  // by screen: what has changed the player's state from there
  std::set<std::string> _usual;                      // where there was something to touch when the walk began
  Way _way;                                          // since home
  std::map<const Node*, Opened> _opened;             // the screens that are there
  const Node* _last = nullptr;                       // the foremost one at the last look
  std::vector<Uncovered> _uncovered;                 // still to be compared
  std::map<std::string, std::map<std::string, std::string>>
      _covers;  // by screen: those that opened over it, and the line that did it
  std::set<std::string> _tried, _screens;
  std::map<std::string, Way> _ways;  // to these, as far as earlier walks have found them
  std::set<size_t> _seen;
  std::vector<Todo> _todo;
};

// Each walk is a process of its own: a crash ends only that one

std::string crashFile;
[[maybe_unused]] void crashed(int signal) {
  if (int file = open(crashFile.c_str(), O_CREAT | O_WRONLY | O_TRUNC, 0644); file >= 0) {
    void* calls[40];
    backtrace_symbols_fd(calls, backtrace(calls, 40), file);
  }
  std::signal(signal, SIG_DFL);
  raise(signal);
}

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
  std::cout.flush();
  _exit(0);
}

}  // namespace

int main(int count, char** args) {
  Options options;
  for (int i = 1; i + 1 < count; i += 2) {
    std::string name = args[i], value = args[i + 1];
    if (name == "--out") options.out = value;
    if (name == "--accepted") options.accepted = value;
    if (name == "--lines") options.lines = value;
    if (name == "--player") options.player = value;
    if (name == "--seconds") options.seconds = std::stod(value);
    if (name == "--seed") options.seed = unsigned(std::stoul(value));
  }
  auto folder = options.out / options.player;
  fs::create_directories(folder / "screens");
  crashFile = folder / "crash";
  SystemClock clock;
  double end = clock.seconds() + options.seconds;
  if (!fs::exists(folder / "start") && inChild([&] { Crawler(options, 0).prepare(); }) != 0)
    return std::cerr << "no start as " << options.player << "\n", 1;
  if (!options.lines.empty()) return inChild([&] { Crawler(options, 0).follow(options.lines); });
  for (int episode = 1; clock.seconds() < end; episode++) {
    int status = inChild([&] { Crawler(options, episode).walk(end); });
    if (status == 0) continue;
    auto name = "1-crash-" + options.player + "-" + std::to_string(episode);
    fs::copy_file(folder / "script.txt", options.out / (name + ".txt"), fs::copy_options::overwrite_existing);
    std::ofstream to(options.out / (name + ".md"));
    to << "## " << name << "\nThe client ended with "
       << (WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "an error") << "\n\n```\n"
       << std::ifstream(crashFile).rdbuf() << "```\n\n";
    std::cout << options.player << ": the client crashed or hung" << std::endl;
  }
}
