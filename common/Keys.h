#pragma once
#include <cstdint>
#include <string>

/// What a device tells a server in place of its secret, to be known again.
namespace keys {

/// For this one server, by the name under which the player asks it, and for this week. Nobody can tell from it another
/// server's key, nor a later week's: whoever has copied one has nothing as soon as the player has come again.
std::string keyFor(const std::string& secret, const std::string& server, int64_t now);
/// The key of the week before. So a server finds an older key in whatever comes later.
std::string before(const std::string& key);
/// Once and for all: what an older client's id, which it told every server, proves to this one.
std::string proofFor(const std::string& id, const std::string& server);

}  // namespace keys
