#pragma once
#include "engine/ui/Widget.h"

/// Pictures that stand for players and alliances, by their number.
namespace utils {
void loadPlayerIcon(Image& head, int portrait);
void loadPlayerPortrait(Image&, int portrait);  // the whole figure
void doUnionIcon(Image&, int badge);
}  // namespace utils
