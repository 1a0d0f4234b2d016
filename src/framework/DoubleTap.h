#pragma once

/// The second tap of a double tap comes within so many seconds, and points. Slow ones take half a second.
inline constexpr float doubleTapSeconds = .55f, doubleTapReach = 40;

class Node;
/// Nobody taps what he has not seen. The second tap of a double tap was meant for what the first one hit, and does
/// nothing in what has appeared there; elsewhere whoever knows the way may go on at once. What comes by itself takes no
/// touch at all in its first moment. The stack of screens sees to it; for a part that comes or goes its screen does.
void shield(Node& screen);
