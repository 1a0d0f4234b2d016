#pragma once
#include "engine/core/Core.h"
#include "engine/net/Tcp.h"

namespace server {

/// Answers GET requests; nothing else. Poll it once a frame.
class WebServer {
public:
  struct Reply {
    int status = 200;
    std::string body;
  };
  using Query = std::map<std::string, std::string>;
  using Answer = std::function<Reply(const std::string& path, const Query&)>;

  WebServer(int port, bool fromOutside, Answer answer) : _server(port, fromOutside), _answer(std::move(answer)) {}
  int port() const { return _server.port(); }
  void poll(double seconds);  // by a steady clock

private:
  struct Guest {
    std::unique_ptr<Connection> socket;
    double since = 0;
    std::string request;
    bool answered = false;  // whoever asked closes
  };
  std::string answer(std::string_view request);
  TcpServer _server;
  Answer _answer;
  std::vector<Guest> _guests;
};

}  // namespace server
