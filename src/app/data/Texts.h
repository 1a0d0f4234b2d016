#pragma once
#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

/// The text of that key, for keys that are put together while running; empty when the table of texts has none.
/// A key that is known when the code is written is a function instead: `texts::buildUpgrade_build_Info("Wall", 7)`.
std::string getText(std::string_view key);

namespace texts {

// What a placeholder takes. Narrow on purpose: a number for a name, or the other way round, does not compile.
struct Word {
  template <std::convertible_to<std::string_view> T> Word(const T& text) : value(text) {}
  std::string_view value;
};
struct Whole {
  template <std::integral T> Whole(T number) : value(number) {}
  long long value;
};
struct Real {
  Real(double number) : value(number) {}
  double value;
};
using Value = std::variant<Word, Whole, Real>;

/// Fills the placeholders in their order: %s, %d (%02d with leading zeros) and %.2f. Any other % stands for itself, and a text that
/// asks for more than it is given shows nothing there: texts are data, and may have been downloaded.
std::string fill(std::string_view text, std::initializer_list<Value>);

}  // namespace texts
