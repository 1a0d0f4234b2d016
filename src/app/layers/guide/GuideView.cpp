#include "engine/draw/Armature.h"
#include "engine/scene/Director.h"
#include "gen/ProtocolConst.h"
#include "src/app/config/guideConfig.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/HandOver.h"
#include "src/app/util/Guide.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/OnStage.h"
#include "src/app/util/PoolManager.h"

using guideConfig::Step;

namespace {
/// "#" in a layout's path is the place that the step is about.
std::string targetOf(const Widget& hole, const Step& step) {
  auto path = hole.data;
  if (auto mark = path.find('#'); mark != path.npos) {
    auto* slot = store()._buildMgr.slot(step.pos.value_or(0));
    path.replace(mark, 1, slot ? slot->posData->Node_mark : "ProjectNode_stargate");
  }
  return path;
}
}  // namespace

/// A step of the tour that shows where to tap: all but a hole is dim, and a tap beside it leads there too. The hole
/// goes with the widget that it is meant for. What lies over that comes first, and the step waits behind it.
class GuideView : public BasicLayer {
public:
  GuideView(int guide, int step, Callback<> ended)
      : _step(guideConfig::stepOf(guide, step)),
        _ended(std::move(ended)),
        _endCamera(std::exchange(guideManager->endCamera, {})) {
    initUI("res/ui/Layer/" + _step.guideViewRes + ".xml");
    layerOrder = 1005;
    noScaleAnim = true;
    swallowTouch = false;
    mask.visible = false;
    _hole = dynamic_cast<Widget*>(panel().child("Image_mask"));
    _dims = panel().data != "noMask";
    if (_hole) _target = targetOf(*_hole, _step), _size = _hole->size;
    for (auto& side : _around) {
      side = &make<Node>(-1);
      side->onTouch({.began = [](const Touch&) { return true; }, .ended = [this](const Touch&) { leadOn(); }});
    }
    cover({});
    bindFlag();
    showHint();
    listen(GUIDE_END, [this](const GuideTriggers& done) {
      if (guideManager->getGuideWait(done) > 0) rest();
    });
    if (!_step.anim.empty()) _step.notLoop ? widget().play(_step.anim) : widget().loop(_step.anim);
  }

private:
  Widget& panel() { return ui("Panel_tutorial"); }

  void onEnter() override {
    if (_step.wait) after(*_step.wait, [] { utils::endGuide(); });
    setUpdate([this](float dt) { update(dt); });
  }
  void onExit() override {
    if (auto mine = _mask.lock(); mine && mine == handOver.guideMask.lock()) utils::hideMaskSprite();
    std::exchange(_endCamera, {})();
    std::exchange(_ended, {})();
  }

  void update(float dt) {
    if (_step.waitBuiled == "Radar") return watchRadar(dt);
    if (_target.empty() || !handOver.waiting.expired() || director->deaf()) return;
    auto* target = dynamic_cast<Widget*>(utils::onStage(_target));
    Vec2 at = target ? target->toWorld(target->size * .5f) : Vec2{};
    bool helps = target && target->seen() && target->touchable && !target->grey && design.contains(at);
    if (!helps) return miss(dt);
    _missing = 0;
    bool moves = (at - std::exchange(_at, at)).length() > .5f;
    bool covered = _points && !utils::isWithinReach(*target);  // before it points, nothing is within reach
    _covered = covered ? _covered + dt : 0;
    if (_covered > settles && !_aside) stepAside();
    if (!covered && !moves && (_aside || !_points || (at - *_points).length() > .5f)) {
      constexpr float step = 100;
      _hole->size = _size * ((target->toWorld({step, 0}) - target->toWorld({})).length() / step);
      point(at);
    }
  }
  void stepAside() {
    _aside = true;
    hide();
    for (auto* side : _around) side->visible = false;
  }
  /// It is done, and something is shown before the next step. Until then nothing can be tapped.
  void rest() {
    _target.clear();
    _points.reset();
    hide();
    cover({});
  }
  void hide() {
    widget().visible = false;
    utils::hideMaskSprite();
  }
  void miss(float dt) {
    _missing += dt;
    if (_missing > patience) _missing = 0, guideManager->giveUp();
  }
  void watchRadar(float dt) {
    auto& model = store()._buildMgr;
    if (model.getBuildingMaxLevelPos(buildings::RadarStation) > 0) {
      battleDataMgr->GuideAttack(true);
      return utils::endGuide();
    }
    auto* place = model.highest(buildings::RadarStation);
    bool builds = place && place->netData.nState == BUILIDSTATE_UPING;
    auto* work = builds ? store()._cdMgr.getCDByID(place->netData.nCDID) : nullptr;
    if (!work || work->nLeftTime <= 0) miss(dt);  // nobody builds it, or nobody tells because the line is broken
  }

