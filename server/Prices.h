#pragma once
#include "server/Player.h"

namespace server {

/// Prices in credits, as the client shows them.
namespace prices {

int64_t time(int64_t seconds);                                        // to skip so much of a countdown
int64_t atOnce(const Player&, double seconds, const Amounts& costs);  // the time, and what is missing
int64_t material(int item, int64_t count);                            // upgrade materials are cheaper by the dozen
int64_t item(int item);                                               // one of it; 0 when it is not for sale

/// Takes what it costs to have something at once: credits, and of the resources what is there.
Refusal payAtOnce(Player&, double seconds, const Amounts& costs, int64_t moreCredits = 0);

}  // namespace prices

}  // namespace server
