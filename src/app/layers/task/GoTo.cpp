/*
 * Leads the player from a quest or a mission to the place where it is done. Quests go by the
 * ground they are played on: for one in the base the caller gets a place back, while for the
 * others, and for research at an idle building, the next screen is pushed here and the result is
 * empty. Missions go by the kind of deed, which wayTo() turns into a way that both wayOnFoot() and
 * goToMission() follow. handOver and soughtOnMap carry the target to the screens that come next.
 */
#include "src/app/layers/task/GoTo.h"

#include "common/Deeds.h"
#include "common/QuestPlaces.h"
#include "common/Quests.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/task_task.h"
#include "gen/Texts.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/HandOver.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/battle/Screens.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/modules/map/Sought.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/SpeedUps.h"
#include "src/app/util/Toast.h"

/// The building that a quest names; 0 when it names none.
static int placeNamed(const tables::task_taskRow& quest) {
  constexpr int firstShip = 101;  // below, X is the building that makes them
  auto& base = buildMgr();
  switch (quest.Type) {
    case quests::Upgrade: return buildings::highest(base, quest.X);
    case quests::Build: return base.getNewBuildingPosByType(quest.X);
    case quests::Produce: return buildings::highest(base, quest.X < firstShip ? quest.X : buildings::makerOf(quest.X));
    case quests::UpgradeSecond: return base.getBuildingSecondMaxLevelPos(quest.X);
    default: return 0;
  }
}

/// There, or where one goes on with a quest that names none.
static std::optional<quests::Place> placeFor(const tables::task_taskRow& quest) {
  auto next = quests::placeInBase(buildMgr(), quest.Type, quest.X);
  int named = placeNamed(quest);
  if (!named) return next;
  int type = buildMgr().levelAt(named) ? quest.Type : quests::Build;  // what does not stand yet has no buttons
  // If the next step lies at another building, waitsFor names it and explainWay() can point there;
  // 0 stands for none.
  return quests::Place{named, type, false, next && next->position != named ? next->position : 0};
}

// The chapter goes under the level, so that closing the level leads back to its chapter.
static void openLevel(int level) {
  utils::pushLayer<ChapterSelectLayer>(LevelMgr::chapterOf(level));
  utils::pushLayer<LevelSelectLayer>(LevelMgr::chapterOf(level), level);
}

std::optional<quests::Place> TaskMgr::getRecommndTaskPos(int quest, bool closeFirst) const {
  auto* row = tables::task_task.find(quest);
  auto ground = row ? quests::groundOf(row->Type) : quests::Ground::none;
  if (ground == quests::Ground::none) return {};
  if (ground == quests::Ground::base) {
    auto place = placeFor(*row);
    // Just research at an idle building goes on from here; while the building works, the caller
    // gets the place and can explain the wait.
    if (!place || place->type != quests::Research || buildMgr().work(*buildMgr().slot(place->position))) return place;
    if (closeFirst) utils::popLayer();
    // Whole hundreds count: an X of 1203 gives 12.
    return utils::pushLayer<ResearchUnitLayer>(row->X / 100), std::nullopt;  // the group of that technology
  }
  if (ground == quests::Ground::campaign) {
    // Before the push, or popLayer() would take away the new screen instead of the caller's.
    if (closeFirst) utils::popLayer();
    return openLevel(row->X), std::nullopt;
  }

  if (closeFirst) utils::popLayer();
  // An old target must not steer the map; a new one is set just for Hunt and Gather, and if
  // canChuZheng() holds.
  soughtOnMap.reset();
  if (ownFleets().canChuZheng()) {
    if (row->Type == quests::Hunt) soughtOnMap = {.aliens = row->X};
    if (row->Type == quests::Gather) soughtOnMap = {.resource = buildings::resourceOf(row->X)};
  }
  utils::pushLayer<LoadingLayer>(MapEntry{});
  return {};
}

