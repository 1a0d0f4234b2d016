/*
 * Answers HTTP GET requests, one for each connection. Every poll takes in new guests, gathers
 * their bytes until an empty line ends the headers, lets _answer make the reply, and then feeds a
 * file to the socket piece by piece as the guest takes it. What has to last from one poll to the
 * next stands in his Guest.
 */
#include "server/WebServer.h"

#include <charconv>

namespace server {

static constexpr size_t longestRequest = 16 * 1024;
static constexpr double patience = 30;     // seconds without a byte taken
static constexpr size_t atOnce = 1 << 20;  // of a file, to one guest, before the next frame
static constexpr size_t mostGuests = 64;

static std::string unescape(std::string_view text) {
  std::string plain;
  // "a%20b" becomes "a b"; a percent sign without two hex digits after it stays as it is.
  for (size_t i = 0; i < text.size(); i++) {
    unsigned char byte = 0;
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(&text[i + 1], &text[i + 3], byte, 16).ptr == &text[i + 3])
      i += 2;
    else byte = text[i] == '+' ? ' ' : text[i];
    plain += char(byte);
  }
  return plain;
}

void WebServer::answer(Guest& guest) {
  Reply reply{.status = 400};
  std::string_view request = guest.request;
  auto line = request.substr(0, request.find("\r\n"));
  auto end = line.rfind(" HTTP/1.");
  // In "GET HTTP/1.1" the mark is found at 3, and end - 4 would wrap round. Whatever fails here
  // keeps status 400.
  if (line.starts_with("GET ") && end != line.npos && end > 4) {
    auto target = line.substr(4, end - 4);
    auto mark = target.find('?');
    Query query;
    // Split first and unescaped afterwards, so that an encoded & or = stays part of its value.
    // "a=1&b" gives a as 1 and b as empty.
    for (auto rest = mark == target.npos ? "" : target.substr(mark + 1); !rest.empty();) {
      auto pair = rest.substr(0, rest.find('&'));
      rest.remove_prefix(std::min(rest.size(), pair.size() + 1));
      auto equals = std::min(pair.find('='), pair.size());
      query[unescape(pair.substr(0, equals))] = unescape(pair.substr(std::min(equals + 1, pair.size())));
    }
    reply = _answer({unescape(target.substr(0, mark)), query, guest.socket->peer()});
  }
  auto length = reply.body.size();
  if (!reply.file.empty()) {
    std::error_code gone;
    // Needed before any byte of the file goes out, as the header announces it. On an error
    // file_size returns a huge number, so length is set to 0 below.
    length = std::filesystem::file_size(reply.file, gone);
    guest.file.open(reply.file, std::ios::binary);
    if (gone || !guest.file.is_open()) reply.status = 404, length = 0;
  }
  guest.socket->send("HTTP/1.1 " + std::to_string(reply.status) + (reply.status == 200 ? " OK" : " Refused") +
                     "\r\nConnection: close\r\nContent-Length: " + std::to_string(length) + "\r\n\r\n" + reply.body);
  guest.answered = true;
}

/// True: he took all that he had got before, and gets more.
bool WebServer::sendFile(Guest& guest) {
  size_t sent = 0;
  char part[64 << 10];
  // At most 16 parts a call, and none while earlier bytes still wait, so a slow guest does not
  // pile up a whole file in memory.
  for (; sent < atOnce && guest.socket->waiting() == 0 && guest.file.is_open(); sent += sizeof part) {
    guest.file.read(part, sizeof part);
    guest.socket->send({part, size_t(guest.file.gcount())});
    // A read that comes up short ends the file. One of exactly 64 KiB needs a second, empty read
    // for that.
    if (!guest.file) guest.file.close();
  }
  return sent > 0;
}

void WebServer::poll(double seconds) {
  while (auto socket = _server.accept()) {
    // New guests are added at the back, so the first one found has waited longest. If all have
    // been answered, the newcomer is dropped instead.
    if (_guests.size() >= mostGuests)  // whoever has come first and says nothing makes room
      if (auto silent = std::ranges::find(_guests, false, &Guest::answered); silent != _guests.end())
        _guests.erase(silent);
    if (_guests.size() < mostGuests) _guests.push_back({.socket = std::move(socket), .since = seconds});
  }
  std::erase_if(_guests, [&](Guest& guest) {
    std::string bytes;
    auto state = guest.socket->poll(bytes);
    if (!guest.answered) {
      guest.request += bytes;
      if (guest.request.find("\r\n\r\n") != std::string::npos) answer(guest);
    }
    // Has to be compared before sendFile queues more, which would hide what he took.
    bool took = guest.socket->waiting() < guest.waiting;
    if (sendFile(guest) || took) guest.since = seconds;
    guest.waiting = guest.socket->waiting();
    // Only taking bytes renews his time, sending them does not: a request has to be complete
    // within 30 seconds, while a long download may go on as long as it moves.
    return state == Connection::Closed || state == Connection::Failed || seconds - guest.since > patience ||
           guest.request.size() > longestRequest;
  });
}

}  // namespace server
