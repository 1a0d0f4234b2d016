#pragma once

/// The second tap of a double tap comes within so many seconds, and points. Slow ones take half a second.
inline constexpr float doubleTapSeconds = .55f, doubleTapReach = 40;
