/*
 * Sends 200 MB through a loopback connection inside one process and checks that the memory peak
 * hardly grows meanwhile.
 */
#include <sys/resource.h>

#include "tests/protocol/Peer.h"

static long mostMemory() {  // KB, since the program's start
  rusage used{};
  getrusage(RUSAGE_SELF, &used);
  return used.ru_maxrss;
}

TEST(Tcp, forgetsWhatHasGoneOutAlsoWhileTheOtherEndLagsBehind) {
  constexpr size_t part = 1 << 20, most = 8 * part, all = 200 * part;
  TcpServer server;
  TcpSocket from("127.0.0.1", server.port());
  std::unique_ptr<TcpSocket> to;
  std::string bytes, sent(part, 'x');
  size_t came = 0;
  long before = 0;
  ASSERT_TRUE(soon([&] { return came >= all; },
                   [&] {
                     from.poll(bytes);
                     if (!to) to = server.accept();
                     if (!to) return;
                     while (from.waiting() < most) from.send(sent);  // never all of it is taken
                     // The starting value is taken only after 8 MB have come, so that filling the
                     // buffers doesn't count as growth.
                     if (!before && came > most) before = mostMemory();
                     bytes.clear();
                     to->poll(bytes);
                     came += bytes.size();
                   }));
  // 204800 KB go through and the peak may rise by less than 102400, which a sender that kept
  // everything would exceed.
  EXPECT_LT(mostMemory() - before, long(all / 1024 / 2));
}
