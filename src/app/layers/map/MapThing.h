#pragma once
#include <vector>

#include "engine/scene/Label.h"
#include "engine/scene/Sprite.h"
#include "gen/protocol/map.h"
#include "src/app/modules/map/MapRegion.h"

Color lightOf(Whose);                 // below a base, behind a fleet
std::string planet(unsigned number);  // its frame, without ending. There are eight

/// How a base, a resource point, a wormhole or a monster looks on the star map.
struct MapThing {
  MapThing(const RMap_Ship&, Whose);
  MapThing(const RMap_Res&, Whose, bool changed);  // the latter: since it is known
  explicit MapThing(const RMap_Monster&);
  void flyAt(Vec2 base);  // it comes to its place from there on

  using Picture = std::shared_ptr<const Frame>;
  struct Part {
    Picture picture;
    float scale = 1;
  };
  TilePos tile;
  Vec2 middle;              // of the tiles that it covers
  Vec2 at;                  // of its parts, from there
  std::vector<Part> parts;  // from below, all around the same point
  float radius = 52;        // of what a finger means
  bool locked = false;      // not yet for this player
  bool mirrored = false;
  float sway = 2, swayTime = 3;  // up and down: points, seconds
  Vec2 comes;                    // from so far away, in its first seconds

  Vec2 glow;  // size of the light below it
  Color light;
  Vec2 ring;  // likewise; none: nobody's place
  float ringOpacity = 235;
  int lamps = 0;  // that circle it
  bool burns = false, shielded = false;

  int level = 0;  // 0: it has none
  std::string name;
  Color nameColor, nameOutline = TextStyle().outlineColor;
  float nameHeight = -62;      // from the middle
  bool namedFromAfar = false;  // else only its level is
  Picture flag, badge, occupant;

  float age = 0;  // seconds that it has been seen; the first ones it fades in
  enum class Warp { none, leaves, arrives } warp = Warp::none;
};
