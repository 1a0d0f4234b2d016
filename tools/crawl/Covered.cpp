#include "tools/crawl/Covered.h"

#include <cmath>

#include "tools/crawl/Reading.h"

using Says = std::map<std::string, Said>;

/// Goes there, has it covered, does there what one comes for, and comes back. What the screen says then, or nothing.
static std::optional<Says> afterACover(Walker& walker, const Notebook::Uncovered& was) {
  if (!walker.follow(was.way) || nameOf(front()) != was.name) return {};
  auto* screen = front();
  if (!walker.hand.perform(was.cover)) return {};
  walker.settle();
  auto cover = nameOf(front());
  if (cover != was.name)
    for (auto& change : std::vector(walker.notebook.changes[cover]))
      if (walker.goBack(cover)) walker.follow(change);
  if (!walker.goBack(was.name) || front() != screen) return {};
  walker.hand.wait(8);  // what flies in is counted when it has arrived
  return says(front());
}

static std::optional<Says> anew(Walker& walker, const Notebook::Uncovered& was) {
  if (walker.over || !walker.follow(was.way) || nameOf(front()) != was.name) return {};
  return says(front());
}

/// What grows with the time.
static bool isNear(const std::string& a, const std::string& b) {
  double x = std::atof(a.c_str()), y = std::atof(b.c_str());
  return x != 0 && std::abs(x - y) <= std::abs(x) * .03;
}

/// A line for each text that is another one, though it is the same each time that the screen is opened.
static std::string differing(const Says& covered, Says first, const Says& second) {
  static const std::regex alive("/Panel_(talk|log)/|^ResMapLayer/#");  // people talk and join, and fleets fly
  auto known = [&](const std::string& text) {
    return std::ranges::any_of(second, [&](auto& line) { return line.second.text == text; });
  };
  std::string differs;
  for (auto& [path, now] : second) {
    auto old = covered.find(path);
    if (old == covered.end() || first[path] != now || std::regex_search(path, alive)) continue;
    auto& [text, look] = old->second;
    if (text != now.text && text != "now" && !known(text) && !isNear(text, now.text))
      differs += "\n  - `" + path + "`: \"" + text + "\", opened anew \"" + now.text + "\"";
    else if (text == now.text && look != now.look)
      differs += "\n  - `" + path + "`: \"" + text + "\" in " + look + ", opened anew in " + now.look;
  }
  return differs;
}

void compare(Walker& walker, const Notebook::Uncovered& was) {
  walker.notebook.tried(was.key);
  walker.compares = true;
  auto covered = afterACover(walker, was);
  auto way = walker.hand.way;
  walker.goHome();
  auto first = covered ? anew(walker, was) : std::nullopt;
  if (first) walker.goHome();
  auto second = first ? anew(walker, was) : std::nullopt;
  if (auto differs = second ? differing(*covered, *first, *second) : ""; !differs.empty())
    walker.report({"4 stale",
                   was.key.substr(0, was.key.find(" of ")),
                   "After another screen has covered it, " + was.name + " shows" + differs +
                       "\n  - the way before:" + listed(way),
                   {}});
  walker.goHome();
  walker.compares = false;
}
