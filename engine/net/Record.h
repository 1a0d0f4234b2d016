#pragma once
// Wire records: plain structs that are described by tables, so that one codec serves them all, as bytes and as JSON.
// gen/Protocol.h declares the records, gen/Protocol.cpp holds the tables.
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>
#include "engine/core/Core.h"

/// How a list is reached without knowing what it holds.
struct ListAccess {
  size_t stride;
  char* (*resize)(void* list, size_t count);
  std::pair<const char*, size_t> (*items)(const void* list);
};

struct RecordType;
struct Field {
  enum Kind { Int, Byte, Text, Record, Count, List };
  const char* name;
  Kind kind;
  size_t offset;                   // in the struct; a count has that of its list
  size_t ints = 0;                 // so many fields from here on are numbers and lie side by side
  const RecordType* of = nullptr;  // the record, or what a list holds; null for numbers
  const ListAccess* list = nullptr;
};

struct RecordType {
  const char* name;
  uint16_t method;  // the command number; 0 for records that only occur inside others
  size_t least;     // bytes that it takes at least
  std::span<const Field> fields;
  std::shared_ptr<void> (*make)() = nullptr;
  void (*sendMessage)(EventSource& to, const void* record) = nullptr;
  uint16_t answer = 0;  // the command number of what answers this request
  bool blocks = false;  // and the player waits for it
  bool onlyInts() const { return fields[0].ints == fields.size(); }
};

std::string encodeRecord(const RecordType&, const void* record, size_t before = 0);  // after so many zero bytes
bool decodeRecord(const RecordType&, std::string_view body, void* record);
std::string recordToJson(const RecordType&, const void* record);
bool recordFromJson(const RecordType&, std::string_view text, void* record);

template <class R>
std::string encode(const R& record) {
  return encodeRecord(R::type, &record);
}
/// Nothing when the body ends early, which is logged. What follows the last field is logged and left.
template <class R>
std::optional<R> decode(std::string_view body) {
  std::optional<R> record(std::in_place);
  if (!decodeRecord(R::type, body, &*record)) record.reset();
  return record;
}
/// Mails carry records as JSON objects whose keys are the field names.
template <class R>
std::string toJson(const R& record) {
  return recordToJson(R::type, &record);
}
/// Nothing when the text is no JSON object. A field that it lacks keeps its default.
template <class R>
std::optional<R> fromJson(std::string_view text) {
  std::optional<R> record(std::in_place);
  if (!recordFromJson(R::type, text, &*record)) record.reset();
  return record;
}

/// For the tables.
template <class T>
constexpr ListAccess listOf{sizeof(T),
                            [](void* list, size_t count) {
                              auto& items = *static_cast<std::vector<T>*>(list);
                              items = std::vector<T>(count);
                              return reinterpret_cast<char*>(items.data());
                            },
                            [](const void* list) {
                              auto& items = *static_cast<const std::vector<T>*>(list);
                              return std::pair(reinterpret_cast<const char*>(items.data()), items.size());
                            }};
template <class R>
std::shared_ptr<void> makeRecord() {  // make_shared would compile for three times as long
  void (*end)(void*) = [](void* record) { delete static_cast<R*>(record); };
  return {static_cast<void*>(new R), end};
}
template <class R, const Event<R>& event>
void sendRecord(EventSource& to, const void* record) {
  to.sendMessage(event, *static_cast<const R*>(record));
}
