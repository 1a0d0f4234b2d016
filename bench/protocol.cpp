// What the wire costs: a full region of the star map, and a stream that arrives byte by byte.
#include <malloc.h>

#include <functional>

#include "bench/Bench.h"
#include "common/protocolConst/PacketBuffer.h"
#include "gen/protocol/map.h"

/// In seconds. Not inlined: compilers don't trouble with what stands in main.
[[gnu::noinline]] static double timeOf(const std::function<void()>& run) {
  // One entry for each run; of the 2000, quiet() takes the one at index 200, so a few disturbed
  // runs don't count.
  std::vector<double> times;
  for (int i = 0; i < 2000; i++) {
    double start = threadSeconds();
    run();
    times.push_back(threadSeconds() - start);
  }
  return quiet(times);
}

// Adds objects until the encoded record reaches 65000 bytes. Each pass encodes all of it again to
// see its size, which is slow, but no clock runs here.
static SCLoadRMapResp region() {
  SCLoadRMapResp r;
  auto& map = r.stInfo;
  for (int i = 0; encode(r).size() < 65000; i++) {
    std::string name = "Commander " + std::to_string(i);
    map.vMons.push_back({.nPos = i, .nID = 7});
    // Every second name is empty, so that strings with and without content are both encoded.
    map.vRes.push_back({.nPos = i, .nID = 3, .sName = i % 2 ? name : ""});
    map.vShip.push_back({.nPos = i,
                         .nID = i,
                         .nLevel = 12,
                         .nGangID = 4,
                         .sGangName = "ABC",
                         .nIcon = 2,
                         .sName = name,
                         .country = "US"});
    if (i % 4 == 0)
      map.vLine.push_back(
          {.nID = i, .nPos1 = i, .nPos2 = i + 9, .sName = name, .moveLineInfo = {.vTroopMoveInfo = {{}, {}, {}}}});
  }
  return r;
}

int main() {
  mallopt(M_TRIM_THRESHOLD, 16 << 20);  // as the client does
  auto record = region();
  auto body = encode(record), packet = PacketBuffer::createPacket(record);
  // Each piece of work adds its result here and the exit code depends on the sum, so the compiler
  // can't drop the work as unused.
  size_t sink = 0;
  std::printf(
      "region of %zu bytes, %zu objects\n", body.size(),
      record.stInfo.vMons.size() + record.stInfo.vRes.size() + record.stInfo.vShip.size() + record.stInfo.vLine.size());

  double decoding = timeOf([&] { sink += decode<SCLoadRMapResp>(body)->stInfo.vMons.size(); });
  bool good = keeps("decoded", decoding, .07);
  good &= keeps("encoded", timeOf([&] { sink += encode(record).size(); }), .055);

  std::string copy;
  // The yardstick for the stream: the same packet appended to a string byte by byte.
  double copying = timeOf([&] {
    copy.clear();
    for (char c : packet) copy.append(&c, 1);
    sink += copy.size();
  });
  // One buffer serves all runs, so each packet follows the one before it as on a lasting
  // connection.
  PacketBuffer buffer;
  double cutting = timeOf([&] {
    for (char c : packet) sink += buffer.parsePackets({&c, 1}).size();
  });
  // The time of one decode comes off first, and the rest is told in copies: 300 µs less 100, over
  // 150 for a copy, would give 1.33.
  good &= within("as a stream of single bytes, in copies of it", (cutting - decoding) / copying, 1.6, "");
  return good && sink > 0 ? 0 : 1;
}
