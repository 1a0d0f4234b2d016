/*
 * Carries values to compact JSON and back through the same calls: with a parsed tree they read,
 * without one they write. Writing appends to one string; reading moves a pointer down the tree and
 * stacks the nodes above it. An `enter` that succeeds needs its `leave`, one that fails needs
 * none.
 */
#include "server/Fields.h"

#include <deque>
#include <nlohmann/json.hpp>

namespace server {

using nlohmann::json;

// A deque, since `_at` and `_above` point into it and adding at its end moves no element.
struct Fields::Tree {
  json root;
  std::deque<json> pairs;  // made on the way
};

static const json& node(const void* at) { return *static_cast<const json*>(at); }

// Broken text does not throw here: `_at` stays null, as for a bare number, and `read` returns
// false.
Fields::Fields(const std::string& text) : _tree(std::make_shared<Tree>(Tree{json::parse(text, nullptr, false), {}})) {
  if (_tree->root.is_structured()) _at = &_tree->root;
}

bool Fields::enter(const char* name) {
  if (!reads()) {
    if (_text.back() != '{') _text += ',';
    _text.append(1, '"').append(name).append("\":");
    return true;
  }
  if (!node(_at).is_object()) return false;
  auto found = node(_at).find(name);
  if (found == node(_at).end()) return false;
  _above.push_back(std::exchange(_at, &*found));
  return true;
}

// Writing ignores the number, so items must come in order.
bool Fields::enter(size_t item) {
  if (!reads()) {
    if (_text.back() != '[') _text += ',';
    return true;
  }
  auto& list = node(_at);
  if (item >= list.size()) return false;
  const json* next = nullptr;
  if (list.is_array()) next = &list[item];
  else if (list.is_object()) {  // older worlds have maps by text in this form
    auto entry = std::next(list.begin(), ptrdiff_t(item));
    // From {"a": 5}, item 0 becomes ["a", 5], as newer maps are written.
    next = &_tree->pairs.emplace_back(json::array({entry.key(), entry.value()}));
  } else return false;
  _above.push_back(std::exchange(_at, next));
  return true;
}

void Fields::leave() {
  if (!reads()) return;
  _at = _above.back();
  _above.pop_back();
}

void Fields::begin(char bracket) {
  if (!reads()) _text += bracket;
}
void Fields::end(char bracket) {
  if (!reads()) _text += bracket;
}
size_t Fields::size() const { return node(_at).is_structured() ? node(_at).size() : 0; }

int64_t Fields::whole(int64_t number) {
  if (!reads()) _text += std::to_string(number);
  else if (node(_at).is_number_integer()) return node(_at).get<int64_t>();
  return number;
}
void Fields::value(bool& flag) {
  if (!reads()) _text += flag ? "true" : "false";
  else if (node(_at).is_boolean()) flag = node(_at).get<bool>();
}
void Fields::value(double& number) {
  // NaN and infinity become null, which is no number when read: the field then keeps its value.
  if (!reads()) _text += json(number).dump();
  else if (node(_at).is_number()) number = node(_at).get<double>();
}
void Fields::value(std::string& text) {
  // Bytes that are not UTF-8 are replaced, where a plain `dump` would throw.
  if (!reads()) _text += json(text).dump(-1, ' ', false, json::error_handler_t::replace);
  else if (node(_at).is_string()) text = node(_at).get<std::string>();
}
void Fields::wire(const RecordType& type, void* record) {
  if (!reads()) _text += recordToJson(type, record);
  else recordFromJson(type, node(_at).dump(), record);
}

}  // namespace server
