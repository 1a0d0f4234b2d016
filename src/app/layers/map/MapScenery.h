#pragma once
#include "src/framework/MapView.h"

/// Space behind the star map: stars, and clouds before them. Both drift, and follow the camera as what is far away
/// does.
class Backdrop : public Node {
public:
  explicit Backdrop(const MapView&);

private:
  void update(float dt);
  struct Sky {
    class TiledSprite* picture;
    Vec2 drift;      // points a second
    float distance;  // how much of the camera's way it goes along
  };
  const MapView& _view;
  std::vector<Sky> _skies;
  float _time = 0;
};

/// The curtain of light at the map's edge.
std::shared_ptr<Node> makeBorder();
