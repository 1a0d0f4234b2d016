#pragma once
#include <map>
#include <vector>

#include "common/battle/Battle.h"
#include "engine/scene/Node.h"

/// Where a battle is fought: layers that zoom and shake together. Places in them are points of the stage.
class BattleField : public Node {
public:
  BattleField();
  Node &effectBackGround, &actorLayer, &effectFrontGround, &actorHPNode, &areaEffect;  // from below

  void shake();  // a fleet is lost
  /// Damage in thousandths, or a word for a shot that missed. A ship has but one number, which counts up until it
  /// rises: a laser hits five times in a second.
  void addNumberEffect(gb_num_type, int64_t damage, const Node& ship);

private:
  struct Number {
    int64_t damage = 0;
    bool critical = false, rises = false;
    std::vector<Node*> labels;
  };
  std::map<const Node*, Number> _numbers;
};
