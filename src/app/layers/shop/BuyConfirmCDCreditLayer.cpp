#include <cmath>

#include "gen/protocol/buildings.h"
#include "gen/Texts.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/shop/PayLayer.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Prices.h"
#include "src/framework/GlobalTools.h"

/// Ends a countdown, at a price that falls with it; or has something at once for a fixed price.
class BuyConfirmCDCreditLayer : public PayLayer {
public:
  BuyConfirmCDCreditLayer(int countdown, Callback<> paid, int seconds, int price)
      : PayLayer("res/ui/Layer/buy_confirm_creditspeedup_building.xml", "Button_confirm"),
        _countdown(countdown),
        _paid(std::move(paid)) {
    part<Widget>("Panel_time").visible = countdown || seconds > 0;
    showTime(seconds);
    setPrice(price);
    if (countdown) setUpdate([this](float) { follow(); });
  }

private:
  static constexpr double least = 5;  // what ends by itself in a moment is not sold

  void onEnter() override {
    if (_countdown) follow();
  }
  void follow() {
    auto* running = store()._cdMgr.getCDByID(_countdown);
    if (!running || running->nLeftTime <= least) return close();
    int left = int(running->nLeftTime);
    if (left == _left) return;
    showTime(left);
    int price = utils::priceToEnd(*running);
    setPrice(price, std::to_string(price));
  }
  void showTime(int seconds) {
    _left = seconds;
    part<Text>("Panel_time/Text_time").setText(texts::TimeRemainingText(GetTime(seconds)));
  }
  void paid() override {
    close();
    if (_countdown) networkManager->send2Socket(CSUseGoldspeedToolReq{.nCDID = _countdown, .nLeftTime = _left});
    else _paid();
  }
  const int _countdown;
  const Callback<> _paid;
  int _left = 0;
};
OPENS(BuyConfirmCDCreditLayer);
