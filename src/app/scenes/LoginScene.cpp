#include <cmath>
#include <ctime>

#include "engine/core/Clock.h"
#include "engine/device/Device.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/texts/login.h"
#include "src/app/config/tutorialConfig.h"
#include "src/app/config/uiTasks.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/SavedTable.h"
#include "src/app/data/SdkMgr.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/data/UpdateMgr.h"
#include "src/app/data/Version.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/MyApp.h"
#include "src/app/net/Dispatcher.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/scenes/Scenes.h"
#include "src/app/util/Requests.h"
#include "src/framework/audio.h"
#include "src/framework/Widgets.h"

namespace {
constexpr Vec2 fullBar{550, 7};
constexpr float glowLead = 43;                     // half of what shines at the bar's end
constexpr float loginSeconds = 20;                 // the longest that a server may think about a login
constexpr const char* query = "connectPhpServer";  // the mission under which analytics counts dispatcher queries

void report(const char* step) { analyticsMgr->onEvent("guide", {{"loginServer", step}}); }
constexpr auto again = [] { gApp->enterScene<LoginScene>(); };
}  // namespace

/// From the start, and after every lost session, to the player's base: asks the dispatcher for the game, brings the
/// data up to date, loads ahead what every player needs, and logs in.
class LoginScene : public BaseScene {
public:
  LoginScene() : BaseScene("LoginScene"), _ui(add(utils::loadWidget("res/ui/Layer/splash_layer.xml"))) {
    gApp->interrupted = false;
    guideManager->clearGuid();
    networkManager->firstLogin = true;
    ui<Text>("Panel_splash/Text_version").setText(utils::convertToVersionStr(GlobalVar->Version));
    ui("Panel_feedback").visible = device().android();
    utils::registerButtonCallBack(ui("Panel_feedback"), [] { sdkMgr->showFAQ("60"); });
    for (auto* hidden :
         {"Panel_maintance", "Panel_loading/Text_downloading_tip", "Image_barbg/Image_bar/Image_eff/Particle_1",
          "Panel_netstatus/Image_wifi_on", "Panel_netstatus/Image_arrow1_on", "Panel_netstatus/Image_internet_on",
          "Panel_netstatus/Image_arrow2_on", "Panel_netstatus/Image_server_on"})
      ui<Node>(hidden).visible = false;
    showProgress(0);
    eventMgr->addEventListener(onSCUserData, this, [this](const SCUserData& data) { onStatus(data); });
    eventMgr->addEventListener(onSCErrorMsg, this, [this](const SCErrorMsg& error) { refused(error.sError); });
  }

private:
  template <class T = Widget>
  T& ui(std::string_view path) {
    return utils::find<T>(_ui, path);
  }
  void light(std::initializer_list<const char*> parts, bool on = true) {
    for (auto* part : parts) ui<Node>("Panel_netstatus/" + std::string(part)).visible = on;
  }
  void showProgress(float share) {
    auto& bar = ui("Image_barbg/Image_bar");
    bar.resize({fullBar.x * share, fullBar.y});
    utils::find(bar, "Image_eff").pos.x = fullBar.x * share - glowLead;
  }

  void onEnter() override {
    BaseScene::onEnter();
    GlobalVar->needReconncet = false;  // whoever logs in is told of a lost connection
    networkManager->close();
    networkManager->needSendMsg.reset();  // whatever battle that was about is over
    handOver.curDunID = 0;
    _ui.loop("animation0");
    audio::playMusic("sound/splash.mp3");
    if (device().android()) light({"Image_internet_on", "Image_arrow2_on", "Image_server_on"});
    if (std::exchange(handOver.sessionEnded, false))
      utils::createView<MessageBoxView>(texts::login::baseIsElsewhere(), again);
    else queryDispatcher();
    setUpdate([this](float) { preloadStep(); });
  }
  void onExit() override { GlobalVar->needReconncet = true; }
  void onCleanup() override { pictures::release("ui/Texture/splash.png"); }

