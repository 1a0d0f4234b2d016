/*
 * Runs HTTP requests through one curl multi handle, without threads of its own. get() and
 * download() fill a Transfer, start() registers it under a new number, and poll() moves the bytes,
 * which curl hands to take(). poll() then tells progress and passes what is finished or too late
 * to end(), which calls back. Callbacks run inside poll() and may cancel, start requests or
 * destroy the client, so the order of steps there matters.
 */
#include "engine/net/Http.h"

#include <curl/curl.h>

#include <fstream>

#include "engine/core/Clock.h"

static constexpr size_t longestBody = 16 << 20;

struct HttpClient::Transfer {
  ~Transfer() {
    if (easy) curl_easy_cleanup(easy);
    std::error_code ignored;
    // After a finished download the part is already renamed and this finds nothing; after a
    // failure or cancel it clears the remains.
    if (!part.empty()) std::filesystem::remove(part, ignored);
  }
  size_t take(std::string_view bytes) {  // any answer but their size ends the transfer
    if (part.empty()) {
      if (reply.body.size() + bytes.size() > longestBody) return 0;
      reply.body += bytes;
      return bytes.size();
    }
    // Only a download starts its waiting anew with new bytes; for get() it adds up over the whole
    // answer.
    waited = 0;
    got += int64_t(bytes.size());
    if (got > most) return 0;
    reply.fileFailed = !out.write(bytes.data(), std::streamsize(bytes.size()));
    return reply.fileFailed ? 0 : bytes.size();
  }
  void tellProgress() {
    if (got == told) return;
    curl_off_t all = 0;
    curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &all);
    told = got;
    progress(got, std::max<int64_t>(all, 0));  // the last thing here: it may cancel this
  }
  void finishFile() {
    // Closing writes out what is still buffered and can fail, so the stream is checked after it
    // and before the rename.
    out.close();
    std::error_code error;
    if (out) std::filesystem::rename(part, file, error);
    reply.fileFailed = !out || error;
  }

  CURL* easy = nullptr;
  HttpReply reply;
  Callback<const HttpReply&> done;
  double seconds = 0, waited = 0;  // it ends when it has waited longer
  // Of a download
  std::filesystem::path file, part;
  std::ofstream out;
  Callback<int64_t, int64_t> progress;
  int64_t got = 0, told = 0, most = 0;
};

HttpClient::HttpClient() {
  static const auto once = curl_global_init(CURL_GLOBAL_DEFAULT);
  (void)once;
  _multi = curl_multi_init();
}
HttpClient::~HttpClient() {
  // Handles leave the multi handle before they are cleaned up, and that is cleaned up last.
  for (auto& [id, transfer] : _transfers) curl_multi_remove_handle(_multi, transfer->easy);
  _transfers.clear();
  curl_multi_cleanup(_multi);
}

int HttpClient::get(const std::string& url, double seconds, Callback<const HttpReply&> done) {
  auto transfer = std::make_unique<Transfer>();
  transfer->done = std::move(done);
  transfer->seconds = seconds;
  return start(std::move(transfer), url);
}

int HttpClient::download(const std::string& url, const std::filesystem::path& file, double seconds, int64_t most,
                         Callback<int64_t, int64_t> progress, Callback<const HttpReply&> done) {
  auto transfer = std::make_unique<Transfer>();
  transfer->done = std::move(done);
  transfer->progress = std::move(progress);
  transfer->seconds = seconds;
  transfer->most = most;
  transfer->file = file;
  transfer->part = file.string() + ".part";
  transfer->out.open(transfer->part, std::ios::binary);
  return start(std::move(transfer), url);
}

int HttpClient::start(std::unique_ptr<Transfer> transfer, const std::string& url) {
  auto* easy = transfer->easy = curl_easy_init();
  curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
  curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(easy, CURLOPT_PROXY, "");  // of the environment: the game's own connection knows none either
  // The same number is the key in _transfers; poll() reads it back to find the transfer.
  curl_easy_setopt(easy, CURLOPT_PRIVATE, intptr_t(++_next));
  // Stays valid when the unique_ptr moves into the map, as the Transfer itself doesn't move.
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, transfer.get());
  // The option takes variable arguments, so the lambda must first become a plain function pointer.
  size_t (*take)(char*, size_t, size_t, Transfer*) = [](auto* bytes, size_t, size_t size, auto* to) {
    return to->take({bytes, size});
  };
  curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, take);
  curl_multi_add_handle(_multi, easy);
  _transfers[_next] = std::move(transfer);
  return _next;
}

void HttpClient::cancel(int request) {
  auto found = _transfers.find(request);
  if (found == _transfers.end()) return;
  curl_multi_remove_handle(_multi, found->second->easy);
  _transfers.erase(found);
}

void HttpClient::poll() {
  constexpr double longestFrame = .1;  // while the program itself hangs, nobody can answer
  // After a hang of 3 seconds only .1 is counted, so a request of 5 seconds lasts about fifty
  // polls at least.
  double now = gameClock().seconds(), passed = std::min(now - std::exchange(_polled, now), longestFrame);
  int running = 0;
  curl_multi_perform(_multi, &running);

  // Copied out first, because a message doesn't survive the removal of its handle in end().
  std::map<intptr_t, long> ended;  // with their status
  while (auto* message = curl_multi_info_read(_multi, &running)) {
    if (message->msg != CURLMSG_DONE) continue;
    intptr_t request = 0;
    long status = 0;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &request);
    // A transfer that curl gave up keeps 0, even if a status had come before.
    if (message->data.result == CURLE_OK) curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
    ended[request] = status;
  }
  // A copy, since callbacks change the map; what they start has its turn in the next poll.
  std::vector<int> requests;
  for (auto& [request, transfer] : _transfers) requests.push_back(request);
  std::weak_ptr<bool> alive = _alive;  // whom it calls may cancel, ask anew, or end this client
  for (int request : requests) {
    if (auto found = _transfers.find(request); found != _transfers.end()) found->second->tellProgress();
    if (alive.expired()) return;
    if (!_transfers.contains(request)) continue;  // cancelled
    auto& transfer = *_transfers[request];
    // Asked before the time, so an answer that is complete in this poll counts even when it is
    // late.
    if (ended.contains(request)) end(request, int(ended[request]));
    else if ((transfer.waited += passed) > transfer.seconds) end(request, 0);
    if (alive.expired()) return;
  }
}

void HttpClient::end(int request, int status) {
  // Out of the map before the callback, which may then cancel this number without effect or
  // destroy the client; the local pointer keeps the reply alive.
  auto transfer = std::move(_transfers.extract(request).mapped());
  curl_multi_remove_handle(_multi, transfer->easy);
  transfer->reply.status = status;
  // Before the callback, so that it finds the file in place, or fileFailed set.
  if (!transfer->part.empty() && transfer->reply.ok()) transfer->finishFile();
  transfer->done(transfer->reply);
}

HttpClient& http() {
  static HttpClient client;
  return client;
}

std::string urlEscape(std::string_view text) {
  static constexpr char digits[] = "0123456789ABCDEF";
  std::string result;
  // Goes by bytes, unsigned for isalnum and the shift: a space becomes %20, and é in UTF-8 becomes
  // %C3%A9.
  for (unsigned char c : text)
    if (std::isalnum(c) || c == '-' || c == '.' || c == '_' || c == '~') result += char(c);
    else result += {'%', digits[c >> 4], digits[c & 15]};
  return result;
}
