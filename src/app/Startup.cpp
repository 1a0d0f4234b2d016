/*
 * Makes the services in a fixed order, takes them down in reverse and, on request, does both in a
 * row. Each `make` leaves its counterpart in `undo`, which endMgr works off from the back. restart
 * only sets a flag, and endFrame acts on it between two frames, so that no service vanishes under
 * the code that asked for it.
 */
#include "src/app/Startup.h"

#include "engine/audio/Audio.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/draw/Fonts.h"
#include "engine/net/Http.h"
#include "engine/scene/Armature.h"
#include "engine/scene/Director.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/data/EquipMgr.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/SavedTable.h"
#include "src/app/data/SdkMgr.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/data/UpdateMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/MyApp.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/Notices.h"
#include "src/app/Services.h"
#include "src/app/Session.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/ResLoader.h"
#include "src/app/util/ShaderMgr.h"
#include "src/app/util/Waiting.h"

namespace {
std::vector<std::function<void()>> undo;
bool wantsRestart = false;

template <class T>
void make(std::unique_ptr<T>& service) {
  service = std::make_unique<T>();
  // The reference outlives this call because the pointers handed in are globals.
  undo.push_back([&service] { service.reset(); });
}
}  // namespace

std::unique_ptr<MyApp> gApp;
std::unique_ptr<Settings> GlobalVar;
std::unique_ptr<SdkMgr> sdkMgr;
std::unique_ptr<UpdateMgr> updateMgr;
std::unique_ptr<ResLoader> ResLoaderMgr;
std::unique_ptr<SavedTable> GameData;
std::unique_ptr<ShaderMgr> shaderMgr;
std::unique_ptr<EventMgr> eventMgr;
std::unique_ptr<GuideManager> guideManager;
std::unique_ptr<AnalyticsMgr> analyticsMgr;
std::unique_ptr<NetworkManager> networkManager;
std::unique_ptr<PlayerDataMgr> playerDataMgr;
std::unique_ptr<BattleDataMgr> battleDataMgr;
std::unique_ptr<TaskMgr> taskMgr;
std::unique_ptr<EmailMgr> emailMgr;
std::unique_ptr<ChatMgr> chatMgr;
std::unique_ptr<ItemMgr> itemMgr;
std::unique_ptr<EquipMgr> equipMgr;
std::unique_ptr<GlobalMgr> globalManager;
std::unique_ptr<PoolManager> poolManager;
std::unique_ptr<LevelMgr> levelMgr;
std::unique_ptr<UnionMgr> unionMgr;

void initMgr() {
  handOver = {};
  make(gApp);
  make(GlobalVar);
  make(sdkMgr);
  make(updateMgr);
  make(ResLoaderMgr);
  make(GameData);
  make(shaderMgr);
  make(eventMgr);
  make(guideManager);
  make(analyticsMgr);
  make(networkManager);
  make(playerDataMgr);
  make(battleDataMgr);
  make(taskMgr);
  make(emailMgr);
  make(chatMgr);
  make(itemMgr);
  make(equipMgr);
  make(globalManager);
  make(poolManager);
  make(levelMgr);
  make(unionMgr);

  // The hooks go into networkManager, so it has to be made by now. The calls of each frame are set
  // up last, when all they use is there.
  joinSession();
  listenForNotices();
  sdkMgr->initalize();
  director->everyFrame = [](float seconds) {
    globalManager->globalUpdate(seconds);
    networkManager->update();
    updateMgr->update();
    sounds().update();
  };
}

void endMgr() {
  // The step below must not call services through this while the client is being taken down.
  director->everyFrame = nullptr;
  networkManager->close();
  utils::popLoadingLayer();  // it lies above all scenes, and nobody would be left to take it down
  director->replaceScene(nullptr);
  director->step(0);  // screens let go while the services still stand
  // Last made, first gone: unionMgr begins and gApp ends, so each can still use those made before
  // it.
  for (; !undo.empty(); undo.pop_back()) undo.back()();
}

void restart() { wantsRestart = true; }

void settle(const std::function<void()>& server) {
  SystemClock real;
  // Real time, as the client's own clock stands still meanwhile. The server and the requests get
  // at least one turn. An answer that takes .2 seconds is not waited for in one call: after .05
  // the client's clock may move on.
  double start = real.seconds();
  do server(), http().poll();
  while ((http().busy() || updateMgr->installing()) &&
         real.seconds() - start < .05);  // whoever never answers has to time out
}

void endFrame() {
  // The flag is cleared before the work, so a restart asked for while the client starts anew is
  // kept for the next frame.
  if (!std::exchange(wantsRestart, false)) return;
  endMgr();
  // Between endMgr and initMgr no service or scene holds on to what is dropped here. The files
  // come first, since the indexes are to be built from the new ones.
  files().purge();  // an update may have brought others
  tables::unload();
  pictures::index();
  armatures::index();
  fonts::forget();
  sounds().forget();
  initMgr();
  gApp->run();
}
