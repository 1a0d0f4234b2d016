/*
 * Shows the day's missions as tiles in three columns, along with the score bar. The constructor
 * makes the tiles once from taskMgr; arrange() fills, sorts and places the same tiles again after
 * changes. On the first entry the missions that are done but not yet celebrated send their points
 * flying to the bar, and when they land the server is told. A refresh event updates the bar and
 * the open mission at once, and the tiles after a delay. Answers that carry rewards for tasks let
 * rows rise over the screen.
 */
#include <cstdio>

#include "engine/scene/Particles.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/items_Item.h"
#include "gen/Texts.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/config/uiTasks.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/task/DailyScore.h"
#include "src/app/layers/task/GoTo.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/layers/task/TaskIcon.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"

/// The day's missions. Their points open boxes; a tap on a mission tells about it and leads to where it is done.
class DailyTaskLayer : public BasicLayer {
public:
  DailyTaskLayer() {
    initUI("res/ui/Layer/city_build_bar_dailytask.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_info", [this] { reveal(ui("Panel_info"), false); });
    onRelease("Panel_info/Panel_info/Button_goto", [this] { goToMission(_told); });
    ui("Panel_info").visible = false;
    _rewardRow = utils::takeOut(ui("Panel_reward/Panel_item"));
    _score.bind(ui("Panel_score"));
    buildMissions();
    listen(REFRESH_DAILY_TASK, [this] { refresh(); });
    listen(onSCUseItemResp, [this](const SCUseItemResp& r) {
      if (r.nType == REWARD_TYPE_TASK) showRewards(r.vItems);
    });
    every(1, [this] { _score.showTimeLeft(); });
  }

private:
  using About = tables::dailymission_dailymissionRow;
  struct Tile {
    int id;
    Widget* panel;
  };
  // locked(), fill() and tell() use the result unchecked, so a mission of
  // taskMgr->_dailyContainers must have a row in the table.
  static const About* about(int mission) { return tables::dailymission_dailymission.find(mission); }
  static int baseLevel() { return buildMgr().levelOf(buildings::CommandCenter); }
  static bool locked(int mission) { return about(mission)->UnlockLevel > baseLevel(); }
  // A mission with nMax 0 does not count as done, whatever nCur is.
  static bool done(const DailyTaskItem& mission) { return mission.nMax > 0 && mission.nCur >= mission.nMax; }

  void onEnter() override {
    // True on the first entry alone; coming back from another screen must not play the celebration
    // again.
    bool opens = !std::exchange(_isOpen, true);
    _score.show(opens ? taskMgr->getDailyScoreInfo() : score());
    arrange();
    // The tile is copied into the callback: a reference would name another mission once arrange()
    // has sorted _tiles.
    for (auto& tile : _tiles)
      if (auto& mission = taskMgr->_dailyContainers[tile.id]; opens && done(mission) && !mission.bPlay)
        after(0, [this, tile] { celebrate(tile); });
  }
  static int score() { return store()._playerData.stDaily.nScore; }
  /// What is done stays in its place for a moment, so that everybody sees it.
  void refresh() {
    _score.show(score());
    if (ui("Panel_info").visible) tell(_told);
    // A refresh within the delay replaces the one that waits, so several in a row end in one
    // rearrangement.
    stopActions(arranging);
    run(seq({delay(uiConfig::dailyTaskGouDelayTime), call([this] { arrange(fadeTime); })}), arranging);
  }

  void buildMissions() {
    auto pattern = utils::takeOut(ui(missions(), "Panel_task"));
    for (auto& [id, mission] : taskMgr->_dailyContainers) {
      auto& tile = missions().inner().add(pattern->clone());
      utils::shrinkUnderFinger(tile);
      onRelease(
          tile, [this, id = id] { tap(id); }, Click::silent);
      _tiles.push_back({id, &tile});
    }
  }
  Scroll& missions() { return ui<Scroll>("ScrollView_task"); }

