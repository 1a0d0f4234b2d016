/*
 * Passes what the player does to two replaceable callbacks, start and service, which at first
 * write to the log. Everything but the session's start goes through record, which drops it on the
 * wrong kind of device. Both callbacks must stay set, since calling an empty std::function throws.
 */
#include "src/app/data/AnalyticsMgr.h"

#include "engine/device/Device.h"
#include "src/app/GlobalVar.h"

// The default start leaves the key out of the log.
AnalyticsMgr::AnalyticsMgr()
    : start([](auto&, auto& channel) { info("analytics", "session on " + channel); }),
      service([](auto& what, auto& values) {
        // Values follow in the order of their keys, as the map sorts them: "failed cause=net error
        // mission=...".
        std::string text = what;
        for (auto& [key, value] : values) text += " " + key + "=" + value;
        info("analytics", text);
      }) {}

void AnalyticsMgr::record(const std::string& what, const Values& values, bool androidOnly) const {
  if (androidOnly ? device().android() : device().phone()) service(what, values);
}

void AnalyticsMgr::onStart(const std::string& channel) {
  if (device().phone()) start(GlobalVar->analyticsKey, channel);
}
void AnalyticsMgr::setAccount(const std::string& account) { record("account", {{"id", account}}); }
void AnalyticsMgr::setLevel(int level) { record("level", {{"level", std::to_string(level)}}); }
void AnalyticsMgr::setGameServer(const std::string& name) { record("server", {{"name", name.empty() ? "G11" : name}}); }

void AnalyticsMgr::onEvent(const std::string& name, const Values& values) {
  // While sTKEventName is set, it replaces the name of every event.
  record(GlobalVar->sTKEventName.empty() ? name : GlobalVar->sTKEventName, values, true);
}

void AnalyticsMgr::beginMission(const std::string& name) { record("begin", {{"mission", name}}, true); }

void AnalyticsMgr::endMission(const std::string& name) {
  record("end", {{"mission", name}}, true);
  if (device().android()) GlobalVar->strFormat.clear();
}

void AnalyticsMgr::failedMission(const std::string& name) {
  record("failed", {{"mission", name}, {"cause", "net error"}}, true);
  if (device().android()) GlobalVar->strFormat.clear();
}
