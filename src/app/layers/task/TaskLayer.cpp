/*
 * Shows the quests as rows along with the recommended one, or the details of a single quest in
 * their place. The panels read their data from taskMgr by quest id, and claims go out through it;
 * the REFRESH_TASK event brings the screen in line again. refresh() compares the rows with what
 * taskMgr still holds, slides out those that are gone and adds new ones when the slide is over,
 * and it sees to the recommended quest and the open details. GO hands its target to the base
 * through handOver.
 */
#include "common/Quests.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/tables/task_task.h"
#include "gen/Texts.h"
#include "src/app/config/uiTasks.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/Events.h"
#include "src/app/HandOver.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/task/GoTo.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/layers/task/TaskIcon.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Navigation.h"
#include "src/framework/DoubleTap.h"

/// The player's quests: the recommended one above the others. A tap on one tells what it is about and what it brings.
class TaskLayer : public BasicLayer {
public:
  TaskLayer() {
    initUI("res/ui/Layer/task_main.xml");
    // From the details the button goes back to the list first, and from the list out of the
    // screen.
    onRelease("Panel_topbar/Button_back", [this] { detail().visible ? showDetail(false) : close(); });
    onRelease(recommended(), [this] { open(_shown); });
    onRelease(ui(recommended(), "Button_claim"), [this] { taskMgr->getRewardByID(_shown); });
    onRelease(ui(recommended(), "Button_goto"), [this] { go(); });
    onRelease(ui(detail(), "Button_claim"), [this] {
      taskMgr->getRewardByID(_told);
      showDetail(false);
      // The list is back under the finger, and a second tap must not land on a row.
      shield(*this);
    });
    _pattern = utils::takeOut(ui(list(), "Panel_task"));
    // Measured before anything slides or shrinks; both are put back to these values later.
    _place = recommended().pos;
    _detailSize = detail().size;
    detail().visible = false;
    listen(REFRESH_TASK, [this] { refresh(); });
    listen(onSCUseItemResp, [](const SCUseItemResp& r) {
      if (r.nType == REWARD_TYPE_TASK) utils::createView<RewardBoxLayer>(r.vItems);
    });
    for (auto& quest : taskMgr->getNormalTaskList()) addRow(quest.nCurrentTaskId);
  }

private:
  using Quest = TaskMgr::Quest;
  struct Row {
    int id;
    Widget* panel;
  };
  static constexpr float slideTime = .3f;
  void onEnter() override {
    fillRows();
    refresh();
  }
  Scroll& list() { return ui<Scroll>("ScrollView_task"); }
  Widget& recommended() { return ui("Panel_recommend"); }
  Widget& detail() { return ui("Panel_detail"); }

  // Null once the quest has left taskMgr; refresh() tells by that which rows have to go.
  static Quest* held(int id) {
    auto found = taskMgr->_containers.find(id);
    return found == taskMgr->_containers.end() ? nullptr : &found->second;
  }
  static auto& about(int id) { return tables::task_task[id]; }
  static float share(const Quest& quest) {
    // An end value of 0 gives 0 and so counts as not done; 30 of 120 gives .25, and a value at or
    // past the end gives exactly 1, so callers can compare with ==.
    return quest.nEndValue > 0 ? std::min(1.f, float(quest.nCurrentValue) / float(quest.nEndValue)) : 0;
  }

