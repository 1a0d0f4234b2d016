#pragma once
#include "engine/scene/Node.h"

/// An isometric map from a .tmx. Only the tiles in view are ever touched.
class TileMap : public Node {
public:
  explicit TileMap(const std::string& file);
  ~TileMap() override;
  Vec2 tilePosition(int x, int y) const;  // lower left corner of the tile's picture
protected:
  void draw(Canvas&) override;

private:
  struct Map;
  std::shared_ptr<const Map> _map;
};
