#pragma once
#include "engine/scene/Node.h"
#include "src/app/Events.h"

class BasicLayer;

namespace utils {

/// The guided tour dims the stage. With a step, its children Image_mask and Image_mask1 mark what stays bright, and all
/// can be touched. Without one nothing can.
void showMaskSprite(Node* step = nullptr);
void hideMaskSprite();
/// Nothing lies over the screen that the player would have to answer first.
bool isBare(const BasicLayer& host);
/// The player has done what the open step of the tour asked for.
void endGuide();
/// The tour goes on after the pause that these triggers ask for.
void afterPause(Node& screen, const GuideTriggers&, std::function<void()>);

}  // namespace utils
