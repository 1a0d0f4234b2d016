#include "common/Parameters.h"
#include "gen/Texts.h"
#include "src/app/HandOver.h"
#include "src/app/layers/common/Screens.h"
#include "src/framework/Widgets.h"

/// What is not open yet. The next touch closes it, and does what it does below.
class MerchantLock : public BasicLayer {
public:
  explicit MerchantLock(Locked what) {
    swallowTouch = false;
    mask.opacity = 0;
    initUI(what == Locked::comingSoon ? "res/ui/Layer/main_lock_comingsoon.xml"
                                      : "res/ui/Layer/city_merchant_lock.xml");
    if (what == Locked::merchant)
      ui<Text>("panel_bg/Text_when").setText(texts::merchantLocked(utils::getParaValue(para::MerchantLevel)));
    callback = [this] { close(); };
    onRelease("panel_bg", callback);
  }

private:
  void onExit() override { handOver.canTouchSM = true; }
};
OPENS(MerchantLock);
