// The base's side of the guided tour: it looks where the next step is, then the step's overlay opens.
#include "src/app/config/uiBase.h"
#include "src/app/data/GuideManager.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/base/MapNavMgr.h"
#include "src/app/util/Guide.h"

Vec2 MainCityLayer::guidePlace(int position) {
  auto* at = slot(position);
  return at ? at->templatePos : ui<Node>(bgWIdget, "Panel_actor/ProjectNode_stargate").pos;  // -1
}

/// True when the camera went to a building for it.
bool MainCityLayer::gudieStep(const GuideTriggers& triggers) {
  auto* step = guideManager->judgeGuideManager(triggers, {
                                                             .before = own([this] {
                                                               releaseFinger();
                                                               noNeedFinger = true;
                                                               sv.canTouch = false;
                                                               guideCounter++;
                                                             }),
                                                             .ended = own([this] {
                                                               if (--guideCounter > 0) return;
                                                               noNeedFinger = false;
                                                               sv.canTouch = true;
                                                             }),
                                                             .openMenu = Callback<const uiConfig::Menu&, int>(
                                                                 this,
                                                                 [this](const uiConfig::Menu& buttons, int position) {
                                                                   if (auto* at = slot(position))
                                                                     buildMenu.popMenu(*at, buttons);
                                                                 }),
                                                             .later = own([this] { NotTouch = false; }),
                                                         });
  if (!step) {
    noNeedFinger = NotTouch = false;
    sv.canTouch = true;
    utils::hideMaskSprite();
    return false;
  }
  NotTouch = true;
  auto open = [this] {
    guideManager->popCb();
    NotTouch = false;
  };
  if (step->pos) {
    bool moves = scroll2Pos(guidePlace(*step->pos), slot(*step->pos), Goal::guide, {}, open);
    if (moves || *step->pos == -1) utils::hideMaskSprite();
    return true;
  }
  if (step->cameraBindByTag) {
    follow(*step);
  } else if (step->scaleTime) {
    utils::hideMaskSprite();
    Vec2 at = step->srcollNode.empty() ? guidePlace(step->scalePos.value_or(-1))
                                       : ui<Node>(bgWIdget, "Node_tutorial/" + step->srcollNode).pos;
    scaleAnim(step->scaleSize, *step->scaleTime, at, open);
  } else {
    guideManager->popCb();  // `later` lets touches through again
    if (!step->MCAnimName.empty())
      after(step->animWait.value_or(0), [this, name = step->MCAnimName] {
        auto& tour = name == "tutorial_enter1" && bgWIdgetAnim ? *bgWIdgetAnim : bgWIdget;
        tour.resumeTimeline(name);
      });
  }
  return false;
}

/// The camera glides onto something that moves, and stays with it until the overlay closes.
void MainCityLayer::follow(const guideConfig::Step& step) {
  constexpr int newShip = 300013;
  utils::hideMaskSprite();
  Node* target = *step.cameraBindByTag == newShip
                     ? mapNavMgr->moveship
                     : ui<Node>(bgWIdget, "Node_tutorial").childByTag(*step.cameraBindByTag);
  if (!target) return guideManager->popCb();
  float seconds = std::max(step.scaleTime.value_or(0), .01f);
  auto& camera = ui<Node>(bgWIdget, "Node_tutorial");
  camera.after(seconds, [this, &camera] {
    NotTouch = false;
    guideManager->endCamera = camera.own([&camera] { camera.setUpdate({}); });
    guideManager->popCb();
  });
  camera.setUpdate([=, this, alive = target->life(), from = bgWIdget.pos, zoom = sv.zoom(), time = 0.f,
                    sticks = step.bindActor, to = step.scaleSize](float dt) mutable {
    if (alive.expired()) return;
    time = std::min(time + dt, seconds);
    float share = eased(Ease::circOut, time / seconds);
    auto there = sv.framed(target->pos, uiConfig::cityPos, zoom + (to - zoom) * share);
    sv.show({mix(from, there.place, sticks ? 1 : share), there.zoom});
  });
}
