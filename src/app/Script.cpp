/*
 * The constructor reads the whole file into a list of commands, and step tries the current one
 * through finished, which hands it to the method for its word. A command that answers false is
 * tried again on the next frame, and _waited, the time spent on it so far, decides when patience
 * ends. Parameters stay text until their command runs, so a malformed one shows only when the
 * script gets there. Once _failure is filled, step does nothing more and keeps answering failed.
 */
#include "src/app/Script.h"

#include <sstream>

#include "engine/core/Files.h"
#include "engine/core/Numbers.h"
#include "engine/scene/Typing.h"
#include "engine/ui/Widget.h"
#include "src/app/GlobalVar.h"
#include "src/app/util/OnStage.h"
#include "src/framework/BaseScene.h"

namespace {
constexpr double tapsEvery = .5, longestUntil = 120, longestTap = 5, longestExpect = 5;
constexpr int finger = 1000;

std::optional<double> number(std::string_view text) {
  double value = 0;
  // The whole text has to be a number: "2s" leaves a letter over and gives nothing.
  auto [end, error] = readNumber(text.data(), text.data() + text.size(), value);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}
/// "320,568"
std::optional<Vec2> point(std::string_view text) {
  // Only the first comma divides. In "1,2,3" the second part is "2,3", which is no number, so
  // there is no point.
  auto comma = text.find(',');
  if (comma == text.npos) return std::nullopt;
  auto x = number(text.substr(0, comma)), y = number(text.substr(comma + 1));
  return x && y ? std::optional(Vec2{float(*x), float(*y)}) : std::nullopt;
}

std::string described(const Node& node) {
  std::string path = node.name.empty() ? className(typeid(node)) : node.name;
  // The nearest layer above the node gives the beginning of the name. Without one the node's own
  // name has to do.
  for (auto* at = node.parent(); at; at = at->parent()) {
    if (dynamic_cast<const BasicLayer*>(at)) return className(typeid(*at)) + "/.../" + path;
  }
  return path;
}
/// What the widget shows as text, itself or as a button's caption.
std::optional<std::string> textOf(const Node& node) {
  if (auto* text = dynamic_cast<const Text*>(&node)) return text->text();
  if (auto* edit = dynamic_cast<const Edit*>(&node)) return edit->text();
  if (auto* label = dynamic_cast<const Label*>(&node)) return label->text();
  // Depth first, so the first child that shows a text wins. An empty text counts too: an optional
  // that holds "" ends the search.
  for (auto& child : node.children())
    if (auto text = textOf(*child)) return text;
  return std::nullopt;
}
}  // namespace

Script::Script(const std::filesystem::path& file, Save save) : _save(std::move(save)) {
  auto text = readFile(file);
  if (!text) {
    _failure = "cannot read " + file.string();
    return;
  }
  std::istringstream in(*text);
  std::string line;
  // Blank lines and comments are counted though they are not kept, so the number in a failure is
  // the line in the file.
  for (int number = 1; std::getline(in, line); number++) {
    // A file with Windows line ends would otherwise leave the '\r' on the last parameter, and
    // "2\r" is no number.
    if (line.ends_with('\r')) line.pop_back();
    auto [command, rest] = word(line);
    if (!command.empty() && command[0] != '#') _lines.push_back({number, command, rest});
  }
}

Script::Word Script::word(const std::string& text) {
  auto from = text.find_first_not_of(' ');
  if (from == text.npos) return {};
  bool quoted = text[from] == '"';
  // For `"Red hat" 5` the closing quote is at 8, the word is the 7 letters from 1, and the rest,
  // "5", begins at 10. Adding `quoted` steps over the quotes. Without a closing quote the word
  // runs to the end of the text and the rest is empty. Blanks at the end stay in the rest.
  auto to = std::min(text.find(quoted ? '"' : ' ', from + quoted), text.size());
  auto next = text.find_first_not_of(' ', to + quoted);
  return {text.substr(from + quoted, to - from - quoted), next == text.npos ? "" : text.substr(next)};
}

// Call it only while _at stands on a line. The commands ignore what it returns: step sees the
// failure by _failure.
Script::State Script::fail(const std::string& why) {
  _failure =
      "line " + std::to_string(_lines[_at].number) + ": " + _lines[_at].command + " " + _lines[_at].rest + ": " + why;
  return failed;
}

/// One command a frame: the next one sees what this one has done.
Script::State Script::step(float seconds) {
  if (!_failure.empty()) return failed;
  if (_at == _lines.size()) return done;
  _waited += seconds;
  if (_skipsStory) GlobalVar->checkTutorialFlag = GlobalVar->checkGuideFlag = true;  // also after a restart
  if (finished(_lines[_at])) {
    _at++;
    // The clock starts anew for each line, and what was waited too long is dropped: at .4 seconds
    // a frame, "wait 1" ends at 1.2, and the next line begins at 0.
    _waited = _nextTap = 0;
  }
  return !_failure.empty() ? failed : _at == _lines.size() ? done : running;
}

