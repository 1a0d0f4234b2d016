#include "src/app/layers/base/Finger.h"

#include "src/app/config/uiBase.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/util/Guide.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/SpeedUps.h"
#include "src/framework/Widgets.h"

using namespace uiConfig;

Finger::Finger(MainCityLayer& city)
    : _city(city),
      _above(city.make<Node>(4)),
      _quest(utils::find(city.widget(), "Panel_task/Image_bg")),
      _claim(utils::find(city.widget(), "Panel_task/Image_bg_finish")) {
  city.make<Node>(801).onTouch({.began =
                                    [this](const Touch&) {
                                      if (!rests) release();
                                      return false;
                                    },
                                .swallow = false});
}

void Finger::release() {
  drop(_sprite);
  _inRing = false;
  _quest.stopActions();
  _quest.opacity = 255;
  _wait = fingerPos_wait_time;
}

void Finger::update(float dt) {
  if (_sprite && _inRing && !_city.buildMenu.shown()) {
    release();
    rests = false;
  }
  if (rests || _sprite) return;
  _wait -= dt;
  if (_wait > 0 || !(_quest.visible || _claim.visible)) return;
  if (!utils::isBare(_city)) return release();  // the player does something else
  auto quest = taskMgr->getRecommondTask();
  auto* work = quest && !_claim.visible ? taskMgr->workFor(quest->nCurrentTaskId) : nullptr;
  auto* place = work ? _city.slot(work->npos) : nullptr;
  bool canOnlyWait = place && !place->canFreeSpeed && !utils::isSpeedUpWorthIt(*work);
  if (canOnlyWait) return release();
  _sprite = &poolManager->figure(_above, "city_res_collect", "city_tutorial_finger");
  _sprite->pos = fingerPos;
  _sprite->rotation = 180;  // from above: the chat runs below
  _quest.run(forever(seq({fadeTo(Task_ImgBG_FadeTime, 122), fadeTo(Task_ImgBG_FadeTime, 255)})));
}

void Finger::pointAt(const SlotNode& slot, const Menu& wanted) {
  release();
  rests = true;
  constexpr int aboveRing = 11;
  auto button = _city.buildMenu.shown() == &slot ? _city.buildMenu.placeOf(wanted) : std::nullopt;
  _inRing = button.has_value();
  _sprite = &poolManager->figure(_city.mapMenuLayer, "city_res_collect", "city_tutorial_finger", aboveRing);
  _sprite->pos =
      button ? *button : slot.templatePos + handPosDiff(slot.data.typeData ? slot.data.typeData->building_anim : "");
  _sprite->run(seq({delay(fingerPos_dispear_time), ease(Ease::sineOut, fadeOut(fingerPos_fadeOut_time)), call([this] {
                      release();
                      rests = false;
                    })}));
}
