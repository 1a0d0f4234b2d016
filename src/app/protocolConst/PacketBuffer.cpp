/*
 * Frames records for sending and cuts received bytes back into records, keeping an unfinished
 * packet in _buf until a later call completes it.
 */
#include "src/app/protocolConst/PacketBuffer.h"

#include "engine/net/Bytes.h"

std::string PacketBuffer::createPacket(const RecordType& type, const void* record) {
  std::string packet = encodeRecord(type, record, header);
  size_t size = packet.size() - header;
  // The length field has 16 bits: 65536 would be written as 0.
  if (size > 0xFFFF) {
    warn("net", std::string(type.name) + " of " + std::to_string(size) + " bytes is too long to send");
    return {};
  }
  writeNumber(packet.data(), uint16_t(header));
  writeNumber(packet.data() + 2, uint16_t(size));
  writeNumber(packet.data() + 4, type.method);
  return packet;
}

std::vector<Packet> PacketBuffer::parsePackets(std::string_view bytes) {
  _buf += bytes;
  std::vector<Packet> packets;
  size_t at = 0;
  // A break leaves _need as it is, so a packet with a 20-byte body is not looked at again before
  // 30 bytes are there.
  for (; _buf.size() - at >= _need; _need = header) {
    size_t size = readNumber<uint16_t>(_buf.data() + at + 2);
    _need = header + size;
    if (_buf.size() - at < _need) break;
    auto method = readNumber<uint16_t>(_buf.data() + at + 4);
    if (auto* type = findRecord(method)) {
      auto record = type->make();
      if (!decodeRecord(*type, std::string_view(_buf).substr(at + header, size), record.get())) record = nullptr;
      packets.emplace_back(*type, std::move(record));
    } else warn("net", "nobody knows command " + std::to_string(method) + "; " + std::to_string(size) + " bytes skipped");
    // Moves on by the length in the header, so an unknown or undecodable body does not shift the
    // next packet.
    at += _need;
  }
  _buf.erase(0, at);
  return packets;
}
