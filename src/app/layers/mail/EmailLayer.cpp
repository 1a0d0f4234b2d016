/*
 * Lists the kinds of mail, each opening its own screen, with the number of unread mails beside it.
 * The constructor registers them through kind, which notes the panel of each type in _kinds;
 * refreshEMailNum then goes through that map. It must therefore run after the registrations, and
 * runs again through refreshCallback.
 */
#include "gen/ProtocolConst.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Navigation.h"

/// The mail box: each kind with how many are unread.
class EmailLayer : public BasicLayer {
public:
  EmailLayer() {
    initUI("res/ui/Layer/mail_main.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    kind<EmailUsrListLayer>("Panel_Message", EMAIL_TYPE_USR);
    kind<EmailUnionListLayer>("Panel_Alliance", EMAIL_TYPE_UNION);
    kind<EmailBattleLayer>("Panel_BattleReport", EMAIL_TYPE_FIGHT);
    kind<EmailEventListLayer>("Panel_Event", EMAIL_TYPE_EVENT);
    kind<EmailStudioLayer>("Panel_Studio", EMAIL_TYPE_STUDIO);
    kind<EmailSystemListLayer>("Panel_System", EMAIL_TYPE_SYSTEM);
    // Two types share this screen, so the type is passed on to tell it which one to show.
    kind<EmailResMonsterLayer>("Panel_Resrep", EMAIL_TYPE_ResReport, int(EMAIL_TYPE_ResReport));
    kind<EmailResMonsterLayer>("Panel_Monrep", EMAIL_TYPE_MonsterReport, int(EMAIL_TYPE_MonsterReport));
    kind<EmailAlienInfoLayer>("Panel_Aliensiegerep", EMAIL_TYPE_AlienInvade);
    refreshCallback = [this] { refreshEMailNum(); };  // back from one of them
    refreshEMailNum();
    utils::fadeInLate(ui("ScrollView_mailtype"));
  }

private:
  // The arguments are captured by value and passed to the screen on each release, long after this
  // call has returned.
  template <class Screen, class... A>
  void kind(const char* panel, int type, A... arguments) {
    _kinds[type] = panel;
    onRelease(ui(ui("ScrollView_mailtype"), panel), [=, this] { utils::createEmailView<Screen>(*this, arguments...); });
  }
  void refreshEMailNum() {
    for (auto& [type, panel] : _kinds) {
      int unread = emailMgr->getEmailUnReadNum(type);
      auto& row = ui(ui("ScrollView_mailtype"), panel);
      ui(row, "Image_num").visible = unread;
      ui<Text>(row, "Text_newnum").setText(unread ? std::to_string(unread) : "");
    }
    // Each type in letters must have been registered by kind: operator[] would otherwise insert a
    // null panel name and look that up.
    for (int type : EmailMgr::letters)
      ui(ui(ui("ScrollView_mailtype"), _kinds[type]), "Image_attach").visible = emailMgr->holdsGift(type);
  }
  std::map<int, const char*> _kinds;
};
OPENS(EmailLayer);
