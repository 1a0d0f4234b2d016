#include "server/Accounts.h"

#include <openssl/rand.h>

namespace server {

namespace {

/// Tokens that no player has yet. Only so many are kept: whoever asks for thousands gets no room by it.
struct Visitors {
  static constexpr auto name = "visitors";
  std::vector<std::pair<std::string, std::string>> waiting;  // token and device
  void fields(Fields& f) { f("waiting", waiting); }
};
constexpr size_t mostVisitors = 200;

const Player* find(const World& world, const std::function<bool(const Account&)>& wanted) {
  for (auto& player : world.players())
    if (wanted(player.own<Account>())) return &player;
  return nullptr;
}

std::string newToken() {
  unsigned char bytes[16];
  RAND_bytes(bytes, sizeof bytes);
  std::string token;
  for (auto byte : bytes) token += "0123456789abcdef"[byte >> 4], token += "0123456789abcdef"[byte & 15];
  return token;
}

}  // namespace

std::string tokenFor(World& world, const std::string& token, const std::string& device) {
  if (!token.empty() && find(world, [&](auto& a) { return a.token == token; })) return token;
  if (!device.empty())
    if (auto* player = find(world, [&](auto& a) { return a.device == device; })) return player->own<Account>().token;
  auto& waiting = world.own<Visitors>().waiting;
  for (auto& [known, its] : waiting)
    if ((!token.empty() && known == token) || (!device.empty() && its == device)) return known;
  if (waiting.size() >= mostVisitors) waiting.erase(waiting.begin());
  return waiting.emplace_back(newToken(), device).first;
}

Player* playerOf(World& world, const std::string& token) {
  if (token.empty()) return nullptr;
  if (auto* player = find(world, [&](auto& a) { return a.token == token; })) return world.find(player->pid);
  auto& waiting = world.own<Visitors>().waiting;
  auto visitor = std::ranges::find(waiting, token, &std::pair<std::string, std::string>::first);
  if (visitor == waiting.end()) return nullptr;
  auto& player = world.newPlayer();
  player.own<Account>() = {.token = token, .device = visitor->second};
  waiting.erase(visitor);
  return &player;
}

}  // namespace server
