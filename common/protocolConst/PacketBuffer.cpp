/*
 * Builds packets to send and cuts received bytes back into records. The header holds its own
 * length, the body's size and the method, two bytes each. cut takes the stream in pieces of any
 * length and keeps an unfinished packet for its next call.
 */
#include "common/protocolConst/PacketBuffer.h"

#include "engine/net/Bytes.h"
#include "gen/Protocol.h"

std::string PacketBuffer::createPacket(const RecordType& type, const void* record) {
  std::string packet = encodeRecord(type, record, header);
  size_t size = packet.size() - header;
  // The size has two bytes in the header; a longer record gives an empty string.
  if (size > 0xFFFF) {
    warn("net", std::string(type.name) + " of " + std::to_string(size) + " bytes is too long to send");
    return {};
  }
  writeNumber(packet.data(), uint16_t(header));
  writeNumber(packet.data() + 2, uint16_t(size));
  writeNumber(packet.data() + 4, type.method);
  return packet;
}

std::vector<Packet> PacketBuffer::cut(std::string_view bytes) {
  std::vector<Packet> packets;
  // Behind the first _size bytes there is only filler from the resize below, which the new bytes
  // replace.
  _buf.replace(_size, std::string::npos, bytes);
  std::string_view rest = _buf;
  for (; rest.size() >= _need; _need = header) {
    size_t size = readNumber<uint16_t>(rest.data() + 2);
    _need = header + size;
    if (rest.size() < _need) break;
    auto method = readNumber<uint16_t>(rest.data() + 4);
    if (auto* type = findRecord(method)) {
      auto record = type->make();
      // A body that cannot be decoded still yields a packet, with a null record.
      if (!decodeRecord(*type, rest.substr(header, size), record.get())) record = nullptr;
      packets.emplace_back(*type, std::move(record));
    } else if (!std::exchange(_unknown, true))  // one line says enough of whoever sends such
      warn("net", "nobody knows command " + std::to_string(method) + "; " + std::to_string(size) + " bytes skipped");
    rest.remove_prefix(_need);
  }
  // Taken before the erase, as `rest` looks into _buf.
  _size = rest.size();
  _buf.erase(0, _buf.size() - _size);
  _buf.resize(std::max(_size, _need));
  return packets;
}