  /// An Include of Node/task.xml.
  void show(Node& cell, const Quest& quest) {
    // Entries start at id 1, so Type 8 is Panel_killmonster and 14 is Panel_gather. The empty
    // ones, 9 to 13, fall back to Panel_explore.
    constexpr uiConfig::ById<const char*, 16> kinds{
        1,
        {"Panel_upgrade", "Panel_build", "Panel_train", "Panel_attack", "Panel_produceres", "Panel_levelup",
         "Panel_defense", "Panel_killmonster", "", "", "", "", "", "Panel_gather", "Panel_buildtrap",
         "Panel_research"}};
    auto& row = about(quest.nCurrentTaskId);
    std::string_view kind = kinds[row.Type];
    showTaskIcon(ui(cell, "FileNode_icon"), kind.empty() ? "Panel_explore" : kind,
                 uiConfig::taskIconList(row.Type, row.X));
    ui<Text>(cell, "Text_name").setText(row.Title);
    ui<Text>(cell, "Panel_bar/Text_num")
        .setText(utils::toDiamondChar(quest.nCurrentValue) + "/" + utils::toDiamondChar(quest.nEndValue));
    ui<Bar>(cell, "Panel_bar/Image_bar").percent = 100 * share(quest);
  }

  // The list

  void addRow(int id) {
    auto& panel = list().inner().add(_pattern->clone());
    _rows.push_back({id, &panel});
    // The id is captured and not the index, as _rows is sorted and thinned out later.
    onRelease(panel, [this, id] { open(id); });
    onRelease(ui(panel, "Button_claim"), [id] { taskMgr->getRewardByID(id); });
  }
  void fillRows() {
    for (auto& row : _rows) fill(row);
  }
  void fill(const Row& row) {
    auto* quest = held(row.id);
    if (!quest) return;  // it has just left, and so will the row
    // Changes the quest in taskMgr itself: 130 of 100 becomes 100 of 100 for whoever reads it
    // next.
    quest->nCurrentValue = std::min(quest->nCurrentValue, quest->nEndValue);
    show(ui(*row.panel, "FileNode_task"), *quest);
    bool done = share(*quest) == 1;
    static_cast<Panel&>(*row.panel).setFrame(done ? "ui_row_on.png" : "ui_row.png");
    ui(*row.panel, "Button_claim").visible = done;
    ui(*row.panel, "Image_info").visible = !done;
  }
  void arrange() {
    std::ranges::sort(_rows, {}, [](auto& row) {
      auto* quest = held(row.id);
      // Higher status first through the minus sign, then the lower Propity. The id settles ties,
      // so equal quests don't swap places from one sort to the next.
      return std::tuple(quest ? -quest->nTaskStatus : 0, about(row.id).Propity, row.id);
    });
    for (int z = 0; auto& row : _rows) row.panel->setZ(z++);
    layOut();
  }
  /// Without a recommended quest the others have its place as well.
  void layOut() {
    bool alone = !taskMgr->getRecommondTask();
    // Resizes on a change alone; otherwise each call would add the height again. With a panel of
    // 120 the list gains 132 and later gives 132 back.
    if (std::exchange(_alone, alone) != alone) {
      constexpr float gap = 12;
      float more = (recommended().size.y + gap) * (alone ? 1.f : -1.f);
      list().resize(list().size + Vec2{0, more});
      // Moves the anchor along with the growth, so the lower edge stays where it was and the list
      // grows upwards.
      list().pos.y += list().anchor.y * more;
    }
    list().stack(10);
    ui("Text_none").visible = alone && _rows.empty();
  }

  /// Rows of claimed quests slide out; what has followed them takes their place.
  void refresh() {
    auto gone = std::ranges::partition(_rows, [](auto& row) { return held(row.id); });
    std::vector<std::shared_ptr<Node>> leaving;
    for (auto& row : gone) {
      row.panel->touchable = ui(*row.panel, "Button_claim").touchable = false;
      row.panel->run(slideOut());
      // Held beyond the erase below, since the panels are still sliding and are removed when
      // slideTime is over.
      leaving.push_back(row.panel->hold());
    }
    _rows.erase(gone.begin(), gone.end());
    if (leaving.empty()) arrange();
    else
      after(slideTime, [this, leaving] {
        for (auto& panel : leaving) panel->remove();
        // Another refresh may have added the quest during the slide, so it is looked up before a
        // row is made.
        for (auto& quest : taskMgr->getNewTask())
          if (std::ranges::find(_rows, quest.nCurrentTaskId, &Row::id) == _rows.end()) addRow(quest.nCurrentTaskId);
        fillRows();
        arrange();
      });
    showRecommended();
    if (detail().visible) held(_told) ? tell(_told) : showDetail(false);
  }
  static Action slideOut() { return together({moveBy(slideTime, {-display::width, 0}), fadeOut(slideTime)}); }

