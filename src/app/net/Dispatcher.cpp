/*
 * Builds the question to the dispatcher and reads its answer. dispatcherQuery() fills a pattern
 * from the global settings with who and what the device is, including the keys from deviceKeys().
 * DispatcherAnswer::read() goes the other way and copies known names from JSON into fields,
 * leaving defaults where something is missing.
 */
#include "src/app/net/Dispatcher.h"

#include <nlohmann/json.hpp>

#include "common/Keys.h"
#include "common/Texts.h"
#include "engine/core/Clock.h"
#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "src/app/GlobalVar.h"

using Answer = DispatcherAnswer;
// Pairs each JSON name with the field it fills; a new text field is read only once it has an entry
// here.
static constexpr std::pair<const char*, std::string Answer::*> words[] = {
    {"UserToken", &Answer::UserToken},       {"ServerIP", &Answer::ServerIP},
    {"ServerIP2", &Answer::ServerIP2},       {"sGameServer", &Answer::sGameServer},
    {"sTKEventName", &Answer::sTKEventName}, {"GameVer", &Answer::GameVer},
    {"CheckIP", &Answer::CheckIP},           {"FileIP", &Answer::FileIP},
    {"FileIP2", &Answer::FileIP2},           {"FileIP3", &Answer::FileIP3}};
static constexpr std::pair<const char*, int Answer::*> numbers[] = {{"ServerPort", &Answer::ServerPort},
                                                                    {"bTingfu", &Answer::bTingfu},
                                                                    {"bWhitelist", &Answer::bWhitelist},
                                                                    {"GameVerCounter", &Answer::GameVerCounter}};

std::optional<Answer> Answer::read(const std::string& text) {
  // With `false` as the last argument a syntax error throws nothing but yields a discarded value,
  // which is no object and so ends in nullopt.
  auto all = nlohmann::json::parse(text, nullptr, false);
  if (!all.is_object()) return std::nullopt;
  Answer answer;
  if (all.value("result", nlohmann::json()) == "false") {
    // Both fields start at 1, since missing counts as yes. A refusal has to clear them, or it
    // would also read as maintenance and as being sent on.
    answer.bTingfu = answer.bWhitelist = 0;
    if (auto message = all.value("msg", nlohmann::json()); message.is_string()) answer.refusal = message;
    return answer;
  }
  for (auto [name, field] : words)
    if (auto found = all.find(name); found != all.end() && found->is_string()) answer.*field = *found;
  // A value of another type leaves the default: a ServerPort sent as the text "7000" stays 0, and
  // namesAGame() is then false. A boolean becomes 0 or 1.
  for (auto [name, field] : numbers)
    if (auto found = all.find(name); found != all.end() && (found->is_number_integer() || found->is_boolean()))
      answer.*field = *found;
  return answer;
}

std::string deviceKey() {
  auto& my = device();
  auto key = my.secret.empty() ? "" : keys::keyFor(my.secret, GlobalVar->server, gameClock().unixTime());
  // The underscore stays even when a half is empty, so that each part keeps its position: without
  // an old id, deviceKeys() can give "key__otherKey".
  return key + "_" + (my.oldId.empty() ? "" : keys::proofFor(my.oldId, GlobalVar->server));
}

/// With the key for another spelling of the address, by which the player may have begun.
static std::string deviceKeys() {
  auto other = Settings::otherAddress(GlobalVar->server);
  if (device().secret.empty() || other.empty()) return deviceKey();
  return deviceKey() + "_" + keys::keyFor(device().secret, other, gameClock().unixTime());
}

std::string dispatcherQuery(const std::string& host, const std::string& token) {
  auto& my = device();
  auto& g = *GlobalVar;
  // The values are escaped for use in an address, while `host` goes in as it is. The keys are made
  // for GlobalVar->server, not for `host`.
  auto value = [](const std::string& text) { return urlEscape(text); };
  return texts::fill(g.httpGetServer, {host, value(token), value(deviceKeys()), value(g.Version),
                                       value(my.model.empty() ? "unkown" : my.model), value(g.innerip),
                                       value(g.CountryCode), value(g.LanguageCode),
                                       value(!my.system.empty() ? my.system
                                             : my.android()     ? "androidVersion"
                                                                : "PC")});
}
