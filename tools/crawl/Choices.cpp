#include "tools/crawl/Choices.h"

#include <regex>

/// The screens that are open, and the thing on the foremost: of many rows the first three stand for all.
static std::string keyOf(const std::string& context, const std::string& path) {
  static const std::regex many("#(\\d{2,}|[4-9])");
  return context + " " + std::regex_replace(path, many, "#3");
}

/// What is offered for a thing on a map is something else for another kind of thing.
static std::string offeredFor(const Hand& hand, const std::string& path) {
  static const std::regex digits("\\d+");
  auto& tapped = hand.last.path;
  bool offered =
      !hand.way.empty() && hand.way.back() == "tap " + tapped && !hand.usual.contains(place(path)) && hand.last.onMap;
  return offered ? " of " + std::regex_replace(tapped.substr(tapped.find('/') + 1), digits, "") : "";
}

/// The line that drags a list; empty when there is nothing to drag.
static std::string dragged(const Item& item) {
  auto& list = dynamic_cast<Scroll&>(*item.node);
  Rect seen = common(common(item.box, item.clip), design);
  if (!list.draggable || seen.width < 50 || seen.height < 50) return "";
  Vec2 room = list.inner().size - list.size, c = seen.centre();
  if (room.x < 10 && room.y < 10) return "";
  Vec2 way = room.y >= 10 ? Vec2{0, seen.height * .4f} : Vec2{seen.width * .4f, 0};
  Vec2 from = room.y >= 10 ? c - way : c + way, to = room.y >= 10 ? c + way : c - way;
  char line[100];
  std::snprintf(line, sizeof line, "drag %.0f,%.0f %.0f,%.0f 0.4", from.x, from.y, to.x, to.y);
  return line;
}

std::map<std::string, std::string> choices(const Hand& hand, bool far) {
  std::map<std::string, std::string> all;
  auto* screen = front();
  if (!screen) return all;
  std::string context;
  for (auto* shown : screens()) context += nameOf(shown) + ">";
  auto stage = Stage::now();
  auto isFar = [&](auto& item) { return item.onMap && !inSky(item.path) && !design.contains(middle(item)); };
  for (auto& item : stage.touchables) {
    if (item.screen != screen || (!reachable(item) && !(far && isFar(item)))) continue;
    auto thing = item.onMap ? offeredFor(hand, item.path) : "";
    if (thing.empty() && item.path.find("/ring/") != item.path.npos) continue;  // nobody knows what has opened it
    all.try_emplace(keyOf(context, item.path) + thing, "tap " + item.path);
  }
  for (int i = 0; i < 12 && nameOf(screen) == "ResMapLayer"; i++)  // what lies there has no name of its own
    all.emplace(context + " " + std::to_string(i),
                "tap " + std::to_string(125 + 130 * (i % 4)) + "," + std::to_string(400 + 130 * (i / 4)));
  for (auto& item : stage.lists)
    if (auto line = item.screen == screen ? dragged(item) : ""; !line.empty())
      for (auto* times : {"", " again"}) all.try_emplace(keyOf(context, item.path) + " drag" + times, line);
  return all;
}
