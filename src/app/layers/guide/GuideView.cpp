#include "engine/scene/Armature.h"
#include "engine/scene/Director.h"
#include "gen/ProtocolConst.h"
#include "src/app/config/guideConfig.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/Events.h"
#include "src/app/HandOver.h"
#include "src/app/layers/guide/Screens.h"
#include "src/app/layers/guide/Speech.h"
#include "src/app/util/Guide.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/OnStage.h"
#include "src/app/util/PoolManager.h"
#include "src/framework/DoubleTap.h"

using guideConfig::Step;

namespace {
/// "#" in a layout's path is the place that the step is about.
std::string targetOf(const Widget& hole, const Step& step) {
  auto path = hole.data;
  if (auto mark = path.find('#'); mark != path.npos) {
    auto* slot = buildMgr().slot(step.pos.value_or(0));
    path.replace(mark, 1, slot ? slot->posData->Node_mark : "ProjectNode_stargate");
  }
  return path;
}
}  // namespace

/// A step of the tour that shows where to tap: all but a hole is dim. The hole goes with the widget that it is meant
/// for, and every tap on the stage counts as one on that; where it costs something, only those in the hole. What lies
/// over it comes first, and the step waits behind it.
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
    _costs = panel().data == "costs";
    if (_step.waitBuiled == "Radar_END") battleDataMgr->GuideAttack(false);
    if (_hole) _target = targetOf(*_hole, _step), _size = _hole->size;
    if (_hole && !_step.nodeName.empty()) ui(*_hole, _step.nodeName).loop("scale_ani");
    widget().visible = _target.empty() || _step.waitBuiled == "Radar";  // else it is seen where it points
    _cover.size = display::size;
    _cover.onTouch({.began = [this](const Touch& touch) { return !isMeant(touch.at); },
                    .ended = [this](const Touch& touch) { leadOn(touch.at); }});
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
    _seen.renew();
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
    bool covered = _points && !below([&] { return utils::isWithinReach(*target); });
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
    _cover.visible = false;
  }
  /// It is done, and something is shown before the next step. Until then nothing can be tapped.
  void rest() {
    _target.clear();
    _points.reset();
    hide();
    _cover.visible = true;
  }
  void hide() {
    widget().visible = false;
    utils::hideMaskSprite();
  }
  void miss(float dt) {
    _missing += dt;
    if (_missing <= patience) return;
    _missing = 0;
    closeWindow();
    guideManager->giveUp();
  }
  /// Of a popup that was opened for a step which cannot be done, nobody would say any more what it is good for.
  void closeWindow() {
    auto name = _target.substr(0, _target.find('/'));
    for (auto* screen : utils::screens().shown())
      if (screen != utils::screens().layer() && className(typeid(*screen)) == name) return screen->close(true);
  }
  void watchRadar(float dt) {
    auto& model = buildMgr();
    if (model.levelOf(buildings::RadarStation) > 0) {
      battleDataMgr->GuideAttack(true);
      return utils::endGuide();
    }
    auto* place = model.highest(buildings::RadarStation);
    bool builds = place && place->netData.nState == BUILIDSTATE_UPING;
    auto* work = builds ? cdMgr().getCDByID(place->netData.nCDID) : nullptr;
    if (!work || work->nLeftTime <= 0) miss(dt);  // nobody builds it, or nobody tells because the line is broken
  }

  // The hole

  void point(Vec2 at) {
    _points = at;
    _aside = false;
    _cover.visible = true;
    widget().visible = true;
    _hole->pos = panel().toNode(at);
    Vec2 size = _hole->size, target = size * _hole->anchor;
    if (!_step.nodeName.empty()) ui(*_hole, _step.nodeName).pos = target;
    placeHint({at.x - target.x, at.y - target.y, size.x, size.y});
    if (_dims) {
      utils::showMaskSprite(&panel());
      _mask = handOver.guideMask;
    }
    if (_step.nofinger) return;
    if (!_finger) _finger = &poolManager->figure(*_hole, "city_res_collect", "city_tutorial_finger");
    _finger->pos = target;
    if (_step.fingerFlipX) _finger->scale.x = -1;
    if (_step.fingerFlipY) _finger->rotation = 90;
  }
  /// Asks something as if the step weren't there.
  bool below(const std::function<bool()>& ask) {
    bool covers = std::exchange(_cover.visible, false), answer = ask();
    _cover.visible = covers;
    return answer;
  }
  /// The target hears this touch by itself, and answers the finger as it always does.
  bool isMeant(Vec2 at) {
    auto* target = _points ? utils::onStage(_target) : nullptr;
    return target && below([&] { return utils::hears(*target, at); });
  }
  void leadOn(Vec2 at) {
    if (!_points || leaving || !_seen) return;
    if (_costs && !Rect{0, 0, _hole->size.x, _hole->size.y}.contains(_hole->toNode(at))) return;
    after(0, [this] {
      if (!_points) return;
      _cover.visible = false;
      director->tap(*_points);
      _cover.visible = true;
    });
  }

  // The words beside it

  void showHint() {
    auto& bubble = ui(panel(), "Panel_hint");
    auto text = _step.strArray.empty() ? "" : speech::page(_step.strArray[0]);
    bubble.visible = !text.empty();
    ui<Text>(bubble, "Text_hint").setText(text);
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
  std::string _target;            // the path of the widget that it is for
  Node& _cover = make<Node>(-1);  // keeps every touch that isn't meant for the target
  Armature* _finger = nullptr;
  std::weak_ptr<Node> _mask;
  Vec2 _size;                        // of the hole, while the map is not zoomed
  Vec2 _at;                          // the target's middle in the last frame
  std::optional<Vec2> _points;       // where the hole is
  float _missing = 0, _covered = 0;  // seconds that the target has been
  bool _dims = true, _aside = false, _costs = false;
  Seen _seen;  // this step: a tap may still have been for the one before
};
OPENS(GuideView);