  // The recommended quest

  void showRecommended() {
    auto quest = taskMgr->getRecommondTask();
    int before = std::exchange(_shown, quest ? quest->nCurrentTaskId : 0);
    // At the first showing, or with the same quest, there is nothing to slide out.
    if (!before || before == _shown) return fillRecommended();
    recommended().stopActions();
    recommended().pos = _place;
    recommended().run(seq({slideOut(), call([this] {
                             recommended().pos = _place;
                             fillRecommended();
                           }),
                           fadeIn(slideTime)}));
  }
  void fillRecommended() {
    auto quest = taskMgr->getRecommondTask();
    recommended().visible = quest && !detail().visible;
    // Before the return below, because the list has to grow when there is no quest.
    layOut();
    if (!quest) return;
    show(ui(recommended(), "FileNode_task"), *quest);
    bool done = share(*quest) == 1;
    ui(recommended(), "Button_claim").visible = done;
    ui(recommended(), "Button_goto").visible = !done;
  }
  void go() {
    auto quest = taskMgr->getRecommondTask();
    if (!quest) return;
    // Called with true, it may have popped this layer and pushed another already; the place is
    // then empty.
    auto place = taskMgr->getRecommndTaskPos(quest->nCurrentTaskId, true);
    // Set before close(), as the base reads it on coming back; without a place an old target is
    // cleared.
    handOver.mainCityBuildingPos = place ? std::optional(place->position) : std::nullopt;
    handOver.mainCityQuest = place ? place->type : 0;
    close();  // unless the star map or the campaign stands in its place by now
    if (place) explainWay(*place);
  }

  // One quest

  void open(int id) {
    tell(id);
    shield(*this);
  }
  void tell(int id) {
    auto* quest = held(id);
    if (!quest) return;
    _told = id;
    auto& row = about(id);
    ui<Text>(detail(), "Panel_title/Text_title")
        .setText(utils::capitals(quests::isRecommended(id) ? texts::TaskLayerTips() : texts::TaskLayer2Tips()));
    ui<Text>(detail(), "Text_desc").setText(row.Desc);
    show(ui(detail(), "FileNode_task"), *quest);
    std::vector<itemData> rewards;
    // Unused slots are skipped: those with a negative item or without a positive count. Item 0
    // passes.
    for (auto [item, count] : {std::pair{row.RewardType1, row.RewardQuantity1},
                               {row.RewardType2, row.RewardQuantity2},
                               {row.RewardType3, row.RewardQuantity3},
                               {row.RewardType4, row.RewardQuantity4}})
      if (item >= 0 && count > 0) rewards.push_back({.nItemID = item, .nCnt = count});
    // A quest opened before may have left the panel shorter, so it starts from the full size.
    detail().resize(_detailSize);
    utils::fillItemList(detail(), rewards, "");
    auto& claim = ui(detail(), "Button_claim");
    claim.enable(quest->nTaskStatus == TaskMgr::complete);
    showDetail(true);
  }
  void showDetail(bool shown) {
    detail().visible = shown;
    list().visible = !shown;
    recommended().visible = !shown && taskMgr->getRecommondTask();
  }

  std::shared_ptr<Widget> _pattern;  // of the rows
  std::vector<Row> _rows;
  Vec2 _place, _detailSize;   // of the recommended quest; of the tallest detail view
  int _shown = 0, _told = 0;  // the recommended quest; the one that the player reads about
  bool _alone = false;        // the list has the whole page
};
OPENS(TaskLayer);
