#pragma once
#include "engine/core/Geometry.h"

class Node;

namespace utils {
void firework(Node& over, Vec2 at);
/// One round of them around that point, where a building has just got better.
void addParticleCommanderCenter(Node& over, Vec2 middle);
}  // namespace utils
