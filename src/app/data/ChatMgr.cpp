/*
 * Collects chat messages by channel as the server sends them and gives the screens sorted
 * extracts. Messages come in through the log response, and add either files a message by time or
 * updates the translation of a known one. sendChat files nothing itself: the player's text appears
 * when the server returns it. The getters for lists return copies, so callers can keep them while
 * the store changes.
 */
#include "src/app/data/ChatMgr.h"

#include "src/app/data/SavedTable.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/net/NetworkManager.h"

ChatMgr::ChatMgr() {
  eventMgr->addEventListener(onSCGetChatLogsResp, this, [this](const SCGetChatLogsResp& r) {
    for (auto& log : r.vChatLogs) add(log);
    eventMgr->sendMessage(REFRESH_CHAT_INFO);
  });
  eventMgr->addEventListener(UNION_CHANGE, this, [this](const UnionChange& change) {
    for (int channel : {CHAT_TYPE_UNION, SEND_EMIAL_TYPE_MASS}) clearChat(channel);  // they were the former alliance's
    // An id of 0 or less means no alliance, so the public channel falls back to the world.
    if (change.id <= 0) _curChatType = CHAT_TYPE_WORLD;
    eventMgr->sendMessage(REFRESH_CHAT_INFO);
  });
  eventMgr->addEventListener(onPushNotifyMsg, this, [this](const PushNotifyMsg& r) {
    _curNewContent[r.nType] = r;
    eventMgr->sendMessage(REFRESH_CHAT_INFO);
  });
}

/// One that is there already comes again with its translation.
void ChatMgr::add(const ChatLog& log) {
  // Searches all channels, since the id alone tells whether a message is known. Of a known one
  // just the translation is taken over.
  for (auto& [channel, logs] : _container)
    if (auto known = std::ranges::find(logs, log._id, &ChatLog::_id); known != logs.end()) {
      known->textTranslated = log.textTranslated;
      return eventMgr->sendMessage(REFRESH_CHAT_TRANLATE, {.id = log._id, .text = log.textTranslated});
    }
  auto& logs = _container[log.nType];
  // Keeps the channel sorted by time without sorting it again. Equal times stay in order of
  // arrival: a new 20 goes behind 10, 20, 20.
  logs.insert(std::ranges::upper_bound(logs, log.nCreateTime, {}, &ChatLog::nCreateTime), log);
}

// Gives a shared empty list for an unknown channel. The reference is lost when clearChat or forget
// runs.
const std::vector<ChatLog>& ChatMgr::all(int channel) const {
  static const std::vector<ChatLog> none;
  auto logs = _container.find(channel);
  return logs == _container.end() ? none : logs->second;
}

static std::vector<ChatLog> newest(const std::vector<ChatLog>& logs) {
  constexpr ptrdiff_t most = 20;
  // Of 25 messages the last 20 are copied, of 3 all 3. The signed size matches the type of most,
  // as std::min needs.
  return {logs.end() - std::min(most, std::ssize(logs)), logs.end()};
}

std::vector<ChatLog> ChatMgr::getChatListByType(int channel) const { return newest(all(channel)); }
std::vector<ChatLog> ChatMgr::getUsrChatByID(int player) const { return newest(getUsrChatList()[player]); }

std::map<int, std::vector<ChatLog>> ChatMgr::getUsrChatList() const {
  std::map<int, std::vector<ChatLog>> conversations;
  for (auto& log : all(CHAT_TYPE_USR)) conversations[log.chatID].push_back(log);
  return conversations;
}

std::vector<ChatLog> ChatMgr::getTempChatList() const {
  ChatLogList last;
  // back() needs no test, because a conversation exists only through its first message.
  for (auto& [player, logs] : getUsrChatList()) last.vChatLogs.push_back(logs.back());
  if (GameData->more.try_emplace("tempChatList", toJson(last)).second) GameData->save();
  return last.vChatLogs;
}

const ChatLog* ChatMgr::getPublicNewContent() const {
  auto& logs = all(_curChatType);
  return logs.empty() ? nullptr : &logs.back();
}

int ChatMgr::getUsrUnReadNum() const { return int(std::ranges::count(all(CHAT_TYPE_USR), 0, &ChatLog::bRead)); }

bool ChatMgr::sendChat(int channel, int player, const std::string& text) const {
  return networkManager->send2Socket(CSSendChatReq{.nSendType = channel, .nChatID = player, .strText = text});
}
void ChatMgr::getChat(int channel, int player, int begin, int count) const {
  networkManager->send2Socket(CSGetChatReq{.nType = channel, .nChatID = player, .nBeginID = begin, .nCnt = count});
}
void ChatMgr::getMoreChatInfo(int channel, int player, int count, std::optional<int> begin) const {
  auto& logs = all(channel);
  // An explicit begin wins, then the newest known id, and -1 if the channel is empty.
  getChat(channel, player, begin.value_or(logs.empty() ? -1 : logs.back()._id), count);
}
void ChatMgr::joinChat() const { networkManager->send2Socket(CSLogInChatRoom{.language = GlobalVar->LanguageCode}); }
void ChatMgr::leaveChat() const { networkManager->send2Socket(CSLogOffChatRoom{.language = GlobalVar->LanguageCode}); }
