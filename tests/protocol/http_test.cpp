/*
 * Runs the HTTP client against a listening socket on the same thread, with a clock that moves by
 * hand. A step polls the client, accepts at most one connection and answers the requests whose
 * headers have ended. A test therefore sets the answer, starts a request and steps until the
 * callback has stored a reply. While the answer is empty the host stays silent, which the tests of
 * time limits and slow downloads rely on.
 */
#include "engine/net/Http.h"

#include "engine/core/Files.h"
#include "tests/protocol/Peer.h"

/// A client, and a host that gives every request the same answer.
class Http : public testing::Test, public Owner {
protected:
  Http() { setGameClock(clock); }
  ~Http() override { std::filesystem::remove_all(folder); }
  std::string url() { return "http://127.0.0.1:" + std::to_string(host.port()) + "/file?x=" + urlEscape("a b&c"); }
  void step() {
    client->poll();
    if (auto socket = host.accept()) sockets.push_back(std::move(socket)), requests.emplace_back();
    // Sockets and requests share their index, so a closed socket stays in the list as null. One
    // that stays open gets the answer again at each step until the test clears it.
    for (size_t i = 0; i < sockets.size(); i++) {
      if (!sockets[i]) continue;
      sockets[i]->poll(requests[i]);
      if (answer.empty() || requests[i].find("\r\n\r\n") == std::string::npos) continue;
      sockets[i]->send(answer);
      if (closes) sockets[i].reset();
    }
  }
  Callback<const HttpReply&> keep() {
    return {this, [this](const HttpReply& reply) { replies.push_back(reply); }};
  }
  template <class Condition>
  void until(const Condition& condition) {
    ASSERT_TRUE(soon(condition, [this] { step(); }));
  }

  // Declared before the client and so destroyed after it: a warning logged while the client goes
  // away still counts.
  Warnings warnings;
  ManualClock clock;
  TcpServer host;
  std::unique_ptr<HttpClient> client = std::make_unique<HttpClient>();
  std::vector<std::unique_ptr<TcpSocket>> sockets;
  std::vector<std::string> requests;
  std::string answer;
  bool closes = true;
  std::vector<HttpReply> replies;
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("http-test-" + std::to_string(getpid()));
};

TEST_F(Http, tellsWhatTheHostAnswered) {
  struct {
    const char* answer;
    int status;
    bool ok;
    const char* body = "";
  } cases[] = {{"HTTP/1.1 200 OK\r\n\r\nhello", 200, true, "hello"},
               {"HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n", 200, true},
               {"HTTP/1.1 204 None\r\n\r\n", 204, true},
               {"HTTP/1.1 206 Part\r\n\r\nhe", 206, true, "he"},
               {"HTTP/1.1 207 Many\r\n\r\n", 207, false},
               {"HTTP/1.1 302 Away\r\nLocation: http://127.0.0.1:1/\r\n\r\n", 302, false},
               {"HTTP/1.1 404 Gone\r\n\r\nsorry", 404, false, "sorry"},
               {"HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\ncut", 0, false, "cut"},
               {"nonsense", 0, false}};
  // A reply has a status only if it came whole: 3 of 9 promised bytes give status 0, though the
  // body keeps "cut". The redirect is reported and not followed; following it to port 1 would end
  // without the 302.
  for (auto& c : cases) {
    SCOPED_TRACE(c.answer);
    replies.clear();
    answer = c.answer;
    client->get(url(), 6, keep());
    until([&] { return !replies.empty(); });
    EXPECT_EQ(replies[0].status, c.status);
    EXPECT_EQ(replies[0].ok(), c.ok);
    EXPECT_EQ(replies[0].body, c.body);
  }
  EXPECT_EQ(requests[0].substr(0, 27), "GET /file?x=a%20b%26c HTTP/");
}

TEST_F(Http, asksNoProxy) {
  // Nobody listens on port 1, so a client that heeded the variable would not get "hello".
  setenv("http_proxy", "http://127.0.0.1:1", 1);
  answer = "HTTP/1.1 200 OK\r\n\r\nhello";
  client->get(url(), 6, keep());
  until([&] { return !replies.empty(); });
  unsetenv("http_proxy");
  EXPECT_EQ(replies[0].body, "hello");
}

