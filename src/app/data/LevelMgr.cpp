#include "src/app/data/LevelMgr.h"

#include "src/app/data/GlobalMgr.h"
#include "src/app/data/GuideManager.h"

void LevelMgr::judgeGuide() {
  constexpr int firstLevel = 110101;
  auto& player = store()._playerData;
  int& guide = player.stBasic.nGuideID2;
  if (!guideManager->GuideOver() && guide == guideConfig::mainCityStartArray && player.stDun.nCurDunID > firstLevel)
    guide++;
}
