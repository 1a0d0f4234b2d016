#pragma once
#include "src/app/layers/Screens.h"
#include "src/framework/BaseScene.h"

/// Opens and closes screens. They are declared in layers/Screens.h, with their arguments.
namespace utils {

/// The screens of the scene that was made or entered last.
ScreenStack& screens();

/// Null when nobody has built that screen yet.
template <class T, class... A>
std::shared_ptr<typename ScreenOf<T>::Base> makeScreen(A&&... args) {
  return screenMaker<T> ? screenMaker<T>(screenArgs<T>(std::forward<A>(args)...)) : nullptr;
}
void comingSoon(const char* name);

namespace detail {
template <class T, class... A>
std::shared_ptr<BasicLayer> popup(A&&... args) {
  auto screen = screens().cachedView(ScreenOf<T>::name);
  if (screen) screen->replaceInit(screenArgs<T>(std::forward<A>(args)...));
  else if (!(screen = makeScreen<T>(std::forward<A>(args)...))) comingSoon(ScreenOf<T>::name);
  return screen;
}
}  // namespace detail

/// A popup. It grows as it opens, and what lies below hears touches if the screen wants so.
template <class T, class... A>
void createView(A&&... args) {
  if (auto screen = detail::popup<T>(std::forward<A>(args)...)) screens().createView(screen);
}
/// A popup that stands there at once, and blocks what lies below.
template <class T, class... A>
void createView1(A&&... args) {
  if (auto screen = detail::popup<T>(std::forward<A>(args)...))
    screens().createView(screen, ScreenStack::Opening::plain);
}
/// A popup that slides in from the right, while the screen it was opened from makes room for a moment.
template <class T, class... A>
void createEmailView(BasicLayer& from, A&&... args) {
  auto screen = detail::popup<T>(std::forward<A>(args)...);
  if (!screen) return;
  screens().createView(screen, ScreenStack::Opening::slides);
  from.widget().run(seq({moveBy(.3f, {-display::width / 8, 0}), moveBy(0, {display::width / 8, 0})}));
}
/// A full screen. The one below sleeps until this one is popped.
template <class T, class... A>
void pushLayer(A&&... args) {
  if (auto screen = makeScreen<T>(std::forward<A>(args)...)) screens().pushLayer(screen);
  else comingSoon(ScreenOf<T>::name);
}
template <class T>
bool gotoLayer() {
  return screens().gotoLayer(ScreenOf<T>::name);
}
inline void popLayer() { screens().popLayer(); }
inline void clearLayer() { screens().clearLayer(); }
inline void popView(bool animated = true) { screens().popView(animated); }
inline void clearViews() { screens().clearViews(); }

}  // namespace utils
