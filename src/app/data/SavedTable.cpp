/*
 * Reads and writes the one save file: a JSON object, enciphered with the save key, behind a digest
 * of the enciphered bytes. `initGameData` loads it, notes a new build and writes it back. `load`
 * and `save` both go through `fields`, so a field named there is read and written alike, and
 * entries unknown to it pass through `more`. Tokens are kept by server in `_tokens`; `userToken`
 * is the current server's, and `save` puts it back under that name.
 */
#include "src/app/data/SavedTable.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <array>
#include <nlohmann/json.hpp>

#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "src/app/data/UpdateMgr.h"
#include "src/app/GlobalVar.h"

using nlohmann::json;

namespace {
using Words = std::vector<uint32_t>;

/// Corrected Block TEA over the whole text; its length is the last word.
class Cipher {
public:
  // Only the first 16 bytes count, lowest byte first: byte 5 lands in bits 8 to 15 of word 1.
  explicit Cipher(const std::string& key) {
    for (size_t i = 0; i < key.size() && i < 16; i++) _key[i / 4] |= uint32_t(uint8_t(key[i])) << i % 4 * 8;
  }

  std::string encrypt(std::string_view text) const {
    // Whole words for the text and one for its length: 5 bytes take 2 + 1 words, so 12 bytes in
    // the file.
    Words v((text.size() + 3) / 4 + 1);
    for (size_t i = 0; i < text.size(); i++) v[i / 4] |= uint32_t(uint8_t(text[i])) << i % 4 * 8;
    v.back() = uint32_t(text.size());
    // Happens only for an empty text; the zero goes in front, so that the length stays last.
    if (v.size() < 2) v.insert(v.begin(), 0);  // the cipher needs two words
    uint32_t sum = 0, z = v.back();
    // Short texts get more rounds: 3 words take 6 + 17 = 23, more than 52 words take 6.
    for (size_t round = 6 + 52 / v.size(); round > 0; round--) {
      sum += delta;
      // `z` is the word just changed, so each step builds on the one before; `decrypt` has to go
      // through them in exactly the reverse order.
      for (size_t p = 0; p < v.size(); p++) z = v[p] += mixed(sum, z, v[(p + 1) % v.size()], p);
    }
    std::string bytes;
    for (uint32_t word : v)
      for (int shift = 0; shift < 32; shift += 8) bytes += char(word >> shift);
    return bytes;
  }

