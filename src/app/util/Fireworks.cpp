/*
 * Sets off a light and sparks at one point, or a whole round of them on a timetable. The nodes
 * come from a pool and leave their parent after a second.
 */
#include "src/app/util/Fireworks.h"

#include "engine/scene/Armature.h"
#include "src/app/config/paramsConfig.h"
#include "src/app/util/PoolManager.h"

void utils::firework(Node& over, Vec2 at) {
  auto& light = poolManager->getFromContainer<Armature>(over, "city_res_collect", 10);
  light.play("reward_par");
  auto& sparks = poolManager->getFromContainer<Particles>(over, "anim/task_reward_par.plist", 20);
  for (Node* node : {static_cast<Node*>(&light), static_cast<Node*>(&sparks)}) {
    node->pos = at;
    node->run(seq({delay(1), removeSelf()}));
  }
}

void utils::addParticleCommanderCenter(Node& over, Vec2 middle) {
  // Offsets count a tenth: a posx of 300 lands 30 from the middle.
  for (auto& work : paramsConfig::fireWorksArray)
    over.after(work.time, [&over, &work, middle] { firework(over, middle + Vec2{work.posx, work.posy} * .1f); });
}
