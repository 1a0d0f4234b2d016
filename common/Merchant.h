#pragma once
#include "gen/ProtocolConst.h"

/// The number of the merchant's offer of the day; the others are 1 to SMShopMAXNUM.
constexpr int specialOffer = SMShopMAXNUM + 1;
