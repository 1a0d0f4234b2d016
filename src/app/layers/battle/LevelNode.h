#pragma once
#include "engine/ui/Widget.h"
#include "src/app/data/LevelMgr.h"

/// A level on its chapter's path: a world for a boss, else a small station.
class LevelNode {
public:
  enum State { unknown, won, next, locked };
  LevelNode(Widget& panel, const LevelMgr::Level&);

  Widget& panel;
  const LevelMgr::Level& level;
  bool isBoss() const { return level.Starshow; }
  State state() const { return _state; }
  void show(State);

  Vec2 centre() const;   // of its picture, on the path
  float radius() const;  // how far off the roads end

private:
  void showBoss();
  void showStation();
  void beckon(float scale);
  Image& icon() const;
  State _state = unknown;
  float _ring = 1;  // scale of what lies round the next level
};
