#pragma once
#include "engine/scene/Sprite.h"
#include "src/app/config/battleConfig.h"

/// What a battle flies past: stars, clouds that change their colour, what drifts through them, and the walls at both
/// sides, which race by while fleets arrive and leave.
class battleMap : public Node {
public:
  explicit battleMap(const std::string& border);  // "metal_border"
  /// All that it shows, to be read ahead and given back.
  static std::vector<std::string> pictures(const std::string& border);
  void playBGM();
  void battleEnd();  // the fleets leave

private:
  struct Layer {
    TiledSprite* picture;
    Vec2 speed;  // points of the pattern a second
  };
  struct Clouds {
    TiledSprite* picture;
    const battleConfig::Cloud& look;
    int& colour;  // counts through those in the look: where this step leads
    float time = 0, hold = 0;
  };
  struct Wall {
    TiledSprite* picture;
    const battleConfig::Strip* pace;
    float from, to, seconds;  // how its speed changes now
    float time = 0;
  };
  TiledSprite& layer(int z, const char* name, const battleConfig::Stars&);
  void nearStars(const battleConfig::Stars&);
  void walls(int z, const std::string& name, float wide, float outside, const battleConfig::Strip&);
  void updateDecroate(const battleConfig::Decoration&);
  void pass(Node&, const battleConfig::Decoration&, bool first);
  void update(float dt);
  void nextColor(Clouds&, float dt);

  Node& _sky;  // all that is soft: painted small, and shown through _view
  RenderTexture& _view;
  std::vector<Layer> _layers;
  std::vector<Sprite*> _stars;
  std::vector<Clouds> _clouds;
  std::vector<Wall> _walls;
};
