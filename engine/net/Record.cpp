#include "engine/net/Record.h"

#include "engine/net/Bytes.h"

namespace {

class Writer {
public:
  std::string bytes;                                  // larger than what is written, so that a number is one copy
  size_t size = 0;

  void record(const RecordType& type, const char* from) {
    for (size_t i = 0; i < type.fields.size(); i++) {
      auto& field = type.fields[i];
      const char* at = from + field.offset;
      switch (field.kind) {
        case Field::Int:
          ints(at, field.ints);
          i += field.ints - 1;
          break;
        case Field::Byte: *room(1) = *at; break;
        case Field::Text: text(*reinterpret_cast<const std::string*>(at)); break;
        case Field::Record: record(*field.of, at); break;
        case Field::Count: writeNumber(room(4), uint32_t(field.list->items(at).second)); break;
        case Field::List: list(field, at); break;
      }
    }
  }

private:
  void list(const Field& field, const char* at) {
    auto [item, count] = field.list->items(at);
    if (!field.of) return ints(item, count);
    if (field.of->onlyInts()) return ints(item, count * field.of->fields.size());
    for (; count; count--, item += field.list->stride) record(*field.of, item);
  }
  void ints(const char* from, size_t count) {
    char* to = room(4 * count);
    for (size_t i = 0; i < count; i++) writeNumber(to + 4 * i, reinterpret_cast<const uint32_t*>(from)[i]);
  }
  void text(const std::string& text) {
    writeNumber(room(4), uint32_t(text.size()));
    std::memcpy(room(text.size()), text.data(), text.size());
  }
  char* room(size_t n) {
    if (size + n > bytes.size()) bytes.resize(2 * (size + n));
    size += n;
    return bytes.data() + size - n;
  }
};

/// From the first field that the body does not hold, every value stays 0 or "".
class Reader {
public:
  explicit Reader(std::string_view body) : rest(body) {}
  std::string_view rest;
  const char* failed = nullptr;                       // the field that was not there
  const char* repaired = nullptr;                     // a text that was no UTF-8

  void record(const RecordType& type, char* into) {
    for (size_t i = 0; i < type.fields.size() && !failed; i++) {
      auto& field = type.fields[i];
      char* at = into + field.offset;
      switch (field.kind) {
        case Field::Int:
          ints(type, i, at, field.ints);
          i += field.ints - 1;
          break;
        case Field::Byte:
          if (auto* byte = take(field, 1)) *at = *byte;
          break;
        case Field::Text: text(field, *reinterpret_cast<std::string*>(at)); break;
        case Field::Record: record(*field.of, at); break;
        case Field::Count: count(field, at); break;
        case Field::List: list(field, at); break;
      }
    }
  }

private:
  /// Memory is only taken for items that the body can hold.
  void count(const Field& field, char* list) {
    auto* number = take(field, 4);
    if (!number) return;
    auto count = int32_t(readNumber<uint32_t>(number));
    if (count <= 0) return;
    if (size_t(count) > rest.size() / (field.of ? field.of->least : 4)) failed = field.name;
    else field.list->resize(list, size_t(count));
  }
  void list(const Field& field, char* at) {
    auto [first, count] = field.list->items(at);
    char* item = const_cast<char*>(first);
    if (!field.of) {
      if (auto* from = take(field, 4 * count)) copy(item, from, count);
    } else if (field.of->onlyInts()) {
      if (auto* from = take(field, 4 * count * field.of->fields.size())) copy(item, from, count * field.of->fields.size());
    } else {
      for (; count && !failed; count--, item += field.list->stride) record(*field.of, item);
    }
  }
  void ints(const RecordType& type, size_t first, char* at, size_t count) {
    if (rest.size() < 4 * count) failed = type.fields[first + rest.size() / 4].name;
    else copy(at, take(type.fields[first], 4 * count), count);
  }
  void text(const Field& field, std::string& text) {
    auto* size = take(field, 4);
    auto* from = size ? take(field, readNumber<uint32_t>(size)) : nullptr;
    if (!from) return;
    text.assign(from, size_t(rest.data() - from));
    if (isUtf8(text)) return;
    text = repairUtf8(text);
    repaired = field.name;
  }
  static void copy(char* to, const char* from, size_t count) {
    for (size_t i = 0; i < count; i++) reinterpret_cast<uint32_t*>(to)[i] = readNumber<uint32_t>(from + 4 * i);
  }
  const char* take(const Field& field, size_t n) {
    if (n > rest.size()) {
      failed = field.name;
      return nullptr;
    }
    auto* from = rest.data();
    rest.remove_prefix(n);
    return from;
  }
};

}  // namespace

std::string encodeRecord(const RecordType& type, const void* record, size_t before) {
  Writer writer{std::string(before, '\0'), before};
  writer.record(type, static_cast<const char*>(record));
  writer.bytes.resize(writer.size);
  return std::move(writer.bytes);
}

bool decodeRecord(const RecordType& type, std::string_view body, void* record) {
  Reader reader(body);
  reader.record(type, static_cast<char*>(record));
  auto complain = [&](const std::string& what) {
    warn("net", std::string(type.name) + " (" + std::to_string(type.method) + ") of " + std::to_string(body.size()) + " bytes " + what);
  };
  if (reader.failed) return complain(std::string("ends in ") + reader.failed), false;
  if (!reader.rest.empty()) complain("has " + std::to_string(reader.rest.size()) + " more than its fields");
  if (reader.repaired) complain(std::string("is no UTF-8 in ") + reader.repaired);
  return true;
}