bool Script::finished(const Line& line) {
  auto& [lineNumber, command, rest] = line;
  if (command == "wait") {
    auto seconds = number(rest);
    if (!seconds) fail("how many seconds?");
    return seconds && _waited >= *seconds;
  }
  if (command == "until") {
    auto [what, where] = word(rest);
    // Looked at before the time limit, so that what comes in the last moment still counts.
    if (reached(what)) return true;
    if (_waited > longestUntil) fail("it never came");
    // _nextTap is 0 at first, so the first tap comes at once and the others at least half a second
    // apart. Without a point it only waits.
    if (auto at = point(where); at && _waited >= _nextTap) {
      _nextTap = _waited + tapsEvery;
      director->tap(*at);
    }
    return false;
  }
  if (command == "tap") return tap(rest);
  if (command == "drag") return drag(rest);
  if (command == "wheel") return wheel(rest);
  if (command == "type") return type(rest);
  if (command == "expect") return expect(rest);
  // The assignment is also the answer, true. The flags are set from the next frame on, as step
  // looks at _skipsStory before it runs a command.
  if (command == "skip") return _skipsStory = true;
  if (command == "shot") {
    if (!_save(rest)) fail("the picture could not be written");
    return _failure.empty();
  }
  fail("no such command");
  return false;
}

// A name is that of the scene or its class, a path to a widget if it has a slash, or else the
// class of a shown screen. A widget that is there but not seen has not been reached.
bool Script::reached(const std::string& name) const {
  auto* scene = dynamic_cast<BaseScene*>(director->scene());
  if (!scene) return false;
  if (scene->name == name || className(typeid(*scene)) == name) return true;
  if (name.find('/') != name.npos) {
    auto* widget = utils::onStage(name);
    return widget && widget->seen();
  }
  return std::ranges::any_of(scene->screens.shown(), [&](auto* screen) { return className(typeid(*screen)) == name; });
}

bool Script::tap(const std::string& target) {
  // A point is tapped whatever lies there. A widget has to be seen, on the stage and uncovered
  // first.
  if (auto at = point(target)) {
    director->tap(*at);
    return true;
  }
  auto* widget = utils::onStage(target);
  std::string why = "it is not there";
  if (widget) {
    Vec2 middle = widget->toWorld(widget->size * .5f);
    if (!widget->seen()) why = "it is hidden";
    else if (!design.contains(middle)) why = "its middle lies outside the stage";
    else if (director->deaf()) why = "touches are closed";
    else if (!utils::isWithinReach(*widget)) why = described(*director->touched(middle)) + " lies above it";
    else {
      director->tap(middle);
      return true;
    }
  }
  // What is in the way may still go, so the tap is tried again each frame for five seconds. The
  // failure names what stood in the way last.
  if (_waited > longestTap) fail(why);
  return false;
}

bool Script::drag(const std::string& rest) {
  auto [first, more] = word(rest);
  auto [second, last] = word(more);
  auto from = point(first), to = point(second);
  auto seconds = number(last);
  if (!from || !to || !seconds) {
    fail("drag x,y x,y SECONDS");
    return false;
  }
  // The finger goes down once, on the first frame of the command. The later calls find _dragStart
  // set and only move it, under the same id, so that it stays one touch.
  if (!_dragStart) {
    _dragStart = _waited;
    director->touchBegan(finger, *from);
  }
  double passed = _waited - *_dragStart;
  // After .5 of 2 seconds `mix` gets .25. With 0 seconds nothing is divided: the finger goes down,
  // to its end and up in one call.
  director->touchMoved({{finger, passed < *seconds ? mix(*from, *to, float(passed / *seconds)) : *to}});
  if (passed < *seconds) return false;
  director->touchEnded(finger, *to);
  // Otherwise the next drag would take its finger for one already down.
  _dragStart.reset();
  return true;
}

bool Script::wheel(const std::string& rest) {
  auto [where, last] = word(rest);
  auto at = point(where);
  auto notches = number(last);
  if (at && notches) director->wheel(*at, float(*notches));
  else fail("wheel x,y NOTCHES");
  return at && notches;
}

bool Script::type(const std::string& text) {
  if (!director->typing) {
    if (_waited > longestTap) fail("nobody is written into");
    return false;
  }
  director->typing->typed(text);
  return true;
}

bool Script::expect(const std::string& rest) {
  auto [path, text] = word(rest);
  auto* widget = utils::onStage(path);
  auto shown = widget ? textOf(*widget) : std::nullopt;
  // No text is not the same as an empty one: with nothing behind the path, this holds only for a
  // widget that shows "".
  if (shown == text) return true;
  if (_waited > longestExpect)
    fail(!widget ? "it is not there" : !shown ? "it shows no text" : "it shows \"" + *shown + "\"");
  return false;
}
