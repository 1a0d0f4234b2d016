#include "server/Accounts.h"

#include <openssl/rand.h>

#include "common/Keys.h"
#include "server/Measure.h"

namespace server {

namespace {

constexpr int64_t newcomerSeconds = 1800;  // until he has logged in: a slow phone loads an update first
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
constexpr size_t tokenLength = 32;

/// Whose device it is. Its key proves that; its id is what others have heard, too.
const Player* ownerOf(const World& world, const Caller& caller, bool& proven) {
  proven = true;
  if (caller.isHome)
    if (auto* owner = find(world, [](auto& a) { return a.isHome; })) return owner;
  for (auto& key : {caller.key, caller.otherKey})
    if (auto* owner = withKey(world, key)) return owner;
  return find(world, [&](auto& a) {
    return !a.device.empty() && ((proven = caller.proves(a.device)) || a.device == caller.device);
  });
}

/// What a newcomer's token says: nothing is kept of those who only ask.
struct Newcomer {
  int64_t since = 0;
  Caller caller;
};
struct Newcomers {
  static constexpr auto name = "newcomers";
  std::string secret;  // signs their tokens
  void fields(Fields& f) { f("secret", secret); }
};

std::string tokenOf(World& world, const Caller& caller) {
  if (std::as_const(world).own<Newcomers>().secret.empty()) world.own<Newcomers>().secret = newToken();
  auto text = newToken() + std::to_string(world.now()) +
              (caller.isHome         ? "h" + caller.key
               : !caller.key.empty() ? "k" + caller.key
                                     : "d" + caller.device);
  return keys::proofFor(std::as_const(world).own<Newcomers>().secret, text) + text;
}

std::optional<Newcomer> newcomerBy(const World& world, const std::string& token) {
  auto& secret = world.own<Newcomers>().secret;
  if (secret.empty() || token.size() <= 2 * tokenLength ||
      keys::proofFor(secret, token.substr(tokenLength)) != token.substr(0, tokenLength))
    return std::nullopt;
  char* mark = nullptr;
  Newcomer newcomer{.since = std::strtoll(&token[2 * tokenLength], &mark, 10)};
  (*mark == 'd' ? newcomer.caller.device : newcomer.caller.key) = mark + 1;
  newcomer.caller.isHome = *mark == 'h';
  return newcomer.since < world.now() - newcomerSeconds ? std::nullopt : std::optional(newcomer);
}

/// Whether one more may begin, who comes from that address. Bases that were left for a new game take no player's place,
/// but a world does not grow by them without end.
Refusal roomFor(const World& world, const std::string& from) {
  int all = 0, owned = 0, fromThere = 0, arrivals = 0;
  for (auto& player : world.players()) {
    auto& account = player.own<Account>();
    all++;
    owned += !account.began || !account.token.empty() || !account.given.empty();
    if (account.from != from) continue;
    fromThere++;
    arrivals += account.began > world.now() - arrivalSeconds;
  }
  bool isFull = owned >= world.mostPlayers || all >= 2 * world.mostPlayers;
  if (isFull || fromThere >= std::max(alwaysFromOne, world.mostPlayers / 2)) return ServerFull;
  return arrivals < mostArrivals ? Fine : TooManyNewcomers;
}

}  // namespace

bool playsBefore(const Player& player, const Version& version) {
  auto own = utils::parseVersion(player.own<Account>().version);
  return own && *own < version;
}

Refusal tokenFor(World& world, const Caller& caller, std::string& token) {
  auto* holder = withToken(world, caller.token);
  bool proven = false;
  auto* owner = ownerOf(world, caller, proven);
  auto room = roomFor(world, caller.from);
  if (auto* known = holder ? holder : owner) {
    auto& account = world.find(known->pid)->own<Account>();
    // Whoever only holds a token may have copied it: he takes no device's place. Nor does a device that keeps no key.
    if (proven && owner == known && !caller.key.empty())
      account.key = caller.key, account.device.clear(), account.isHome |= caller.isHome;
    else if (!owner && (account.key.empty() || caller.isHome || comesBefore(caller.key, account.key)))
      account.key = caller.key, account.isHome |= caller.isHome;
    if (!owner && account.key.empty() && account.device.empty()) account.device = caller.device;
    auto newcomer = newcomerBy(world, caller.token);
    bool leaves = account.leaves > world.now() - newcomerSeconds &&
                  (caller.token.empty() || (newcomer && newcomer->since >= account.leaves));
    if (holder || !leaves || room) {
      account.leaves = 0;
      if (account.given.size() >= mostGiven) account.given.erase(account.given.begin());
      token = account.given.emplace_back(newToken());
      return Fine;
    }
  } else if (room) return room;
  token = tokenOf(world, caller);
  return Fine;
}

Refusal playerOf(World& world, const std::string& token, const std::string& from, Player*& player) {
  if (auto* known = withToken(world, token)) {
    player = world.find(known->pid);
    auto& account = player->own<Account>();
    if (account.token != token) account.token = token, account.given.clear();
    account.from = from;
    account.leaves = 0;  // he plays on
    return Fine;
  }
  auto newcomer = newcomerBy(world, token);
  if (!newcomer) return UnknownUser;
  bool proven = false;
  auto* before = ownerOf(world, newcomer->caller, proven);
  if (before) {  // he has another token since, unless he leaves that game
    auto& account = before->own<Account>();
    if (!account.leaves || newcomer->since < account.leaves) return UnknownUser;
  }
  if (auto refusal = roomFor(world, from)) return refusal;
  if (before) {  // now it is nobody's
    auto& account = world.find(before->pid)->own<Account>();
    account = {.from = account.from, .began = account.began};
  }
  player = &world.newPlayer();
  player->own<Account>() = {.token = token,
                            .key = newcomer->caller.key,
                            .device = newcomer->caller.device,
                            .isHome = newcomer->caller.isHome,
                            .from = from,
                            .began = world.now()};
  return Fine;
}

Refusal beginAnew(Player& player) {
  auto& account = player.own<Account>();
  account.leaves = player.now();
  return roomFor(player.world, account.from);
}

}  // namespace server
