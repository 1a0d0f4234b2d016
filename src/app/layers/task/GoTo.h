#pragma once
#include "common/QuestPlaces.h"
// GO leads to where quests and missions are done. For a quest that is `taskMgr->getRecommndTaskPos`.

void explainWay(const quests::Place&);  // to a building: another one comes first, or this one is busy

/// From the missions' screen, which makes room.
void goToMission(int mission);
/// What to do instead, when one can't be led there. Empty for most.
std::string wayOnFoot(int mission);
