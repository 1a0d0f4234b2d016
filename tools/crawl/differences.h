#pragma once
#include <string>
#include <utility>

namespace server {
class World;
}

/// What the client and the server hold otherwise of the player: the first of it, and all.
std::pair<std::string, std::string> differences(const server::World&);
