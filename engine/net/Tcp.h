#pragma once
#include <memory>
#include <string>
#include <string_view>

/// One end of a stream of bytes. Nothing here waits: poll it once a frame.
class Connection {
public:
  enum State { Connecting, Open, Closed, Failed };  // Failed: it never opened
  virtual ~Connection() = default;                  // closes
  virtual void send(std::string_view bytes) = 0;
  virtual State poll(std::string& received) = 0;      // adds what has come, also when the other end has closed since
  virtual bool takesNoMore() const { return false; }  // it has stopped reading long ago: what is sent is dropped
};

/// A host's address, found on a thread of its own. An address in numbers needs none.
class HostLookup {
public:
  explicit HostLookup(const std::string& host);
  bool done() const;
  const std::string& address() const;  // once done; empty when there is none

private:
  struct Result;
  std::shared_ptr<Result> _result;
};

class TcpSocket : public Connection {
public:
  TcpSocket(const std::string& host, int port) : _lookup(std::make_unique<HostLookup>(host)), _port(port) {}
  explicit TcpSocket(int descriptor);  // one that is open
  ~TcpSocket() override;
  void send(std::string_view bytes) override;
  State poll(std::string& received) override;
  bool takesNoMore() const override { return _full; }
  size_t waiting() const { return _out.size() - _written; }  // bytes that nobody has taken yet
  std::string peer() const;  // the other end's address in numbers, without its port; empty when there is none

private:
  void connect(const std::string& address);
  void read(std::string& received);
  void write();
  std::unique_ptr<HostLookup> _lookup;
  int _port = 0, _descriptor = -1;
  State _state = Connecting;
  std::string _out;
  size_t _written = 0;  // of _out
  bool _full = false;
};

/// Takes connections on a port of this machine.
class TcpServer {
public:
  explicit TcpServer(int port = 0, bool fromOutside = false);  // 0: any free port
  ~TcpServer();
  TcpServer(const TcpServer&) = delete;
  int port() const { return _port; }    // 0 when it could not be had, which is logged
  std::unique_ptr<TcpSocket> accept();  // null when nobody has come

private:
  int _port = 0, _descriptor = -1;
};