  // The hole

  void point(Vec2 at) {
    _points = at;
    _aside = false;
    widget().visible = true;
    _hole->pos = panel().toNode(at);
    Vec2 size = _hole->size;
    Rect hole{at.x - size.x / 2, at.y - size.y / 2, size.x, size.y};
    cover(hole);
    placeHint(hole);
    if (_dims) {
      utils::showMaskSprite(&panel());
      _mask = handOver.guideMask;
    }
    if (_step.nofinger) return;
    if (!_finger) _finger = &poolManager->figure(*_hole, "city_res_collect", "city_tutorial_finger");
    _finger->pos = size * .5f;
    if (_step.fingerFlipX) _finger->scale.x = -1;
    if (_step.fingerFlipY) _finger->rotation = 90;
  }
  /// Keeps every touch but those in the hole.
  void cover(Rect hole) {
    float top = hole.y + hole.height, right = hole.x + hole.width;
    Rect sides[] = {{0, 0, display::width, hole.y},
                    {0, top, display::width, display::height - top},
                    {0, hole.y, hole.x, hole.height},
                    {right, hole.y, display::width - right, hole.height}};
    for (size_t i = 0; i < std::size(sides); i++) {
      _around[i]->visible = sides[i].width > 0 && sides[i].height > 0;
      _around[i]->pos = {sides[i].x, sides[i].y};
      _around[i]->size = {sides[i].width, sides[i].height};
    }
  }
  void leadOn() {
    if (_points && !leaving) after(0, [this] { director->tap(*_points); });
  }

  // The words beside it

  void showHint() {
    auto& bubble = ui(panel(), "Panel_hint");
    auto text = _step.strArray.empty() ? guideConfig::TextArray.end() : guideConfig::TextArray.find(_step.strArray[0]);
    bubble.visible = text != guideConfig::TextArray.end();
    if (bubble.visible) ui<Text>(bubble, "Text_hint").setText(text->second);
  }
  void placeHint(Rect hole) {
    constexpr float gap = 16, edge = 12, highest = 1000;
    auto& bubble = ui(panel(), "Panel_hint");
    Vec2 half = bubble.size * .5f;
    float over = hole.y + hole.height + gap + half.y, under = hole.y - gap - half.y;
    bubble.pos = {std::clamp(hole.x + hole.width / 2, edge + half.x, display::width - edge - half.x),
                  over + half.y < highest && bubble.data != "under" ? over : under};
  }

  void bindFlag() {
    if (!widget().child("Button_raise")) return;
    onRelease("Button_raise", [] {
      utils::endGuide();
      eventMgr->sendMessage(RAISE_NATION_FLAG);
    });
  }

  static constexpr float patience = 3, settles = .5f;  // seconds
  const Step& _step;
  Callback<> _ended, _endCamera;
  Widget* _hole = nullptr;
  std::string _target;  // the path of the widget that it is for
  std::array<Node*, 4> _around{};
  Armature* _finger = nullptr;
  std::weak_ptr<Node> _mask;
  Vec2 _size;                        // of the hole, while the map is not zoomed
  Vec2 _at;                          // the target's middle in the last frame
  std::optional<Vec2> _points;       // where the hole is
  float _missing = 0, _covered = 0;  // seconds that the target has been
  bool _dims = true, _aside = false;
};
OPENS(GuideView);
