// What the wire costs: a full region of the star map, and a stream that arrives byte by byte.
#include <chrono>
#include <malloc.h>

#include <algorithm>
#include <cstdio>

#include "src/app/protocolConst/PacketBuffer.h"

/// Median of many runs, in microseconds. Not inlined: compilers don't trouble with what stands in main.
[[gnu::noinline]] static double measure(const std::function<void()>& run) {
  std::vector<double> times;
  for (int i = 0; i < 2001; i++) {
    auto start = std::chrono::steady_clock::now();
    run();
    times.push_back(std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
  }
  std::nth_element(times.begin(), times.begin() + 1000, times.end());
  return times[1000];
}

static SCLoadRMapResp region() {
  SCLoadRMapResp r;
  auto& map = r.stInfo;
  for (int i = 0; encode(r).size() < 65000; i++) {
    std::string name = "Commander " + std::to_string(i);
    map.vMons.push_back({.nPos = i, .nID = 7});
    map.vRes.push_back({.nPos = i, .nID = 3, .sName = i % 2 ? name : ""});
    map.vShip.push_back({.nPos = i, .nID = i, .nLevel = 12, .nGangID = 4, .sGangName = "ABC", .nIcon = 2, .sName = name, .country = "US"});
    if (i % 4 == 0) map.vLine.push_back({.nID = i, .nPos1 = i, .nPos2 = i + 9, .sName = name, .moveLineInfo = {.vTroopMoveInfo = {{}, {}, {}}}});
  }
  return r;
}

int main() {
  mallopt(M_MMAP_THRESHOLD, 1 << 30);                 // as the client does
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  auto record = region();
  auto body = encode(record), packet = PacketBuffer::createPacket(record);
  size_t sink = 0;
  std::printf("region of %zu bytes, %zu objects\n", body.size(),
              record.stInfo.vMons.size() + record.stInfo.vRes.size() + record.stInfo.vShip.size() + record.stInfo.vLine.size());

  double decoding = measure([&] { sink += decode<SCLoadRMapResp>(body)->stInfo.vMons.size(); });
  std::printf("  decode              %6.1f us (at most 40)\n", decoding);
  std::printf("  encode              %6.1f us (at most 40)\n", measure([&] { sink += encode(record).size(); }));

  std::printf("stream of %zu bytes, in single bytes\n", packet.size());
  std::string copy;
  std::printf("  copied              %6.1f us\n", measure([&] {
                copy.clear();
                for (char c : packet) copy.append(&c, 1);
                sink += copy.size();
              }));
  PacketBuffer buffer;
  std::printf("  cut into packets    %6.1f us (at most as much)\n", measure([&] {
                for (char c : packet) sink += buffer.parsePackets({&c, 1}).size();
              }) - decoding);
  return sink == 0;
}
