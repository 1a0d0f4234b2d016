#pragma once
#include <filesystem>
#include <fstream>

#include "engine/core/Core.h"
#include "engine/net/Tcp.h"

namespace server {

/// Answers GET requests; nothing else. Poll it once a frame.
class WebServer {
public:
  struct Reply {
    int status = 200;
    std::string body;
    std::filesystem::path file;  // in place of the body: read and sent as the guest takes it
  };
  using Query = std::map<std::string, std::string>;
  struct Request {
    std::string path;
    Query query;
    std::string from;  // the address of whoever asks
  };
  using Answer = std::function<Reply(const Request&)>;

  WebServer(int port, bool fromOutside, Answer answer) : _server(port, fromOutside), _answer(std::move(answer)) {}
  int port() const { return _server.port(); }
  void poll(double seconds);  // by a steady clock

private:
  struct Guest {
    std::unique_ptr<TcpSocket> socket;
    double since = 0;  // when he last took something
    std::string request;
    bool answered = false;  // whoever asked closes
    std::ifstream file;     // what is left of it
    size_t waiting = 0;     // bytes that he had not taken by the last poll
  };
  void answer(Guest&);
  static bool sendFile(Guest&);
  TcpServer _server;
  Answer _answer;
  std::vector<Guest> _guests;
};

}  // namespace server
