#include "src/app/util/SpeedUps.h"

#include "gen/Texts.h"
#include "src/app/config/paramsConfig.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/Services.h"
#include "src/app/util/ScreenStack.h"

void utils::createAccerateView(SpeedUp kind, int countdown) {
  auto types = paramsConfig::accerateType(kind);
  bool any = std::ranges::any_of(types, [](int type) { return !itemMgr->getItemListBytype(type).empty(); });
  if (any) createView<AccerateView>(kind, countdown);
  else createView<MessageBoxView>(texts::noCDItem());
}
