#pragma once
#include "src/app/config/guideConfig.h"
#include "src/app/data/GuideManager.h"
#include "src/app/util/Guide.h"
#include "src/app/util/Navigation.h"

/// A screen over which steps of the guided tour open. It asks for them by `guide()` whenever it shows.
class GuidedLayer : public BasicLayer {
protected:
  explicit GuidedLayer(const GuideTriggers& starts) : _starts(starts) {
    listen(GUIDE_END, [this](const GuideTriggers& done) {
      if (!leads()) return;
      utils::afterPause(*this, done, [this, done] {
        if (auto ended = guideManager->endGuideManager(done)) stepEnded(ended);
      });
    });
  }
  void guide() {
    if (guideManager->judgeGuideManager(
            _starts, {.before = own([this] { keepStill(true); }), .ended = own([this] { keepStill(false); })}))
      guideManager->popCb();
    else utils::hideMaskSprite();
  }
  virtual void keepStill(bool) {}  // while a step is open: what it points at stays where it is
  virtual void stepEnded(GuideManager::Ended) { guide(); }

private:
  /// The tour goes on where the player is, not below.
  bool leads() const {
    auto screens = utils::screens().shown();
    auto isGuided = [](auto* screen) { return dynamic_cast<GuidedLayer*>(screen) != nullptr; };
    auto found = std::ranges::find_if(screens.rbegin(), screens.rend(), isGuided);
    return found != screens.rend() && *found == this;
  }
  const GuideTriggers& _starts;
};
