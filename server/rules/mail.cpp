/*
 * Keeps each player's mailbox and tells his client of every change to it. Mails of all kinds come
 * in through sendMail, which stamps them, makes room and appends, so the box runs from oldest to
 * newest and searches rely on that. Letters, gifts and talks carry their details as JSON in the
 * mail's text, and a gift is marked as taken by rewriting that text. The rules send the welcome
 * letter, list the box on entering, drop old mail daily and answer the client's requests.
 */
#include "server/Mail.h"

#include "common/Names.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/mail.h"
#include "gen/tables/mail_data_rights_display.h"
#include "gen/texts/fleetCommand.h"
#include "server/Parameters.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace server {

namespace {
// Mails sit in a vector, so a pointer or iterator to one is void after a mail is added or removed.
struct Box {
  static constexpr auto name = "mail";
  std::vector<EMail> mails;  // the oldest comes first
  void fields(Fields& f) { f("mails", mails); }
};
}  // namespace

/// The newest of a kind, and only those older than one.
static void tellList(const Player& player, int kind, size_t count, int before) {
  // Walks from the newest back and stops at count. The limit is exclusive: with before = 40, mail
  // 39 may be listed but 40 is not, so a client that passes the oldest id it has gets the next
  // page without a repeat.
  std::vector<EMail> list;
  auto& mails = player.own<Box>().mails;
  for (auto mail = mails.rbegin(); mail != mails.rend() && list.size() < count; ++mail)
    if (mail->nType == kind && mail->_id < before) list.push_back(*mail);
  player.sayList(list, [](auto part) { return SCGetEmailListResp{.stList = {.vEmail = part}}; });
}

/// The beginning of a text, up to a character's end.
static std::string shortened(const std::string& text, size_t bytes) {
  while (bytes < text.size() && (text[bytes] & 0xC0) == 0x80) bytes--;
  // The loop has stepped back over UTF-8 continuation bytes, so the cut falls before a character's
  // first byte: in a three-byte character that starts at 3, a limit of 4 or 5 becomes 3.
  return text.substr(0, bytes);
}

/// What was written to all members of an alliance says so at its end, however long it is.
static std::string titleOf(const std::string& text) {
  constexpr size_t room = EMAIL_TITLE_LEN - 1;
  static const std::string toAll = "\n (To All)";
  if (!text.ends_with(toAll)) return shortened(text, room);
  // The ending is taken off, the rest is cut to leave space for it, and it is put back, so the
  // whole still fits into room.
  return shortened(text.substr(0, text.size() - toAll.size()), room - toAll.size()) + toAll;
}

void sendLetter(Player& player, int kind, const std::string& title, EmailAttachments letter) {
  letter.subType = EMAIL_SUB_TYPE_ATENTIONS;
  sendMail(player, {.nType = kind, .title = title, .text = toJson(letter)});
}

/// His client may still show one that has been gone for long: it hears so again.
static void remove(Player& player, int id) {
  std::erase_if(player.own<Box>().mails, [id](auto& mail) { return mail._id == id; });
  // Sent even if nothing was erased, which is what clears a stale mail from the client.
  player.note(EMAIL_CHANGE_Del, 0, id);
}

void removeMails(Player& player, const std::function<bool(const EMail&)>& which) {
  // Goes through a copy, as remove() erases from the box during the loop.
  for (auto& mail : std::vector(std::as_const(player).own<Box>().mails))
    if (which(mail)) remove(player, mail._id);
}

// The pointer leads into the box and holds only until a mail is added or removed; null if there is
// no such id.
EMail* findMail(Player& player, int id) {
  auto& mails = player.own<Box>().mails;
  auto mail = std::ranges::find(mails, id, &EMail::_id);
  return mail == mails.end() ? nullptr : &*mail;
}

bool hasInvitation(const Player& player, int alliance) {
  return std::ranges::any_of(player.own<Box>().mails, [&](auto& mail) {
    // Only alliance mail is parsed. An invitation with nOpt set no longer counts, nor does a text
    // that cannot be read as one.
    auto notice = mail.nType == EMAIL_TYPE_UNION ? fromJson<InvitationJoinNotice>(mail.text) : std::nullopt;
    return notice && notice->gangID == alliance && !notice->nOpt;
  });
}

/// What happened, as it is told without end, and by which others could fill a box: none of it takes a letter's place.
static bool isReport(const EMail& mail) {
  // Leans on the order of the mail types: everything from EMAIL_TYPE_AlienInvade upwards is a
  // report, so a new type's number decides how it is treated.
  return mail.nType == EMAIL_TYPE_FIGHT || mail.nType >= EMAIL_TYPE_AlienInvade;
}

static bool hasGift(const EMail& mail) {
  // Reports are not even parsed, so they never count as holding a gift and can always make room.
  auto letter = isReport(mail) ? std::nullopt : fromJson<EmailServerVersionUpdateLog>(mail.text);
  return letter && letter->isCanGet == 1;
}

