#include "common/battle/Timing.h"

#include <algorithm>
#include <cmath>

namespace battle {

float landsAt(const Turn& turn, size_t hit) {
  auto& skill = *turn.skill;
  size_t target = 0, shot = 0;  // which stack it is aimed at, and how many have hit that one before
  for (size_t i = 1; i <= hit; i++) {
    bool same = turn.hits[i].slot == turn.hits[i - 1].slot;
    shot = same ? shot + 1 : 0;
    target += !same;
  }
  if (actor_bull_path(skill.BulletPath) == actor_bull_path::lineWithLaser) {  // milliseconds, to all at once
    float step = float(skill.Param2 - skill.Param) / float(std::max(1, skill.BulletCnt));
    return shotAt + (float(skill.Param) + step * float(shot)) / 1000;
  }
  auto from = home(turn.side, turn.slot), to = home(other(turn.side), turn.hits[hit].slot);
  float flight = std::hypot(to.x - from.x, to.y - from.y) * float(skill.Param) / 1'000'000;
  return shotAt + float(target) * float(skill.Param2) / 1000 + flight;
}

float seconds(const Turn& turn) {
  constexpr float pause = 1, look = .4f;  // after the movement; after the last hit
  float longest = attackSeconds + pause;
  if (!turn.hits.empty()) longest = std::max(longest, landsAt(turn, turn.hits.size() - 1) + look);
  return longest;
}

}  // namespace battle