void explainWay(const quests::Place& place) {
  auto* slot = buildMgr().slot(place.position);
  if (!slot || !slot->typeData) return;
  // One that grows is on its way, unless something else is wanted of it.
  bool wantsGrowth =
      place.type == quests::Upgrade || place.type == quests::UpgradeSecond || place.type == quests::Build;
  bool grows = slot->netData.nState == BUILIDSTATE_UPING && wantsGrowth;
  // An upgrade under way that the player came for needs no message, so it counts as no work, and
  // the building that comes first is looked at instead.
  auto work = grows ? "" : utils::workText(*slot);
  if (!work.empty()) utils::toast(utils::isSpeedUpWorthIt(*slot) ? texts::buildingHasOtherWork(work) : work);
  else if (auto* first = place.comesFirst ? slot : buildMgr().slot(place.waitsFor); first && first->typeData)
    utils::toast(texts::firstThisBuilding(first->typeData->building_name));
}

namespace {
enum class Way { none, help, building, secondBuilding, alliance, map, bag };
}

static Way wayTo(const tables::dailymission_dailymissionRow& mission) {
  // Matters for Traded and Reinforced alone; Donated leads to the alliance either way.
  bool allied = playerDataMgr->isHaveUnion();
  switch (Deed(mission.DailyTaskType)) {
    case Deed::HelpedAlly: return Way::help;
    case Deed::MetCargoShip:
    case Deed::Wished:
    case Deed::BoughtFromMerchant:
    case Deed::SignedIn: return Way::none;
    case Deed::Donated: return Way::alliance;
    case Deed::Traded:
    case Deed::Reinforced: return allied ? Way::alliance : Way::none;
    case Deed::Gathered:
    case Deed::BeatAliens: return Way::map;
    case Deed::UsedResources: return Way::bag;
    case Deed::BoostedMine: return Way::secondBuilding;
    default: return Way::building;
  }
}

std::string wayOnFoot(int mission) {
  auto* row = tables::dailymission_dailymission.find(mission);
  // An unknown mission gets an empty text too, like one that the player can be led to.
  if (!row || wayTo(*row) != Way::none) return "";
  switch (Deed(row->DailyTaskType)) {
    case Deed::MetCargoShip: return texts::missionAtCargoShip();
    case Deed::Wished: return texts::missionAtPlatform();
    case Deed::BoughtFromMerchant: return texts::missionAtMerchant();
    case Deed::SignedIn: return texts::missionAtBar();
    // What is left here is Traded and Reinforced without an alliance; the other deeds have
    // returned above or have a case.
    default: return texts::missionWithAllies();
  }
}

void goToMission(int mission) {
  if (!wayOnFoot(mission).empty()) return;
  // The mission must have a row in the table.
  auto& row = *tables::dailymission_dailymission.find(mission);
  auto way = wayTo(row);
  if (way == Way::help) return utils::createView1<UnionCDList>();
  auto& buildings = buildMgr();
  auto* slot = buildings.highest(row.Unlock_needbuilding);
  if (way == Way::secondBuilding) {
    auto second = buildings.buildingMap.find(buildings.getBuildingSecondMaxLevelPos(row.Unlock_needbuilding));
    // Without a second building that has a level, the highest one stays the target.
    if (second != buildings.buildingMap.end() && second->second.netData.nLevel) slot = &second->second;
  }
  if (slot) handOver.mainCityBuildingPos = slot->npos;  // the base reads it as it comes back
  utils::popLayer();
  if (slot && (way == Way::building || way == Way::secondBuilding)) explainWay({.position = slot->npos});
  if (way == Way::map) {
    if (Deed(row.DailyTaskType) == Deed::Gathered) soughtOnMap = Sought{.resource = row.Param2};
    utils::pushLayer<LoadingLayer>(MapEntry{});
  }
  if (way == Way::bag) utils::createView1<PackageLayer>();
  if (way == Way::alliance) unionMgr->getMyUnion();
}
