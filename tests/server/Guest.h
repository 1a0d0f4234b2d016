/*
 * Runs a LocalServer on a folder of its own and gives tests a client that talks to it over real
 * sockets. Both ends live in one thread, so whoever waits has to poll the server too, as ask() and
 * Guest::poll() do. connect() gets a token and an address from the dispatcher by HTTP, login()
 * sends the token on, and packets wait in _came until answer() takes them out.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/net/Http.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "server/LocalServer.h"

using namespace server;

/// A server with a world of its own, whose clock the test moves. A warning that was not announced fails the test.
class Game : public testing::Test, public Owner {
protected:
  Game() {
    logSink = [this](bool warning, const std::string& line) {
      if (warning && (expected.empty() || line.find(expected) == line.npos)) ADD_FAILURE() << line;
    };
    files().setRoots({}, ".");
    std::filesystem::remove_all(folder);
    start();
  }
  ~Game() override {
    server.reset();
    std::filesystem::remove_all(folder);
    logSink = nullptr;
  }

public:
  void start() {
    // The old server must be gone before the new one opens the same folder; the assignment alone
    // would make the new one first. Clock and folder stay, so a test can restart the server in the
    // middle.
    server.reset();
    server = std::make_unique<LocalServer>(clock, LocalServer::Options{.data = folder});
  }
  nlohmann::json ask(const std::string& query) {
    std::optional<HttpReply> reply;
    HttpClient web;
    web.get("http://" + server->address() + query, 5,
            Callback<const HttpReply&>(this, [&](const HttpReply& r) { reply = r; }));
    while (!reply) web.poll(), server->poll();
    // Text that isn't JSON gives a discarded value instead of an exception.
    return nlohmann::json::parse(reply->body, nullptr, false);
  }

  std::string expected;
  ManualClock clock;
  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("game" + std::to_string(getpid()));
  std::unique_ptr<LocalServer> server;
};

/// A client that speaks the protocol and keeps what it is told.
class Guest {
public:
  explicit Guest(Game& game) : _game(game) {}

  void connect(const std::string& token = {}) {
    auto answer = _game.ask("/cgi-bin/dispatcher?fun=getserip&token=" + token);
    this->token = answer["UserToken"];
    _socket = std::make_unique<TcpSocket>(std::string(answer["ServerIP"]), int(answer["ServerPort"]));
    // A new connection must not begin with half a packet or unread answers of the old one.
    _buf.init();
    _came.clear();
  }
  void login(const std::string& token = {}) {
    connect(token);
    send(CSAccountLoginReq{.nProtoVer = SERVER_PROTO_VERSION, .sToken = this->token, .info = {.ver = "0.5.0.45"}});
    auto all = this->answer<SCUserData>();
    // Leaves only this method: after a failure the test goes on, with data as it was.
    ASSERT_TRUE(all);
    data = *all;
  }
  template <class R>
  void send(const R& record) {
    _socket->send(PacketBuffer::createPacket(record));
  }
  void sendBytes(std::string_view bytes) { _socket->send(bytes); }
  bool isClosed() {
    // What this poll reads is thrown away, so ask only when no more answers are awaited.
    std::string bytes;
    return _socket->poll(bytes) == Connection::Closed;
  }
  /// What comes next of this kind; null when it does not come.
  template <class R>
  std::optional<R> answer() {
    // Looks at what has come already before it polls. Packets of other kinds stay in _came for
    // later calls.
    for (int tries = 0; tries < 2000; tries++) {
      for (auto packet = _came.begin(); packet != _came.end(); packet++)
        if (auto* record = packet->template as<R>()) {
          // Copied, because erasing the packet destroys the record.
          R found = *record;
          _came.erase(packet);
          return found;
        }
      poll();
    }
    return {};
  }
  void poll() {
    std::string bytes;
    _socket->poll(bytes);
    _game.server->poll();
    _socket->poll(bytes);
    for (auto& packet : _buf.parsePackets(bytes)) _came.push_back(packet);
  }

  std::string token;
  SCUserData data;

private:
  Game& _game;
  std::unique_ptr<Connection> _socket;
  PacketBuffer _buf;
  std::vector<Packet> _came;
};