/// None when there is none, or no more.
static std::optional<Gains> takeGift(EMail& mail) {
  auto letter = fromJson<EmailServerVersionUpdateLog>(mail.text);
  if (!letter || letter->isCanGet != 1) return std::nullopt;
  // Written back into the mail, so a second call returns none. Whoever calls this has to give the
  // gains, as the mail will not yield them again.
  letter->isCanGet = 0;
  mail.text = toJson(*letter);
  Gains gains;
  for (auto& reward : letter->rewords.vRewards) gains.push_back({reward.nExlID, reward.nCnt});
  return gains;
}

/// The oldest one of its sort goes. What still holds a gift waits until that is taken, or given when it is too old.
static void makeRoomFor(Player& player, const EMail& mail) {
  auto& mails = std::as_const(player).own<Box>().mails;
  // All reports share one limit, while letters have one for each type: a flood of fight reports
  // pushes out reports, never a letter.
  auto isSame = [&](auto& other) { return isReport(mail) ? isReport(other) : other.nType == mail.nType; };
  if (std::ranges::count_if(mails, isSame) < parameter(MailsKept)) return;
  auto oldest = std::ranges::find_if(mails, [&](auto& other) { return isSame(other) && !hasGift(other); });
  // One goes for the one that comes. If all of the sort hold gifts, none goes and the box grows
  // past the limit.
  if (oldest != mails.end()) remove(player, oldest->_id);
}

/// Letters alone count: what surrounds them makes no other sender.
bool isOurs(const std::string& name) {
  auto letters = [](const std::string& text) {
    auto looks = utils::looksOf(text);
    std::erase_if(looks, [](unsigned char c) { return !std::isalpha(c); });
    return looks;
  };
  // The name is reduced once, each sender as it is compared. A name that differs from a sender
  // only by a blank or a dash still matches.
  auto isIt = [&, plain = letters(name)](const std::string& sender) { return letters(sender) == plain; };
  return isIt(texts::fleetCommand::name()) ||
         std::ranges::any_of(tables::mail_data_rights_display, [&](auto& row) { return isIt(row.sender_title); });
}

void sendMail(Player& player, EMail mail) {
  if (mail.sender.empty()) mail.sender = texts::fleetCommand::name(), mail.nIconID = headOfFleetCommand;
  mail._id = player.world.newId();
  mail.nCreateTime = int32_t(player.now());
  // Before the new mail is appended, so that it is neither counted nor chosen to go.
  makeRoomFor(player, mail);
  // The client gets its copy first, since the next line moves the mail away.
  player.say(SCGetEmailListResp{.stList = {.vEmail = {mail}}});
  player.own<Box>().mails.push_back(std::move(mail));
}

std::string hourOf(const World& world, int64_t time) {
  int64_t shown = world.onClock(time);
  // Whole days fall away: a clock at 25 hours and 5 minutes shows 01:05.
  return texts::fill("%02d:%02d", {shown / hour % 24, shown / minute % 60});
}

/// Where it lies in the box.
static int categoryOf(SystemLetter letter) {
  // Goes by the order of SystemLetter: everything up to JoinedAlliance is alliance mail.
  if (letter <= SystemLetter::JoinedAlliance) return EMAIL_TYPE_UNION;
  return letter == SystemLetter::SiegeBegun ? EMAIL_TYPE_EVENT : EMAIL_TYPE_SYSTEM;
}

EMail letterOf(SystemLetter letter, std::initializer_list<texts::Value> values, const Gains& gift) {
  auto row =
      std::ranges::find(tables::mail_data_rights_display, int(letter), &tables::mail_data_rights_displayRow::mail_type);
  // A letter without a row gives an empty mail; sendLetter knows it by the empty title and sends
  // nothing.
  if (row == tables::mail_data_rights_display.end()) return {};
  StoryLetter content{.subType = EMAIL_SUB_TYPE_ATENTIONS,
                      .content = texts::fill(row->mail_content, values),
                      .story = letter >= SystemLetter::NebulaWon};
  // What the table's row drops and what the caller adds end up in one gift. Only if there is
  // something in it does isCanGet become 1.
  for (auto& gains : {rewardList(row->dropid), gift})
    for (auto& gain : gains) content.rewords.vRewards.push_back({gain.nItemID, gain.nCnt});
  content.isCanGet = !content.rewords.vRewards.empty();
  return {.nType = categoryOf(letter),
          .sender = row->sender_title,
          .title = row->mail_title,
          .text = toJson(content),
          .nIconID = headOfFleetCommand};
}

void sendLetter(Player& player, SystemLetter letter, std::initializer_list<texts::Value> values, const Gains& gift) {
  if (auto mail = letterOf(letter, values, gift); !mail.title.empty()) sendMail(player, mail);
}

int64_t lastStory(const Player& player) {
  int64_t last = 0;
  for (auto& mail : player.own<Box>().mails)
    if (auto letter = mail.nType == EMAIL_TYPE_SYSTEM ? fromJson<StoryLetter>(mail.text) : std::nullopt)
      if (letter->story) last = mail.nCreateTime;
  return last;
}

