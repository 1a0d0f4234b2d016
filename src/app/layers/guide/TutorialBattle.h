#pragma once
#include "gen/tables/actor_battle_skill.h"
#include "src/framework/BasicLayer.h"

/// The ships of the opening story fire at each other. Nothing is counted: a shot is what one sees and hears of it.
class TutorialBattle {
public:
  /// The fight is on `ground` of the layout, above which the shots fly. A layout without ships has no fight.
  void prepare(BasicLayer& screen, Node* ground);
  /// From a muzzle to wherever the other ship is hit. weapon: "bullet", "missile" or "laser".
  void fire(Node& muzzle, const std::string& weapon, bool enemy);

private:
  struct Shot {
    const tables::actor_battle_skillRow& skill;
    Vec2 from, to;
    bool enemy;
    float rotation;  // of the muzzle
  };
  class Armature& play(const std::string& effect, Vec2 at, int z = 0);
  void hit(const Shot&);
  void bullet(const Shot&);
  void missile(const Shot&);
  void laser(const Shot&);

  Node* _effects = nullptr;
  Node *_ship = nullptr, *_shield = nullptr;
  Node *_selfbox = nullptr, *_enemyhitbox = nullptr;  // where the shots land
};
