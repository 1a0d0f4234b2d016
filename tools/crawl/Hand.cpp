/*
 * Turns one line of a script into touches, server events or disturbances, and runs the game frame
 * by frame while they take effect. perform() splits off the first word and hands the rest to the
 * matching method; a tap on a path goes through reach(), which may drag a map first. Two records
 * grow meanwhile: `way` gets lines that perform() understands, while `_script` gets the exact
 * points and waits, with other things as # remarks. `last` keeps what the latest tap on a path
 * found, and settle() goes by it. `goHome` must be set before a "home" line comes.
 */
#include "tools/crawl/Hand.h"

#include <unistd.h>

#include <sstream>

#include "src/app/data/LevelMgr.h"
#include "tools/crawl/Heard.h"
#include "tools/crawl/players.h"
#include "tools/crawl/Reading.h"

/// Whoever hangs is ended, and reported by the parent.
static void watch() { alarm(120); }

Hand::Hand(Game& game, const std::filesystem::path& script, unsigned seed)
    : _game(game), _script(script), _seed(seed) {}

/// `exact`: what repeats it to the point, where `line` is for a person.
void Hand::note(const std::string& line, const std::string& exact) {
  way.push_back(line);
  remark(exact.empty() ? line : exact);
  watch();
}

void Hand::moveFinger(Vec2 from, Vec2 to, float seconds) {
  _script << "drag " << from.x << "," << from.y << " " << to.x << "," << to.y << " " << seconds << std::endl;
  watch();
  director->touchBegan(1, from);
  // With 0 seconds the first pass goes straight to `to`, so nothing is divided by zero. The last
  // move is always exactly `to`, whatever the sum of the sixtieths has come to.
  for (float passed = 0;; passed += 1 / 60.f) {
    director->touchMoved({{1, passed < seconds ? mix(from, to, passed / seconds) : to}});
    if (passed >= seconds) break;
    _game.frame();
  }
  director->touchEnded(1, to);
  _game.frame();
}

/// Frame by frame as the client does it when it plays the script.
void Hand::wait(float seconds) {
  _script << "wait " << seconds << std::endl;
  for (int frames = int(std::lround(seconds * 60)); frames > 0; frames--) _game.frame();
}

float Hand::settle() {
  wait(last.onMap ? 1.5f : .7f);  // a map may move first
  // A server held back by `slow` may keep touches closed for some 9 seconds, which are not
  // counted: 10 seconds of deafness then give 1, otherwise 10. The result can thus be negative.
  float closed = _game.slow ? -9 : 0;
  for (; director->deaf() && closed < 20; closed += .25f) wait(.25f);
  return closed;
}

bool Hand::perform(const std::string& line) {
  std::istringstream in(line);
  std::string command, what;
  in >> command >> std::ws;
  std::getline(in, what);
  if (std::ranges::count(events, command)) return happens(command, what);
  if (_game.breaks.contains(command)) return breaks(command, std::atoi(what.c_str()));
  if (command == "home") return goHome();
  if (command == "battle") return fight();
  // With nothing open to type into, the line passes as done but leaves no trace in `way`, the
  // script or `acts`.
  if (command == "type" && !director->typing) return true;
  float x, y;
  bool isPoint = command == "tap" && std::sscanf(what.c_str(), "%f,%f", &x, &y) == 2;
  bool done = isPoint             ? tapAt(line, {x, y})
              : command == "drag" ? drag(line, what)
              : command == "type" ? type(what)
                                  : tap(command, what);
  acts += done;
  return done;
}

bool Hand::happens(const std::string& event, const std::string& thenTap) {
  note(thenTap.empty() ? event : event + " " + thenTap, "# " + event);
  // The five events happen on the server while the line is cut for 25 seconds. The wait of 40
  // outlasts that, so the client has some 15 seconds to catch up.
  if (event == "missed") {
    _game.cut(25);
    for (auto* each : {"letter", "restocked", "done", "promoted", "poorer"}) happen(each, _game.server->world);
    wait(40);
  } else event == "slept" ? _game.sleep() : happen(event, _game.server->world);
  wait(.5f);
  return thenTap.empty() || perform("tap " + thenTap);
}

