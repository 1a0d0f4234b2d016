#pragma once
#include <deque>
#include <nlohmann/json.hpp>

#include "server/Accounts.h"
#include "server/WebServer.h"
#include "server/World.h"

namespace server {

/// The game's peer: a dispatcher that also serves updates, and the game server that it sends clients to. It speaks the
/// real protocol over real sockets. Nothing here waits: poll it once a frame.
class LocalServer {
public:
  struct Options {
    std::filesystem::path data;      // the folder for the world; "update" in it holds what updates may be fetched
    int port = 0;                    // the dispatcher's; the game's is the next one. 0: any two free ones
    bool fromOutside = false;        // take connections from other machines
    std::string host = "127.0.0.1";  // by which clients reach this machine
    bool givesProducts = false;      // for tests: what the store sells for money costs nothing
  };
  LocalServer(Clock&, Options);
  ~LocalServer();

  void poll();
  int port() const { return _game.port() ? _web.port() : 0; }  // 0 when one could not be had, which is logged
  std::string address() const;                                 // of the dispatcher, host and port

  /// What the dispatcher answers beside a token and addresses: "bTingfu": 1 closes the game for maintenance.
  nlohmann::json dispatcher = {{"bTingfu", 0}, {"bWhitelist", 0}, {"sGameServer", "Local"}, {"sTKEventName", ""}};
  World world;

private:
  struct Session {
    std::unique_ptr<Connection> socket;
    PacketBuffer buf;
    std::deque<Packet> waiting;  // to be served
    double lastHeard = 0;
    std::string from;  // its address
    int pid = 0;       // 0 before the login
    double since = 0;  // when it came, or lost its player
    bool gone = false;
  };
  void hear(Session&, double now);
  void serve(Session&, const Packet&);
  void login(Session&, const std::string& token, const std::string& version, bool shortly);
  void tellAgain(Session&);
  void leave(Session&);
  void wake();
  void turnStrangersAway(double now);
  void refuse(Session&, Refusal);
  template <class R>
  void send(Session& session, const R& record) {
    session.socket->send(PacketBuffer::createPacket(record));
  }
  std::vector<std::string> names() const;
  Caller callerOf(const std::string& token, const std::string& device) const;
  std::string tellAside();
  WebServer::Reply answer(const WebServer::Request&);
  WebServer::Reply dispatch(const WebServer::Request&);

  Clock& _clock;
  Options _options;
  WebServer _web;
  TcpServer _game;
  std::vector<std::unique_ptr<Session>> _sessions;
  double _toldAside = 0;  // when the first one was told that a damaged world lies aside
  int64_t _polled = 0;    // Unix time
  bool _slept = false;    // what runs now has come due while this machine slept: nobody was there
};

}  // namespace server

using server::LocalServer;
