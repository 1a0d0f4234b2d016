#include "engine/net/Http.h"
#include "engine/net/Tcp.h"
#include "src/app/util/Requests.h"
#include "tests/Client.h"

TEST_F(Client, showsARefusalAndHandsItOn) {
  TcpServer server;
  std::unique_ptr<TcpSocket> asker;
  std::string asked;
  auto ask = [&](const std::string& reply) {
    Owner me;
    std::optional<std::optional<std::string>> got;
    using Answered = Callback<const std::optional<std::string>&>;
    utils::sendHttpRequest("http://127.0.0.1:" + std::to_string(server.port()) + "/?token=secret",
                           Answered(&me, [&](const std::optional<std::string>& text) { got = text; }));
    for (int i = 0; i < 5000 && !got; i++) {
      if (auto next = server.accept()) {
        asker = std::move(next);
        asked.clear();
      }
      if (asker) asker->poll(asked);
      if (asked.ends_with("\r\n\r\n")) {
        asker->send(reply);
        asked.clear();
      }
      http().poll();
      usleep(1000);
    }
    return got.value_or("never answered");
  };
  std::string refusal = R"({"result":"false","msg":"Closed for repairs"})";
  auto length = "\r\nContent-Length: " + std::to_string(refusal.size()) + "\r\n\r\n";
  EXPECT_EQ(ask("HTTP/1.1 200 OK" + length + refusal), refusal);
  EXPECT_EQ(top(), "NoticeLayer");
  EXPECT_EQ(ask("HTTP/1.1 500 Oops" + length + refusal), std::nullopt);
}
