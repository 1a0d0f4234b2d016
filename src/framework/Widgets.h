#pragma once
#include <optional>

#include "engine/ui/Widget.h"

namespace utils {
/// A layout, its directives applied, in the middle of the stage. With a size its widgets are laid out anew for it.
std::shared_ptr<Widget> loadWidget(const std::string& path, std::optional<Vec2> size = {});

/// Applies what the layout's author wrote into `data` of the widget and of those below it: directives, each after an "@".
///   s          black shadow                     o_COLOUR_WIDTH  outline: colour 1 black (default), 2 cream; width 1 by default
///   doUI       children laid out anew           add, adx        blends additively
///   hitR|X,Y   touched only in its middle, X and Y of its size
void doWidget(Widget&);
void doText(Widget&, std::string_view text);

/// What a tap does, after the common click sound.
void registerButtonCallBack(Widget&, std::function<void()>, bool silent = false);
/// Makes a plain node touchable, as large as it is now.
void registerNodeTouchEvent(Node&, std::function<void(Node&)> ended, std::function<void(Node&)> notTouchIn = {});
}  // namespace utils
