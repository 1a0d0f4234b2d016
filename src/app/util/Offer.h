#pragma once
#include <functional>
#include <optional>

/// What somebody is asked to pay in credits, and the time that it spares him. 0: there is none to show.
struct Terms {
  int credits = 0, seconds = 0;
  bool operator==(const Terms&) const = default;
};

/// Seconds until a price that has risen by itself can be paid: it wants to be read first.
inline constexpr float readingSeconds = 1;

/// What a confirmation offers. It is asked again for as long as the dialog is open, since what is confirmed has to be
/// what happens. Without terms it is no longer for sale: another level, other goods. A number is a price that stays.
struct Offer : std::function<std::optional<Terms>()> {
  using function::function;
  Offer(int credits = 0) : function([credits] { return Terms{credits}; }) {}
};
