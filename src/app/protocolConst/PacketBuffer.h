#pragma once
#include "gen/Protocol.h"

/// A record that travels by itself, whatever its type.
struct Packet {
  Packet(const RecordType& type, std::shared_ptr<const void> body) : type(&type), body(std::move(body)) {}
  template <class R> requires(R::method > 0) Packet(R record) : type(&R::type), body(std::make_shared<R>(std::move(record))) {}
  template <class R> const R* as() const { return type == &R::type ? static_cast<const R*>(body.get()) : nullptr; }

  const RecordType* type;
  std::shared_ptr<const void> body;                   // null when the bytes did not hold the record
};

/// Cuts a stream into packets: header length (always 10), body length, command number, 0 (u16 u16 u16 u32), body.
class PacketBuffer {
public:
  static std::string createPacket(const RecordType&, const void* record);   // empty, and logged, when the record is too long to travel
  template <class R> static std::string createPacket(const R& record) { return createPacket(R::type, &record); }

  void init() { *this = {}; }                         // at each new connection
  std::vector<Packet> parsePackets(std::string_view bytes);

private:
  static constexpr size_t header = 10;
  std::string _buf;
  size_t _need = header;                              // bytes before there is anything to do
};
