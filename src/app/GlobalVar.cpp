/*
 * Fills the session's settings from client.json and the device, and brings server addresses to one
 * spelling. A dispatcher given at the start replaces all three hosts of the file, so it counts
 * only if it is set before the constructor runs. The two values of initParamsClient stay 0 until
 * that is called.
 */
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

// The port keeps its colon, so host + port gives the address again. The search for it begins at
// the closing bracket, so [::1]:80 splits into [::1] and :80. Without a port the second part is
// empty.
static std::pair<std::string, std::string> hostAndPort(const std::string& server) {
  auto end = std::min(server.size(), server.find(':', server.starts_with('[') ? server.find(']') : 0));
  return {server.substr(0, end), server.substr(end)};
}

// LocalHost.:80 becomes localhost:80. An empty address stays empty, which the constructor takes as
// none given.
std::string Settings::plainAddress(std::string server) {
  std::ranges::transform(server, server.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  auto [host, port] = hostAndPort(server);
  if (host.ends_with('.')) host.pop_back();
  return (host == "[::1]" ? "127.0.0.1" : host) + port;
}

std::string Settings::otherAddress(const std::string& server) {
  auto [host, port] = hostAndPort(server);
  return (host.empty()          ? ""
          : host == "localhost" ? "127.0.0.1"
          : host == "127.0.0.1" ? "localhost"
          : host.ends_with('.') ? host.substr(0, host.size() - 1)
                                : host + ".") +
         port;
}

Settings::Settings() {
  auto text = files().read("client.json");
  // Parsing without exceptions turns missing or broken text into a value that is no object. An
  // empty object then takes its place, so each setting warns and becomes an empty string.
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
  auto given = plainAddress(dispatcher);
  phpServer = given.empty() ? setting("dispatcher") : given;
  spareServer = given.empty() ? setting("spareDispatcher") : given;
  whitelistServer = given.empty() ? setting("whitelistDispatcher") : given;
  server = dispatcher.empty() ? phpServer : plainAddress(visited);
  updateKey = setting("updateKey");
  storePage = setting("storePage");
  helpDesk = setting("helpDesk");
  analyticsKey = setting("analyticsKey");
  saveKey = setting("saveKey");
  signingWord = setting("signingWord");

  // The country must be set first, since getLanguageCode reads it to choose between cn and tw.
  CountryCode = device().country;
  LanguageCode = getLanguageCode();
  needFaceBook = needGoogleIAP = device().android();
}

void Settings::initParamsClient() {
  moveCityNeedDiamond = utils::getParaValue(para::RelocationPrice);
  rateLevel = utils::getParaValue(para::RatingLevel);
}
