#pragma once
#include "common/Strength.h"
#include "gen/protocol/player.h"
#include "gen/tables/resData_res.h"

/// What fleets carry, and how long they take to gather it.
namespace fleets {

/// The row for a type of resource, credits included.
const tables::resData_resRow* goods(int resource);
int weightOf(int resource);                                 // of one
int levelFor(int resource);                                 // of the base, from which on it can be had
int64_t cargo(const Ships&);                                // in units of weight
int64_t cargo(const Ships&, const PlayerBasicInfo& owner);  // with what he has learned

struct Gathering {
  int amount = 0;
  int64_t seconds = 0;
};
int64_t gatheringTime(int amount, const PlayerBasicInfo& owner, int resource);  // seconds
/// At a point where so much is left.
Gathering gathering(const Ships&, const PlayerBasicInfo& owner, int resource, int64_t left);

}  // namespace fleets
