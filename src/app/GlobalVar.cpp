#include "src/app/GlobalVar.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "common/Parameters.h"
#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"

/// As the servers name the device's language.
std::string Settings::getLanguageCode() const {
  auto& code = device().language;
  if (code == "zh") return CountryCode == "CN" ? "cn" : "tw";
  return code == "il" ? "tl" : code == "in" ? "id" : code;
}

Settings::Settings() {
  auto text = files().read("client.json");
  auto file = nlohmann::json::parse(text.value_or(""), nullptr, false);
  if (!file.is_object()) {
    warn("settings", text ? "client.json is no JSON object" : "client.json is missing");
    file = nlohmann::json::object();
  }
  auto setting = [&](const char* name) {
    auto found = file.find(name);
    if (found != file.end() && found->is_string()) return found->get<std::string>();
    warn("settings", std::string("client.json lacks ") + name);
    return std::string();
  };
  Version = setting("version");
  phpServer = dispatcher.empty() ? setting("dispatcher") : dispatcher;
  spareServer = dispatcher.empty() ? setting("spareDispatcher") : dispatcher;
  whitelistServer = dispatcher.empty() ? setting("whitelistDispatcher") : dispatcher;
  server = dispatcher.empty() ? phpServer : visited;
  std::ranges::transform(server, server.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  updateKey = setting("updateKey");
  storePage = setting("storePage");
  helpDesk = setting("helpDesk");
  analyticsKey = setting("analyticsKey");
  saveKey = setting("saveKey");
  signingWord = setting("signingWord");

  CountryCode = device().country;
  LanguageCode = getLanguageCode();
  needFaceBook = needGoogleIAP = device().platform == "android";
}

void Settings::initParamsClient() {
  moveCityNeedDiamond = utils::getParaValue(para::RelocationPrice);
  rateLevel = utils::getParaValue(para::RatingLevel);
}
