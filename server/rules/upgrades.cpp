/*
 * Raises buildings by one level, either by a robot over time or at once for credits, and rents out
 * the second robot. Both ways ask nextLevel whether the place is ready, and both end in finish.
 * While work lasts, the building and its robot hold the id of the same Upgrade countdown, which is
 * how the robot is freed afterwards. The second robot also holds the id of its rent, and without a
 * running rent it can't be given work.
 */
#include "common/Costs.h"
#include "common/Deeds.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/player.h"
#include "gen/tables/building_data_building_order.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Prices.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace server {

static constexpr int mostRentDays = 365;

namespace {

/// The level that comes next at a place, when nothing but its price stands in the way.
Refusal nextLevel(Player& player, int pos, const BuildingRow*& next) {
  // The row is handed back through next, which is to be used only after Fine: the first refusal
  // leaves it unset.
  auto* building = player.building(pos);
  auto* place = tables::building_data_building_order.find(pos);
  if (!building || !place) return BadPosition;
  next = buildings::row(place->building_type, building->nLevel + 1);
  if (!next) return BadBuildingType;  // the highest already, or never built
  if (building->nState != BUILIDSTATE_NULL) return AtWork;
  return stands(player, buildingFor(*place, *next)) ? Fine : NeedsOtherLevel;
}

// Expects a building at the place, and its countdown to be stopped already or never started, since
// the id is simply cleared here.
void finish(Player& player, int pos) {
  auto& building = *player.building(pos);
  int type = player.typeAt(pos);
  // The order matters: old is looked up before the level rises, row after it.
  auto *old = buildings::row(type, building.nLevel), *row = buildings::row(type, ++building.nLevel);
  building.nState = BUILIDSTATE_NULL;
  building.nCDID = 0;
  // Without a row the level has still risen and the place is free, but there is no experience,
  // deed or message.
  if (!row) return;
  addExperience(player, row->building_exp);
  player.did(Deed::Upgraded, pos);
  auto& level = player.data.stData.stLevelup.vItem[LEVEUP_TYPE_LEVEL];
  // Comes after addExperience, so that the totals include what was just gained. The power is the
  // difference: from 120 to 150 it is 30, and without an old row the whole.
  player.say(SCOnBuildingLeveup{.nAddFP = row->building_power - (old ? old->building_power : 0),
                                .nAddExp = row->building_exp,
                                .nCurExp = level.nValue,
                                .nMaxExp = level.nMax,
                                .nLevel = level.nLevel});
}

/// A robot that is free for so long.
Refusal freeRobot(Player& player, int64_t seconds, BuildPos*& robot) {
  // The first robot needs no rent and is preferred, so that the second stays free for as long as
  // possible. An nFunCD of 0 means idle.
  robot = &player.basic().stBuildPos1;
  if (!robot->nFunCD) return Fine;
  robot = &player.basic().stBuildPos2;
  auto* rent = player.countdown(robot->nBaseCD);
  if (!rent || robot->nFunCD) return NoRobotFree;
  // The rent has to outlast the work: with 3600 seconds left, work of 3600 is refused and work of
  // 3599 accepted.
  return rent->end() - player.now() > seconds ? Fine : RobotLeavesEarlier;
}

}  // namespace

// A rent that still runs is prolonged, so no paid time is lost; otherwise a new one begins now.
Refusal rentRobot(Player& player, int64_t seconds) {
  auto& robot = player.basic().stBuildPos2;
  if (auto* rent = player.countdown(robot.nBaseCD)) return player.prolong(*rent, seconds);
  robot.nBaseCD = player.start(Robot, 0, seconds).id;
  return Fine;
}

static const Rules rules{
    begins("robot", [](Player& player) { rentRobot(player, parameter(FirstRobotSeconds)); }),
    comes([](Player& player) {  // the guided tour needs both robots: the second one's first time begins after it
      if (player.basic().nGuideID2 >= tourDone) return;
      auto* rent = player.countdown(player.basic().stBuildPos2.nBaseCD);
      int64_t left = rent ? rent->end() - player.now() : 0;
      // Fills the rent up to the full first time and no further: if that is 1000 seconds and 400
      // are left, 600 are added. Whoever has more left keeps it.
      if (int64_t missing = parameter(FirstRobotSeconds) - left; missing > 0) rentRobot(player, missing);
    }),

    answers([](Player& player, const CSBudLevelUpReq& request) {
      const BuildingRow* next;
      if (auto refusal = nextLevel(player, request.nPos, next)) return refusal;
      // The speed counts in thousandths and the result is rounded up: 100 seconds at a speed of
      // 1500 become 67.
      int64_t seconds = (int64_t(next->building_time) * 1000 + player.basic().nBldSpeed - 1) / player.basic().nBldSpeed;
      BuildPos* robot;
      // Asked before anything is paid, as the length of the work decides whether the second robot
      // will do.
      if (auto refusal = freeRobot(player, seconds, robot)) return refusal;
      if (auto refusal = player.pay(costsOf(*next))) return refusal;
      if (auto needed = materialOf(*next); needed.count > 0)
        if (auto refusal = player.takeItem(needed.id, needed.count)) return refusal;
      auto& building = *player.building(request.nPos);
      building.nState = BUILIDSTATE_UPING;
      // One id for both: the end of the countdown finds the robot by it.
      building.nCDID = robot->nFunCD = player.start(Upgrade, request.nPos, seconds).id;
      player.say(SCBudLevelUpResp{.nOK = 1});
      return Fine;
    }),
    ends(Upgrade,
         [](Player& player, const Countdown& work) {
           auto& basic = player.basic();
           for (auto* robot : {&basic.stBuildPos1, &basic.stBuildPos2})
             if (robot->nFunCD == work.id) robot->nFunCD = 0;
           player.stop(work.id);
           finish(player, work.pos);
         }),

    answers([](Player& player, const CSBldDirectLevelupReq& request) {
      const BuildingRow* next;
      if (auto refusal = nextLevel(player, request.nPos, next)) return refusal;
      auto needed = materialOf(*next);
      int owned = std::min(player.items(needed.id), needed.count);
      // Only what is missing is bought: of 10 needed with 4 owned, 6 are priced.
      int64_t materials = needed.count > owned ? prices::ofMaterial(needed.id, needed.count - owned) : 0;
      if (auto refusal =
              payAtOnce(player, next->building_time * 1000. / player.basic().nBldSpeed, costsOf(*next), materials))
        return refusal;
      // Taken after the payment has gone through. The count is never more than he has, so the
      // answer isn't asked for.
      if (owned > 0) player.takeItem(needed.id, owned);
      finish(player, request.nPos);
      player.say(SCBldDirectLevelupResp{.nOK = 1});
      return Fine;
    }),

    answers([](Player& player, const CSBuyBldPosReq& request) {
      if (request.nDay < parameter(RobotLeastDays) || request.nDay > mostRentDays) return BadDays;
      if (auto refusal = player.payCredits(int64_t(request.nDay) * parameter(RobotPrice))) return refusal;
      // Widened before multiplying, so that a year of seconds or a high price can't overflow on
      // the way.
      if (auto refusal = rentRobot(player, int64_t(request.nDay) * day)) return refusal;
      player.say(SCBuyBldPosResp{.nOk = 1});
      return Fine;
    }),
    ends(Robot,
         [](Player& player, const Countdown& rent) {
           // From here on freeRobot refuses this robot and rentRobot starts a new rent.
           player.basic().stBuildPos2.nBaseCD = 0;
           player.stop(rent.id);
         }),
};

}  // namespace server
