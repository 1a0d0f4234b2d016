#pragma once
#include <memory>
// What lives as long as the client runs, in the order in which Startup.cpp makes it. Each may use those above it, and
// none is ever null. Include the header of the one you call.
extern std::unique_ptr<class MyApp> gApp;  // switches scenes
extern std::unique_ptr<class Settings> GlobalVar;
extern std::unique_ptr<class SdkMgr> sdkMgr;  // billing, social login, reviews
extern std::unique_ptr<class UpdateMgr> updateMgr;
extern std::unique_ptr<class ResLoader> ResLoaderMgr;
extern std::unique_ptr<class SavedTable> GameData;  // what survives the run
extern std::unique_ptr<class ShaderMgr> shaderMgr;
extern std::unique_ptr<class EventMgr> eventMgr;
extern std::unique_ptr<class GuideManager> guideManager;
extern std::unique_ptr<class AnalyticsMgr> analyticsMgr;
extern std::unique_ptr<class NetworkManager> networkManager;
extern std::unique_ptr<class PlayerDataMgr> playerDataMgr;
extern std::unique_ptr<class BattleDataMgr> battleDataMgr;
extern std::unique_ptr<class TaskMgr> taskMgr;
extern std::unique_ptr<class EmailMgr> emailMgr;
extern std::unique_ptr<class ChatMgr> chatMgr;
extern std::unique_ptr<class ItemMgr> itemMgr;
extern std::unique_ptr<class EquipMgr> equipMgr;
extern std::unique_ptr<class GlobalMgr> globalManager;  // the player store, the preload
extern std::unique_ptr<class PoolManager> poolManager;
extern std::unique_ptr<class LevelMgr> levelMgr;
extern std::unique_ptr<class UnionMgr> unionMgr;

void restart();  // at the end of this frame all of that goes and the client starts anew
