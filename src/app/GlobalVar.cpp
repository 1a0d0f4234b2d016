#include "src/app/GlobalVar.h"

#include <nlohmann/json.hpp>

#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "src/app/util/Parameters.h"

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
  auto list = [](int row, size_t least = 0) {
    auto* found = tables::para_client_client.find(row);
    auto numbers = found ? found->Vector : std::vector<int>();
    if (numbers.size() < least) numbers.resize(least);
    return numbers;
  };
  auto price = list(14, 4);
  computeCDg1 = price[0];
  computeCDg2 = price[1];
  computeCDg3 = price[2];
  computeCDg4 = price[3];
  diamondAndSloarValueg = list(15);
  gasValueg = list(16);
  antiValueg = list(17);
  diamondAndSloarValuer = list(18);
  gasValuer = list(19);
  antiValuer = list(20);
  shipAttackParms = {list(46, 4), list(47, 4), list(48, 4), list(49, 4)};
  moveCityNeedDiamond = utils::getParaValue(28);
  rateLevel = utils::getParaValue(75);
}
