#pragma once
#include "engine/scene/Node.h"
#include "src/app/util/ShipMotion.h"

/// Where shots fly in a battle, and how they turn on the way. Angles are rotations of a node.
namespace battleMath {

/// Points a picture that looks to the right from one place to another. `mirrored`: it lies in a node turned over in x.
float getJiaodu(Vec2 from, Vec2 to, bool mirrored = false);
/// Lays a beam from one place to the other.
void setNode2RotateLine(Node&, Vec2 from, Vec2 to);

// Flights of missiles and torpedoes. Those of one attack bend to one side and the other in turn.
utils::Curve computeBeizerMissle(Vec2 from, Vec2 to, bool right);
utils::Curve computeBeizer(Vec2 from, Vec2 to, bool right, bool enemy);

}  // namespace battleMath
