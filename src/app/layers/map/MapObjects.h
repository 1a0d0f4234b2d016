#pragma once
#include <unordered_map>

#include "engine/scene/Label.h"
#include "gen/protocol/map.h"
#include "src/app/layers/map/MapThing.h"

class MapView;

/// All that stands on the star map. Each of its layers is drawn as a whole: however much is in view, the lights below
/// things are one draw, the things are another one, and so on. Only what burns or warps has nodes.
class MapObjects : public Owner {
public:
  MapObjects(MapView&, MapRegion&);
  ~MapObjects() override;
  void update(float dt, std::set<int> battlefields);  // whose outcome is not to be seen yet
  Node& effects() { return _effects; }                // above all things
  TilePos touched(Vec2 onMap) const;                  // the tile of what is seen there, or the bare one
  void refresh() { _version = -1; }  // also what the server has not changed: it may have another colour

  std::vector<Rect> above;  // parts of the stage that hold texts of their own: names fade before they get there

private:
  template <class Record>
  struct Shown {
    Record record;
    MapThing thing;
  };
  template <class Record>
  using All = std::map<int, Shown<Record>>;
  template <class Record, class Look>
  void follow(All<Record>&, const std::map<int, Record>& told, Look);
  void followRegion();
  void see(float dt);
  void warp(const RMap_Ship&, MapThing::Warp);
  void burn();

  void drawGround(Canvas&);
  void drawThings(Canvas&);
  void drawLamps(Canvas&);
  void drawNames(Canvas&);
  struct Pose {
    float height = 0, opacity = 255;
  };
  Pose pose(const MapThing&) const;
  struct Caption;
  Caption& caption(const std::string& text, const TextStyle&);
  struct NameRow;
  std::vector<NameRow> names(const Affine& map, bool all);

  MapView& _view;
  const MapRegion& _region;
  Node& _effects;
  All<RMap_Ship> _bases;
  All<RMap_Res> _points;
  All<RMap_Monster> _monsters;
  std::vector<MapThing> _leaving;
  std::vector<MapThing*> _seen;  // in view, from the furthest to the nearest
  std::map<int, std::shared_ptr<Node>> _fires;
  std::unordered_map<std::string, std::unique_ptr<Caption>> _captions;  // by style and text: most stand in many places
  MapThing::Picture _glow, _ring, _lamp, _level, _bubble;
  TextStyle _name, _number;
  std::set<int> _sought, _battlefields;  // places that the player's fleets are after; where fights are shown
  int _version = -1;
  float _time = 0;
};

/// The star map's layers, from below. Marches have two.
namespace mapLayer {
enum { ground = 1, marker, courses, things, fleets, lamps, names, effects, move = 100, menu };
}
