#pragma once
#include "engine/core/Core.h"

namespace utils {

/// Every spend of premium currency passes here: `action` runs when the balance covers the price, else the store is
/// offered. The server takes the money.
void costDiamond(int price, const Callback<>& action);

}  // namespace utils
