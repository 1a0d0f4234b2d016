#pragma once
#include "src/framework/MapView.h"

/// Space behind the star map: stars, and clouds before them. Both drift by themselves, but go with a map that carries
/// them.
class Backdrop : public Node {
public:
  explicit Backdrop(const MapView* carrier = nullptr);

private:
  void update(float dt);
  struct Sky {
    class TiledSprite* picture;
    Vec2 drift;  // points a second
  };
  const MapView* const _carrier;
  std::vector<Sky> _skies;
  float _time = 0;
};

/// The curtain of light at the map's edge.
std::shared_ptr<Node> makeBorder();
