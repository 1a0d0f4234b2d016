/*
 * Keeps the player's mails in a map by id and answers the screens' questions from it. Server
 * events fill and change the map, and REFRESH_EMAIL_INFO then tells listeners to read it again.
 * The sending methods are const: they post a request and leave the map alone, so a mail stays
 * unread or present until a player info change arrives and runs through change().
 */
#include "src/app/data/EmailMgr.h"

#include <climits>

#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/net/NetworkManager.h"

static void tell() { eventMgr->sendMessage(REFRESH_EMAIL_INFO); }

/// A report comes as a record of its own, and is kept like those that the server has stored.
template <class Report>
static EMail mailOf(const Report& r) {
  // A report carries its text as a structure. It becomes JSON here so that hasGift() and rewrite()
  // can parse it like any other mail.
  return {._id = r._id,
          .nType = r.nType,
          .nCreateTime = r.nCreateTime,
          .sender = r.sender,
          .title = r.title,
          .text = toJson(r.text),
          .bLock = r.bLock,
          .bRead = r.bRead,
          .nIconID = r.nIconID};
}

EmailMgr::EmailMgr() {
  auto on = [this](auto event, auto handle) { eventMgr->addEventListener(event, this, handle, "emailMgr"); };
  on(onSCGetEmailListResp, [this](const SCGetEmailListResp& r) {
    // Merges by id: a mail already held is overwritten and none is dropped, so older mails can
    // join the newer ones.
    for (auto& mail : r.stList.vEmail) _container[mail._id] = mail;
    tell();
  });
  on(onSCFightResultEMail, [this](const SCFightResultEMail& r) { add(mailOf(r)); });
  on(onSCDetectEMail, [this](const SCDetectEMail& r) { add(mailOf(r)); });
  // These three answers change no mail here; they just have the screens look again.
  on(onSCDelEmailResp, tell);
  on(onSCLockEmailResp, tell);
  on(onSCCheckEmailResp, tell);
  on(onSCPlayerInfoChange, [this](const SCPlayerInfoChange& push) {
    for (auto& item : push.vItems) change(item);
    for (auto& [id, type, title] : push.vStrs) {
      if (auto mail = _container.find(id);
          type == CHANGE_STRMAX && mail != _container.end()) {  // somebody has written in that conversation
        // The new time moves the conversation to the front of getEmailListByType(), and the
        // cleared flag counts it as unread again.
        mail->second.title = title;
        mail->second.bRead = 0;
        mail->second.nCreateTime = int32_t(serverNow());
      }
      tell();
    }
  });
}

void EmailMgr::add(EMail mail) {
  _container[mail._id] = std::move(mail);
  tell();
}

/// Changes one field of what the mail says.
template <class Record>
static void rewrite(EMail& mail, int32_t Record::*field, int to) {
  // Text that can't be parsed gives way to a default record, in which just this field is then set.
  auto record = fromJson<Record>(mail.text).value_or(Record());
  record.*field = to;
  mail.text = toJson(record);
}

void EmailMgr::change(const ItemChangeItem& change) {
  // These two kinds name the mail in nID and carry the new value in nChangeTo. The other mail
  // changes carry the mail's id in nChangeTo: a lock with nChangeTo 7 locks mail 7.
  bool answered = change.nType == INVITATION_JOIN_OPT_STATE_CHANGE,
       claimed = change.nType == Email_Attachments_OPEN_STATE_CHANGE;
  if (!isEmailChange(change.nType) && !answered && !claimed) return;
  auto found = _container.find(answered || claimed ? change.nID : change.nChangeTo);
  if (found == _container.end()) return tell();
  auto& mail = found->second;
  switch (change.nType) {
    case EMAIL_CHANGE_LOCK: mail.bLock = 1; break;
    case EMAIL_CHANGE_UNLOCK: mail.bLock = 0; break;
    case EMAIL_CHANGE_READED: mail.bRead = 1; break;
    // From here on the reference `mail` dangles, so nothing after the switch may use it.
    case EMAIL_CHANGE_Del: _container.erase(found); break;
    case INVITATION_JOIN_OPT_STATE_CHANGE: rewrite(mail, &InvitationJoinNotice::nOpt, change.nChangeTo); break;
    case Email_Attachments_OPEN_STATE_CHANGE:
      rewrite(mail, &EmailServerVersionUpdateLog::isCanGet, change.nChangeTo);
      break;
  }
  tell();
}

