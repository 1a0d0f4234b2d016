#pragma once
#include "common/battle/Battle.h"
#include "engine/scene/Node.h"

/// Where a battle is fought: layers that zoom and shake together. Places in them are points of the stage.
class BattleField : public Node {
public:
  BattleField();
  Node &effectBackGround, &actorLayer, &effectFrontGround, &areaEffect, &actorHPNode;  // from below

  void shake();  // a fleet is lost
  /// Damage in thousandths, or a word for a shot that missed.
  void addNumberEffect(gb_num_type, int64_t damage, Vec2 ship);
};
