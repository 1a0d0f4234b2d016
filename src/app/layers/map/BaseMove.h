#pragma once
#include "engine/core/Core.h"
#include "engine/scene/Touch.h"
#include "engine/ui/Widget.h"
#include "src/app/layers/map/MapThing.h"

class ResMapLayer;

/// The player's base as it would stand elsewhere on the star map. A finger drags it, its four tiles tell whether they
/// are free, and two buttons below it decide.
class BaseMove : public Owner {
public:
  explicit BaseMove(ResMapLayer&);

  /// With a leader it stands near him, and needs neither item nor credits: also when it is shown once more.
  void displayMoveMC(TilePos, std::optional<TilePos> leader = {});
  bool MoveMC(Vec2 onMap);  // false: it would leave the map
  void hideMC();
  bool carry(TouchPhase, const Touch&);  // a finger on the map: true when it is none for the map itself
  void update(float dt);

private:
  enum class Payment { none, free, credits };
  Payment canMoveCity() const;
  bool isTooFar(TilePos) const;  // from the leader. It only looks blocked there
  void place(Vec2 middle);
  void pulse(float pause);
  void bringIntoView();
  void confirm();

  ResMapLayer& _map;
  Node& _shown;
  struct Tile {
    Node *free, *blocked;
  };
  std::vector<Tile> _tiles;
  Widget& _buttons;
  std::optional<MapThing> _base;
  std::optional<TilePos> _leader;
  bool _first = false;          // shown near him for the first time
  double _reach = 0;            // how far from him it may be
  TilePos _anchor;              // the tile that it would be known by
  Vec2 _middle;                 // where the finger has brought it
  int _version = 0;             // of the region by which its tiles were judged
  std::optional<Vec2> _finger;  // that drags it, on the stage
  bool _closes = false;         // a finger beside it: when that lifts
};
