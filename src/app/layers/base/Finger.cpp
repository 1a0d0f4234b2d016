/*
 * Keeps at most one finger sprite and uses it in two ways: as a hint at the quest once nobody has
 * touched anything for `_wait` seconds, or over a building handed to pointAt. `rests` switches the
 * hints off, both while a building is pointed at and when the tour sets it from outside. Both uses
 * end in release, which drops the sprite, stops the quest's pulse and restarts the wait.
 */
#include "src/app/layers/base/Finger.h"

#include "src/app/config/uiBase.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/util/Guide.h"
#include "src/app/util/PoolManager.h"
#include "src/framework/Widgets.h"

using namespace uiConfig;

Finger::Finger(MainCityLayer& city)
    : _city(city), _above(city.make<Node>(4)), _quest(utils::find(city.widget(), "Panel_task/Image_bg")) {
  // Returning false leaves the touch to whatever lies below; here it only restarts the wait.
  city.make<Node>(801).onTouch({.began =
                                    [this](const Touch&) {
                                      if (!rests) release();
                                      return false;
                                    },
                                .swallow = false});
}

void Finger::release() {
  drop(_sprite);
  _quest.stopActions();
  _quest.opacity = 255;
  _wait = fingerPos_wait_time;
}

void Finger::update(float dt) {
  if (rests) return;
  if (!utils::isBare(_city)) return release();  // whoever is asked something has no time for quests
  if (_sprite) return;
  _wait -= dt;
  // Without a recommended task `_wait` keeps falling below zero, so the hint appears on the first
  // frame that has one.
  if (_wait > 0 || !taskMgr->getRecommondTask()) return;
  _sprite = &poolManager->figure(_above, "city_res_collect", "city_tutorial_finger");
  _sprite->pos = fingerPos;
  _sprite->rotation = 180;  // from above: the chat runs below
  _quest.run(forever(seq({fadeTo(Task_ImgBG_FadeTime, 122), fadeTo(Task_ImgBG_FadeTime, 255)})));
}

void Finger::pointAt(const SlotNode& slot) {
  auto button = _city.buildMenu.shown() == &slot ? _city.buildMenu.wantedAt() : std::nullopt;
  Vec2 at =
      button.value_or(slot.templatePos + handPosDiff(slot.data.typeData ? slot.data.typeData->building_anim : ""));
  if (rests && _sprite) return void(_sprite->pos = at);  // it points already, and stays no longer for that
  release();
  rests = true;
  constexpr int overTheRing = 11;
  _sprite = &poolManager->figure(_city.mapMenuLayer, "city_res_collect", "city_tutorial_finger", overTheRing);
  _sprite->pos = at;
  _sprite->run(seq({delay(fingerPos_dispear_time), ease(Ease::sineOut, fadeOut(fingerPos_fadeOut_time)),
                    call([this] { leave(); })}));
}

void Finger::leave() {
  // When the tour has set `rests` there is no sprite, so a ring that closes then doesn't bring the
  // hints back.
  if (!rests || !_sprite) return;
  release();
  rests = false;
}
