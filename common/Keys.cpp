/*
 * Makes weekly keys for each server as a chain of hashes: an HMAC of the secret stands at its far
 * end, and SHA-256 leads back from there, one step a week.
 */
#include "common/Keys.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <algorithm>

namespace {
constexpr int64_t week = 7 * 86400;
constexpr int64_t lastWeek = 7000;  // in the year 2104

// `before` hashes this text of 32 digits, not the raw bytes, so another format would change the
// whole chain.
std::string text(const unsigned char* bytes) {  // 16 are plenty
  std::string text;
  for (int i = 0; i < 16; i++) text += "0123456789abcdef"[bytes[i] >> 4], text += "0123456789abcdef"[bytes[i] & 15];
  return text;
}
}  // namespace

std::string keys::proofFor(const std::string& id, const std::string& server) {
  unsigned char bytes[EVP_MAX_MD_SIZE];
  HMAC(EVP_sha256(), id.data(), int(id.size()), reinterpret_cast<const unsigned char*>(server.data()), server.size(),
       bytes, nullptr);
  return text(bytes);
}

std::string keys::before(const std::string& key) {
  unsigned char bytes[EVP_MAX_MD_SIZE];
  EVP_Digest(key.data(), key.size(), bytes, nullptr, EVP_sha256(), nullptr);
  return text(bytes);
}

std::string keys::keyFor(const std::string& secret, const std::string& server, int64_t now) {
  auto key = proofFor(secret, server);  // the last week's; each of the others is made of the one after it
  // In week 2900 this takes 4100 steps, a week later 4099.
  for (auto left = lastWeek - std::clamp<int64_t>(now / week, 0, lastWeek); left > 0; left--) key = before(key);
  return key;
}
