#pragma once
#include <string_view>

#include "engine/core/Geometry.h"

class Node;

namespace utils {

/// A widget by the class of its screen, or of the scene, and its path there: "MainCityLayer/Panel_task". Of several
/// such screens the topmost one is meant. Null when it is not there.
Node* onStage(std::string_view path);

/// Whether a tap on the node's middle comes to it, and not to what lies above.
bool isWithinReach(const Node&);
/// Whether the node, or something on it, keeps a touch there.
bool hears(const Node&, Vec2 at);

}  // namespace utils
