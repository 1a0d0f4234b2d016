#pragma once
#include "src/app/data/TaskMgr.h"
// The ways to where quests and missions are done. That to a quest is `taskMgr->getRecommndTaskPos`.

void explainWay(const TaskMgr::Place&);  // to a building: another one comes first, or this one is busy

/// From the missions' screen, which makes room.
void goToMission(int mission);
/// What to do instead, when one can't be led there. Empty for most.
std::string wayOnFoot(int mission);
