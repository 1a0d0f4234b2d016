#include "src/app/util/Waiting.h"

#include "engine/scene/Director.h"
#include "src/app/HandOver.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Navigation.h"

namespace utils {

/// It lies above every scene: one that changes meanwhile can neither lose it nor keep it.
void createLoadingLayer(std::function<bool()> done) {
  if (!handOver.waiting.expired()) return;
  auto overlay = makeScreen<TranBlockLayer>(std::move(done));
  handOver.waiting = overlay;
  director->overlay().add(overlay, 100000);
}

void popLoadingLayer() {
  if (auto overlay = std::exchange(handOver.waiting, {}).lock()) overlay->remove();
}

}  // namespace utils
