#include "server/Chat.h"
#include "engine/net/Bytes.h"
#include "gen/protocol/chat.h"
#include "gen/texts/fleetCommand.h"
#include "server/Alliances.h"
#include "server/Mail.h"
#include "server/Measure.h"
#include "server/Parameters.h"
#include "server/Rules.h"

namespace server {

/// Carries what players say to those who may hear it, and keeps the last lines.

static constexpr int longestLine = 500;  // characters
static constexpr ptrdiff_t shown = 20;   // lines of a channel that a client asks for at once

namespace {
struct Talk {  // the world's own: by alliance, 0 is everybody. A player's: by whom he talks to
  static constexpr auto name = "talk";
  std::map<int, std::vector<ChatLog>> lines;  // the oldest comes first
  void fields(Fields& f) { f("lines", lines); }
};
}  // namespace

static void keep(std::vector<ChatLog>& lines, const ChatLog& log) {
  lines.push_back(log);
  if (int(lines.size()) > parameter(ChatLinesKept)) lines.erase(lines.begin());
}

/// What goes to all members as mail is kept apart from their chat.
static int keyOf(int channel, int alliance) { return channel == SEND_EMIAL_TYPE_MASS ? -alliance : alliance; }

/// To everybody, or to the members of an alliance.
static void spread(World& world, int alliance, const ChatLog& log) {
  keep(world.own<Talk>().lines[keyOf(log.nType, alliance)], log);
  for (auto& player : world.players())
    if (world.isHere(player.pid) && (!alliance || player.basic().nGangID == alliance))
      player.say(SCGetChatLogsResp{.vChatLogs = {log}});
}

static void tell(const Player& player, const std::vector<ChatLog>& lines) {
  player.sayList(std::vector(lines.end() - std::min(shown, std::ssize(lines)), lines.end()),
                 [](auto part) { return SCGetChatLogsResp{.vChatLogs = part}; });
}

static void tellAll(Player& player) {
  auto& said = player.world.own<Talk>().lines;
  tell(player, said[0]);
  if (int alliance = player.basic().nGangID) tell(player, said[alliance]), tell(player, said[-alliance]);
  for (auto& [other, lines] : player.own<Talk>().lines) tell(player, lines);
}

/// The lines of a channel; null when the player has no part in it.
static const std::vector<ChatLog>* linesOf(const Player& player, int channel, int other) {
  int alliance = player.data.stData.stBasic.nGangID;
  if (channel == CHAT_TYPE_UNION ? !alliance : channel != CHAT_TYPE_USR && channel != CHAT_TYPE_WORLD) return nullptr;
  auto& lines = channel == CHAT_TYPE_USR ? player.own<Talk>().lines : player.world.own<Talk>().lines;
  auto found = lines.find(channel == CHAT_TYPE_USR ? other : channel == CHAT_TYPE_UNION ? alliance : 0);
  return found == lines.end() ? nullptr : &found->second;
}

void sayToAll(World& world, ChatLog log) {
  log._id = world.newId();
  spread(world, 0, log);
}

void sayToAlliance(World& world, int alliance, ChatLog log) {
  log._id = world.newId();
  log.nType = CHAT_TYPE_UNION;
  spread(world, alliance, log);
}

/// Each knows a conversation by the other one.
static void keepWords(Player& player, int with, ChatLog log) {
  log.chatID = with;
  log.bRead = log.pid == player.pid;
  keep(player.own<Talk>().lines[with], log);
  player.say(SCGetChatLogsResp{.vChatLogs = {log}});
}

void whisper(Player& to, ChatLog log) {
  log._id = to.world.newId();
  log.nType = CHAT_TYPE_USR;
  keepWords(to, log.pid, log);
  mailWords(to, log);
}

static Refusal whisper(Player& player, int to, ChatLog log) {
  if (to == player.pid) return UnknownUser;
  auto* other = player.world.find(to);
  if (!other) {
    if (!isNeighbour(player.world, to)) return NoBaseHere;
    keepWords(player, to, log);
    hear(player, to, log.text);
    return Fine;
  }
  keepWords(player, to, log);
  keepWords(*other, player.pid, log);
  mailWords(*other, log);
  return Fine;
}

/// A letter to all members: each finds it among his mail.
static Refusal writeToAlliance(Player& player, ChatLog log) {
  if (auto refusal = may(player, &Rights::mailall)) return refusal;
  auto& world = player.world;
  int id = player.basic().nGangID;
  spread(world, id, log);
  log.nType = CHAT_TYPE_USR;
  for (auto& member : alliance(world, id).members)
    if (auto* other = member.pid == player.pid ? nullptr : world.find(member.pid)) {
      log._id = world.newId();  // a client takes what comes again under the same one for a translation
      keepWords(*other, player.pid, log);
      mailWords(*other, log);
    }
  return Fine;
}

Refusal listen(Player& player, std::string& text) {
  if (!isUtf8(text) || text.find_first_not_of(" \t\r\n") == text.npos) return BadInput;
  auto characters = std::ranges::count_if(text, [](unsigned char c) { return (c & 0xC0) != 0x80; });
  if (characters > longestLine) return InputOutOfRange;
  if (std::ranges::count(text, '\n') >= mostLines)  // the last one stays: a letter to all ends with a line that says so
    std::replace(text.begin(), text.begin() + ptrdiff_t(text.rfind('\n')), '\n', ' ');
  return measured(player, Act::Speak) ? Fine : NotNow;
}

void welcome(const Player& player) {
  sayToAll(player.world, {.chatID = -1,
                          .sender = texts::fleetCommand::name(),
                          .nIconID = headOfFleetCommand,
                          .text = texts::fleetCommand::newBase(player.basic().strName),
                          .nCreateTime = int32_t(player.now()),
                          .nType = CHAT_TYPE_WORLD});
}

static const Rules rules{
    enters(tellAll),
    answers([](Player& player, const CSLogInChatRoom&) {
      tellAll(player);
      return Fine;
    }),
    // The bar on his base shows the last line all the same
    answers([](Player&, const CSLogOffChatRoom&) { return Fine; }),
    answers([](Player& player, const CSGetChatReq& request) {
      if (request.nCnt < 1 || request.nCnt > shown) return InputOutOfRange;
      SCGetChatLogsResp r;
      if (auto* lines = linesOf(player, request.nType, request.nChatID))
        for (auto& log : *lines)
          if (log._id > request.nBeginID && int(r.vChatLogs.size()) < request.nCnt) r.vChatLogs.push_back(log);
      player.say(r);
      return Fine;
    }),
    answers([](Player& player, const CSSendChatReq& request) {
      auto text = request.strText;
      if (auto refusal = listen(player, text)) return refusal;
      ChatLog log{._id = player.world.newId(),
                  .chatID = -1,
                  .sender = player.basic().strName,
                  .nIconID = player.basic().nIconID,
                  .text = text,
                  .nCreateTime = int32_t(player.now()),
                  .nType = request.nSendType,
                  .pid = player.pid};
      player.say(SCSendChatResp{.nOk = 1});
      int alliance = player.basic().nGangID;
      switch (request.nSendType) {
        case CHAT_TYPE_USR: return whisper(player, request.nChatID, log);
        case CHAT_TYPE_UNION:
          if (!alliance) return BadInput;
          break;
        case SEND_EMIAL_TYPE_MASS: return writeToAlliance(player, log);
        case CHAT_TYPE_WORLD: alliance = 0; break;
        default: return BadInput;
      }
      spread(player.world, alliance, log);
      return Fine;
    }),
};

}  // namespace server
