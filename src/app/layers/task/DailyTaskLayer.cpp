#include <cstdio>

#include "engine/draw/Particles.h"
#include "gen/Texts.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/config/uiTasks.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/Events.h"
#include "src/app/HandOver.h"
#include "src/app/layers/task/TaskIcon.h"
#include "src/app/modules/map/Sought.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Toast.h"
#include "src/framework/audio.h"
#include "src/framework/GlobalTools.h"

/// The day's missions. Their points open boxes; a tap on a mission tells about it and leads to where it is done.
class DailyTaskLayer : public BasicLayer {
public:
  DailyTaskLayer() {
    initUI("res/ui/Layer/city_build_bar_dailytask.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_info", [this] { ui("Panel_info").visible = false; });
    onRelease("Panel_info/Panel_info/Button_goto", [this] { go(*about(_told)); });
    ui("Panel_info").visible = false;
    _rewardRow = take(ui("Panel_reward"), "Panel_item");
    buildBoxes();
    buildMissions();
    listen(REFRESH_DAILY_TASK, [this] { refresh(); });
    listen(onSCUseItemResp, [this](const SCUseItemResp& r) {
      if (r.nType == REWARD_TYPE_TASK) showRewards(r.vItems);
    });
    every(1, [this] { showTimeLeft(); });
    after(0, [this] { celebrate(); });
  }

private:
  using About = tables::dailymission_dailymissionRow;
  struct Tile {
    int id;
    Widget* panel;
  };
  static const About* about(int mission) { return tables::dailymission_dailymission.find(mission); }
  static int baseLevel() { return store()._buildMgr.levelOf(buildings::CommandCenter); }
  static bool locked(int mission) { return about(mission)->UnlockLevel > baseLevel(); }
  static bool done(const DailyTaskItem& mission) { return mission.nMax > 0 && mission.nCur >= mission.nMax; }
  std::shared_ptr<Widget> take(Widget& from, const char* pattern) {
    auto taken = std::static_pointer_cast<Widget>(ui(from, pattern).hold());
    taken->remove();
    return taken;
  }

  void onEnter() override {
    int score = taskMgr->getDailyScoreInfo();
    bar().percent = 100 * share(score);
    ui<Scroll>("Panel_score/ScrollView_box").scrollTo({bar().percent, 0});
    showScore();
    showTimeLeft();
    showMissions();
  }
  void refresh() {
    showScore();
    static constexpr float seconds = 1;
    float from = bar().percent, to = 100 * share(store()._playerData.stDaily.nScore);
    bar().stopActions();
    bar().run(eachFrame([this, from, to, run = 0.f](float dt) mutable {
      run = to > from ? std::min(seconds, run + dt) : seconds;
      bar().percent = from + (to - from) * run / seconds;
      return run < seconds;
    }));
    after(uiConfig::dailyTaskGouDelayTime, [this] { showMissions(); });
  }

  // Points and boxes

  Bar& bar() { return ui<Bar>("Panel_score/ScrollView_box/Panel_bar/Image_bar"); }
  /// How much of the bar a score fills: each box stands at the end of an equal part.
  static float share(int score) {
    float filled = 0, before = 0, part = 1 / float(std::max<size_t>(taskMgr->_dailyAwardBoxs.size(), 1));
    for (auto& [id, box] : taskMgr->_dailyAwardBoxs) {
      float end = float(boxScore(id));
      if (float(score) < end) return filled + part * std::max(0.f, float(score) - before) / (end - before);
      filled += part;
      before = end;
    }
    return std::min(filled, 1.f);
  }
  static int boxScore(int box) {
    auto* row = tables::dailymission_points.find(box);
    return row ? row->Score : 0;
  }

  void buildBoxes() {
    auto& strip = ui<Scroll>("Panel_score/ScrollView_box").inner();
    auto pattern = take(strip, "Panel_box");
    auto& track = ui(strip, "Panel_bar");
    float x = track.box().x, step = track.size.x / float(std::max<size_t>(taskMgr->_dailyAwardBoxs.size(), 1));
    auto stand = [&](int id) {
      auto& box = strip.add(pattern->clone());
      box.pos.x = x;
      x += step;
      constexpr float seconds = uiConfig::dailyTaskPointScaleTime;
      ui(box, "Image_lit").run(forever(seq({scaleTo(seconds, uiConfig::dailyTaskPointScale), scaleTo(seconds, 1)})));
      _boxes.push_back({id, &box});
      return &box;
    };
    ui(*stand(0), "FileNode_box").visible = false;  // where the bar begins
    for (auto& [id, box] : taskMgr->_dailyAwardBoxs)
      onRelease(ui(*stand(id), "FileNode_box"), [this, id = id] { openBox(id); });
  }
  void openBox(int id) {
    auto claim = own([id] { taskMgr->getBoxAward(id); });
    utils::createView<RewardBoxLayer>(taskMgr->getAwardList(id), Callback<>(claim),
                                      taskMgr->_dailyAwardBoxs[id].nState == TaskMgr::ready);
  }

