/*
 * Puts a question and acts on the confirm button in one of two ways: it calls the given callback,
 * or, with a server named, asks the server to begin anew and waits for the reply.
 */
#include "gen/protocol/session.h"
#include "src/app/data/SavedTable.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/net/NetworkManager.h"

/// Asks once more before something is lost. With a server named, a new game begins there.
class WarningView : public BasicLayer {
public:
  WarningView(const std::string& text, Callback<> confirmed, int server) {
    layerOrder = 1000;
    noScaleAnim = true;
    initUI("res/ui/Layer/cleardata_warning_Box.xml");
    if (!text.empty()) ui<Text>("Panel_confirmspeedup/Text_confirmspeedup").setText(text);
    onRelease("Panel_confirmspeedup/Button_cancel", [this] { close(); });
    onRelease("Panel_confirmspeedup/Button_confirm", [this, confirmed, server] {
      // The box stays open and the callback is not called; only a reply with nOk 1 resets the
      // local data and restarts.
      if (server != 0) return void(networkManager->send2Socket(CSDelDeviceIDReq{.nServerID = server}));
      close();
      confirmed();
    });
    listen(onSCDelDeviceIDResp, [](const SCDelDeviceIDResp& r) {
      if (r.nOk != 1) return;
      GameData->resetGameData();
      restart();
    });
  }
};
OPENS(WarningView);
