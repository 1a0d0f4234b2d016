#pragma once
#include "gen/protocol/map.h"
#include "src/app/config/guideConfig.h"
#include "src/app/layers/map/ResMapLayer.h"

/// The star map's side of the guided tour: it looks where the next step is, or stages it, then the step's overlay
/// opens.
class MapGuide {
public:
  explicit MapGuide(ResMapLayer&);
  void enter();
  void gudieStep(const GuideTriggers& = guideConfig::MapTipsArray);
  void update(float dt);
  bool leads() const { return guideCounter > 0; }
  /// The tile that the open step asks to tap.
  std::optional<TilePos> asked() const;
  bool inGuide = false;

private:
  void look(const guideConfig::Step&);
  void fly(const std::function<void(bool)>& ended);  // to the tile
  void followMine();
  void stage(const RMap_Line&, const std::vector<RMap_Monster>& = {});
  void tell(const RMap_Line&, const std::vector<RMap_Monster>& = {});
  ResMapLayer& _map;
  Widget& _tile;                    // lies on the one that a step is about
  std::optional<TilePos> _awaited;  // the step ends as soon as the server has told what stands there
  int guideCounter = 0;             // overlays that are open
  float _idle = 0;                  // seconds without any
};