  // The dispatcher: the first answer counts, and each host is asked once more when it fails.
  void queryDispatcher() {
    std::vector hosts{GlobalVar->phpServer};
    if (device().android()) {
      hosts.push_back(GlobalVar->spareServer);
      report(query);
      analyticsMgr->beginMission(query);
    }
    _hosts = int(hosts.size());
    for (auto& host : hosts) ask(host, 2);
  }
  void ask(const std::string& host, int tries) {
    utils::sendHttpRequest(dispatcherQuery(host, GameData->userToken),
                           own([=, this](const std::optional<std::string>& page) { heard(page, host, tries); }));
  }
  void heard(const std::optional<std::string>& page, const std::string& host, int tries) {
    if (_isHttpConnected) return;
    auto answer = page ? DispatcherAnswer::read(*page) : std::nullopt;
    if (answer && (answer->bTingfu || answer->namesAGame() || sentOn(*answer))) return onDispatcherAnswer(*answer);
    if (tries > 1) return ask(host, tries - 1);
    if (--_hosts > 0) return;
    analyticsMgr->failedMission(query);
    bool toldWhy = answer && !answer->refusal.empty();
    if (toldWhy) GameData->returnToGame();
    auto why = toldWhy ? answer->refusal : texts::login::connectionFailed();
    utils::createView<MessageBoxView>(why, again);
  }
  /// To a dispatcher that only some may use. That one has the last word.
  static bool sentOn(const DispatcherAnswer& answer) {
    return device().android() && answer.bWhitelist && GlobalVar->phpServer != GlobalVar->whitelistServer;
  }
  void onDispatcherAnswer(const DispatcherAnswer& answer) {
    _isHttpConnected = true;
    utils::sendHttpRequest(dispatcherQuery(GlobalVar->phpServer, GameData->userToken) + "&connectSuccess=1");
    analyticsMgr->endMission(query);
    auto& g = *GlobalVar;
    if (sentOn(answer)) {
      g.phpServer = g.spareServer = g.whitelistServer;
      return again();
    }
    light({"Image_internet_on", "Image_arrow2_on"});
    if (!answer.bTingfu) light({"Image_server_on"});
    if (!answer.UserToken.empty()) g.userToken = GameData->userToken = answer.UserToken;
    g.GamePort = answer.ServerPort;
    g.sGameServer = answer.sGameServer;
    g.sTKEventName = answer.sTKEventName;
    GameData->gameServer = answer.ServerIP;
    GameData->ServerIP2 = answer.ServerIP2;
    // As soon as the new token logs in, the server forgets the old one.
    if (!GameData->save()) return void(utils::createView<MessageBoxView>(texts::login::cannotSave(), again));
    _serverData = answer;
    if (device().android()) checkUpdateStep(answer);
    else _updateFlag = true;
  }

  void checkUpdateStep(const DispatcherAnswer& answer) {
    updateMgr->onProgress = own([this](int64_t now, int64_t total) {
      showProgress(total > 0 ? float(now) / float(total) : 0);
      auto kb = [](int64_t bytes) { return (bytes + 1023) / 1024; };
      ui<Text>("Panel_loading/Text_downloading_tip").setText(texts::login::downloading(kb(now), kb(total)));
    });
    updateMgr->checkUpdate(answer, own([this](UpdateMgr::Result result) { updated(result); }));
  }
  void updated(UpdateMgr::Result result) {
    _updateFlag = result == UpdateMgr::current;
    ui("Panel_loading/Text_downloading_tip").visible = result == UpdateMgr::patch;
    if (result == UpdateMgr::newBuild) utils::createView1<UpdateNoticeLayer>([] { openUrl(GlobalVar->storePage); });
    if (result == UpdateMgr::failed) utils::createView<MessageBoxView>(texts::login::updateFailed(), again);
    if (result == UpdateMgr::noRoom) utils::createView<MessageBoxView>(texts::login::cannotSave(), again);
  }

