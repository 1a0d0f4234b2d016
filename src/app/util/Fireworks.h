#pragma once
#include "engine/core/Geometry.h"

class Node;

namespace utils {
void firework(Node& over, Vec2 at);
/// One round of them over a building that has just got better.
void addParticleCommanderCenter(Node&);
}  // namespace utils