  std::optional<std::string> decrypt(std::string_view bytes) const {
    Words v(bytes.size() / 4);
    if (v.size() < 2 || bytes.size() % 4) return std::nullopt;
    for (size_t i = 0; i < bytes.size(); i++) v[i / 4] |= uint32_t(uint8_t(bytes[i])) << i % 4 * 8;
    // Starts from the sum at which `encrypt` ended and counts down to 0, which ends the loop after
    // as many rounds.
    uint32_t sum = uint32_t(6 + 52 / v.size()) * delta, y = v[0];
    for (; sum != 0; sum -= delta)
      for (size_t p = v.size(); p-- > 0;) y = v[p] -= mixed(sum, v[(p + v.size() - 1) % v.size()], y, p);
    // A wrong key mostly shows here, as a length that cannot fit: 3 words hold at most 8 bytes of
    // text. The check also keeps the loop below inside `v`.
    if (v.back() > (v.size() - 1) * 4) return std::nullopt;
    std::string text;
    for (size_t i = 0; i < v.back(); i++) text += char(v[i / 4] >> i % 4 * 8);
    return text;
  }

private:
  static constexpr uint32_t delta = 0x9E3779B9;
  uint32_t mixed(uint32_t sum, uint32_t z, uint32_t y, size_t p) const {
    return (((z >> 5) ^ (y << 2)) + ((y >> 3) ^ (z << 4))) ^ ((sum ^ y) + (_key[(p & 3) ^ (sum >> 2 & 3)] ^ z));
  }
  std::array<uint32_t, 4> _key{};
};

std::string digest(const std::string& word, std::string_view bytes) {
  unsigned char mac[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  HMAC(EVP_sha256(), word.data(), int(word.size()), reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(),
       mac, &length);
  return {reinterpret_cast<char*>(mac), length};
}
constexpr size_t digestSize = 32;

/// The fields by the names under which the file holds them.
template <class Table, class F>
void fields(Table& t, F f) {
  f("userToken", t.userToken);
  f("gameServer", t.gameServer);
  f("ServerIP2", t.ServerIP2);
  f("version", t.version);
  f("versionCount", t.versionCount);
  f("apkVersionCode", t.apkVersionCode);
  f("Seq", t.Seq);
  f("TotorialSeq", t.TotorialSeq);
  f("NowDay", t.NowDay);
}

/// Older versions kept one token for whatever server, and its host. The world in the player's own folder is at this
/// one.
std::string atHostOf(const std::string& server) {
  // Drops the port: "myhost:7000" becomes "at myhost". The prefix keeps these keys apart from
  // plain server names.
  auto host = server.substr(0, server.rfind(':'));
  return "at " + (host.empty() || host == "localhost" ? "127.0.0.1" : host);
}
/// Of the game that he has left, by whatever name he calls the server next.
std::string leftHere() {
  auto& here = GlobalVar->server;
  // The smaller of the two spellings is taken, so that either one leads to the same key.
  return "left at " + std::min(here, Settings::otherAddress(here));
}

std::filesystem::path file() { return files().writable() / (GlobalVar->saveKey + ".config"); }
}  // namespace

void SavedTable::initGameData() {
  load();
  Seq = 0;
  // A token given from outside replaces a saved one, but is not put in where there was none.
  if (!userToken.empty() && !GlobalVar->userToken.empty()) userToken = GlobalVar->userToken;
  version = GlobalVar->Version;

  // A build that is absent or no number reads as 0 and so never counts as new.
  if (int build = std::atoi(device().build.c_str()); build > apkVersionCode) {
    info("save", "new build " + std::to_string(build));
    bool android = device().android();
    // On Android the build is noted only if `traverseDir` succeeds, else the next start tries
    // again. The restart needs a successful save: without it, every start would find the build new
    // and restart once more.
    if (!android || updateMgr->traverseDir()) {  // what was downloaded was for the old one
      apkVersionCode = build;
      if (save() && android) restart();
    }
  }
  if (GlobalVar->testUsrToken.empty()) save();
  else userToken = GlobalVar->testUsrToken;
}

void SavedTable::resetGameData() {
  // With `userToken` emptied, `save` leaves the entry made here alone; it goes once a new token is
  // saved.
  _tokens[leftHere()] = std::exchange(userToken, "");
  save();
}

void SavedTable::returnToGame() {
  auto left = _tokens.find(leftHere());
  if (!userToken.empty() || left == _tokens.end()) return;
  userToken = left->second;
  save();
}

/// Whoever has begun here by another spelling of the address goes on by that one: the server knows him by it.
std::string SavedTable::findToken() {
  auto& here = GlobalVar->server;
  // An empty token does not count as known. A hit also sets `GlobalVar->server` to the spelling
  // under which it was found.
  for (auto& name : {here, Settings::otherAddress(here)})
    if (auto known = _tokens.find(name); known != _tokens.end() && !known->second.empty())
      return here = known->first, known->second;
  auto older = _tokens.find(atHostOf(here));
  // An entry for this server, even an empty one, rules out the older token: whoever has left his
  // account does not fall back into it.
  return older == _tokens.end() || _tokens.contains(here) ? "" : older->second;
}

void SavedTable::load() {
  auto bytes = readFile(file());
  std::error_code error;
  // No file at all is a first start and passes without a warning; one that exists but cannot be
  // read is set aside below.
  if (!bytes && !std::filesystem::exists(file(), error)) return;
  auto table = json();
  if (bytes && bytes->size() > digestSize) {
    auto data = std::string_view(*bytes).substr(digestSize);
    // The digest is compared before anything is deciphered or parsed. On a mismatch `table` stays
    // null and the file counts as damaged.
    if (digest(GlobalVar->signingWord, data) == bytes->substr(0, digestSize))
      table = json::parse(Cipher(GlobalVar->saveKey).decrypt(data).value_or(""), nullptr, false);
  }
  if (!table.is_object()) {
    auto aside = file();
    aside += ".damaged";
    std::filesystem::rename(file(), aside, error);
    return warn("save", "the save file cannot be read, kept as " + aside.filename().string());
  }
  fields(*this, [&](const char* name, auto& value) {
    auto found = table.find(name);
    if (found == table.end()) return;
    // The type is checked first because `get_to` would throw; a value of the wrong type is dropped
    // and the default stays.
    if (std::is_same_v<decltype(value), int&> ? found->is_number_integer() : found->is_string()) found->get_to(value);
    table.erase(found);
  });
  if (auto tokens = table.find("tokens"); tokens != table.end() && tokens->is_object()) {
    for (auto& [server, token] : tokens->items())
      if (token.is_string()) _tokens[server] = token;
    table.erase(tokens);
  } else if (!userToken.empty()) _tokens[atHostOf(gameServer)] = userToken;
  userToken = findToken();
  more.clear();
  // What is left is kept as JSON text, strings with their quotes, so that `save` can parse it
  // back.
  for (auto& [name, value] : table.items()) more[name] = value.dump();
}

bool SavedTable::save() {
  auto table = json::object();
  // Written before the fields, so that these win if a name occurs in both; text that is not valid
  // JSON is left out.
  for (auto& [name, text] : more)
    if (auto value = json::parse(text, nullptr, false); !value.is_discarded()) table[name] = value;
  fields(*this, [&](const char* name, auto& value) { table[name] = value; });
  _tokens[GlobalVar->server] = userToken;
  if (!userToken.empty()) _tokens.erase(leftHere());           // another game has begun
  if (GlobalVar->server.empty()) _tokens.erase(atHostOf(""));  // it was this one's
  table["tokens"] = _tokens;
  // Bytes that are not valid UTF-8 are replaced, where the default setting would throw.
  auto data = Cipher(GlobalVar->saveKey).encrypt(table.dump(-1, ' ', false, json::error_handler_t::replace));
  if (writeFile(file(), digest(GlobalVar->signingWord, data) + data)) return true;
  warn("save", "the save file could not be written");
  return false;
}
