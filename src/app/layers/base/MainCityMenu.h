#pragma once
#include "src/app/layers/base/MainCity.h"

/// The ring of buttons around a building.
class MainCityMenu : public Node {
public:
  explicit MainCityMenu(MainCityLayer&);
  /// Opens around the building, and the map makes room for it. Those of `highlighted` that it has pulse, also when it
  /// opens there once more.
  void popMenu(SlotNode&, const uiConfig::Menu& highlighted = {});
  void highlight(const uiConfig::Menu&);                                // now, where it is open
  std::optional<Vec2> wantedAt() const;                                 // the first button that pulses, on the map
  bool covers(const Rect& onMap) const;                                 // its words would stand among others there
  void close();                                                         // unless it moves
  bool moves() const { return _moves; }                                 // it opens or closes
  void update();                                                        // prices and times run
  const SlotNode* shown() const { return _closes ? nullptr : _shown; }  // null when it is closed
  /// Of the name's plate, on the map while it is open.
  float top() const { return _room.empty() ? 0 : _room[0].y + _room[0].height; }

private:
  struct Entry {
    const uiConfig::ButtonTemplate* what;
    Widget* button;
    Vec2 place;       // where it comes to lie
    int number = -1;  // the price or the seconds that it shows
  };
  uiConfig::Menu menuFor(const SlotNode&) const;
  void addButton(const uiConfig::ButtonTemplate&, Vec2 place);
  void onExit() override;
  void fit();
  void gone();
  void unselect();
  void tap(const uiConfig::ButtonTemplate&);
  void boostForCredits();
  MainCityLayer& _city;
  std::shared_ptr<Widget> _ring;
  Widget& _template;
  Vec2 _titlePos;
  SlotNode* _shown = nullptr;
  std::vector<Node*> _selected;  // what pulses on the map
  std::vector<Entry> _entries;
  uiConfig::Menu _highlighted;
  float _zoom = 1;          // of the map, which it was made to fit
  std::vector<Rect> _room;  // what it takes of the map: its name, buttons and captions, the building
  int _work = 0;            // the countdown of what goes on in the building meanwhile
  bool _boosted = false;    // it is a mine that brings more meanwhile
  bool _moves = false, _closes = false;
};
