/*
 * Lays out a chapter's levels as a scrolling path and opens the one that is tapped. build clones
 * the layout's patterns into nodes, arrange places them from the bottom up, and addRoad joins
 * neighbours. On entry and on REFRESH_LEVEL_LIST, show derives the states from levelMgr's current
 * level and goTo scrolls to the wanted one. scrolled then brings the arrows and the chapter's
 * picture in line with the position. _nodes and _tops run parallel, so an index into one fits the
 * other.
 */
#include <numbers>

#include "gen/tables/chapter_Sheet1.h"
#include "gen/Texts.h"
#include "src/app/config/uiBattle.h"
#include "src/app/layers/battle/LevelNode.h"
#include "src/app/layers/battle/Screens.h"
#include "src/app/layers/guide/GuidedLayer.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Toast.h"

using namespace uiConfig;

/// The path through a chapter, from its first level at the bottom to the last at the top.
class LevelSelectLayer : public GuidedLayer {
public:
  LevelSelectLayer(int chapter, int level)
      : GuidedLayer(guideConfig::levelSelectTriggerArray), _chapterId(chapter), _jumpLevelID(level) {
    initUI("res/ui/Layer/level_selection.xml");
    onRelease("Panel_top/Button_back", [this] {
      guideManager->endGuideManager(guideConfig::levelSelectEnd);
      close();
    });
    if (auto* about = tables::chapter_Sheet1.find(chapter)) {
      ui<Text>("Panel_top/Chapter_name").setText(utils::capitals(about->Des));
      ui<Image>("Image_chapter").setFrame(about->UI_icon + ".png");
    }
    // Kept before any scrolling, because scrolled computes the picture's place from this value;
    // starting from the current position would add up the shifts.
    _pictureY = ui("Image_chapter").pos.y;
    for (auto* arrow : {"Image_arrowup", "Image_arrowdown"})
      ui(arrow).run(forever(seq({fadeOut(.5f), fadeIn(.5f), delay(dungeonImgTipDelayTime)})));
    build();
    path().onScroll = [this](ScrollEvent) { scrolled(); };
    listen(REFRESH_LEVEL_LIST, [this] { show(); });
  }

private:
  Scroll& path() { return ui<Scroll>("ScrollView_level"); }

  void build() {
    auto pattern = [this](const char* name) { return utils::takeOut(ui(path(), name)); };
    // The patterns leave the path before removeChildren empties it, and serve for cloning until
    // build ends.
    auto boss = pattern("panel_boss"), station = pattern("panel_monster"), road = pattern("Image_road");
    path().inner().removeChildren();
    for (auto* level : levelMgr->getLevelList(_chapterId)) {
      auto& panel = path().inner().add((level->Starshow ? boss : station)->clone());
      _nodes.emplace_back(panel, *level);
    }
    // The handlers keep references into _nodes, so they are set in a second loop, when the vector
    // has stopped growing and its elements no longer move.
    for (auto& node : _nodes) onRelease(node.panel, [this, &node] { tap(node); });
    arrange();
    for (size_t i = 1; i < _nodes.size(); i++) addRoad(*road, _nodes[i - 1], _nodes[i]);
  }
  void arrange() {
    float top = 0;
    bool boss = false;  // the one before
    for (auto& node : _nodes) {
      // The first node gets no gap. The boss's gap applies on both sides of a boss. With stations
      // 100 high and a gap of 40, the tops are 100 and 240.
      if (top > 0) top += node.isBoss() || boss ? dungeonBossOffsetY : dungeonMonsterOffsetY;
      top += node.panel.size.y;
      boss = node.isBoss();
      _tops.push_back(top);
      float half = node.panel.size.x / 2;
      // The panel stays within the path's width: 200 wide on a path of 640, an xoffset of 30
      // becomes 100 and one of 600 becomes 540. std::clamp needs a panel no wider than the path.
      node.panel.pos = {std::clamp(float(node.level.xoffset), half, path().size.x - half),
                        top - 100 + dungeonScrollViewBottomOffset};
    }
    path().setInnerSize({path().size.x, top + dungeonScrollViewTopOffset + dungeonScrollViewBottomOffset});
  }
  void addRoad(const Widget& pattern, const LevelNode& from, const LevelNode& to) {
    Vec2 way = to.centre() - from.centre();
    float length = way.length();
    // Makes way one unit long; the two centres must differ, since length is the divisor.
    way = way * (1 / length);
    auto& road = path().inner().add(pattern.clone(), -1);
    // The road covers the gap between the two rims: centres 300 apart with radii 50 and 30 leave
    // 220, beginning 50 from the first centre.
    road.resize({length - from.radius() - to.radius(), road.size.y});
    // Anchored at its beginning, the road turns about the point where it leaves the first node.
    road.anchor = {0, .5f};
    road.pos = from.centre() + way * from.radius();
    road.rotation = -std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
  }