void mailWords(Player& to, const ChatLog& log) {
  auto& mails = to.own<Box>().mails;
  auto title = titleOf(log.text);
  // This text is the key of a talk: one mail for each pid, found again by comparing the same JSON.
  auto about = toJson(ChatID{.chatid = log.pid});
  auto isTalk = [](auto& m) { return m.nType == EMAIL_TYPE_USR; };
  auto mail = std::ranges::find_if(mails, [&](auto& m) { return isTalk(m) && m.text == about; });
  // Counts this talk and all that come after it in the box. If EMAIL_LIST_LEN were 10, a talk with
  // ten behind it would make 11 and lie outside the list sent on entering. Not found counts as 0.
  if (std::count_if(mail, mails.end(), isTalk) > EMAIL_LIST_LEN) {  // his client may not hold it: it comes anew
    remove(to, mail->_id);
    // The iterator is void after remove(); end() leads into the branch that sends a new mail.
    mail = mails.end();
  }
  if (mail == mails.end())
    return sendMail(
        to, {.nType = EMAIL_TYPE_USR, .sender = log.sender, .title = title, .text = about, .nIconID = log.nIconID});
  mail->title = title;
  mail->bRead = 0;
  mail->nCreateTime = int32_t(to.now());
  // With the same sender and picture a new title is enough; otherwise the whole mail goes out
  // again under its old id.
  if (mail->sender == log.sender && mail->nIconID == log.nIconID)
    return to.say(SCPlayerInfoChange{.vStrs = {{mail->_id, CHANGE_STRMAX, title}}});
  mail->sender = log.sender, mail->nIconID = log.nIconID;
  to.say(SCGetEmailListResp{.stList = {.vEmail = {*mail}}});
}

static const Rules rules{
    begins("mail",
           [](Player& player) {
             EmailAttachments letter{.content = texts::fleetCommand::welcomeLetter(), .isCanGet = 1};
             for (auto& [item, count] : parameterList(WelcomeGift)) letter.rewords.vRewards.push_back({item, count});
             sendLetter(player, EMAIL_TYPE_SYSTEM, texts::fleetCommand::welcomeTitle(), letter);
           }),
    enters([](Player& player) {
      // Each kind gets its own list, so many reports cannot crowd letters out of what the client
      // first sees. The kinds have to be numbered without a gap.
      for (int kind = EMAIL_TYPE_SYSTEM; kind <= EMAIL_TYPE_ResReport; kind++)
        tellList(player, kind, EMAIL_LIST_LEN, INT32_MAX);
    }),
    days([](Player& player) {
      // A copy, as remove() changes the box. The gift is taken from the copy too, which does no
      // harm since the mail itself goes right after.
      for (auto& mail : std::vector(player.own<Box>().mails)) {
        if (mail.nCreateTime + parameter(MailSeconds) >= player.now()) continue;
        // An untaken gift is not lost with its letter: the player gets it now.
        if (hasGift(mail)) give(player, *takeGift(mail));
        remove(player, mail._id);
      }
    }),
    answers([](Player& player, const CSGetMoreEmailReq& request) {
      if (request.nCnt < 1 || request.nCnt > EMAIL_LIST_LEN) return InputOutOfRange;
      tellList(player, request.nType, size_t(request.nCnt), request.nBeginEmailID);
      player.say(SCGetMoreEmailResp{.nOK = 1});
      return Fine;
    }),
    answers([](Player& player, const CSCheckEmailReq& request) {
      if (int(request.vEmails.size()) > parameter(MailsKept)) return InputOutOfRange;
      for (auto& [id] : request.vEmails) {
        auto* mail = findMail(player, id);
        // The client shows a mail that the box no longer has, so it is told once more that it is
        // gone.
        if (!mail) remove(player, id);
        else if (!std::exchange(mail->bRead, 1)) player.note(EMAIL_CHANGE_READED, 0, id);
      }
      player.say(SCCheckEmailResp{.nOK = 1});
      return Fine;
    }),
    answers([](Player& player, const CSDelEmailReq& request) {  // one that is gone already is no fault
      if (request.vEmails.size() > EMAIL_DEL_LEN) return InputOutOfRange;
      for (auto& mail : request.vEmails) remove(player, mail._id);
      player.say(SCDelEmailResp{.nOK = 1});
      return Fine;
    }),
    answers([](Player& player, const CSGetEMailAttachmentsRewardReq& request) {
      auto* mail = findMail(player, request.id);
      if (!mail) return NotFound;
      // Marked as taken before anything is given, so asking twice gives once and then DoneAlready.
      auto gift = takeGift(*mail);
      if (!gift) return DoneAlready;
      player.note(Email_Attachments_OPEN_STATE_CHANGE, mail->_id, 0);
      player.say(SCGetEMailAttachmentsRewardResp{.nOk = 1});
      give(player, *gift, REWARD_TYPE_ITEM);
      return Fine;
    }),
};

}  // namespace server
