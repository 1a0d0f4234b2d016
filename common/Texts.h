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

/// What fills a placeholder.
struct Value : std::variant<std::string_view, long long, double> {
  template <std::convertible_to<std::string_view> T>
  Value(const T& text) : variant(std::string_view(text)) {}
  template <std::integral T>
  Value(T number) : variant(static_cast<long long>(number)) {}
  template <std::floating_point T>
  Value(T number) : variant(double(number)) {}
};
// What a text asks for. A number where it wants a name, or the other way round, does not compile.
struct Word : Value {
  template <std::convertible_to<std::string_view> T>
  Word(const T& text) : Value(text) {}
};
struct Whole : Value {
  template <std::integral T>
  Whole(T number) : Value(number) {}
};
struct Real : Value {
  Real(double number) : Value(number) {}
};

/// Fills the placeholders in their order: %s, %d (%02d with leading zeros) and %.2f. Any other % stands for itself, and
/// a text that asks for more than it is given shows nothing there: texts are data, and may have been downloaded.
std::string fill(std::string_view text, std::initializer_list<Value>);
/// The placeholders alone, such as "%s%d".
std::string placeholders(std::string_view text);

}  // namespace texts
