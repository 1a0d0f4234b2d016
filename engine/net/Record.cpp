/*
 * Packs records into bytes and unpacks them, led by the same field tables. Both directions take
 * the fields in table order, with no names or tags between them, so that order is the wire format.
 * Runs of numbers are handled in one go. A list's length travels as a Count field of its own,
 * which has to stand before its List: unpacking the Count sizes the list, and the List then fills
 * it.
 */
#include "engine/net/Record.h"

#include "engine/net/Bytes.h"

namespace {

// Appends to a buffer that the writers of a thread share. So only one may be at work per thread,
// and the view from `written` holds until the next one starts.
class Writer {
public:
  // The buffer still has the bytes of earlier records, so the space in front has to be zeroed.
  explicit Writer(size_t before) { std::memset(room(before), 0, before); }
  std::string_view written() const { return {_room.data(), _size}; }

  void record(const RecordType& type, const char* from) {
    for (size_t i = 0; i < type.fields.size(); i++) {
      auto& field = type.fields[i];
      const char* at = from + field.offset;
      switch (field.kind) {
        case Field::Int:
          ints(at, field.ints);
          // The loop's own step makes up the last one: a run of 3 at field 2 goes on at field 5.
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
    // Items of numbers alone have to lie without gaps: 5 items of 3 fields go out as 15 numbers.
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
  // Growing may move the buffer, so a pointer from here is good only until the next call. With 10
  // bytes used and no room for 6 more, it grows to 32.
  char* room(size_t n) {
    if (_size + n > _room.size()) _room.resize(2 * (_size + n));
    _size += n;
    return _room.data() + _size - n;
  }
  static thread_local std::string _room;  // kept: it soon is as long as the longest record
  size_t _size = 0;
};
thread_local std::string Writer::_room;

/// Each step takes the place where it begins and returns the one where it ends; null once a field was not there.
class Reader {
public:
  explicit Reader(std::string_view body) : _end(body.data() + body.size()) {}
  const char* failed = nullptr;    // the field that was not there
  const char* repaired = nullptr;  // a text that was no UTF-8

  const char* record(const RecordType& type, const char* from, char* into) {
    for (auto *field = type.fields.data(), *last = field + type.fields.size(); field < last && from; field++) {
      char* at = into + field->offset;
      switch (field->kind) {
        case Field::Int:
          from = ints(field, from, at, field->ints);
          field += field->ints - 1;
          break;
        case Field::Byte:
          if (from == _end) return fail(field);
          *at = *from++;
          break;
        case Field::Text: from = text(field, from, *reinterpret_cast<std::string*>(at)); break;
        case Field::Record: from = record(*field->of, from, at); break;
        case Field::Count: from = count(field, from, at); break;
        case Field::List: from = list(field, from, at); break;
      }
    }
    return from;
  }

private:
  size_t rest(const char* from) const { return size_t(_end - from); }
  const char* fail(const Field* field) {
    failed = field->name;
    return nullptr;
  }
  const char* ints(const Field* first, const char* from, char* at, size_t count) {
    // Names the first number that is not complete: with 9 bytes left for 5 numbers, 9 / 4 = 2, the
    // third of the run.
    if (rest(from) < 4 * count) return fail(first + rest(from) / 4);
    return copy(from, at, count);
  }
  const char* text(const Field* field, const char* from, std::string& text) {
    if (rest(from) < 4) return fail(field);
    size_t size = readNumber<uint32_t>(from);
    from += 4;
    if (rest(from) < size) return fail(field);
    if (size == 0) return text.clear(), from;
    text.assign(from, size);
    if (!isUtf8(text)) text = repairUtf8(text), repaired = field->name;
    // The size on the wire counts here, as a repaired text may have another length.
    return from + size;
  }
  /// Memory is only taken for items that the body can hold.
  const char* count(const Field* field, const char* from, char* list) {
    if (rest(from) < 4) return fail(field);
    auto count = int32_t(readNumber<uint32_t>(from));
    from += 4;
    // Nothing to make room for: the list stays as it was, which is empty in a fresh record.
    if (count <= 0) return from;
    // Dividing cannot overflow, as count times least could. With 100 bytes left and items of at
    // least 12, a count of 8 passes and 9 fails.
    if (size_t(count) > rest(from) / (field->of ? field->of->least : 4)) return fail(field);
    field->list->resize(list, size_t(count));
    return from;
  }
  const char* list(const Field* field, const char* from, char* at) {
    // The length is the one that the Count has set; the body is not asked for it again.
    auto [first, count] = field->list->items(at);
    char* item = const_cast<char*>(first);
    if (!field->of || field->of->onlyInts()) {
      count *= field->of ? field->of->fields.size() : 1;
      return rest(from) < 4 * count ? fail(field) : copy(from, item, count);
    }
    for (; count && from; count--, item += field->list->stride) from = record(*field->of, from, item);
    return from;
  }
  static const char* copy(const char* from, char* to, size_t count) {
    for (size_t i = 0; i < count; i++) reinterpret_cast<uint32_t*>(to)[i] = readNumber<uint32_t>(from + 4 * i);
    return from + 4 * count;
  }
  const char* _end;
};

}  // namespace

std::string encodeRecord(const RecordType& type, const void* record, size_t before) {
  Writer writer(before);
  writer.record(type, static_cast<const char*>(record));
  return std::string(writer.written());
}

bool decodeRecord(const RecordType& type, std::string_view body, void* record) {
  // Null is the Reader's sign for a missing field, so an empty view without data would count as
  // failed, with no field to name.
  if (body.empty()) body = "";  // never null
  Reader reader(body);
  auto* end = reader.record(type, body.data(), static_cast<char*>(record));
  auto complain = [&](const std::string& what) {
    warn("net", std::string(type.name) + " (" + std::to_string(type.method) + ") of " + std::to_string(body.size()) +
                    " bytes " + what);
  };
  // The fields read before the gap stay in the record, so the caller has to drop it.
  if (!end) return complain(std::string("ends in ") + reader.failed), false;
  if (size_t more = body.size() - size_t(end - body.data()))
    complain("has " + std::to_string(more) + " more than its fields");
  if (reader.repaired) complain(std::string("is no UTF-8 in ") + reader.repaired);
  return true;
}
