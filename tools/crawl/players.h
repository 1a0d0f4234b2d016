#pragma once
#include <string>
#include <vector>

namespace server {
class World;
}

/// Makes the only player of that world another one: "new" is as he comes.
void endow(const std::string& kind, server::World&);

/// What happens on the server's side to somebody while he looks at something else.
extern const std::vector<std::string> events;
void happen(const std::string& event, server::World&);
