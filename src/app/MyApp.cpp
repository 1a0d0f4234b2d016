/*
 * Starts the client at the login scene and carries out the scene changes that MyApp's templates
 * ask for. Those templates finish closing popups before they build a scene; PopScene and
 * fadeToNamed, which do not go through them, do it themselves. It also shows server errors and
 * reacts when the app leaves or regains the foreground.
 */
#include "src/app/MyApp.h"

#include "engine/audio/Audio.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/session.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/scenes/Scenes.h"
#include "src/app/util/OnStage.h"
#include "src/framework/audio.h"

void MyApp::run() {
  eventMgr->addEventListener(onSCErrorMsg, this, [](const SCErrorMsg& error) {
    if (error.sError.empty()) return;  // nobody has waited for it
    // A refused battle result opens no second box while one is still on the stage.
    bool repeats = networkManager->refused<CSDunResultReq>() && utils::onStage("ServerErrorView");
    if (repeats) return;  // a battle is asked for twice
    utils::createView1<ServerErrorView>(error.sError);
    audio::playSound("sound/city_buzzerror.wav");
  });
  analyticsMgr->onStart("google" + GlobalVar->CountryCode);  // the login's steps are its first events
  enterScene<LoginScene>();
}

/// Popups on their way out must not be seen again when the scene comes back.
void MyApp::finishClosing() {
  if (BaseScene::current) BaseScene::current->screens.finishClosing();
}

void MyApp::enter(std::shared_ptr<BaseScene> scene) { director->replaceScene(std::move(scene)); }
void MyApp::enter(std::shared_ptr<BaseScene> scene, float seconds, Color through) {
  director->fadeTo(std::move(scene), seconds, through);
}
void MyApp::push(std::shared_ptr<BaseScene> scene) { director->fadeTo(std::move(scene), .6f, colors::white, true); }

void MyApp::PopScene() {
  finishClosing();
  director->popScene();
}

void MyApp::fadeToNamed(const std::string& name, float seconds, Color through) {
  finishClosing();
  auto& scenes = allScreens<BaseScene>();
  auto found = scenes.find(name);
  // An unknown name leaves the running scene in place, though its closing popups are already
  // finished.
  if (found == scenes.end()) return warn("scene", "nothing is called " + name);
  enter(found->second(), seconds, through);
}

void MyApp::onEnterBackground() {
  sounds().pause();
  // An empty strFormat means that no mission is under way; otherwise leaving the app reports it as
  // failed, unless interrupted is set.
  if (!interrupted && !GlobalVar->strFormat.empty()) analyticsMgr->failedMission(GlobalVar->strFormat);
}

void MyApp::onEnterForeground() { sounds().resume(); }
