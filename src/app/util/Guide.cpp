/*
 * Dims the stage for the guided tour and tells when a step of it is done. One mask is current at a
 * time, remembered weakly in handOver while the scene owns it; showing another replaces it, and
 * hiding lets it fade away. The remaining helpers answer whether a screen is free and when the
 * tour may go on.
 */
#include "src/app/util/Guide.h"

#include "src/app/config/uiConfig.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Player.h"
#include "src/app/HandOver.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Navigation.h"
#include "src/framework/BaseScene.h"

namespace utils {
namespace {
constexpr int maskZ = 1004;
constexpr float maskFadeTime = .2f;
constexpr const char* hole = "map/png/bulup_zz01.png";  // takes away what lies under its clear middle

std::shared_ptr<Node> darkExcept(Node& step) {
  auto dark = std::make_shared<RenderTexture>(display::size);
  dark->clear(colors::black);
  for (auto* name : {"Image_mask", "Image_mask1"})
    if (auto* mark = step.child(name)) {
      Sprite cut(hole);
      // Replacing, not blending, lets the clear pixels of the picture wipe out the black.
      cut.blend = Blend::replace;
      cut.pos = mark->toWorld(mark->size * .5f);
      // The picture is stretched to the mark: 100 wide for a mark of 200 gives a scale of 2.
      cut.scale = {mark->size.x / cut.size.x, mark->size.y / cut.size.y};
      dark->paint(cut);
    }
  dark->pos = display::centre;
  return dark;
}
}  // namespace

void showMaskSprite(Node* step) {
  auto mask = step ? darkExcept(*step) : fillNotTouchArea();
  auto last = handOver.guideMask.lock();
  // Taking over the last mask's opacity keeps the stage from flashing bright between two steps.
  mask->opacity = last ? last->opacity : 0;
  if (last) last->remove();
  mask->run(fadeTo(maskFadeTime, 255 * uiConfig::renderTexture_guide_mask_alpha));
  handOver.guideMask = mask;
  BaseScene::current->add(mask, maskZ);
}

void hideMaskSprite() {
  // Forgotten at once, so a mask shown during the fade starts from zero and does not remove this
  // one.
  auto mask = std::exchange(handOver.guideMask, {}).lock();
  if (!mask) return;
  // Touches get through from now on, not only after the fade.
  mask->onTouch({});
  mask->stopActions();
  mask->run(seq({fadeOut(maskFadeTime), removeSelf()}));
}

bool isBare(const BasicLayer& host) {
  // The host itself is left out, as it may swallow touches too.
  return std::ranges::none_of(screens().shown(), [&](auto* over) { return over != &host && over->swallowTouch; });
}

void endGuide() {
  int guide = player().nGuideID2;
  eventMgr->sendMessage(GUIDE_END, {{.id = guide, .seq = guideManager->seqCount(guide)}});
}

void afterPause(Node& screen, const GuideTriggers& triggers, std::function<void()> f) {
  float wait = guideManager->getGuideWait(triggers);
  // Without a wait `f` runs before this returns.
  wait > 0 ? screen.after(wait, std::move(f)) : f();
}

}  // namespace utils
