#pragma once
#include <map>

#include "engine/core/Core.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/mail.h"
#include "gen/ProtocolConst.h"
#include "src/app/Services.h"

/// The player's mails, as far as the server has sent them. What they say is a record as JSON:
/// fromJson<EmailAttachments>(mail.text). Reading and deleting only asks: the flags change when the server says so.
class EmailMgr : public Owner {
public:
  EmailMgr();
  std::map<int, EMail> _container;  // by id; a smaller one is older

  const EMail* find(int mail) const;  // null when it is gone
  bool hasGift(int mail) const;       // that has not been claimed
  static constexpr int letters[] = {EMAIL_TYPE_UNION, EMAIL_TYPE_EVENT, EMAIL_TYPE_STUDIO, EMAIL_TYPE_SYSTEM};
  bool holdsGift(int category) const;                         // of letters
  std::vector<EMail> getEmailListByType(int category) const;  // newest first
  /// Brings up to date what a list shows: mails that are gone leave it, others come at its end. True when some of these
  /// have just arrived.
  bool updateList(std::vector<int>& shown, int category) const;
  int getEmailUnReadNum(int category) const;
  int getTotalUnreadNum() const;

  void sendCheckEmail(int category) const;  // has read all of it
  void checkEmail(const std::vector<int>& mails) const;
  void sendSingleEmail(int mail) const { checkEmail({mail}); }
  void delEmail(int mail) const { sendDelEmailList({mail}); }
  void sendDelAllEmail(int category) const;  // that are here, but for the locked ones
  void sendDelEmailList(const std::vector<int>& mails) const;
  void getMoreEmail(int category, int count) const;  // older ones
  void forget() { _container.clear(); }              // a login has begun

private:
  void add(EMail);
  void change(const ItemChangeItem&);
};
