#pragma once
#include "engine/scene/Node.h"

namespace utils {

/// The guided tour dims the stage. With a step, its children Image_mask and Image_mask1 mark what stays bright, and all
/// can be touched. Without one nothing can.
void showMaskSprite(Node* step = nullptr);
void hideMaskSprite();
/// The player has done what the open step of the tour asked for.
void endGuide();

}  // namespace utils
