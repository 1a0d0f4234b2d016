#include "gen/Texts.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/shop/PayLayer.h"
#include "src/app/util/Labels.h"
#include "src/framework/GlobalTools.h"
#include "src/framework/RichText.h"

/// Pays for anything; also for the end of a countdown, which it then shows.
class BuyConfirmCommonView : public PayLayer {
public:
  BuyConfirmCommonView(const std::string& text, const std::string& label, int price, Callback<> paid, int countdown)
      : PayLayer("res/ui/Layer/buy_confirm_again.xml", "Button_now"), _paid(std::move(paid)), _countdown(countdown) {
    part<RichText>("Text_use_confirm").setString("%s", {text});
    part<Text>("Button_now/Text_upgradenow_0").setText(utils::capitals(label));
    part<Text>("Text_time").visible = countdown;
    setPrice(price);
    if (countdown) every(1, [this] { showTime(); });
  }

private:
  void onEnter() override {
    if (_countdown) showTime();
  }
  void showTime() {
    auto* left = store()._cdMgr.getCDByID(_countdown);
    if (!left) return close();  // nothing is left to pay for
    part<Text>("Text_time").setText(texts::BuyConfirmTimeLeftTips() + " " + GetTime(left->nLeftTime));
  }
  void paid() override {
    close();
    _paid();
  }
  const Callback<> _paid;
  const int _countdown;
};
OPENS(BuyConfirmCommonView);