  void showScore() {
    int score = taskMgr->getDailyScoreInfo();
    ui<Text>("Panel_score/Text_score").setText(std::to_string(score));
    for (auto& [id, panel] : _boxes) {
      int state = id ? taskMgr->_dailyAwardBoxs[id].nState : score > 0 ? TaskMgr::opened : TaskMgr::shortOfPoints;
      ui<Text>(*panel, "Text_score").setText(std::to_string(boxScore(id)));
      ui(*panel, "Image_lit").visible = state != TaskMgr::shortOfPoints;
      ui(*panel, "Image_unlit").visible = state == TaskMgr::shortOfPoints;
      auto& box = ui(*panel, "FileNode_box");
      ui(box, "Image_closed").visible = state == TaskMgr::shortOfPoints;
      ui(box, "Image_ready").visible = ui(box, "Image_glow").visible = state == TaskMgr::ready;
      ui(box, "Image_open").visible = state == TaskMgr::opened;
      if (state != TaskMgr::ready) box.stopTimeline("ready");
      else if (!box.playing("ready")) box.loop("ready");
    }
  }
  void showTimeLeft() {
    ui<Text>("Panel_score/Text_refresh").setText(texts::RefreshAfterTips() + GetTime(store().dailyFlushLeft()));
  }

  // Missions

  void buildMissions() {
    auto pattern = take(missions().inner(), "Panel_task");
    for (auto& [id, mission] : taskMgr->_dailyContainers) {
      auto& tile = missions().inner().add(pattern->clone());
      tile.pressZoom = false;
      tile.onPhase = [&tile](TouchPhase phase, const Touch&) {
        float size = phase == TouchPhase::began ? uiConfig::wishingPanelChoiceScale : 1;
        tile.scale = {size, size};
      };
      onRelease(
          tile, [this, id = id] { tap(id); }, Click::silent);
      _tiles.push_back({id, &tile});
    }
  }
  Scroll& missions() { return ui<Scroll>("ScrollView_task"); }

