/*
 * Puts the caller's question, button label and offer into the common payment dialog. Once PayLayer
 * finds the balance sufficient, paid() closes the dialog and runs the caller's callback.
 */
#include "gen/Texts.h"
#include "src/app/layers/shop/PayLayer.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Labels.h"
#include "src/framework/GlobalTools.h"

/// Pays for anything; also for the end of a countdown, which it then shows.
class BuyConfirmCommonView : public PayLayer {
public:
  BuyConfirmCommonView(const std::string& text, const std::string& label, Offer offer, Callback<> paid)
      : PayLayer("res/ui/Layer/buy_confirm_again.xml", "Button_now", std::move(offer)), _paid(std::move(paid)) {
    part<Text>("Text_question").setText(text);
    part<Text>("Button_now/Text_upgradenow_0").setText(utils::capitals(label));
  }

private:
  // Runs whenever the terms change. An offer with 0 seconds has no countdown, so its time line
  // stays hidden.
  void show(const Terms& terms) override {
    PayLayer::show(terms);
    part<Text>("Text_time").visible = terms.seconds > 0;
    part<Text>("Text_time").setText(texts::BuyConfirmTimeLeftTips() + GetTime(terms.seconds));
  }
  void paid() override {
    close();
    _paid();
  }
  const Callback<> _paid;
};
OPENS(BuyConfirmCommonView);
