/*
 * Helpers for tests that talk over the loopback: a guard that turns unread warnings into failures,
 * a wait with a limit, and the server end of a connection. Both ends run on the test's own thread,
 * so nothing travels unless the step handed to the wait polls them. The server end keeps one
 * connection at a time and gathers packets until the test clears them.
 */
#pragma once
#include <gtest/gtest.h>

#include <chrono>

#include "engine/core/Clock.h"
#include "src/app/net/NetworkManager.h"

/// Collects warnings while it lives. Those that a test has not looked at fail it.
class Warnings {
public:
  Warnings() {
    logSink = [this](bool warning, const std::string& line) {
      if (warning) _lines.push_back(line);
    };
  }
  // Sets the sink to null and not to what it was before, so two of these must not overlap.
  ~Warnings() {
    logSink = nullptr;
    for (auto& line : _lines) ADD_FAILURE() << "a warning: " << line;
  }
  std::string take() {
    std::string all;
    for (auto& line : std::exchange(_lines, {})) all += line + "\n";
    return all;
  }

private:
  std::vector<std::string> _lines;
};

/// What travels over the loopback takes a moment that nobody can say.
template <class Condition>
bool soon(const Condition& condition, const std::function<void()>& step) {
  using Clock = std::chrono::steady_clock;
  // Real time, so a test whose game clock stands still ends too. The step comes before the first
  // look at the condition.
  for (auto end = Clock::now() + std::chrono::seconds(5); Clock::now() < end;) {
    step();
    if (condition()) return true;
  }
  return false;
}

/// A game server that does what the test says.
class Peer {
public:
  int port() const { return _server->port(); }
  void poll() {
    if (auto socket = _server ? _server->accept() : nullptr) {
      _socket = std::move(socket);
      // Half a packet left over from the old connection must not be glued to the first bytes of
      // the new one.
      _buf.init();
      connections++;
    }
    if (!_socket) return;
    std::string bytes;
    _socket->poll(bytes);
    for (auto& packet : _buf.parsePackets(bytes)) received.push_back(packet);
  }
  template <class R>
  void say(const R& record) {
    say(PacketBuffer::createPacket(record));
  }
  void say(const std::string& bytes) { _socket->send(bytes); }
  void cut() { _socket.reset(); }
  void refuse() { _server.reset(), cut(); }
  template <class R>
  int count() const {
    return int(std::ranges::count_if(received, [](auto& p) { return p.template as<R>() != nullptr; }));
  }

  std::vector<Packet> received;
  int connections = 0;

private:
  std::unique_ptr<TcpServer> _server = std::make_unique<TcpServer>();
  std::unique_ptr<Connection> _socket;
  PacketBuffer _buf;
};