/// Goes on meanwhile.
bool Hand::breaks(const std::string& how, int much) {
  auto line = how + " " + std::to_string(much);
  note(line, "# " + line);
  _game.breaks.at(how)(much);
  return true;
}

bool Hand::fight() {
  note("battle", "# battle");
  levelMgr->openDun(levelMgr->_curDunID, {{90000001, 10}});
  wait(1.5f);
  return nameOf(director->scene()) == "BattleScene";
}

bool Hand::drag(const std::string& line, const std::string& what) {
  float x, y, x2, y2, seconds;
  if (std::sscanf(what.c_str(), "%f,%f %f,%f %f", &x, &y, &x2, &y2, &seconds) != 5) return false;
  // Not by note(): moveFinger() writes the drag to the script itself, and it would stand there
  // twice.
  way.push_back(line);
  moveFinger({x, y}, {x2, y2}, seconds);
  return true;
}

bool Hand::type(const std::string& text) {
  note("type " + text);
  // Needs an open field; both callers look at `typing` first.
  director->typing->typed(text);
  _game.frame();
  return true;
}

bool Hand::tapAt(const std::string& line, Vec2 at) {
  note(line);
  director->tap(at);
  _game.frame();
  return true;
}

/// What lies there, where a finger reaches it: a map is moved first.
std::optional<Item> Hand::reach(const std::string& path) {
  constexpr Rect middleOfStage{80, 280, 480, 600};
  auto found = touchable(path);
  for (int i = 0; i < 15 && found && found->onMap && !inSky(path) && !middleOfStage.contains(middle(*found)); i++) {
    // The finger moves as the target should, at most 280 across and 300 down or up. A target at
    // 900,700 is 580 too far right and 100 too low, so the finger goes from 320,600 to 40,500, and
    // the next round looks for it anew.
    Vec2 from{320, 600}, way = from - middle(*found);
    moveFinger(from, from + Vec2{std::clamp(way.x, -280.f, 280.f), std::clamp(way.y, -300.f, 300.f)}, .3f);
    wait(1.2f);  // a tap while it glides would only stop it
    found = touchable(path);
  }
  return found && reachable(*found) ? found : std::nullopt;
}

/// `how`: tap, twice while the answer is on its way, again after a moment, with a late answer or a refusal.
bool Hand::tap(const std::string& how, const std::string& path) {
  bool isTwice = how == "twice", isAgain = how == "again", isLate = how == "late";
  if (how != "tap" && how != "refused" && !isTwice && !isAgain && !isLate) return false;
  auto found = reach(path);
  if (!found) return false;
  // Filled before the finger comes down, as the tap may change the screen. `between` stays that of
  // an earlier tap until a double one sets it.
  last = {.path = path,
          .on = nameOf(front()),
          .between = last.between,
          .said = found->screen ? numbers(*found->screen) : std::set<int64_t>(),  // a battle has none
          .onMap = found->onMap,
          .offered = found->onMap && !usual.contains(place(path))};
  // Whole numbers, so that the script, which gets them as integers, repeats the very same point.
  Vec2 at{float(int(middle(*found).x)), float(int(middle(*found).y))};
  auto exact = "# " + path + "\ntap " + std::to_string(int(at.x)) + "," + std::to_string(int(at.y));
  note(how + " " + path, exact);
  _game.slow |= isLate || (isTwice && _seed % 2);  // the answer is still on its way
  Heard::refuses = how == "refused";
  director->tap(at);
  _game.frame();
  if (Heard::refuses) wait(1), Heard::refuses = false;
  if (isTwice || isAgain) {
    // For "again" the seed picks .2 to .5 seconds: 10 % 7 is 3, which makes .35.
    wait(isTwice ? .15f : .2f + .05f * float(_seed % 7));
    last.between = nameOf(front());
    // Lifted only now: the second tap comes before the next frame, in which the server can answer
    // the first.
    _game.slow = false;
    remark(exact);
    director->tap(at);
    _game.frame();
  } else if (how == "tap" && director->typing) type("Rigel 77");
  return true;
}
