#pragma once
#include <span>

#include "engine/ui/Widget.h"
#include "src/app/config/ringMenu.h"

namespace utils {

/// What each level of something brings, in an Include of Node/levels.xml. The first of `rows` holds the headings;
/// `now`: the level that the player has.
void showLevels(Widget& table, std::span<const uiConfig::Column>, const std::vector<std::vector<std::string>>& rows,
                int now);
constexpr float levelStep = 43;  // from one row to the next
std::string cellText(uiConfig::Display, int value);

}  // namespace utils
