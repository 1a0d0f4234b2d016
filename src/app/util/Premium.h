#pragma once
#include "engine/core/Core.h"

namespace utils {

/// Every spend of premium currency passes here: `action` runs when the balance covers the price, else the store is
/// offered. The server takes the money. The second tap of a double tap spends nothing: what the first one has brought
/// would go again, and often the price is another one by then. Nothing is spent either while an order is under way that
/// may change the price.
void costDiamond(int price, const Callback<>& action);
/// Orders the end of a countdown for what is left of it, which is free in its last minutes. False when nobody was
/// asked.
bool finishCountdown(int id);

}  // namespace utils