  /// What has just been completed comes first, then what can be done, what is done, and what has to wait. Those that
  /// change their places fade out and in; until then nobody can tap them: another mission would come under the finger.
  void arrange(float fade = 0) {
    for (auto& tile : _tiles) fill(tile);
    // Keys 0 to 3 follow that order; bPlay tells a mission celebrated before from a new one. The
    // sort is stable, so missions with the same key keep their order and don't move about for
    // nothing.
    std::ranges::stable_sort(_tiles, {}, [](auto& tile) {
      auto& mission = taskMgr->_dailyContainers[tile.id];
      return done(mission) ? (mission.bPlay ? 2 : 0) : locked(tile.id) ? 3 : 1;
    });
    constexpr size_t across = 3;
    auto& list = missions();
    Vec2 cell = _tiles.empty() ? Vec2{} : _tiles[0].panel->size;
    // Rounded up to whole rows: seven tiles give (7 + 2) / 3 = 3. The height must be set before
    // the loop, which measures from the top of the inner area.
    list.setInnerSize({list.size.x, cell.y * float((_tiles.size() + across - 1) / across)});
    for (size_t i = 0; i < _tiles.size(); i++) {
      auto& tile = *_tiles[i].panel;
      // The centre of the cell, with y growing upwards. Tile 4 is in column 1 and row 1, both
      // counted from 0: 1.5 cells from the left and 1.5 from the top.
      Vec2 place{cell.x * (float(i % across) + .5f), list.inner().size.y - cell.y * (float(i / across) + .5f)};
      tile.setZ(int(i));
      tile.stopActions();
      // Without a fade, or already in place, a tile is set at once. Its opacity is restored too,
      // since stopActions() may have cut a fade halfway.
      tile.touchable = !fade || tile.pos == place;
      if (tile.touchable) tile.pos = place, tile.opacity = 255;
      else
        tile.run(seq({fadeOut(fade), call([&tile, place] { tile.pos = place; }), fadeIn(fade),
                      call([&tile] { tile.touchable = true; })}));
    }
  }
  void fill(const Tile& tile) {
    auto& mission = taskMgr->_dailyContainers[tile.id];
    auto& row = *about(tile.id);
    auto& panel = *tile.panel;
    showIcon(panel, row);
    ui<Text>(panel, "Text_name").setText(row.Title);
    ui<Text>(panel, "Text_points").setText("+" + std::to_string(row.integral));
    char ratio[32];
    // %.14g leaves out needless zeros: 1 of 8 gives 12.5%, 1 of 4 gives 25%, and a mission with
    // nMax 0 gives 0%.
    std::snprintf(ratio, sizeof ratio, "%.14g%%", mission.nMax > 0 ? mission.nCur * 100. / mission.nMax : 0);
    ui<Text>(panel, "Text_ratio").setText(ratio);
    ui(panel, "Image_done").visible = ui(panel, "Text_done").visible = done(mission);
    ui(panel, "Image_lock").visible = locked(tile.id);
  }
  void showIcon(Node& panel, const About& row) {
    std::string kind = uiConfig::dailyTaskPanelImgList(row.DailyTaskType);
    auto& icon = ui(panel, "FileNode_icon");
    // A type without a panel of its own borrows one, and then goes without the mark.
    showTaskIcon(icon, kind.empty() ? "Panel_produceres" : kind,
                 uiConfig::dailyTaskIconList(row.DailyTaskType, row.Param2), !kind.empty());
    icon.grey = locked(row.id);
  }

