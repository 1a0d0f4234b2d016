/*
 * Shows the recommended quest and turns a tap into a claim or into a way to the place that it asks
 * for. refresh() switches between two sets of widgets, one for a finished quest and one for an
 * open one. tap() asks taskMgr anew and keeps nothing from refresh(), so it acts on the quest as
 * it is at that moment.
 */
#include "src/app/layers/base/QuestBar.h"

#include "src/app/config/paramsConfig.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/base/GuideSteps.h"
#include "src/app/layers/base/SidePanels.h"
#include "src/app/layers/task/GoTo.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/Widgets.h"

QuestBar::QuestBar(MainCityLayer& city) : _city(city), _panel(utils::find(city.widget(), "Panel_task")) {
  utils::registerButtonCallBack(_panel, [this] { tap(); });
  utils::registerButtonCallBack(utils::find(_panel, "Button_task_reward"), [this] { tap(); });
  utils::registerButtonCallBack(utils::find(_panel, "Button_task"), [] { utils::pushLayer<TaskLayer>(); });
}

void QuestBar::refresh() {
  auto quest = taskMgr->getRecommondTask();
  // Without a quest this is false, so the open set shows, but without its way to go.
  bool done = quest && quest->nTaskStatus == TaskMgr::complete;
  for (auto* name : {"Image_bg_finish", "Text_collect", "Text_task_done", "Button_task_reward"})
    utils::find(_panel, name).visible = done;
  for (auto* name : {"Image_bg", "Text_task", "Button_task"}) utils::find(_panel, name).visible = !done;
  utils::find(_panel, "Image_bg/Panel_go").visible = quest.has_value();  // else it leads nowhere
  for (auto* name : {"Text_task", "Text_task_done"})
    utils::find<Text>(_panel, name).setText(taskMgr->getRecommondTitle());
  // A loop that already plays is left alone, else a refresh would start it from the beginning.
  if (!done) _city.widget().stopTimeline("task_reward");
  else if (!_city.widget().playing("task_reward")) _city.widget().loop("task_reward");
  auto& badge = utils::find(_panel, "Image_num");
  badge.pos.x = done ? 618 : 56;  // on the corner of the button that shows
  showBadge(badge, taskMgr->getTotalFinishNum());
}

void QuestBar::tap() {
  // The guide moves on even when there is no quest. If its step ran, the scroll below is left out,
  // so that the two do not both move the map.
  bool moved = guideManager->endGuideManager(guideConfig::ClickTaskEnd) && _city.guide->gudieStep();
  auto quest = taskMgr->getRecommdReward();  // one that is complete is claimed by this
  if (!quest) return;
  if (quest->nTaskStatus == TaskMgr::complete) return shield(_city);  // GO comes where CLAIM was
  auto place = taskMgr->getRecommndTaskPos(quest->nCurrentTaskId);  // the star map and the campaign open by themselves
  if (!place || place->position <= 0 || moved) return;
  _city.scroll2Pos(place->position, MainCityLayer::Goal::task, paramsConfig::taskMenuMap(place->type));
  explainWay(*place);
}