// The pointer leads into the map and holds until that mail is erased or forget() is called.
const EMail* EmailMgr::find(int mail) const {
  auto found = _container.find(mail);
  return found == _container.end() ? nullptr : &found->second;
}

bool EmailMgr::hasGift(int mail) const {
  auto* letter = find(mail);
  auto content = letter ? fromJson<EmailAttachments>(letter->text) : std::nullopt;
  return content && content->isCanGet == 1;
}

bool EmailMgr::holdsGift(int category) const {
  return std::ranges::any_of(_container,
                             [&](auto& entry) { return entry.second.nType == category && hasGift(entry.first); });
}

std::vector<EMail> EmailMgr::getEmailListByType(int category) const {
  std::vector<EMail> mails;
  for (auto& [id, mail] : _container)
    if (mail.nType == category) mails.push_back(mail);
  // Mails of the same second keep the map's order, smaller id first.
  std::ranges::stable_sort(mails, std::greater(), &EMail::nCreateTime);
  return mails;
}

bool EmailMgr::updateList(std::vector<int>& shown, int category) const {
  // Taken before the removal below, so that a deleted newest mail still marks what was known. An
  // empty list gives INT_MAX: its first filling stays newest first and doesn't count as arrived.
  int newest = shown.empty() ? INT_MAX : std::ranges::max(shown);
  std::erase_if(shown, [this](int mail) { return !find(mail); });
  auto known = ptrdiff_t(shown.size());
  for (auto& mail : getEmailListByType(category))
    if (std::ranges::find(shown, mail._id) == shown.end()) shown.push_back(mail._id);
  auto arrived = shown.begin() + known;
  // With 5, 4 shown and 3 to 7 held, 7, 6, 3 are appended. The run before the first id below 5 is
  // 7, 6; reversed, the list reads 5, 4, 6, 7, 3 and the result is true.
  auto older = std::find_if(arrived, shown.end(), [=](int mail) { return mail < newest; });
  std::reverse(arrived, older);  // as they came
  return arrived != older;
}

int EmailMgr::getEmailUnReadNum(int category) const {
  return int(std::ranges::count_if(_container,
                                   [=](auto& entry) { return entry.second.nType == category && !entry.second.bRead; }));
}

int EmailMgr::getTotalUnreadNum() const {
  return int(std::ranges::count_if(_container, [](auto& entry) { return !entry.second.bRead; }));
}

void EmailMgr::sendCheckEmail(int category) const {
  std::vector<int> unread;
  for (auto& mail : getEmailListByType(category))
    if (!mail.bRead) unread.push_back(mail._id);
  if (!unread.empty()) checkEmail(unread);
}

void EmailMgr::checkEmail(const std::vector<int>& mails) const {
  CSCheckEmailReq request;
  for (int mail : mails) request.vEmails.push_back({mail});
  networkManager->send2Socket(request);
}

void EmailMgr::sendDelAllEmail(int category) const {
  std::vector<int> mails;
  for (auto& mail : getEmailListByType(category))
    if (!mail.bLock) mails.push_back(mail._id);
  // With nothing unlocked here an empty request goes out, and the call below then sends none.
  if (mails.empty()) networkManager->send2Socket(CSDelEmailReq());
  sendDelEmailList(mails);
}

void EmailMgr::sendDelEmailList(const std::vector<int>& mails) const {
  CSDelEmailReq request;
  for (int mail : mails) {
    request.vEmails.push_back({mail});
    // Sends a full batch and goes on with an empty request. A count that is an exact multiple of
    // EMAIL_DEL_LEN therefore leaves nothing for the last line.
    if (request.vEmails.size() == EMAIL_DEL_LEN) networkManager->send2Socket(std::exchange(request, {}));
  }
  if (!request.vEmails.empty()) networkManager->send2Socket(request);
}

void EmailMgr::getMoreEmail(int category, int count) const {
  // The map runs by rising id, so the first match is the oldest mail of the category. Without one
  // there is no starting point, and nothing is asked.
  auto oldest = std::ranges::find_if(_container, [=](auto& entry) { return entry.second.nType == category; });
  if (oldest != _container.end())
    networkManager->send2Socket(CSGetMoreEmailReq{.nCnt = count, .nType = category, .nBeginEmailID = oldest->first});
}
