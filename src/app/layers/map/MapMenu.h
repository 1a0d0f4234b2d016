#pragma once
#include "engine/ui/Widget.h"
#include "gen/protocol/map.h"
#include "src/app/modules/map/menuSets.h"

class ResMapLayer;

/// What can be done on a tile or with a march: buttons around it, as large at every zoom.
class MapMenu : public Owner {
public:
  explicit MapMenu(ResMapLayer&);

  void popMenu(TilePos);
  /// On a march, over its fleet. `follow` keeps it there, and true when the fleet turns.
  void popMenu(const RMap_Line&, Vec2 at);
  void follow(const RMap_Line&, Vec2 at);
  void closeMenu();
  void touched();        // a finger lies on the map: closes it,
  void tapped(TilePos);  // and the tap on the same place opens nothing
  void cancelChoice();   // nothing is marked any more
  void update();
  bool isOpen() const { return _open; }
  const std::vector<Widget*>& parts() const { return _all; }  // those that are not visible belong to other things
  int nLineID = -1;                                           // the march that it is about

private:
  void bind();
  void open(Vec2 at);
  void show(menuSets::Names);
  menuSets::Names offers(const MapTile&) const;  // what can be done there now
  void mark(Vec2 at, bool four);
  void makeRoom();
  Vec2 roomFrom(Vec2 onStage) const;  // the nearest place for what it is about where nothing covers it
  void attackMonster(const RMap_Monster&);
  void on(const std::string& button, std::function<void()>);
  Widget& part(const std::string& name);
  void showPlace(const std::string&);
  void showOwner(const std::string& tag, const std::string& name);

  // What the buttons do
  void gather();
  void explore();
  void attack();
  void scout();
  void recall();
  void showInfo();
  void showPlayer();
  void showFleet();
  void rally();
  void speedUp(bool recalls);
  MapTile tile() const;           // that it was opened for, as it is now
  const RMap_Ship* base() const;  // that it was opened for; null when it has gone
  bool isShielded() const;        // the target, and the player is told

  ResMapLayer& _map;
  Widget& _menu;
  Node& _marker;
  MapTile _tile;              // that it is about, as it was when it opened
  menuSets::Names _offered;   // for that
  std::vector<Widget*> _all;  // that it can show
  bool _open = false;
  bool _fresh = true;        // nobody has moved the map yet, or tapped on it: the first tap on a free tile is lost
  std::optional<int> _shut;  // the place it was about, while the tap that has closed it is under way
  int _amount = -1;
};
