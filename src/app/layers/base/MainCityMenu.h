#pragma once
#include "src/app/layers/base/MainCity.h"

/// The ring of buttons around a building.
class MainCityMenu : public Node {
public:
  explicit MainCityMenu(MainCityLayer&);
  /// Opens around the building, and the map makes room for it. The first of `highlighted` that it has pulses.
  void popMenu(SlotNode&, const uiConfig::Menu& highlighted = {});
  void close();
  void update(float dt);                            // prices and times run
  const SlotNode* shown() const { return _shown; }  // null when it is closed

private:
  struct Entry {
    const uiConfig::ButtonTemplate* what;
    Widget* button;
    Vec2 place;       // where it comes to lie
    int number = -1;  // the price or the seconds that it shows
  };
  uiConfig::Menu menuFor(const SlotNode&) const;
  void addButton(const uiConfig::ButtonTemplate&, Vec2 place);
  void makeRoom();
  void unselect();
  void tap(const uiConfig::ButtonTemplate&);
  void boostForCredits(int slot);
  MainCityLayer& _city;
  std::shared_ptr<Widget> _ring;
  Widget& _template;
  Vec2 _titlePos;
  SlotNode* _shown = nullptr;
  std::vector<Node*> _selected;  // what pulses on the map
  std::vector<Entry> _entries;
  bool _moves = false;   // it opens or closes
  bool _closes = false;  // as soon as it has opened
};
