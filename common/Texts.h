#pragma once
#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace tables {
template <class Row>
class Table;
struct text_enRow;
}  // namespace tables

/// The text of that key, for keys that are put together while running; empty when the table of texts has none.
/// A key that is known when the code is written is a function instead: `texts::base::movedTo(3, 4)` in
/// gen/texts/base.h.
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

/// Fills the placeholders in their order: %s, %d (%'d as "12,345", %02d with leading zeros) and %.2f; "%2$s" shows the
/// second value. Any other % stands for itself, and a text that asks for more than it is given shows nothing there:
/// texts are data, and may have been downloaded. "%d {ship|ships}" and "{a ship|%d ships}" have a form for one and a
/// form for any other number.
std::string fill(std::string_view text, std::initializer_list<Value>);
/// The placeholders alone, such as "%s%d", in the order of their values.
std::string placeholders(std::string_view text);

/// A table of texts. What a downloaded one lacks, as it is older or newer than this program, is read from the package.
using Section = tables::Table<tables::text_enRow>;
std::string find(Section&, std::string_view key);  // empty when there is none
std::string say(Section&, std::string_view key, std::initializer_list<Value>);

}  // namespace texts
