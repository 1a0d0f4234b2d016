#pragma once
#include "gen/Texts.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"

namespace utils {

/// Every spend of premium currency passes here: `action` runs when the balance covers the price, else the store is
/// offered. The server takes the money.
inline void costDiamond(int price, const Callback<>& action) {
  if (price <= player().nRMB) return action();
  createView<CommonConfirmView>(texts::notEnoughGold(), [] { pushLayer<EarnCreditLayer>(); });
}

}  // namespace utils
