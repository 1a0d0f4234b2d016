#include "server/Accounts.h"

#include <openssl/rand.h>

#include "common/Keys.h"
#include "server/Measure.h"

namespace server {

namespace {

/// Tokens that no player has yet.
struct Newcomers {
  static constexpr auto name = "newcomers";
  struct One {
    std::string token, key, device;
    int64_t since = 0;
    void fields(Fields& f) { f("token", token), f("key", key), f("device", device), f("since", since); }
  };
  std::vector<One> waiting;
  void fields(Fields& f) { f("waiting", waiting); }
};
constexpr int64_t newcomerSeconds = 1800;  // a slow phone loads an update first
constexpr size_t mostGiven = 16;           // tokens of one player that have not logged in
constexpr int mostWeeks = 10 * 52;         // that a player may be away and still be known by his device

const Player* find(const World& world, const std::function<bool(const Account&)>& wanted) {
  for (auto& player : world.players())
    if (wanted(player.own<Account>())) return &player;
  return nullptr;
}

const Player* withToken(const World& world, const std::string& token) {
  if (token.empty()) return nullptr;
  return find(world, [&](auto& a) { return a.token == token || std::ranges::find(a.given, token) != a.given.end(); });
}

/// The key that is kept is one of an earlier week.
const Player* withKey(const World& world, std::string key) {
  if (key.empty()) return nullptr;
  std::set<std::string> earlier;
  for (int week = 0; week < mostWeeks; week++) key = *earlier.insert(key).first, key = keys::before(key);
  return find(world, [&](auto& a) { return !a.key.empty() && earlier.contains(a.key); });
}

/// Whether the later one was made by the same device, whose clock was ahead then.
bool comesBefore(const std::string& key, std::string later) {
  for (int week = 0; week < mostWeeks && later != key; week++) later = keys::before(later);
  return later == key;
}

std::string newToken() {
  unsigned char bytes[16];
  RAND_bytes(bytes, sizeof bytes);
  std::string token;
  for (auto byte : bytes) token += "0123456789abcdef"[byte >> 4], token += "0123456789abcdef"[byte & 15];
  return token;
}

}  // namespace

Refusal tokenFor(World& world, const Caller& caller, std::string& token) {
  auto* holder = withToken(world, caller.token);
  auto* owner = withKey(world, caller.key);
  bool proven = owner;
  if (!owner)
    owner = find(world, [&](auto& a) {
      return !a.device.empty() && (a.device == caller.device || (proven = caller.proves(a.device)));
    });
  if (auto* known = holder ? holder : owner) {
    auto& account = world.find(known->pid)->own<Account>();
    // Who only holds a token may have copied it: he takes no device's place. Nor does a device that keeps no key.
    if (proven && owner == known && !caller.key.empty()) account.key = caller.key, account.device.clear();
    else if (!owner && (account.key.empty() || comesBefore(caller.key, account.key))) account.key = caller.key;
    if (!owner && account.key.empty() && account.device.empty()) account.device = caller.device;
    if (account.given.size() >= mostGiven) account.given.erase(account.given.begin());
    token = account.given.emplace_back(newToken());
    return Fine;
  }
  auto& waiting = world.own<Newcomers>().waiting;
  std::erase_if(waiting, [&](auto& one) { return one.since < world.now() - newcomerSeconds; });
  for (auto& one : waiting)
    if ((!caller.token.empty() && one.token == caller.token) || (!caller.key.empty() && one.key == caller.key) ||
        (!caller.device.empty() && one.device == caller.device))
      return token = one.token, Fine;
  if (int(world.players().size()) >= world.mostPlayers) return ServerFull;
  if (!measured(world, Act::Begin)) return TooManyNewcomers;
  token = waiting.emplace_back(newToken(), caller.key, caller.device, world.now()).token;
  return Fine;
}

Player* playerOf(World& world, const std::string& token) {
  if (auto* known = withToken(world, token)) {
    auto* player = world.find(known->pid);
    auto& account = player->own<Account>();
    if (account.token != token) account.token = token, account.given.clear();
    return player;
  }
  auto& waiting = world.own<Newcomers>().waiting;
  auto newcomer = std::ranges::find(waiting, token, &Newcomers::One::token);
  if (newcomer == waiting.end()) return nullptr;
  auto& player = world.newPlayer();
  player.own<Account>() = {.token = token, .key = newcomer->key, .device = newcomer->device};
  waiting.erase(newcomer);
  return &player;
}

}  // namespace server
