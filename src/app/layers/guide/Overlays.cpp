// The overlays of the guided tour. GuideManager knows when their steps start and end.
#include "src/app/data/GuideManager.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/layers/guide/Screens.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/util/Navigation.h"

void GuideManager::popCb() {
  auto start = std::exchange(_start, {});
  if (!start.step) return;
  auto& step = guideConfig::stepOf(start.guide, start.step);
  auto overlay = step.guideType == guideConfig::Step::girl
                     ? utils::detail::popup<GuideGirlLayer>(start.guide, start.step, start.host.ended)
                     : utils::detail::popup<GuideView>(start.guide, start.step, start.host.ended);
  auto& view = utils::screens().createView(overlay);  // what the server or the line has to say may lie above it
  _view = &view;
  _viewLife = view.life();
  _open = start;
  if (auto slot = step.posMenu ? step.posMenu : step.pos; slot && !step.openMenu.empty())
    start.host.openMenu(step.openMenu, *slot);
  if (step.targetType == "resMap") return;
  view.after(.2f, [this, later = start.host.later] {
    if (_open) later();  // else a tap has just ended the step, and the camera flies to the next one
  });
}

void GuideManager::closeOverlay() {
  _open.reset();
  if (!_viewLife.expired()) utils::screens().popViewSelf(*_view, false);
}

GuideManager::Ended GuideManager::endGuideManager(const GuideTriggers& triggers, bool keepOpen) {
  auto ended = endStep(triggers);
  if (!ended) return ended;
  if (!keepOpen) closeOverlay();
  if (GuideOver() && playerDataMgr->isCanGetSevenDayReward()) utils::createView<DailyRewardLayer>();
  return ended;
}
