/*
 * Works out when the shots of a Turn leave and land, from the turn alone. landsAt builds on
 * leavesAt, and seconds on the last hit's landing. A turn with hits must have its skill.
 */
#include "common/battle/Timing.h"

#include <algorithm>
#include <cmath>

namespace battle {

static bool isLaser(const Turn& turn) {
  return actor_bull_path(turn.skill->BulletPath) == actor_bull_path::lineWithLaser;
}

float leavesAt(const Turn& turn, size_t hit) {
  if (isLaser(turn)) return shotAt;  // at all of them at once
  int target = 0;
  // Shots at one stack leave together: slots 1, 1, 4 with a Param2 of 200 leave at .22, .22 and
  // .42.
  for (size_t i = 1; i <= hit; i++) target += turn.hits[i].slot != turn.hits[i - 1].slot;
  return shotAt + float(target) * float(turn.skill->Param2) / 1000;
}

float landsAt(const Turn& turn, size_t hit) {
  auto& skill = *turn.skill;
  float leaves = leavesAt(turn, hit);
  if (isLaser(turn)) {  // milliseconds
    int shot = 0;       // of those at the same stack
    for (size_t i = hit; i > 0 && turn.hits[i].slot == turn.hits[i - 1].slot; i--) shot++;
    // Param 300, Param2 900 and three shots land 300, 500 and 700 milliseconds after leaving.
    float step = float(skill.Param2 - skill.Param) / float(std::max(1, skill.BulletCnt));
    return leaves + (float(skill.Param) + step * float(shot)) / 1000;
  }
  auto from = home(turn.side, turn.slot), to = home(other(turn.side), turn.hits[hit].slot);
  // Param is milliseconds for 1000 units of way: 500 units at 800 take .4 seconds.
  return leaves + std::hypot(to.x - from.x, to.y - from.y) * float(skill.Param) / 1'000'000;
}

float seconds(const Turn& turn) {
  constexpr float pause = 1, look = .4f;  // after the movement; after the last hit
  float longest = attackSeconds + pause;
  if (!turn.hits.empty()) longest = std::max(longest, landsAt(turn, turn.hits.size() - 1) + look);
  return longest;
}

}  // namespace battle
