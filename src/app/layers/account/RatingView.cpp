/*
 * Shows a small box in which every tap that counts goes through answer(): the first one tells the
 * server, notes the answer in the local store, does what its button is for and closes the box.
 */
#include "engine/device/Device.h"
#include "gen/protocol/session.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/SdkMgr.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/net/NetworkManager.h"

/// Asks once how the player likes the game. Whatever he taps counts as the answer.
class RatingView : public BasicLayer {
public:
  RatingView() {
    layerOrder = 1000;
    noScaleAnim = true;
    initUI("res/ui/Layer/rateing_hint_box.xml");
    answer("Panel_info", [] {});
    answer("Panel_info/Panel_info/Button_close", [] {});
    answer("Panel_info/Panel_info/Button_rate", [] { sdkMgr->rateForGame(); });
    answer("Panel_info/Panel_info/Button_complain", [] { sdkMgr->showConversation(); });
    if (device().android()) return;
    ui("Panel_info/Panel_info/Button_complain").visible = false;  // nobody would hear of it
    // With its neighbour hidden, the rating button moves to half the panel's width: 600 wide gives
    // x = 300.
    ui("Panel_info/Panel_info/Button_rate").pos.x = ui("Panel_info/Panel_info").size.x / 2;
  }

private:
  void answer(std::string_view path, std::function<void()> then) {
    onRelease(path, [this, then] {
      // The exchange sets the flag and yields its old value, so a second tap on whichever button
      // sends nothing more.
      if (std::exchange(_answered, true)) return;
      networkManager->send2Socket(CSSetRateValueReq{.nRate = 1});
      store().foretell(&PlayerBasicInfo::nRate, 1);
      then();
      close(true);
    });
  }
  bool _answered = false;
};
OPENS(RatingView);
