#pragma once
#include <optional>

#include "engine/core/Clock.h"

/// The second tap of a double tap comes within so many seconds, and points. Slow ones take half a second.
inline constexpr float doubleTapSeconds = .55f, doubleTapReach = 40;

class Node;
/// Nobody taps what he has not seen. The second tap of a double tap was meant for what the first one hit, and does
/// nothing in what has appeared there; elsewhere whoever knows the way may go on at once. What comes by itself takes no
/// touch at all in its first moment. The stack of screens sees to it, and `reveal` for a part that opens or closes; for
/// what moves or goes its screen does.
void shield(Node& screen);

/// For a button that stays while what it offers becomes something else: false as long as a tap may be the second one of
/// a double tap, which was for what it was before.
class Seen {
public:
  void renew() { _since = gameClock().seconds(); }
  explicit operator bool() const { return gameClock().seconds() - _since >= doubleTapSeconds; }

private:
  double _since = -1;  // of the steady clock
};

/// The same, told what is offered as often as that is shown.
template <class T>
class SeenOffer : public Seen {
public:
  void show(const T& now) {
    if (_what && *_what != now) renew();
    _what = now;
  }

private:
  std::optional<T> _what;
};
