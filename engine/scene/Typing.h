#pragma once
#include <string_view>

#include "engine/core/Geometry.h"

/// Who is written into. The window brings what the keyboard and the input method say to `director->typing`.
class Typing {
public:
  enum class Key { left, right, home, end, backspace, erase, enter, selectAll, copy, cut, paste, tab };
  virtual ~Typing() = default;
  virtual void typed(std::string_view utf8) = 0;
  virtual void composing(std::string_view utf8) = 0;  // what the input method has not decided yet
  /// selecting: with shift. words: with control, so that it goes by words.
  virtual void pressed(Key, bool selecting, bool words = false) = 0;
  virtual Rect place() const = 0;  // on the stage, where the input method may show its choices
};
