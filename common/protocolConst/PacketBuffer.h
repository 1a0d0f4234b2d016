#pragma once
#include <cstring>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/Record.h"

/// A record that travels by itself, whatever its type.
struct Packet {
  Packet(const RecordType& type, std::shared_ptr<const void> body) : type(&type), body(std::move(body)) {}
  template <class R>
  requires(R::method > 0) Packet(R record) : type(&R::type), body(std::make_shared<R>(std::move(record))) {}
  template <class R>
  const R* as() const {
    return type == &R::type ? static_cast<const R*>(body.get()) : nullptr;
  }

  const RecordType* type;
  std::shared_ptr<const void> body;  // null when the bytes did not hold the record
};

/// Cuts a stream into packets: header length (always 10), body length, command number, 0 (u16 u16 u16 u32), body.
class PacketBuffer {
public:
  static std::string createPacket(const RecordType&,
                                  const void* record);  // empty, and logged, when the record is too long to travel
  template <class R>
  static std::string createPacket(const R& record) {
    return createPacket(R::type, &record);
  }

  void init() { *this = {}; }  // at each new connection
  bool metUnknown() const { return _unknown; }
  /// Those that `bytes` complete.
  std::vector<Packet> parsePackets(std::string_view bytes) {
    if (_size + bytes.size() >= _need) return cut(bytes);
    std::memcpy(_buf.data() + _size, bytes.data(), bytes.size());
    _size += bytes.size();
    return {};
  }

private:
  std::vector<Packet> cut(std::string_view bytes);
  static constexpr size_t header = 10;
  std::string _buf = std::string(header, 0);  // has room for what is needed, and holds `_size` of it
  size_t _size = 0;
  size_t _need = header;  // bytes before there is anything to do
  bool _unknown = false;  // a command that nobody knows has come
};
