/*
 * Gathers from the stage's current texts what one screen shows, as wording with its look or as
 * bare numbers.
 */
#include "tools/crawl/Reading.h"

#include <regex>

static std::string lookOf(const Node& node) {
  Color c = node.color;
  if (auto* text = dynamic_cast<const Text*>(&node)) c = text->style().color;
  if (auto* label = dynamic_cast<const Label*>(&node)) c = label->style().color;
  char look[30];
  std::snprintf(look, sizeof look, "#%02x%02x%02x", c.r, c.g, c.b);
  // Grey is inherited: a text counts as greyed when any widget above it is.
  for (auto* n = &node; n; n = n->parent())
    if (auto* widget = dynamic_cast<const Widget*>(n); widget && widget->grey) return std::string(look) + " grey";
  return look;
}

std::map<std::string, Said> says(const Node* screen) {
  std::map<std::string, Said> all;
  // More than 5 units of height must remain within the clip and the design; a line scrolled almost
  // out of view is left out.
  for (auto& text : Stage::now().texts)
    if (text.screen == screen && common(text.box, common(text.clip, design)).height > 5)
      all[text.path] = {masked(text.text, false), lookOf(*text.node)};
  return all;
}

std::set<int64_t> numbers(const BasicLayer& screen) {
  static const std::regex number("\\d[\\d,]*");
  std::set<int64_t> all;
  for (auto& text : Stage::now().texts)
    for (std::sregex_iterator at(text.text.begin(), text.text.end(), number), end; text.screen == &screen && at != end;
         ++at) {
      // Commas only group digits here: "12,500" is 12500, while "3/10" gives 3 and 10.
      auto digits = at->str();
      std::erase(digits, ',');
      all.insert(std::atoll(digits.c_str()));
    }
  return all;
}
