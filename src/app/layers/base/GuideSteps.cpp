/*
 * Leads the camera and the touches through the guided tour on the base. gudieStep asks
 * guideManager for the next step, then either scrolls to its building or lets begin zoom, follow
 * or play what the step names; popCb hands the step back to guideManager when the view is ready.
 * `NotTouch` holds touches back in between, and `guideCounter` counts `before` against `ended` of
 * the host. If nothing is open for a while, update asks for the next step by itself.
 */
#include "src/app/layers/base/GuideSteps.h"

#include "engine/scene/Director.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/Finger.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/base/MapNavMgr.h"
#include "src/app/util/Guide.h"
#include "src/framework/Widgets.h"

/// Ships and waves wait where the tour begins.
GuideSteps::GuideSteps(MainCityLayer& city)
    : _city(city), touchCheckLayer(city.make<Node>(800)), _stage(utils::find<Node>(city.bgWIdget, "Node_tutorial")) {
  touchCheckLayer.onTouch({.began = [](const Touch&) { return true; }});
  touchCheckLayer.visible = false;
  _stage.visible = false;
  if (guideManager->guideIsEnd()) return;
  // Played and paused at once, the timeline holds its beginning until begin resumes it by name.
  city.bgWIdget.play("tutorial_enter2");
  city.bgWIdget.pauseTimeline("tutorial_enter2");
  // Past this point a tour already under way has no `_waves`, and begin then turns to the map for
  // every timeline.
  if (guideManager->guideIsStart()) return;
  _stage.visible = true;
  _waves = &city.bgWIdget.add(utils::loadWidget("ui/Scene/main_anim1.xml", display::size));
  _waves->play("tutorial_enter1");
  _waves->pauseTimeline("tutorial_enter1");
}

void GuideSteps::lookAtStart() {
  auto& steps = guideConfig::guideArray;
  if (!guideManager->isFirstGuide() || GlobalVar->checkGuideFlag || steps.empty() || steps[0].empty()) return;
  auto& first = utils::find<Node>(_stage, "Node_pos1");
  _city.sv.show(_city.sv.framed(first.pos, display::centre, steps[0][0].scaleSize));
}

/// Whatever came between, the tour goes on soon after the base lies bare again.
void GuideSteps::update(float dt) {
  constexpr float pause = 1.5f;
  touchCheckLayer.visible = NotTouch;
  // One frame with any of these sets the count back to 0: a second of quiet before a dialog and a
  // second after it don't add up to the pause.
  bool rests = guideManager->GuideOver() || leads() || director->deaf() || waits();
  _idle = rests ? 0 : _idle + dt;
  if (_idle < pause) return;
  arrive();
}

void GuideSteps::arrive() {
  // If no overlay comes of it, update would otherwise ask again on the very next frame.
  _idle = 0;
  guideManager->comeBack();
  gudieStep();
}

bool GuideSteps::waits() const { return !handOver.curCommanderLevelUpValue.empty() || !utils::isBare(_city); }

void GuideSteps::free() {
  _city.finger->rests = NotTouch = false;
  _city.sv.canTouch = true;
  utils::hideMaskSprite();
}

Vec2 GuideSteps::place(int position) const {
  // Any position without a slot, not just -1, ends up at the stargate.
  auto* at = _city.slot(position);
  return at ? at->templatePos : utils::find(_city.bgWIdget, "Panel_actor/ProjectNode_stargate").pos;  // -1
}

/// What the base does while a step is open.
GuideManager::Host GuideSteps::host() {
  auto before = [this] {
    _city.finger->release();
    _city.buildMenu.close();
    _city.finger->rests = true;
    _city.sv.canTouch = false;
    guideCounter++;
  };
  auto ended = [this] {
    // With two overlays open the first `ended` leaves 1 and changes nothing; the second reaches 0
    // and gives finger and map back.
    if (--guideCounter > 0) return;
    _city.finger->rests = false;
    _city.sv.canTouch = true;
  };
  auto openMenu = [this](const uiConfig::Menu& buttons, int position) {
    if (auto* at = _city.slot(position)) _city.buildMenu.popMenu(*at, buttons);
  };
  return {.before = _city.own(before),
          .ended = _city.own(ended),
          .openMenu = Callback<const uiConfig::Menu&, int>(&_city, openMenu),
          .later = _city.own([this] { NotTouch = false; })};
}

