#pragma once
#include "src/app/layers/base/MainCity.h"

/// The player's resources, credits, power and rank over the base. What changes is seen to change.
class TopBar {
public:
  enum Kind { crystal = 1, elec, gas, antimatter, power, exp, gold };  // of handOver.resPos
  static Vec2 place(int kind);                                         // on the stage

  TopBar(MainCityLayer&, Widget& panel);
  void enter();  // as it is now, at once; and where rewards shall fly to
  void leave();
  void fillTopBar1();       // resources, with what came and went; credits, energy
  void pulse(int kind);     // what handOver.resPos points at has got something
  void addPower(int gain);  // counts up
  void bounceHead();
  void addExp(int level, int value, int most);  // the bar runs up to there

private:
  struct Counter {
    int type, kind;
    Widget* icon;
    Text* numText;
    int num = 0;
  };  // kind: of handOver.resPos
  void show(Counter&, int amount);
  void floatChange(const Counter&, int change);
  void catchUp();
  void showExp(float share);
  MainCityLayer& _city;
  Widget& _panel;
  std::vector<Counter> _counters;
  int _gold = -1, _level = 0, _exp = 0;
  float _power = 0;  // shown; it runs to:
  int _powerEnd = 0;
};