  void onEnter() override {
    settle(.08f);
    show();
    after(.05f, [this] { guide(); });
  }
  void keepStill(bool still) override { path().draggable = !still; }
  void stepEnded(GuideManager::Ended ended) override {
    // A step with returnFlag leaves by popping two layers instead of going on with the guide. Both
    // calls are free functions, so the second needs no member of this layer.
    if (!ended.returnFlag) return guide();
    utils::popLayer();
    utils::popLayer();
  }

  void show() {
    int current = levelMgr->_curDunID;
    for (auto& node : _nodes) {
      int id = node.level.id;
      // Relies on ids rising in playing order: with 1005 current, 1004 is won and 1006 locked.
      node.show(id < current ? LevelNode::won : id == current ? LevelNode::next : LevelNode::locked);
    }
    // The jump counts once; later refreshes go to the current level.
    int asked = std::exchange(_jumpLevelID, 0);
    goTo(asked ? asked : current);
  }

  void goTo(int level) {
    auto found = std::ranges::find(_nodes, level, [](auto& node) { return node.level.id; });
    // A level that is not in this chapter, like the first one, leaves percent at 100, the bottom.
    // The last goes to 1, near the top. Between them the node's top decides: 600 of a height of
    // 2000 gives 70.
    auto place = size_t(found - _nodes.begin());
    float percent = 100;  // from the top
    if (found != _nodes.end() && place + 1 == _nodes.size()) percent = 1;
    else if (found != _nodes.end() && place > 0) percent = 100 * (1 - _tops[place] / path().inner().size.y);
    path().scrollTo({0, percent});
    scrolled();
  }
  void scrolled() {
    // The clamp keeps the picture from following a scroll beyond the ends. At 70 percent from the
    // top of a long path, up is 30: both arrows show and the picture's y is 30 percent of its
    // range less than _pictureY.
    float up = path().inner().size.y > path().size.y ? 100 - std::clamp(path().percent().y, 0.f, 100.f) : 100;
    ui("Image_arrowup").visible = up < 100;
    ui("Image_arrowdown").visible = up > 0;
    ui("Image_chapter").pos.y = _pictureY - up / 100 * dungeonChapterMoveRange;
  }

  void tap(const LevelNode& node) {
    if (node.state() == LevelNode::locked)
      return utils::toast(texts::dungeonNoticeText(), dungeonNoticeIcon, NoticeKind::ChapterNotice);
    if (node.state() == LevelNode::won && !node.isBoss()) return;  // only worlds can be visited again
    // Reached when the tap leads on; a refused tap leaves the guide running.
    guideManager->endGuideManager(guideConfig::levelSelectEnd);
    utils::createView<LevelInfoLayer>(node.level.id);
  }

  const int _chapterId;
  int _jumpLevelID;               // shown first, 0: the current one
  std::vector<LevelNode> _nodes;  // from the bottom
  std::vector<float> _tops;       // how high the path is with each of them
  float _pictureY = 0;            // of the chapter's picture while the path stands at its bottom
};
OPENS(LevelSelectLayer);
