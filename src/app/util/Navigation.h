#pragma once
#include "src/framework/BaseScene.h"
#include "src/framework/ScreenStack.h"

/// Opens and closes screens. Each room of layers/ declares its own in Screens.h, with their arguments.
namespace utils {

/// The screens of the scene that was made or entered last.
ScreenStack& screens();

template <class T, class... A>
std::shared_ptr<typename ScreenOf<T>::Base> makeScreen(A&&... args) {
  return deliver<T>(screenArgs<T>(std::forward<A>(args)...));
}

namespace detail {
template <class T, class... A>
std::shared_ptr<BasicLayer> popup(A&&... args) {
  auto screen = screens().cachedView(ScreenOf<T>::name);
  if (!screen) return makeScreen<T>(std::forward<A>(args)...);
  screen->replaceInit(screenArgs<T>(std::forward<A>(args)...));
  return screen;
}
}  // namespace detail

/// A popup. It grows as it opens, and what lies below hears touches if the screen wants so.
template <class T, class... A>
void createView(A&&... args) {
  screens().createView(detail::popup<T>(std::forward<A>(args)...));
}
/// A popup that stands there at once, and blocks what lies below.
template <class T, class... A>
void createView1(A&&... args) {
  screens().createView(detail::popup<T>(std::forward<A>(args)...), ScreenStack::Opening::plain);
}
/// A popup that slides in from the right, while the screen it was opened from makes room for a moment.
template <class T, class... A>
void createEmailView(BasicLayer& from, A&&... args) {
  screens().createView(detail::popup<T>(std::forward<A>(args)...), ScreenStack::Opening::slides);
  from.widget().run(seq({moveBy(.3f, {-display::width / 8, 0}), moveBy(0, {display::width / 8, 0})}));
}
/// A full screen. The one below sleeps until this one is popped.
template <class T, class... A>
void pushLayer(A&&... args) {
  screens().pushLayer(makeScreen<T>(std::forward<A>(args)...));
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
