#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "engine/core/Core.h"

struct HttpReply {
  int status = 0;           // 0: no answer, or not in time
  std::string body;         // of a download: empty
  bool fileFailed = false;  // a download could not be written
  bool ok() const { return !fileFailed && status >= 200 && status <= 206; }
};

/// GET requests beside the frame loop: poll it once a frame. Each calls back exactly once, unless it is cancelled.
/// Their time runs only while frames do.
class HttpClient {
public:
  HttpClient();
  ~HttpClient();
  HttpClient(const HttpClient&) = delete;

  /// `seconds` is the longest the whole answer may take.
  int get(const std::string& url, double seconds, Callback<const HttpReply&> done);
  /// Into a file, which appears when it is complete. `seconds` is the longest that nothing may come; after `most` bytes
  /// it ends. Progress tells the bytes so far and in all (0: nobody knows).
  int download(const std::string& url, const std::filesystem::path& file, double seconds, int64_t most,
               Callback<int64_t, int64_t> progress, Callback<const HttpReply&> done);
  void cancel(int request);  // it calls nobody any more
  void poll();
  bool busy() const { return !_transfers.empty(); }

private:
  struct Transfer;
  int start(std::unique_ptr<Transfer>, const std::string& url);
  void end(int request, int status);
  void* _multi;
  int _next = 0;
  double _polled = 0;  // when it was last, by the game's clock
  std::map<int, std::unique_ptr<Transfer>> _transfers;
  std::shared_ptr<bool> _alive = std::make_shared<bool>(true);
};

HttpClient& http();  // the program's own; the main loop polls it

std::string urlEscape(std::string_view text);  // for a value in a query
