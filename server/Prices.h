#pragma once
#include "server/Player.h"

namespace server {

/// Prices in credits, as the client shows them.
namespace prices {

int64_t time(int64_t seconds);  // to skip so much of a countdown
/// To have something at once: the time, and what is missing of `costs`, which may be fractions.
int64_t atOnce(const Player&, double seconds, const std::array<double, 4>& costs);
int64_t material(int item, int64_t count);  // upgrade materials are cheaper by the dozen
int64_t item(int item);                     // one of it; 0 when it is not for sale

}  // namespace prices

}  // namespace server
