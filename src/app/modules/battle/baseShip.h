#pragma once
#include "src/app/modules/battle/BattleField.h"
#include "src/app/modules/battle/ShipBars.h"

class Armature;

/// A stack of ships as it is seen in a battle: how it flies, fires, is hit and falls.
class baseShip : public Node {
public:
  baseShip(BattleField&, battle::Side, int slot, const battle::Ship&);
  const battle::Side side;
  const int slot;

  void startMove(float delay, std::function<void()> arrived);
  void endMove(float delay);
  void attack(const battle::Skill&);  // its movement; whatever it fires is not its business
  void showSelect(bool on);           // it is the one that fires
  void hurt(const battle::Hit&, const battle::Skill&);
  bool isAlive() const { return _hp > 0; }
  Vec2 muzzle();  // on the field
  std::function<void()> killed;

private:
  void fly(Vec2 to, std::function<void()> there);
  bool setAnim(const char* movement);
  void playOnce(const char* movement, std::function<void()> then);
  void randomMove();
  void flash();
  void die();
  void wreck();

  BattleField& _field;
  std::string _resName, _dead_sfx;
  int _job;
  int64_t _hp, _maxhp;
  Armature& _arm;
  ShipBars& _bars;
  Node& _select;
};
