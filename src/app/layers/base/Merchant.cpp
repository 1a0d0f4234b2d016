/*
 * Hangs a bubble over the shop that fades in and out at intervals and, when tapped, leads to the
 * shop or to a notice that it is locked. call() starts the cycle and then schedules itself.
 * Whether the bubble appears and where a tap leads both depend on open(), which compares the
 * command center's level with a parameter.
 */
#include "src/app/layers/base/Merchant.h"

#include "common/Parameters.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"
#include "src/framework/Widgets.h"

Merchant::Merchant(MainCityLayer& city)
    : _city(city), _bubble(city.resStatusLayer.add(loadLayout("ui/Node/city_build_hint_bubble.xml"), 10)) {
  _bubble.pos = utils::find(city.bgWIdget, "Panel_actor/ProjectNode_shop").pos;
  _bubble.visible = false;
  auto tapped = [this] {
    if (_city.sv.isTap()) tap();
  };
  utils::registerButtonCallBack(utils::find(_bubble, "Panel_hintbubble"), tapped, true);
}

bool Merchant::open() const {
  return buildMgr().levelOf(buildings::CommandCenter) >= utils::getParaValue(para::MerchantLevel);
}

/// One tap opens one shop: the next counts when the base is entered again or the notice has closed.
void Merchant::tap() {
  if (!std::exchange(handOver.canTouchSM, false)) return;
  audio::playSound(audio::clickSound);
  open() ? utils::pushLayer<SmShopLayer>() : utils::createView<MerchantLock>(Locked::merchant);
}

void Merchant::update() {
  Vec2 at = _bubble.pos + Vec2{-35, 62};
  // Hides the inner panel only, because the visibility of the bubble itself belongs to the cycle
  // in call().
  utils::find(_bubble, "Panel_hintbubble").visible = !_city.buildMenu.covers({at.x, at.y, 150, 66});
}

void Merchant::call() {
  // Without this a second call from outside would leave two cycles running.
  _bubble.stopActions();
  _bubble.visible = open();
  // Scheduled even while the shop is locked, so the bubble turns up by itself once the level is
  // reached.
  _bubble.after(uiConfig::smFadeOutDelay + uiConfig::smFadeJianGeDelay, [this] { call(); });
  if (!_bubble.visible) return;
  _bubble.play("fadein");
  _bubble.after(uiConfig::smFadeOutDelay, [this] { _bubble.play("fadeout", [this] { _bubble.visible = false; }); });
}
