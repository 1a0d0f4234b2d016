#include "src/app/layers/base/QuestBar.h"

#include "src/app/config/paramsConfig.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Outlook.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/base/GuideSteps.h"
#include "src/app/layers/base/SidePanels.h"
#include "src/app/layers/task/GoTo.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/framework/Widgets.h"

QuestBar::QuestBar(MainCityLayer& city)
    : _city(city),
      _panel(utils::find(city.widget(), "Panel_task")),
      _title(utils::find<Text>(_panel, "Text_task")),
      _next(utils::find<Text>(_panel, "Text_next")),
      _middle(_title.pos.y) {
  utils::registerButtonCallBack(_panel, [this] { tap(); });
  utils::registerButtonCallBack(utils::find(_panel, "Button_task_reward"), [this] { tap(); });
  utils::registerButtonCallBack(utils::find(_panel, "Button_task"), [] { utils::pushLayer<TaskLayer>(); });
}

void QuestBar::refresh() {
  auto quest = taskMgr->getRecommondTask();
  bool done = quest && quest->nTaskStatus == TaskMgr::complete;
  for (auto* name : {"Image_bg_finish", "Text_collect", "Text_task_done", "Button_task_reward"})
    utils::find(_panel, name).visible = done;
  for (auto* name : {"Image_bg", "Text_task", "Button_task"}) utils::find(_panel, name).visible = !done;
  for (auto* name : {"Text_task", "Text_task_done"})
    utils::find<Text>(_panel, name).setText(taskMgr->getRecommondTitle());
  if (!done) _city.widget().stopTimeline("task_reward");
  else if (!_city.widget().playing("task_reward")) _city.widget().loop("task_reward");
  auto& badge = utils::find(_panel, "Image_num");
  badge.pos.x = done ? 618 : 56;  // on the corner of the button that shows
  showBadge(badge, taskMgr->getTotalFinishNum());
}

/// All robots are at work, or none has anything to do that can be paid for.
static bool isAllOrdered() {
  auto waits = [](auto& entry) { return entry.second.canLevelUp || entry.second.nbuildState == BuildState::canBuild; };
  return buildings::robotsBusyWith(buildMgr()).countdown || std::ranges::none_of(buildMgr().buildingMap, waits);
}

/// Once a second.
void QuestBar::update() {
  constexpr int shown = 6;  // seconds
  auto lines = _title.visible && guideManager->GuideOver() && isAllOrdered() ? outlook() : std::vector<std::string>();
  _seconds = lines.empty() ? 0 : _seconds + 1;  // the first is what comes soonest
  tell(lines.empty() ? "" : lines[size_t(_seconds / shown) % lines.size()]);
}

void QuestBar::tell(const std::string& line) {
  constexpr float half = 11;  // of a line
  _next.setText(line);
  _title.pos.y = _middle + (line.empty() ? 0 : half);
}

void QuestBar::tap() {
  bool moved = guideManager->endGuideManager(guideConfig::ClickTaskEnd) && _city.guide->gudieStep();
  auto quest = taskMgr->getRecommdReward();  // one that is complete is claimed by this
  if (!quest || quest->nTaskStatus == TaskMgr::complete) return;
  auto place = taskMgr->getRecommndTaskPos(quest->nCurrentTaskId);  // the star map and the campaign open by themselves
  if (!place || place->position <= 0 || moved) return;
  _city.scroll2Pos(place->position, MainCityLayer::Goal::task, paramsConfig::taskMenuMap(place->type));
  explainWay(*place);
}