  /// What has just been completed comes first, then what can be done, what is done, and what has to wait.
  void showMissions() {
    for (auto& tile : _tiles) fill(tile);
    std::ranges::stable_sort(_tiles, {}, [](auto& tile) {
      auto& mission = taskMgr->_dailyContainers[tile.id];
      return done(mission) ? (mission.bPlay ? 2 : 0) : locked(tile.id) ? 3 : 1;
    });
    constexpr size_t across = 3;
    constexpr float gap = 8;
    auto& list = missions();
    Vec2 cell = _tiles.empty() ? Vec2{} : _tiles[0].panel->size + Vec2{gap, gap};
    list.setInnerSize({list.size.x, cell.y * float((_tiles.size() + across - 1) / across)});
    for (size_t i = 0; i < _tiles.size(); i++) {
      _tiles[i].panel->setZ(int(i));
      _tiles[i].panel->pos = {cell.x * (float(i % across) + .5f),
                              list.inner().size.y - cell.y * (float(i / across) + .5f)};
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
    std::snprintf(ratio, sizeof ratio, "%.14g%%", mission.nMax > 0 ? mission.nCur * 100. / mission.nMax : 0);
    ui<Text>(panel, "Text_ratio").setText(ratio);
    ui(panel, "Image_done").visible = ui(panel, "Text_done").visible = done(mission);
    ui(panel, "Image_lock").visible = locked(tile.id);
  }
  void showIcon(Node& panel, const About& row) {
    std::string kind = uiConfig::dailyTaskPanelImgList(row.DailyTaskType);
    auto& icon = ui(panel, "FileNode_icon");
    showTaskIcon(icon, kind.empty() ? "Panel_produceres" : kind,
                 uiConfig::dailyTaskIconList(row.DailyTaskType, row.Param2), !kind.empty());
    icon.grey = locked(row.id);
  }

  void celebrate() {
    for (auto& [id, panel] : _tiles) {
      auto& mission = taskMgr->_dailyContainers[id];
      if (!done(mission) || mission.bPlay) continue;
      audio::playSound("sound/city_pow_expup_fly.wav");
      constexpr Vec2 rise{0, uiConfig::dailyTaskCompleteGouMoveOffsetY};
      constexpr float seconds = uiConfig::dailyTaskCompleteGouMoveTime;
      auto& text = ui(*panel, "Text_done");
      text.opacity = 0;
      text.pos = text.pos - rise;
      text.run(together({fadeIn(seconds), moveBy(seconds, rise)}));
      std::vector<Action> beats;
      for (auto& beat : uiConfig::dailyTaskTextCompleteScale) beats.push_back(scaleTo(beat.seconds, beat.scale));
      ui(*panel, "Image_done").run(seq(beats));
      flyPoints(id, panel->toWorld(panel->size * .5f));
    }
  }
  /// The points go to the end of the bar. Then the server hears that they have been seen, and counts them.
  void flyPoints(int mission, Vec2 from) {
    auto& sparks = make<Particles>(10, "map/png/ui_par_exp.plist");
    sparks.pos = from;
    auto& full = bar();
    sparks.run(
        seq({moveTo(uiConfig::dailytaskParticleMoveTime, full.toWorld(full.size * Vec2{full.percent / 100, .5f})),
             call([mission, &sparks] {
               audio::playSound("sound/city_pow_expup_changenum.wav");
               taskMgr->sendCompeteAnimation(mission);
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
    ui("Panel_info").visible = true;
    auto& panel = ui("Panel_info/Panel_info");
    showIcon(panel, row);
    ui(panel, "Image_done").visible = done(mission);
    ui<Text>(panel, "Panel_title/Text_title").setText(utils::capitals(row.Title));
    ui<Text>(panel, "Text_text").setText(row.Text);
    ui<Text>(panel, "Text_info").setText(row.Text_info);
    ui<Text>(panel, "Text_finished").setText(texts::FinishedTimesTips(mission.nCur, mission.nMax));
    ui<Text>(panel, "Text_gained")
        .setText(texts::GainedTimesTips(mission.nCur * row.integral, mission.nMax * row.integral));
    ui(panel, "Button_goto").enable(wayTo(id) != Way::none);
  }

  enum class Way { none, help, building, secondBuilding, alliance, map, bag };
  static Way wayTo(int mission) {
    switch (mission) {
      case 1: return Way::help;
      case 2:
      case 3:
      case 21:
      case 27: return Way::none;
      case 10: return Way::alliance;
      case 19:
      case 20: return playerDataMgr->isHaveUnion() ? Way::alliance : Way::none;
      case 11:
      case 12:
      case 13:
      case 14:
      case 16: return Way::map;
      case 22: return Way::bag;
      case 23:
      case 24:
      case 25:
      case 26: return Way::secondBuilding;
      default: return Way::building;
    }
  }
  void go(const About& row) {
    auto& player = ::store();
    auto way = wayTo(row.id);
    if (way == Way::help) return utils::createView1<UnionCDList>();
    int place = 0;
    if (way == Way::secondBuilding) place = player._buildMgr.getBuildingSecondMaxLevelPos(row.Unlock_needbuilding);
    else if (auto* slot = way == Way::building ? player._buildMgr.highest(row.Unlock_needbuilding) : nullptr)
      place = slot->npos;
    if (place) handOver.mainCityBuildingPos = place;  // the base reads it as it comes back
    close();
    if (way == Way::map) {
      constexpr int gathers = 8;
      if (row.DailyTaskType == gathers) soughtOnMap = Sought{.resource = row.Param2};
      utils::pushLayer<LoadingLayer>(MapEntry{});
    }
    if (way == Way::bag) utils::createView1<PackageLayer>();
    if (way == Way::alliance) unionMgr->getMyUnion();
  }

  /// What a box has brought rises over the screen and fades.
  void showRewards(const std::vector<itemData>& items) {
    Vec2 place = _rewardRow->pos;
    for (auto& item : items) {
      auto& row = ui("Panel_reward").add(_rewardRow->clone());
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

  std::vector<Tile> _tiles, _boxes;  // the first of the boxes is none: the bar begins there
  std::shared_ptr<Widget> _rewardRow;
  int _told = 0;  // the mission that the player reads about
};
OPENS(DailyTaskLayer);
