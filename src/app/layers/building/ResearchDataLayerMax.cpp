/*
 * Shows a technology at its last level: without a next row the head tells only the present effect
 * and power.
 */
#include "src/app/layers/building/ResearchLayer.h"
#include "src/app/layers/building/Screens.h"

/// A technology that is known in full.
class ResearchDataLayerMax : public ResearchLayer {
public:
  explicit ResearchDataLayerMax(int technology) {
    initUI("res/ui/Layer/city_build_tech_4_max.xml");
    closesAside();
    if (auto* unit = unitOf(technology)) showHead(*unit, nullptr);
  }
};
OPENS(ResearchDataLayerMax);
