/*
 * Carries bytes over non-blocking TCP sockets that are driven by regular polls. A socket made from
 * a host name stays Connecting while a thread looks the name up and while the connection is set
 * up; one from the server's accept starts Open. A poll moves the state on, takes what has arrived
 * and then sends what is queued. Bytes given to `send` before the socket is open wait in that same
 * queue.
 */
#include "engine/net/Tcp.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <thread>

#include "engine/core/Core.h"

static constexpr size_t readAtOnce = 256 << 10;   // a frame; the rest waits in the socket
static constexpr size_t longestQueue = 16 << 20;  // whoever takes no more than that has stopped reading

#ifdef MSG_NOSIGNAL
static constexpr int noSignal = MSG_NOSIGNAL;
#else
static constexpr int noSignal = 0;  // there a socket option does it
#endif

using Addresses = std::unique_ptr<addrinfo, decltype(&freeaddrinfo)>;
// Null when nothing is found. With AI_NUMERICHOST no name server is asked, so the call does not
// wait for the network.
static Addresses find(const std::string& host, int port, int flags) {
  addrinfo hints{}, *found = nullptr;
  hints.ai_socktype = SOCK_STREAM;
  hints.ai_flags = flags;
  if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found)) found = nullptr;
  return {found, freeaddrinfo};
}

// Owned by the lookup and its thread together, so either may end first. `address` belongs to the
// thread until `done` is set.
struct HostLookup::Result {
  std::atomic<bool> done = false;
  std::string address;
};

HostLookup::HostLookup(const std::string& host) : _result(std::make_shared<Result>()) {
  if (find(host, 0, AI_NUMERICHOST)) {
    _result->address = host;
    _result->done = true;
    return;
  }
  std::thread([host, result = _result] {
    auto found = find(host, 0, 0);
    for (auto* a = found.get(); a; a = a->ai_next) {
      char text[NI_MAXHOST];
      if (getnameinfo(a->ai_addr, a->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST)) continue;
      if (result->address.empty() || a->ai_family == AF_INET) result->address = text;
      if (a->ai_family == AF_INET) break;
    }
    // Comes last, also when nothing was found: this atomic store is what hands `address` over to
    // the polling thread.
    result->done = true;
  }).detach();
}
bool HostLookup::done() const { return _result->done; }
const std::string& HostLookup::address() const { return _result->address; }

static void prepare(int descriptor) {
  int on = 1;
  fcntl(descriptor, F_SETFL, fcntl(descriptor, F_GETFL) | O_NONBLOCK);
  fcntl(descriptor, F_SETFD, FD_CLOEXEC);
  setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
#ifdef SO_NOSIGPIPE
  setsockopt(descriptor, SOL_SOCKET, SO_NOSIGPIPE, &on, sizeof on);
#endif
}

TcpSocket::TcpSocket(int descriptor) : _descriptor(descriptor), _state(Open) { prepare(descriptor); }
TcpSocket::~TcpSocket() {
  if (_descriptor >= 0) close(_descriptor);
}

void TcpSocket::connect(const std::string& address) {
  auto target = find(address, _port, AI_NUMERICHOST);
  // Holds for the early returns below; only a connect that got under way changes it.
  _state = Failed;
  if (!target) return;
  _descriptor = socket(target->ai_family, SOCK_STREAM, 0);
  if (_descriptor < 0) return;
  prepare(_descriptor);
  // A non-blocking connect usually reports EINPROGRESS; `poll` learns how it ended.
  if (!::connect(_descriptor, target->ai_addr, target->ai_addrlen) || errno == EINPROGRESS) _state = Connecting;
}

