/*
 * Fills the hooks through which networkManager asks for settings, shows waiting or loss and passes
 * on the server's time. The hooks look up the services when they are called, so they see the
 * values of that moment. joinSession needs networkManager to be made already, and has to run again
 * for each new one.
 */
#include "src/app/Session.h"

#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/MyApp.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/scenes/Scenes.h"
#include "src/app/util/Waiting.h"

static void connectionLost() {
  // No box while this is set. Otherwise the box's callback leads back to the login.
  if (GlobalVar->showNetErrorBox) return;
  utils::createView<MessageBoxView>(GlobalVar->netWorkErrorText, [] { gApp->enterScene<LoginScene>(); });
}

void joinSession() {
  networkManager->hooks = {
      .facts =
          [] {
            return SessionHooks::Facts{.serverIp = GlobalVar->serverIp,
                                       .GamePort = GlobalVar->GamePort,
                                       .userToken = GlobalVar->userToken,
                                       .hasSnapshot = player().pid != 0,
                                       .needReconncet = GlobalVar->needReconncet,
                                       .interrupted = gApp->interrupted};
          },
      .showWaiting = [](bool on) { on ? utils::createLoadingLayer() : utils::popLoadingLayer(); },
      .connectionLost = connectionLost,
      .serverTime = [](int32_t now, double late) { store().serverTime(now, late); },
      .place = []() -> std::weak_ptr<const Owner> {
        // A weak pointer lets the asker notice that the layer has gone without keeping it alive.
        // It is empty without a scene or a layer.
        auto* layer = BaseScene::current ? BaseScene::current->screens.layer() : nullptr;
        return layer ? layer->life() : std::weak_ptr<const Owner>();
      },
      .missionFailed =
          [] {
            if (!GlobalVar->strFormat.empty()) analyticsMgr->failedMission(GlobalVar->strFormat);
          },
  };
}
