#pragma once
#include "src/app/Events.h"
#include "src/framework/BasicLayer.h"

/// The player's resources, credits, power and rank over the base and the star map. What changes is seen to change, and
/// what is won flies in. The screen's layout includes `ui/Node/top_bar.xml` as `Panel_top`, and has the bag's button.
class TopBar : public Node {
public:
  enum Kind { crystal = 1, elec, gas, antimatter, power, exp, gold };  // of handOver.resPos
  static Vec2 place(int kind);                                         // on the stage

  explicit TopBar(BasicLayer& screen);
  void fly(Vec2 from, int kind, int count);  // a resource, as some icons

private:
  void onEnter() override;  // as it is now, at once; and where rewards shall fly to
  void onExit() override;
  struct Counter {
    int type, kind;  // the resource; its place in handOver.resPos
    Widget* icon;
    Text* numText;
    int num = 0;
    struct {
      Label* text = nullptr;
      double since = 0;
      int change = 0;
    } last;  // that has floated
  };
  void showHead();
  void show(Counter&, int amount);
  void fillTopBar1();  // resources, with what came and went; credits, energy
  void showChange(Counter&);
  void showCredits();
  void floatChange(Counter&, int change);
  void catchUp();
  void flyGain(const Gain&);
  void addPower(int gain);  // counts up
  void bounceHead();
  void addExp(int level, int value, int most);  // the bar runs up to there
  void showExp(float share);
  BasicLayer& _screen;
  Widget& _panel;
  Node &_icons, &_changes, &_sparks;  // that fly
  std::vector<Counter> _counters;
  int _gold = -1, _level = 0, _exp = 0;
  float _power = 0;  // shown; it runs to:
  int _powerEnd = 0;
};
