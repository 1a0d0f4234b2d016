#pragma once
#include "src/app/layers/Screens.h"

namespace utils {
/// Offers what the bag has to speed that countdown up.
void createAccerateView(SpeedUp kind, int countdown);
}  // namespace utils