bool GuideSteps::gudieStep(const GuideTriggers& triggers) {
  bool begins = guideManager->seqCount(player().nGuideID2) == 1;
  // Only the beginning of a sequence gives way to a dialog or a pending level-up; later steps go
  // on regardless.
  if (begins && waits()) {
    free();
    return false;
  }
  auto* step = guideManager->judgeGuideManager(triggers, host());
  if (!step) {
    free();
    return false;
  }
  touchCheckLayer.visible = NotTouch = true;  // at once: nothing may lead the camera elsewhere
  if (!step->pos) {
    begin(*step);
    return false;
  }
  // The callback also comes when something interrupts the scroll, so an awake base doesn't stay
  // locked behind `NotTouch`.
  bool moves =
      _city.scroll2Pos(place(*step->pos), _city.slot(*step->pos), MainCityLayer::Goal::guide, {}, [this] { open(); });
  if (moves || *step->pos == -1) utils::hideMaskSprite();
  return true;
}

void GuideSteps::open() {
  // The camera may finish after the base has gone to sleep; onEnter then has arrive ask for a step
  // again.
  if (!_city.awake()) return;
  guideManager->popCb();
  NotTouch = false;
}

/// A step may have several of these: the first one counts.
void GuideSteps::begin(const guideConfig::Step& step) {
  // A plain zoom. A step that also names a node or a tag goes on to the branches below, which use
  // scaleTime themselves, unless initNode or MCAnimName takes it first.
  if (step.scaleTime && step.srcollNode.empty() && !step.cameraBindByTag)
    return scale(step, place(step.scalePos.value_or(-1)));
  if (!step.initNode.empty()) return guideManager->popCb();  // `later` lets touches through again
  if (!step.MCAnimName.empty()) {
    // Comes before the wait, so the step doesn't depend on the timeline that starts animWait
    // seconds later.
    guideManager->popCb();
    return _city.after(step.animWait.value_or(0), [this, name = step.MCAnimName] {
      auto& tour = name == "tutorial_enter1" && _waves ? *_waves : _city.bgWIdget;
      tour.resumeTimeline(name);
    });
  }
  if (step.cameraBindByTag) return follow(step);
  if (!step.srcollNode.empty()) return scale(step, utils::find<Node>(_stage, step.srcollNode).pos);
  guideManager->popCb();
}

void GuideSteps::scale(const guideConfig::Step& step, Vec2 at) {
  utils::hideMaskSprite();
  _city.scaleAnim(step.scaleSize, step.scaleTime.value_or(0), at, [this] { open(); });
}

/// The camera glides onto something that moves, and stays with it until the overlay closes.
void GuideSteps::follow(const guideConfig::Step& step) {
  utils::hideMaskSprite();
  int tag = *step.cameraBindByTag;
  Node* target = tag == guideConfig::newShip ? _city.mapNavMgr->moveship : _stage.childByTag(tag);
  if (!target) return guideManager->popCb();
  // Never 0, because the share of the way is divided by it.
  float seconds = std::max(step.scaleTime.value_or(0), .01f);
  _stage.after(seconds, [this] {
    // Set before open, so that it is in place by the time the overlay can close.
    guideManager->endCamera = _stage.own([this] { _stage.setUpdate({}); });
    open();
  });
  // Each frame aims anew at the target's present place. At a share of .5 a zoom from 1 to 2 stands
  // at 1.5, and the place lies halfway; with bindActor the place is the target's from the first
  // frame, and only the zoom glides. Once time reaches `seconds` the share stays 1 and the camera
  // keeps following. `alive` guards the bare pointer in case the target goes first.
  _stage.setUpdate([this, target, seconds, alive = target->life(), from = _city.sv.view(), time = 0.f,
                    sticks = step.bindActor, to = step.scaleSize](float dt) mutable {
    if (alive.expired()) return;
    time = std::min(time + dt, seconds);
    float share = eased(Ease::circOut, time / seconds);
    auto there = _city.sv.framed(target->pos, uiConfig::cityPos, from.zoom + (to - from.zoom) * share);
    _city.sv.show({mix(from.place, there.place, sticks ? 1 : share), there.zoom});
  });
}
