#include "src/app/data/ChatMgr.h"

#include "src/app/data/EventMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/net/NetworkManager.h"

ChatMgr::ChatMgr() {
  networkManager->addEventListener(onSCGetChatLogsResp, this, [this](const SCGetChatLogsResp& r) {
    for (auto& log : r.vChatLogs) add(log);
    eventMgr->sendMessage(REFRESH_CHAT_INFO);
  });
}

/// One that is there already comes again with its translation.
void ChatMgr::add(const ChatLog& log) {
  for (auto& [channel, logs] : _container)
    if (auto known = std::ranges::find(logs, log._id, &ChatLog::_id); known != logs.end()) {
      known->textTranslated = log.textTranslated;
      return eventMgr->sendMessage(REFRESH_CHAT_TRANLATE, {.id = log._id, .text = log.textTranslated});
    }
  auto& logs = _container[log.nType];
  logs.insert(std::ranges::upper_bound(logs, log.nCreateTime, {}, &ChatLog::nCreateTime), log);
}

template <class Wanted> static std::vector<ChatLog> newest(const std::map<int, std::vector<ChatLog>>& all, int channel, Wanted wanted) {
  constexpr size_t most = 20;
  std::vector<ChatLog> found;
  auto logs = all.find(channel);
  if (logs == all.end()) return found;
  for (auto log = logs->second.rbegin(); log != logs->second.rend() && found.size() < most; ++log)
    if (wanted(*log)) found.push_back(*log);
  std::ranges::reverse(found);
  return found;
}

std::vector<ChatLog> ChatMgr::getChatListByType(int channel) const {
  return newest(_container, channel, [](auto&) { return true; });
}

std::vector<ChatLog> ChatMgr::getUsrChatByID(int player) const {
  return newest(_container, CHAT_TYPE_USR, [=](auto& log) { return log.chatID == player; });
}

const ChatLog* ChatMgr::getPublicNewContent() const {
  auto logs = _container.find(_curChatType);
  return logs == _container.end() || logs->second.empty() ? nullptr : &logs->second.back();
}

int ChatMgr::getUsrUnReadNum() const {
  auto logs = _container.find(CHAT_TYPE_USR);
  return logs == _container.end() ? 0 : int(std::ranges::count(logs->second, 0, &ChatLog::bRead));
}

void ChatMgr::sendChat(int channel, int player, const std::string& text) const {
  networkManager->send2Socket(CSSendChatReq{.nSendType = channel, .nChatID = player, .strText = text});
}
void ChatMgr::joinChat() const { networkManager->send2Socket(CSLogInChatRoom{.language = GlobalVar->LanguageCode}); }
void ChatMgr::leaveChat() const { networkManager->send2Socket(CSLogOffChatRoom{.language = GlobalVar->LanguageCode}); }
