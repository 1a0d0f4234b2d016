#include "src/app/layers/map/Screens.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/Navigation.h"

/// A moment of black on the way to the star map, and on the way back.
class LoadingLayer : public BasicLayer {
public:
  explicit LoadingLayer(MapEntry entry) : _entry(entry) {
    mask.opacity = 255;
    utils::loadStarMap();
  }

private:
  void onEnter() override {
    after(.3f, [this] {
      if (!popFlag) utils::pushLayer<ResMapLayer>(_entry);
      if (utils::screens().layer() == this) utils::popLayer();  // on the way back, or when no map has come
    });
  }
  const MapEntry _entry;
};
OPENS(LoadingLayer);