Connection::State TcpSocket::poll(std::string& received) {
  // The exchange makes sure that this happens once. The old pointer lives until the statement
  // ends, and so does the address it lends.
  if (_lookup && _lookup->done()) connect(std::exchange(_lookup, nullptr)->address());
  // Connecting without a descriptor means that the lookup is still under way.
  if (_state == Connecting && _descriptor >= 0) {
    pollfd ready{_descriptor, POLLOUT, 0};
    int error = 0;
    socklen_t size = sizeof error;
    if (::poll(&ready, 1, 0) == 1)
      _state = !getsockopt(_descriptor, SOL_SOCKET, SO_ERROR, &error, &size) && !error ? Open : Failed;
  }
  if (_state == Open) read(received);  // first: writing to a closed end would lose its last words
  if (_state == Open) write();
  return _state;
}

void TcpSocket::read(std::string& received) {
  // Checked before each recv, so the last one can go past the limit by up to a buffer less one
  // byte.
  for (size_t taken = 0; taken < readAtOnce;) {
    char buffer[16 << 10];
    ssize_t n = recv(_descriptor, buffer, sizeof buffer, 0);
    if (n > 0) received.append(buffer, size_t(n)), taken += size_t(n);
    else if (n < 0 && errno == EINTR) continue;
    else {
      // 0 means that the other end has finished. What came before is in `received` already and
      // still reaches the caller.
      if (n == 0 || (errno != EAGAIN && errno != EWOULDBLOCK)) _state = Closed;
      return;
    }
  }
}

void TcpSocket::send(std::string_view bytes) {
  if (_state == Closed || _state == Failed) return;
  _out += bytes;
  if (_state == Open) write();
}

std::string TcpSocket::peer() const {
  sockaddr_storage at{};
  socklen_t size = sizeof at;
  auto* address = reinterpret_cast<sockaddr*>(&at);
  char text[NI_MAXHOST];
  bool known = !getpeername(_descriptor, address, &size) &&
               !getnameinfo(address, size, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
  return known ? text : "";
}

void TcpSocket::write() {
  while (_written < _out.size()) {
    ssize_t n = ::send(_descriptor, _out.data() + _written, _out.size() - _written, noSignal);
    if (n > 0) _written += size_t(n);
    else if (errno != EINTR) break;  // full, or broken: then the next read tells
  }
  // With 100 bytes queued and 60 sent, the 40 left are moved; an erase moves no more than it
  // removes.
  if (2 * _written >= _out.size()) _out.erase(0, _written), _written = 0;  // no sooner: the rest has to be moved
  // Being Closed makes later sends return at once, so the dropped queue does not fill again.
  if (_out.size() - _written > longestQueue) _state = Closed, _full = true, _out = {}, _written = 0;
}

TcpServer::TcpServer(int port, bool fromOutside) {
  sockaddr_in at{};
  at.sin_family = AF_INET;
  at.sin_port = htons(uint16_t(port));
  at.sin_addr.s_addr = htonl(fromOutside ? INADDR_ANY : INADDR_LOOPBACK);
  _descriptor = socket(AF_INET, SOCK_STREAM, 0);
  prepare(_descriptor);
  int on = 1;
  // Has to come before bind. It lets the port be taken again while old connections on it run out.
  setsockopt(_descriptor, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  auto* address = reinterpret_cast<sockaddr*>(&at);
  socklen_t size = sizeof at;
  // For port 0, getsockname tells which one the system has picked.
  if (bind(_descriptor, address, size) || listen(_descriptor, 64) || getsockname(_descriptor, address, &size))
    warn("net", "cannot listen on port " + std::to_string(port) + ": " + std::strerror(errno));
  else _port = ntohs(at.sin_port);
}
TcpServer::~TcpServer() { close(_descriptor); }

std::unique_ptr<TcpSocket> TcpServer::accept() {
  // Does not block, since the listening socket was prepared too. The new socket need not inherit
  // that, so its constructor prepares it again.
  int descriptor = ::accept(_descriptor, nullptr, nullptr);
  return descriptor < 0 ? nullptr : std::make_unique<TcpSocket>(descriptor);
}
