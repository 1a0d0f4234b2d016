#pragma once
#include "common/Prices.h"
#include "server/Player.h"

namespace server {

int64_t priceAtOnce(const Player&, double seconds, const Amounts& costs);  // the time, and what is missing
int64_t priceOf(int item);                                                 // one of it; 0 when it is not for sale

/// Takes what it costs to have something at once: credits, and of the resources what is there.
Refusal payAtOnce(Player&, double seconds, const Amounts& costs, int64_t moreCredits = 0);

/// Of a resource, what no depot protects: below 0 when it holds all.
int64_t unprotected(const Player&, int resource);
/// What a raid or the fleet takes. For a moment nobody buys what is missing then: he may have agreed to the price
/// before.
void takeUnasked(Player&, const Amounts&);

/// One of an item: of his own, or else bought. With a price for what that does, if it is another.
Refusal takeOrBuy(Player&, int item);
Refusal takeOrPay(Player&, int item, int64_t credits);

}  // namespace server
