/*
 * Runs one turn at a time, fetching the next in the frame in which the last is over, and gives the
 * stacks their starting delays.
 */
#include "src/app/modules/battle/FormationMgr.h"

#include "src/app/config/battleConfig.h"

void FormationMgr::update(float dt) {
  if (endAll) return;
  if (_attack) _attack->update(dt);
  if (_attack && _attack->state() != AttackCommand::State::over) return;
  if (auto turn = next()) {
    _attack.emplace(std::move(*turn)).excute(doAttack);
  } else {
    endAll = true;
    if (battleEnd) battleEnd();
  }
}

std::vector<FormationMgr::Flight> FormationMgr::flights() const {
  std::vector<Flight> all;
  for (auto side : {battle::Side::own, battle::Side::enemy}) {
    // Starts anew for each side and skips empty slots: stacks at 2 and 5 get the first two delays.
    auto* delay = battleConfig::startDelay;
    for (int slot = 1; slot <= battle::slots; slot++)
      if (findTargetByPos(side, slot)) all.push_back({side, slot, *delay++});
  }
  return all;
}
