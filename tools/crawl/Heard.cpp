/*
 * Puts itself between the server's rule book and its callers, and in the place of the log, so that
 * requests with their outcome and log lines gather in one object.
 */
#include "tools/crawl/Heard.h"

#include "engine/core/Core.h"
#include "gen/Protocol.h"
#include "server/Rules.h"

Heard::Heard() {
  logSink = [this](bool warning, const std::string& line) { log.push_back({warning, line}); };
  for (auto& [method, answer] : server::RuleBook::all().answers)
    answer = [this, answer, &type = *findRecord(uint16_t(method))](server::Player& player, const void* request) {
      if (refuses) return server::NotNow;
      // Copied first, as the answer may alter the player: 50 nRMB before and 30 after make
      // `credits` 20.
      server::PlayerState before = player;
      auto refusal = answer(player, request);
      asked.push_back({type.name, recordToJson(type, request), refusal, !refusal && !(before == player),
                       before.data.stData.stBasic.nRMB - player.basic().nRMB});
      return refusal;
    };
}
