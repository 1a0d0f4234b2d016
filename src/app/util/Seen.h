#pragma once
#include <optional>

#include "engine/core/Clock.h"
#include "src/framework/DoubleTap.h"

namespace utils {

/// What a button offers. When that has become something else under the finger, the second tap of a double tap was still
/// for what it was before.
template <class T>
class Seen {
public:
  void show(const T& now) {
    if (_what && *_what != now) _since = gameClock().seconds();
    _what = now;
  }
  explicit operator bool() const { return gameClock().seconds() - _since >= doubleTapSeconds; }

private:
  std::optional<T> _what;
  double _since = -1;  // of the steady clock
};

}  // namespace utils