TEST_F(Http, givesUpInTimeAndAnswersOnce) {
  client->get(url(), 6, keep());
  client->get("http://127.0.0.1:1/", 6, keep());  // nobody there
  client->get("file:///etc/passwd", 6, keep());
  // The dead port and the file URL fail without the clock moving. The first request reaches the
  // host, which has no answer for it.
  until([&] { return replies.size() == 2 && !requests.empty(); });
  clock.advance(60);  // the program was busy, and not the host
  step();
  // The limit is 6 seconds. 58 frames make 5.8, still too few even after the jump of 60, which
  // must hardly count; three more make 6.1 and bring the third reply.
  for (int frame = 0; frame < 58; frame++) clock.advance(.1), step();
  EXPECT_EQ(replies.size(), 2u);
  for (int frame = 0; frame < 3; frame++) clock.advance(.1), step();
  EXPECT_EQ(replies.size(), 3u);
  for (auto& reply : replies) EXPECT_FALSE(reply.ok());
  answer = "HTTP/1.1 200 OK\r\n\r\nlate";
  for (int i = 0; i < 100; i++) step();
  EXPECT_EQ(replies.size(), 3u);
}

TEST_F(Http, letsThoseItCallsDoWhatTheyLike) {
  answer = "HTTP/1.1 200 OK\r\n\r\n";
  int other = 0;
  // The first callback cancels a request and starts another, whose callback destroys the client
  // while the client is still polling. Neither may upset the loop that made the call.
  Callback<const HttpReply&> done(this, [&](const HttpReply&) {
    client->cancel(other);
    client->get(url(), 6, Callback<const HttpReply&>(this, [&](const HttpReply&) { client.reset(); }));
  });
  client->get(url(), 6, done);
  other = client->get(url(), 6, keep());
  ASSERT_TRUE(soon([&] { return !client; },
                   [this] {
                     if (client) step();
                   }));
  // The second request may have finished before the first one's callback could cancel it, so one
  // reply is allowed.
  EXPECT_LE(replies.size(), 1u);
}

TEST_F(Http, downloadsIntoAFileThatAppearsWhenItIsComplete) {
  std::filesystem::create_directories(folder);
  auto file = folder / "patch.zip";
  std::vector<int64_t> told;
  Callback<int64_t, int64_t> progress(this, [&](int64_t got, int64_t all) {
    told.push_back(got);
    EXPECT_EQ(all, 3'000'000);
  });
  std::string content(3'000'000, 'x');
  answer = "HTTP/1.1 200 OK\r\nContent-Length: 3000000\r\n\r\n";
  closes = false;
  client->download(url(), file, 3, 3'000'000, progress, keep());
  until([&] { return !requests.empty() && !requests[0].empty(); });
  // The connection stays open here, so without this the next steps would send the headers again
  // into the middle of the file.
  answer.clear();
  for (int part = 0; part < 3; part++) {
    EXPECT_FALSE(std::filesystem::exists(file));
    // Three parts take 6 seconds in all, twice the limit of 3, so the limit must start afresh
    // whenever bytes arrive.
    clock.advance(2);  // slow, but never silent for three seconds
    sockets[0]->send(content.substr(0, 1'000'000));
    until([&] { return !told.empty() && told.back() == (part + 1) * 1'000'000; });
  }
  until([&] { return !replies.empty(); });
  EXPECT_TRUE(replies[0].ok());
  EXPECT_EQ(readFile(file), content);

  closes = true;
  auto endless = "HTTP/1.1 200 OK\r\n\r\n" + std::string(101, 'x');
  // The last case has 101 bytes where 100 are allowed. The good download above had exactly as many
  // as its limit, so the limit itself still passes.
  for (auto* bad :
       {"HTTP/1.1 404 Gone\r\n\r\nsorry", "HTTP/1.1 200 OK\r\nContent-Length: 3000000\r\n\r\ncut", endless.c_str()}) {
    answer = bad;
    replies.clear();
    client->download(url(), folder / "bad", 3, 100, {}, keep());
    until([&] { return !replies.empty(); });
    // A fault of the host must not look like one of the disk: fileFailed is kept for a file that
    // cannot be written, as in the case below.
    EXPECT_FALSE(replies[0].ok() || replies[0].fileFailed);
  }
  answer = "HTTP/1.1 200 OK\r\n\r\nhello";
  replies.clear();
  client->download(url(), folder / "no such folder/file", 3, 100, {}, keep());
  until([&] { return !replies.empty(); });
  EXPECT_TRUE(replies[0].fileFailed);
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);  // nothing half done is left
}

TEST_F(Http, callsNobodyWhoCancelsAtTheLastBytes) {
  std::filesystem::create_directories(folder);
  answer = "HTTP/1.1 200 OK\r\n\r\nhello";
  int request = 0;
  // The id is known only once download() has returned, so the callback reads it by reference when
  // progress is told.
  Callback<int64_t, int64_t> progress(this, [&](int64_t, int64_t) { client->cancel(request); });
  request = client->download(url(), folder / "patch.zip", 3, 100, progress, keep());
  until([&] { return !client->busy(); });
  EXPECT_TRUE(replies.empty());
  EXPECT_TRUE(std::filesystem::is_empty(folder));
}
