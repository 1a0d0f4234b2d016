#pragma once
#include "engine/ui/Widget.h"

struct BuildingSlot;

namespace utils {

/// Whole seconds that run down, ":03:", and beside them their hundredths, "42". Both end at "00", or where they are
/// when hidden.
void updateSendond(Text&, float seconds);
void updateMSendond(Text&, float seconds);

/// As the titles of full screens stand: "VEIL NEBULA".
std::string capitals(std::string);

/// What goes on in a building, and how long: "The Academy is researching. 03:05:19". Empty when nothing does.
std::string workText(const BuildingSlot&);

}  // namespace utils
