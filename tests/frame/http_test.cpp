/*
 * Checks for which status codes a request hands its page to the caller. A local server and the
 * client share one thread, so ask moves both on in turn until the callback has run or the rounds
 * are used up.
 */
#include "engine/net/Http.h"
#include "engine/net/Tcp.h"
#include "src/app/util/Requests.h"
#include "tests/Client.h"

TEST_F(Client, tellsWhetherAPageCame) {
  TcpServer server;
  std::unique_ptr<TcpSocket> asker;
  std::string asked;
  auto ask = [&](const std::string& reply) {
    Owner me;
    // Two layers tell two things apart: the outer one is empty while no callback has run, the
    // inner one when the callback brought no page. Silence becomes "never answered", which matches
    // no expectation below.
    std::optional<std::optional<std::string>> got;
    using Answered = Callback<const std::optional<std::string>&>;
    utils::sendHttpRequest("http://127.0.0.1:" + std::to_string(server.port()) + "/?token=secret",
                           Answered(&me, [&](const std::optional<std::string>& text) { got = text; }));
    // Each round sleeps at least a millisecond, so giving up takes five seconds or more.
    for (int i = 0; i < 5000 && !got; i++) {
      if (auto next = server.accept()) {
        asker = std::move(next);
        asked.clear();
      }
      if (asker) asker->poll(asked);
      // A blank line ends the request's header. Clearing the text afterwards keeps the reply from
      // being sent again in the next round.
      if (asked.ends_with("\r\n\r\n")) {
        asker->send(reply);
        asked.clear();
      }
      http().poll();
      usleep(1000);
    }
    return got.value_or("never answered");
  };
  // The first line break closes the status line that each case puts in front, and 5 is the length
  // of "Words".
  std::string page = "\r\nContent-Length: 5\r\n\r\nWords";
  EXPECT_EQ(ask("HTTP/1.1 200 OK" + page), "Words");
  EXPECT_EQ(ask("HTTP/1.1 206 Part" + page), "Words");
  EXPECT_EQ(ask("HTTP/1.1 207 Many" + page), std::nullopt);
  EXPECT_EQ(ask("HTTP/1.1 500 Oops" + page), std::nullopt);
}