  void celebrate(const Tile& tile) {
    audio::playSound("sound/city_pow_expup_fly.wav");
    constexpr Vec2 rise{0, uiConfig::dailyTaskCompleteGouMoveOffsetY};
    constexpr float seconds = uiConfig::dailyTaskCompleteGouMoveTime;
    auto& text = ui(*tile.panel, "Text_done");
    text.opacity = 0;
    // Set down by as much as it then rises, so it ends where the layout has it.
    text.pos = text.pos - rise;
    text.run(together({fadeIn(seconds), moveBy(seconds, rise)}));
    std::vector<Action> beats;
    for (auto& beat : uiConfig::dailyTaskTextCompleteScale) beats.push_back(scaleTo(beat.seconds, beat.scale));
    ui(*tile.panel, "Image_done").run(seq(beats));
    flyPoints(tile.id, tile.panel->toWorld(tile.panel->size * .5f));
  }
  /// The points go to the bar. Then the server hears that they have been seen, and counts them.
  void flyPoints(int mission, Vec2 from) {
    auto& sparks = make<Particles>(10, "map/png/ui_par_exp.plist");
    sparks.pos = from;
    sparks.run(seq({moveTo(uiConfig::dailytaskParticleMoveTime, _score.target()), call([mission, &sparks] {
                      audio::playSound("sound/city_pow_expup_changenum.wav");
                      if (done(taskMgr->_dailyContainers[mission]))  // else another day has begun
                        taskMgr->sendCompeteAnimation(mission);
                      // What is already in the air gets .8 seconds to fade before the node removes
                      // itself.
                      sparks.stopEmission();
                    }),
                    delay(.8f), removeSelf()}));
  }

  void tap(int mission) {
    if (!locked(mission)) return tell(mission);
    audio::playSound("sound/city_buzzerror.wav");
    utils::createView<NoticeLayer>(uiConfig::dungeonNoticeIcon, texts::dailytask_locktext(about(mission)->UnlockLevel),
                                   uiConfig::noticePos[1], NoticeKind::plain, true);
  }
  void tell(int id) {
    _told = id;
    auto& mission = taskMgr->_dailyContainers[id];
    auto& row = *about(id);
    reveal(ui("Panel_info"), true);
    auto& panel = ui("Panel_info/Panel_info");
    showIcon(panel, row);
    ui(panel, "Image_done").visible = done(mission);
    ui<Text>(panel, "Panel_title/Text_title").setText(utils::capitals(row.Title));
    ui<Text>(panel, "Text_text").setText(row.Text);
    ui<Text>(panel, "Text_info").setText(row.Text_info);
    ui<Text>(panel, "Text_finished").setText(texts::FinishedTimesTips(mission.nCur, mission.nMax));
    // Points go by times done: 2 of 5 times at 10 points each read as 20 of 50.
    ui<Text>(panel, "Text_gained")
        .setText(texts::GainedTimesTips(mission.nCur * row.integral, mission.nMax * row.integral));
    // One text decides both: if there is something to read here, the button is off, and
    // goToMission() would refuse as well.
    auto onFoot = wayOnFoot(id);
    ui(panel, "Button_goto").enable(onFoot.empty());
    ui<Text>(panel, "Text_onfoot").setText(onFoot);
  }

  /// What a box has brought rises over the screen and fades.
  void showRewards(const std::vector<itemData>& items) {
    Vec2 place = _rewardRow->pos;
    for (auto& item : items) {
      auto& row = ui("Panel_reward").add(_rewardRow->clone());
      // Rows stand one below the other, from the place that the taken-out pattern had.
      row.pos = place;
      place.y -= row.size.y;
      auto* known = tables::items_Item.find(item.nItemID);
      ui<Image>(row, "Image_icon").setFrame(known ? known->item_icon + ".png" : "");
      ui<Text>(row, "Text_count").setText("+" + utils::toDiamondChar(item.nCnt));
      row.opacity = 0;
      constexpr float up = uiConfig::daiyTaskRewardItemMoveUpTime;
      row.run(seq({fadeIn(uiConfig::daiyTaskRewardItemFadeInTime), delay(uiConfig::daiyTaskRewardItemDelayTime),
                   together({moveBy(up, {0, uiConfig::daiyTaskRewardItemMoveUpOffset}), fadeOut(up)}), removeSelf()}));
    }
  }

  // With a tag of its own the delayed arrangement can be stopped without touching the layer's
  // other actions.
  static constexpr int arranging = 1;  // tag of the action
  static constexpr float fadeTime = .15f;
  DailyScore _score;
  std::vector<Tile> _tiles;
  std::shared_ptr<Widget> _rewardRow;
  int _told = 0;  // the mission that the player reads about
  bool _isOpen = false;
};
OPENS(DailyTaskLayer);
