#include "src/app/data/AnalyticsMgr.h"

#include "engine/device/Device.h"
#include "src/app/GlobalVar.h"

static bool onAndroid() { return device().platform == "android"; }
static void record(const std::string& what) {
  if (onAndroid() || device().platform == "ios") info("analytics", what);
}

void AnalyticsMgr::onStart(const std::string& channel) { record("session on " + channel); }
void AnalyticsMgr::setAccount(const std::string&) { record("account set"); }   // a token: it stands in no log
void AnalyticsMgr::setLevel(int level) { record("level " + std::to_string(level)); }
void AnalyticsMgr::setGameServer(const std::string& name) { record("server " + (name.empty() ? "G11" : name)); }

void AnalyticsMgr::onEvent(const std::string& name, const Values& values) {
  if (!onAndroid()) return;
  std::string text = GlobalVar->sTKEventName.empty() ? name : GlobalVar->sTKEventName;
  for (auto& [key, value] : values) text += " " + key + "=" + value;
  record(text);
}

void AnalyticsMgr::beginMission(const std::string& name) {
  if (onAndroid()) record("begin " + name);
}

void AnalyticsMgr::endMission(const std::string& name) {
  if (!onAndroid()) return;
  record("end " + name);
  GlobalVar->strFormat.clear();
}

void AnalyticsMgr::failedMission(const std::string& name) {
  if (!onAndroid()) return;
  record("failed " + name + ": net error");
  GlobalVar->strFormat.clear();
}
