#include "src/app/util/Guide.h"

#include "src/app/config/uiConfig.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Player.h"
#include "src/app/HandOver.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/OnStage.h"
#include "src/framework/BaseScene.h"

namespace utils {
namespace {
constexpr int maskZ = 1004;
constexpr const char* hole = "map/png/bulup_zz01.png";  // takes away what lies under its clear middle

std::shared_ptr<Node> darkExcept(Node& step) {
  auto dark = std::make_shared<RenderTexture>(display::size);
  dark->clear(colors::black);
  for (auto* name : {"Image_mask", "Image_mask1"})
    if (auto* mark = step.child(name)) {
      Sprite cut(hole);
      cut.blend = Blend::replace;
      cut.pos = mark->toWorld(mark->size * .5f);
      cut.scale = {mark->size.x / cut.size.x, mark->size.y / cut.size.y};
      dark->paint(cut);
    }
  dark->pos = display::centre;
  return dark;
}

bool rewardsFly() {
  auto flights = handOver.flights.lock();
  return !handOver.reward.expired() || (flights && !flights->children().empty());
}
}  // namespace

void showMaskSprite(Node* step) {
  hideMaskSprite();
  auto mask = step ? darkExcept(*step) : fillNotTouchArea();
  float dim = 255 * uiConfig::renderTexture_guide_mask_alpha;
  mask->opacity = dim;
  if (rewardsFly()) {  // they are seen first
    mask->opacity = 0;
    mask->run(seq({eachFrame([](float) { return rewardsFly(); }), fadeTo(.3f, dim)}));
  }
  handOver.guideMask = mask;
  BaseScene::current->add(mask, maskZ);
}

void hideMaskSprite() {
  if (auto mask = std::exchange(handOver.guideMask, {}).lock()) mask->remove();
}

bool isBare(const BasicLayer& host) {
  return std::ranges::none_of(screens().shown(), [&](auto* over) { return over != &host && over->swallowTouch; });
}

void endGuide() {
  int guide = player().nGuideID2;
  eventMgr->sendMessage(GUIDE_END, {{.id = guide, .seq = guideManager->seqCount(guide)}});
}

void afterPause(Node& screen, const GuideTriggers& triggers, std::function<void()> f) {
  float wait = guideManager->getGuideWait(triggers);
  wait > 0 ? screen.after(wait, std::move(f)) : f();
}

void claimEarly(Vec2 at) {
  auto* button = dynamic_cast<Widget*>(onStage("MainCityLayer/Panel_task/Button_task_reward"));
  if (!button || !button->seen() || !Rect{0, 0, button->size.x, button->size.y}.contains(button->toNode(at))) return;
  bool isNext = guideManager->claims(1);
  if (!isNext && !guideManager->claims(0)) return;
  guideManager->claimsAtOnce = true;
  if (isNext) endGuide();
}

}  // namespace utils
