/*
 * Reaches the current scene's screens and puts up a notice for a screen that isn't built.
 */
#include "src/app/util/ScreenStack.h"

namespace utils {

ScreenStack& screens() { return BaseScene::current->screens; }

void comingSoon(const char* name) {
  info("screens", std::string(name) + " is not built yet");
  // Made directly, because popup would call comingSoon again if the notice itself were not built,
  // without end.
  if (auto notice = makeScreen<NoticeLayer>("", "Coming soon")) screens().createView(notice);
}

}  // namespace utils
