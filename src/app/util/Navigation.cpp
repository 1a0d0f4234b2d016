/*
 * Hands out the screen stack of the current scene, which has to exist.
 */
#include "src/app/util/Navigation.h"

namespace utils {

ScreenStack& screens() { return BaseScene::current->screens; }

}  // namespace utils
