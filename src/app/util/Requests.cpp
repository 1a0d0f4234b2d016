/*
 * Fetches a page and hands its text to the callback, while the log gets the page and the status
 * only.
 */
#include "src/app/util/Requests.h"

#include "engine/net/Http.h"
#include "src/app/MyApp.h"

namespace utils {

void sendHttpRequest(const std::string& url, const Callback<const std::optional<std::string>&>& answered) {
  auto page = url.substr(0, url.find('?'));  // what follows carries tokens, and so may the answer
  info("http", "asking " + page);
  http().get(url, 6, Callback<const HttpReply&>(gApp.get(), [page, answered](const HttpReply& reply) {
               info("http", page + " answered " + std::to_string(reply.status));
               // A reply that is not ok counts as no answer even if it has a body.
               answered(reply.ok() ? std::optional(reply.body) : std::nullopt);
             }));
}

}  // namespace utils
