/*
 * Shows the caller's text and offer, keeps the layout's own text when the given one is empty, and
 * runs the callback once the price can be paid.
 */
#include "src/app/layers/shop/PayLayer.h"
#include "src/app/layers/shop/Screens.h"

/// Pays for something that one text explains.
class BuyConfirmSwishingView : public PayLayer {
public:
  BuyConfirmSwishingView(Callback<> paid, Offer offer, const std::string& text)
      : PayLayer("res/ui/Layer/buy_confirm_airsupply.xml", "Button_confirm", std::move(offer)), _paid(std::move(paid)) {
    if (!text.empty()) part<Text>("Text_use_confirm").setText(text);
  }

private:
  void paid() override {
    close();
    _paid();
  }
  const Callback<> _paid;
};
OPENS(BuyConfirmSwishingView);
