#include "src/app/util/Premium.h"

#include "gen/Texts.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Navigation.h"

void utils::costDiamond(int price, const Callback<>& action) {
  if (price <= player().nRMB) return action();
  createView<CommonConfirmView>(texts::notEnoughGold(), [] { pushLayer<EarnCreditLayer>(); });
}