  /// Each frame one table or one picture; then on, as soon as the dispatcher and the update allow it.
  void preloadStep() {
    if (device().android()) light({"Image_wifi_on", "Image_arrow1_on"}, device().wifi);
    bool asks = screens.top();
    if (std::exchange(_asked, asks) && !asks)
      return again();  // whatever it was, and however it was closed: he wants on
    if (_lookup && _lookup->done()) return connect();
    if (updateMgr->downloading()) return;  // then all is loaded anew
    auto [step, total] = globalManager->appPreload();
    showProgress(float(step) / float(total));
    if (step <= total || !_serverData || !(_serverData->bTingfu || _updateFlag)) return;
    if (std::exchange(_serverData, std::nullopt)->bTingfu) return showMaintenance();
    report("socket_connect_start");
    _lookup.emplace(GameData->gameServer);
  }
  void showMaintenance() {
    ui("Panel_maintance").visible = true;
    auto& tips = ui("Panel_maintance/Text_tips");
    tips.opacity = 0;
    tips.run(forever(seq({fadeIn(uiConfig::Maintainice_tips_fadein_time), delay(uiConfig::Maintainice_tips_delay_time),
                          fadeOut(uiConfig::Maintainice_tips_fadeout_time)})));
  }

  void connect() {
    auto address = _lookup->address();
    _lookup.reset();
    GlobalVar->serverIp = address.empty() ? GameData->ServerIP2 : address;
    networkManager->onSocketConnectClicked(
        GlobalVar->serverIp, GlobalVar->GamePort, own([this] {
          report("socket_connect_failed");  // so it is counted, also when it succeeds
          Login2Svr();
        }));
  }
  void Login2Svr() {
    auto key = deviceKey();
    auto now = std::time_t(gameClock().unixTime());
    auto* date = std::localtime(&now);
    GlobalVar->NowDay = date->tm_mday;
    if (device().android()) sdkMgr->push(GlobalVar->userToken);
    networkManager->send2Socket(CSAccountLoginReq{.nProtoVer = SERVER_PROTO_VERSION,
                                                  .sToken = GlobalVar->userToken,
                                                  .info = {.country = GlobalVar->CountryCode,
                                                           .spDeviceID = key.substr(0, key.find('_')),
                                                           .spID = "google",
                                                           .ver = GlobalVar->Version,
                                                           .systemLanguage = GlobalVar->LanguageCode,
                                                           .sDevID = key,
                                                           .nYear = date->tm_year + 1900,
                                                           .nMon = date->tm_mon + 1,
                                                           .nDay = date->tm_mday,
                                                           .nHour = date->tm_hour}});
    analyticsMgr->setGameServer(GlobalVar->sGameServer);
    run(seq({delay(loginSeconds), call([] { networkManager->hooks.connectionLost(); })}), waiting);
  }
  void refused(const std::string& why) {
    stopActions(waiting);
    networkManager->close();
    screens.clearViews();  // the bar that says the same
    utils::createView<MessageBoxView>(why + "\n" + texts::login::connectionFailed(), again);
  }

  void onStatus(const SCUserData& data) {
    stopActions(waiting);
    audio::stopMusic();
    auto& store = ::store();
    if (store.loaded() && data.stData.stBasic.pid != player().pid)
      return restart();  // nothing of the player who was here before may stay
    store.initPlayerData(data);
    analyticsMgr->setAccount(std::to_string(store._playerData.stBasic.pid));
    store.sendRequestServer();
    levelMgr->judgeGuide();
    networkManager->firstLogin = false;
    bool knowsTheStory = GlobalVar->checkTutorialFlag || player().nGuideID1 > int(tutorialConfig::stepArray.size());
    if (knowsTheStory) gApp->fadeToScene<emptyScene>(.6f, colors::black, "MainScene", true);
    else gApp->enterScene<TutorialScene>();
    unionMgr->loginSuccess();
  }

  static constexpr int waiting = 1;  // tag of what ends the wait for a login
  Widget& _ui;
  int _hosts = 0;                               // that may still answer
  bool _isHttpConnected = false;                // one has
  std::optional<DispatcherAnswer> _serverData;  // until it is acted upon
  bool _updateFlag = false;                     // the data are new enough
  std::optional<HostLookup> _lookup;            // of the game server
  bool _asked = false;                          // a box was open in the last frame
};
OPENS(LoginScene);
