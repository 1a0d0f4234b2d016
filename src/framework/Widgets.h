#pragma once
#include <optional>

#include "engine/ui/Widget.h"

namespace utils {
/// A layout, its directives applied, in the middle of the stage. With a size its widgets are laid out anew for it.
std::shared_ptr<Widget> loadWidget(const std::string& path, std::optional<Vec2> size = {});

/// For a widget that `who` lacks: says so, and gives one below `from` that nobody sees.
template <class T>
T& standIn(Node& from, const std::string& who, std::string_view path) {
  warn("ui", who + " lacks " + className(typeid(T)) + " " + std::string(path));
  auto& widget = from.make<T>(0);
  widget.visible = false;
  return widget;
}
/// A widget by its path from another one, each step a direct child. Screens have `ui` for it.
template <class T = Widget>
T& find(Node& from, std::string_view path) {
  auto* found = dynamic_cast<T*>(findByPath(from, path));
  return found ? *found : standIn<T>(from, from.name, path);
}

/// Takes a pattern out of its layout. Whoever shows rows adds copies of it.
std::shared_ptr<Widget> takeOut(Widget&);

/// Applies what the layout's author wrote into `data` of the widget and of those below it: directives, each after an
/// "@".
///   richL, richC    becomes a RichText, left or centred
///   s               black shadow
///   o_COLOUR_WIDTH  outline: colour 1 black (default), 2 cream; width 1 by default
///   add, adx        blends additively
///   doUI            children laid out anew
///   hitR|X,Y        touched only in its middle, X and Y of its size
void doWidget(Widget&);
void doText(Widget&, std::string_view text);

/// What a tap does, after the common click sound.
void registerButtonCallBack(Widget&, std::function<void()>, bool silent = false);
}  // namespace utils
