#include "src/app/util/Requests.h"

#include <nlohmann/json.hpp>

#include "engine/net/Http.h"
#include "src/app/MyApp.h"

namespace utils {

/// A refusal that the server wants the player to read.
static void showRefusal(const std::string& body) {
  if (body.find("result") == body.npos) return;
  auto answer = nlohmann::json::parse(body, nullptr, false);
  if (!answer.is_object() || answer.value("result", nlohmann::json()) != "false") return;
  if (auto message = answer.value("msg", nlohmann::json()); message.is_string())
    createView<NoticeLayer>("", message.get<std::string>());
}

void sendHttpRequest(const std::string& url, const Callback<const std::optional<std::string>&>& answered) {
  auto page = url.substr(0, url.find('?'));  // what follows carries tokens, and so may the answer
  info("http", "asking " + page);
  http().get(url, 6, Callback<const HttpReply&>(gApp.get(), [page, answered](const HttpReply& reply) {
               info("http", page + " answered " + std::to_string(reply.status));
               if (reply.ok()) showRefusal(reply.body);
               answered(reply.ok() ? std::optional(reply.body) : std::nullopt);
             }));
}

}  // namespace utils
