/*
 * Turns records into JSON text and back by walking the field table of a RecordType. Writing builds
 * a json tree from the struct's memory and dumps it; reading parses the text and puts what it
 * finds at the fields' offsets. Records within records and lists recurse through the item helpers,
 * where a null type stands for a plain number.
 */
#include <nlohmann/json.hpp>

#include "engine/net/Record.h"

using nlohmann::json;

static json write(const RecordType& type, const char* from);
static json writeItem(const RecordType* type, const char* from) {
  return type ? write(*type, from) : json(*reinterpret_cast<const int32_t*>(from));
}
static json write(const RecordType& type, const char* from) {
  json object = json::object();
  for (auto& field : type.fields) {
    const char* at = from + field.offset;
    auto& value = object[field.name];
    switch (field.kind) {
      case Field::Int: value = writeItem(nullptr, at); break;
      case Field::Byte: value = uint8_t(*at); break;
      case Field::Text: value = *reinterpret_cast<const std::string*>(at); break;
      case Field::Record: value = write(*field.of, at); break;
      case Field::Count: value = field.list->items(at).second; break;
      case Field::List:
        // Set before the loop, so that an empty list becomes [] and not null.
        value = json::array();
        for (auto [item, count] = field.list->items(at); count; count--, item += field.list->stride)
          value.push_back(writeItem(field.of, item));
        break;
    }
  }
  return object;
}

static void read(const RecordType& type, const json& object, char* into);
// True gives 1; a fraction, a text or null gives 0. Integers keep their low 32 bits, so 4294967295
// reads as -1.
static int32_t number(const json& value) {
  return value.is_boolean() ? value.get<bool>() : value.is_number_integer() ? int32_t(value.get<int64_t>()) : 0;
}
static void readItem(const RecordType* type, const json& value, char* into) {
  if (type) read(*type, value, into);
  else *reinterpret_cast<int32_t*>(into) = number(value);
}
static void read(const RecordType& type, const json& object, char* into) {
  if (!object.is_object()) return;
  for (auto& field : type.fields) {
    auto found = object.find(field.name);
    if (found == object.end()) continue;
    char* at = into + field.offset;
    switch (field.kind) {
      case Field::Int: readItem(nullptr, *found, at); break;
      case Field::Byte: *at = char(number(*found)); break;
      case Field::Text:
        if (found->is_string()) *reinterpret_cast<std::string*>(at) = found->get_ref<const std::string&>();
        break;
      case Field::Record: read(*field.of, *found, at); break;
      case Field::Count: break;  // the list knows
      case Field::List:
        if (!found->is_array()) break;
        // The array's own length sets the size, and resize puts default items in place of the old
        // ones.
        char* item = field.list->resize(at, found->size());
        for (auto& value : *found) readItem(field.of, value, std::exchange(item, item + field.list->stride));
        break;
    }
  }
}

std::string recordToJson(const RecordType& type, const void* record) {
  // Without `replace`, dump would throw on a text that is no UTF-8.
  return write(type, static_cast<const char*>(record)).dump(-1, ' ', false, json::error_handler_t::replace);
}

bool recordFromJson(const RecordType& type, std::string_view text, void* record) {
  // Text that does not parse gives a discarded value instead of an exception. That is no object,
  // so the record stays untouched.
  auto object = json::parse(text, nullptr, false);
  read(type, object, static_cast<char*>(record));
  return object.is_object();
}
