/*
 * Draws the day's points as a bar in a scrolling strip, with the reward boxes standing along it.
 * bind() has to come first: it keeps the panel and the bar, makes the boxes and scrolls to where
 * the player stands; show() then moves the bar and sets the boxes to their states, and can be
 * called again when the points change. Bar and boxes both go by equal parts per box, so the bar's
 * end meets a box just when its score is reached.
 */
#include "src/app/layers/task/DailyScore.h"

#include "gen/tables/dailymission_points.h"
#include "gen/Texts.h"
#include "src/app/config/uiTasks.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/framework/GlobalTools.h"

using utils::find;

static int scoreOf(int box) { return tables::dailymission_points[box].Score; }

/// How many percent of the bar a score fills: each box stands at the end of an equal part.
static float share(int score) {
  float filled = 0, before = 0, part = 100 / float(std::max<size_t>(taskMgr->_dailyAwardBoxs.size(), 1));
  for (auto& [id, box] : taskMgr->_dailyAwardBoxs) {
    float end = float(scoreOf(id));
    // With four boxes a part is 25. If the first two need 20 and 50 points, a score of 35 gives 25
    // + 25 * 15 / 30 = 37.5 percent. This counts on boxes that come in rising order of score.
    if (float(score) < end) return filled + part * std::max(0.f, float(score) - before) / (end - before);
    filled += part;
    before = end;
  }
  return std::min(filled, 100.f);
}

static void open(int box) {
  utils::createView<RewardBoxLayer>(taskMgr->getAwardList(box),
                                    Callback<>(taskMgr.get(), [box] { taskMgr->getBoxAward(box); }),
                                    [box] { return taskMgr->_dailyAwardBoxs[box].nState == TaskMgr::ready; });
}

void DailyScore::bind(Widget& panel) {
  _panel = &panel;
  _bar = &find<Bar>(panel, "ScrollView_box/Panel_bar/Image_bar");
  _bar->percent = _first = share(taskMgr->getDailyScoreInfo());
  auto& strip = find<Scroll>(panel, "ScrollView_box");

  auto pattern = utils::takeOut(find(strip, "Panel_box"));
  auto& track = find(strip, "Panel_bar");
  float x = track.box().x, step = track.size.x / float(std::max<size_t>(taskMgr->_dailyAwardBoxs.size(), 1));
  auto stand = [&](int id) -> Widget& {
    auto& box = strip.inner().add(pattern->clone());
    if (id) {
      constexpr const char* kinds[] = {"teal", "blue", "purple", "gold"};
      // _boxes already holds the mark at the start, so two boxes share a colour: the first two are
      // teal, the next two blue, then two purple, and gold from the seventh on. Without stand(0)
      // before them, size() - 1 would wrap around.
      std::string kind = std::string("box_") + kinds[std::min<size_t>((_boxes.size() - 1) / 2, 3)];
      for (auto* part : {"Image_closed", "Image_ready"})
        find<Image>(box, std::string("FileNode_box/") + part).setFrame(kind + ".png");
      find<Image>(box, "FileNode_box/Image_open").setFrame(kind + "_open.png");
    }
    box.pos.x = x;
    x += step;
    constexpr float seconds = uiConfig::dailyTaskPointScaleTime;
    find(box, "Image_lit").run(forever(seq({scaleTo(seconds, uiConfig::dailyTaskPointScale), scaleTo(seconds, 1)})));
    _boxes.push_back({id, &box});
    return find(box, "FileNode_box");
  };
  stand(0).visible = false;
  for (auto& [id, box] : taskMgr->_dailyAwardBoxs) utils::registerButtonCallBack(stand(id), [id = id] { open(id); });
  float shown = _bar->percent;  // but past no box that waits: tomorrow it is gone
  // The limit is the box's x as a percentage of the way the strip can scroll: with 1200 inside a
  // strip of 800 and a box at 300, that is 100 * 300 / 400 = 75.
  for (auto& [id, box] : _boxes)
    if (id && taskMgr->_dailyAwardBoxs[id].nState == TaskMgr::ready)
      shown = std::min(shown, 100 * box->box().x / (strip.inner().size.x - strip.size.x));
  strip.scrollTo({shown, 0});
}

void DailyScore::show(int filled) {
  float from = _bar->percent, to = share(filled);
  _bar->stopActions();
  _bar->run(eachFrame([this, from, to, run = 0.f](float dt) mutable {
    // dt adds up to 1, so growth takes a second; a fall is shown at once.
    run = to > from ? std::min(1.f, run + dt) : 1;
    _bar->percent = from + (to - from) * run;
    return run < 1;
  }));

  int score = taskMgr->getDailyScoreInfo();
  find<Text>(*_panel, "Text_score").setText(std::to_string(score));
  for (auto& [id, panel] : _boxes) {
    // The mark at the start is no box; it lights up with the first point.
    int state = id ? taskMgr->_dailyAwardBoxs[id].nState : score > 0 ? TaskMgr::opened : TaskMgr::shortOfPoints;
    find<Text>(*panel, "Text_score").setText(std::to_string(scoreOf(id)));
    find(*panel, "Image_lit").visible = state != TaskMgr::shortOfPoints;
    find(*panel, "Image_unlit").visible = state == TaskMgr::shortOfPoints;
    auto& box = find(*panel, "FileNode_box");
    find(box, "Image_closed").visible = state == TaskMgr::shortOfPoints;
    find(box, "Image_ready").visible = find(box, "Image_glow").visible = state == TaskMgr::ready;
    find(box, "Image_open").visible = state == TaskMgr::opened;
    if (state != TaskMgr::ready) box.stopTimeline("ready");
    else if (!box.playing("ready")) box.loop("ready");
  }
}

void DailyScore::showTimeLeft() {
  find<Text>(*_panel, "Text_refresh").setText(texts::RefreshAfterTips() + GetTime(store().dailyFlushLeft()));
}
