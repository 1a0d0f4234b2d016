/*
 * Sells the end of a countdown, or whatever the caller offers when the countdown id is 0. PayLayer
 * asks for the offer again in each frame, so price and time follow cdMgr, and show() notes the
 * seconds that paid() sends along.
 */
#include "gen/protocol/buildings.h"
#include "gen/Texts.h"
#include "src/app/data/CDMgr.h"
#include "src/app/layers/shop/PayLayer.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Prices.h"
#include "src/framework/GlobalTools.h"

/// Ends a countdown, at a price that falls with it; or has something at once.
class BuyConfirmCDCreditLayer : public PayLayer {
public:
  BuyConfirmCDCreditLayer(int countdown, Callback<> paid, Offer offer, const std::string& question)
      : PayLayer("res/ui/Layer/buy_confirm_creditspeedup_building.xml", "Button_confirm",
                 countdown ? toEnd(countdown) : std::move(offer)),
        _countdown(countdown),
        _paid(std::move(paid)) {
    if (!question.empty()) part<Text>("Text_question").setText(question);
  }

private:
  static Offer toEnd(int countdown) {
    return [countdown]() -> std::optional<Terms> {
      constexpr double least = 5;  // what ends by itself in a moment is not sold
      auto* running = cdMgr().getCDByID(countdown);
      // An empty offer makes PayLayer close the dialog, so it goes once the countdown is missing
      // or has 5 seconds or less to run.
      if (!running || running->nLeftTime <= least) return {};
      return Terms{utils::priceToEnd(*running), int(running->nLeftTime)};
    };
  }
  void show(const Terms& terms) override {
    _left = terms.seconds;
    auto& time = part<Widget>("Panel_time");
    time.visible = _left > 0;
    // The question sits 64 above the time panel's position, or 32 when that panel is hidden.
    part<Widget>("Text_question").pos.y = time.pos.y + (time.visible ? 64 : 32);
    part<Text>("Panel_time/Text_time").setText(texts::TimeRemainingText(GetTime(_left)));
    PayLayer::show(terms);
  }
  void paid() override {
    close();
    // The server gets the seconds that belong to the price last shown.
    if (_countdown) networkManager->send2Socket(CSUseGoldspeedToolReq{.nCDID = _countdown, .nLeftTime = _left});
    else _paid();
  }
  const int _countdown;
  const Callback<> _paid;
  int _left = 0;
};
OPENS(BuyConfirmCDCreditLayer);
