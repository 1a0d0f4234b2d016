/*
 * Lists the mails of one kind, to open singly or to select and delete together. MessageList keeps
 * only ids, in _mails and _chosen, and asks emailMgr for the mail whenever a row is drawn or
 * tapped. Entering the screen and REFRESH_EMAIL_INFO both lead to mailsChanged, which drops ids
 * whose mails are gone and sets the rows anew. The derived classes choose through open, fill and
 * age where a mail leads and what its row says.
 */
#include <set>

#include "gen/protocol/chat.h"
#include "gen/protocol/mail.h"
#include "gen/Texts.h"
#include "gen/texts/mail.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/chat/Screens.h"
#include "src/app/layers/mail/Mails.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Times.h"
#include "src/framework/DoubleTap.h"

namespace {

/// The mails of a kind, to read or to select and delete.
class MessageList : public BasicLayer {
protected:
  enum Paging { whole, byPages };  // the second fetches older mails at its end, and shows those that come meanwhile
  MessageList(const char* layout, int type, const std::string& title, Paging paging) : _type(type), _paging(paging) {
    initUI(layout);
    ui<Text>("Panel_topbar/Text_title").setText(title);
    onRelease("Panel_topbar/Button_back", [this] { close(true); });
    for (auto [button, choosing] : {std::pair{"Button_newmail", true}, {"Button_confirmcheck", false}})
      onRelease(ui(ui("Panel_topbar"), button), [this, choosing = choosing] {
        chooseOrRead(choosing);
        shield(*this);  // each stands in the other's place
      });
    onRelease("Panel_bottom/Button_clean", [this] {
      // The selection is copied as the button is released, because a refresh may clear _chosen
      // while the question is still open.
      mail::confirmDeletion(_chosen, own([this, mails = std::vector(_chosen.begin(), _chosen.end())] {
                              // Compared on confirming, with the list as it is by then: if 20 of
                              // 20 are to go, the next page is asked for before the deletion is
                              // sent.
                              bool all = mails.size() == _mails.size();  // older ones take their places
                              if (all) emailMgr->getMoreEmail(_type, mail::page);
                              emailMgr->sendDelEmailList(mails);
                            }));
    });
    ui<CheckBox>("Panel_bottom/CheckBox_all").onChange = [this](bool all) {
      _chosen = all ? std::set(_mails.begin(), _mails.end()) : std::set<int>();
      // The rows take their ticks from _chosen, so they have to be drawn again after it changes.
      list().refresh();
      showChoice();
    };
    if (paging == byPages) mail::bindPages(list(), type);
    listen(REFRESH_EMAIL_INFO, [this] { mailsChanged(); });

    emailMgr->updateList(_mails, type);
    ui("Text_nomail").visible = _mails.empty();
    chooseOrRead(false);
  }

  virtual void open(const EMail&) = 0;
  virtual std::string age(const EMail& mail) { return utils::getTimeStr(mail.nCreateTime); }
  // Runs after the common part of the row is set, so an override may change that too, as
  // EmailBattleLayer does with the title.
  virtual void fill(Widget& content, const EMail& mail) {
    ui<Text>(content, "Text_des1").setText(utils::shortened(mail.title, 48));
  }

  /// Whatever is told about mails ends the selection. The bar above keeps its button.
  virtual void mailsChanged() {
    // The rows come first, so that the refresh inside choose no longer meets ids that are gone.
    updateRows();
    choose(false);
  }
  /// True when some have gone.
  bool updateRows() {
    bool someGone = std::erase_if(_mails, [](int mail) { return !emailMgr->find(mail); });
    // A list that is whole stops before updateList: it loses deleted mails while open but takes in
    // no new ones.
    bool arrived = _paging == byPages && emailMgr->updateList(_mails, _type);
    if (!_mails.empty()) ui("Text_nomail").visible = false;
    list().setRows(_mails.size(), [this](Widget& row, size_t index) { show(row, _mails[index]); });
    // Comes after setRows, since tellOfArrival compares the height of the list's content with that
    // of its window.
    if (arrived) mail::tellOfArrival(list());
    return someGone;
  }
  // Also swaps the two buttons in the top bar, which choose alone leaves as they are.
  void chooseOrRead(bool choosing) {
    ui("Panel_topbar/Button_newmail").visible = !choosing;
    ui("Panel_topbar/Button_confirmcheck").visible = choosing;
    choose(choosing);
  }
  // Empties the selection but stays in the current mode, so the check boxes remain if they are
  // shown.
  void clearChoice() {
    _chosen.clear();
    ui<CheckBox>("Panel_bottom/CheckBox_all").checked = false;
    list().refresh();
    showChoice();
  }

private:
  List& list() { return ui<List>("ScrollView_mailtype"); }
  void showChoice() { ui("Panel_bottom/Button_clean").grey = _chosen.empty(); }
  // The rows are set here and not in the constructor, where the virtual calls to age and fill
  // would not reach the derived class.
  void onEnter() override { mailsChanged(); }

  void show(Widget& row, int id) {
    auto* mail = emailMgr->find(id);
    if (!mail) return;
    auto& content = ui(row, "Panel_content");
    ui<Text>(content, "Text_title").setText(mail->sender);
    ui(content, "Image_hint").visible = !mail->bRead;
    ui<Text>(row, "Text_time").setText(age(*mail));
    fill(content, *mail);
    // Holds the id and not the mail, which may be gone by the time the row is tapped; the tap then
    // does nothing.
    onRelease(row, [this, id] {
      if (auto* tapped = emailMgr->find(id)) open(*tapped);
    });
    auto& box = ui<CheckBox>(row, "CheckBox");
    box.visible = _choosing;
    // _chosen is what counts and the box only mirrors it, so a row that is drawn again gets its
    // tick back.
    box.checked = _chosen.contains(id);
    box.onChange = [this, id](bool chosen) {
      if (chosen) _chosen.insert(id);
      else _chosen.erase(id);
      showChoice();
    };
    // Ends a slide that is still running and puts the content where the mode wants it. Otherwise a
    // row redrawn halfway would go on moving from its final place.
    content.stopActions();
    content.pos.x = content.size.x / 2 + (_choosing ? shift : 0);
  }

  // Safe to call with the mode already in force: the selection is cleared, but nothing is resized
  // or slides.
  void choose(bool choosing) {
    bool slides = std::exchange(_choosing, choosing) != choosing;
    constexpr float bar = 110;
    // The list gives up 110 of its height to the bottom bar and gets it back afterwards. Doing so
    // without a change of mode would shrink or stretch it with each call.
    if (slides) list().resize(list().size - Vec2{0, choosing ? bar : -bar});
    ui("Panel_bottom").visible = choosing;
    // Has to come before the loop below: the refresh puts the contents in their final places, from
    // which the slide is reckoned.
    clearChoice();
    if (!slides) return;
    for (auto& row : list().inner().children()) {  // they are where they belong, and come from where they were
      auto& content = ui(*row, "Panel_content");
      float way = choosing ? shift : -shift;
      // On starting a selection the content is set back by 60 and moves 60 to the right; on ending
      // it, the same happens the other way round.
      content.pos.x -= way;
      content.run(moveBy(.2f, {way, 0}));
      auto& box = ui(*row, "CheckBox");
      box.opacity = 0;
      // The box waits until the slide of .2 seconds is over, then appears at once, so the text
      // does not pass over it.
      box.run(seq({delay(.2f), fadeIn(0)}));
    }
  }

  static constexpr float shift = 60;  // makes room for the check box
  const int _type;
  const Paging _paging;
  // In the order of the rows: the index of a row is the index here.
  std::vector<int> _mails;  // as the list shows them
  std::set<int> _chosen;
  bool _choosing = false;
};

/// Letters, some with items to claim.
class LetterList : public MessageList {
protected:
  LetterList(int type, const std::string& title, Paging paging)
      : MessageList("res/ui/Layer/mail_system.xml", type, title, paging) {}
  void open(const EMail& mail) override { utils::createEmailView<EmailSystemInfoLayer>(*this, mail._id); }
  void fill(Widget& content, const EMail& mail) override {
    MessageList::fill(content, mail);
    ui(content, "Image_attach").visible = emailMgr->hasGift(mail._id);
  }
};

}  // namespace

class EmailSystemListLayer : public LetterList {
public:
  EmailSystemListLayer() : LetterList(EMAIL_TYPE_SYSTEM, texts::mail::system(), byPages) {}
};
OPENS(EmailSystemListLayer);

class EmailEventListLayer : public LetterList {
public:
  EmailEventListLayer() : LetterList(EMAIL_TYPE_EVENT, texts::mail::events(), whole) {}
};
OPENS(EmailEventListLayer);

// Letters from the game's makers, some of which announce a version.
class EmailStudioLayer : public LetterList {
public:
  EmailStudioLayer() : LetterList(EMAIL_TYPE_STUDIO, texts::mail::gameTeam(), byPages) {}

private:
  // A letter that names a version opens as an update; one without, or one that does not parse,
  // opens like any other letter.
  void open(const EMail& mail) override {
    auto letter = fromJson<EmailServerVersionUpdateLog>(mail.text);
    if (letter && !letter->strVersion.empty()) utils::createEmailView<EmailUpdateInfoLayer>(*this, mail._id);
    else LetterList::open(mail);
  }
};
OPENS(EmailStudioLayer);

// Mails about alliances, which are either notices or invitations.
class EmailUnionListLayer : public MessageList {
public:
  EmailUnionListLayer()
      : MessageList("res/ui/Layer/mail_alliance.xml", EMAIL_TYPE_UNION, texts::mail::alliance(), whole) {}

private:
  // Only a notice with EMAIL_SUB_TYPE_ATENTIONS opens as a letter. Whatever else comes here, text
  // that does not parse included, is taken for an invitation.
  void open(const EMail& mail) override {
    auto notice = fromJson<EmailNotice>(mail.text);
    if (notice && notice->subType == EMAIL_SUB_TYPE_ATENTIONS)
      utils::createEmailView<EmailSystemInfoLayer>(*this, mail._id);
    else utils::createEmailView<EmailInviteLayer>(*this, mail._id);
  }
};
OPENS(EmailUnionListLayer);

/// A row for each conversation, with its last words.
class EmailUsrListLayer : public MessageList {
public:
  EmailUsrListLayer()
      : MessageList("res/ui/Layer/mail_message.xml", EMAIL_TYPE_USR, texts::mail::messages(), byPages) {}

private:
  std::string age(const EMail& mail) override { return utils::computeOffsetStrTime(mail.nCreateTime); }
  void fill(Widget& content, const EMail& mail) override {
    bool toAll = mail.title.find("To All") != mail.title.npos;  // an officer has written it to everybody
    // The mark at the end is cut off and put in front instead: "Hello\n (To All)" is shown as "(To
    // All)Hello". Without the mark find gives npos and the title stays whole. The limit drops from
    // 48 to 36 when the prefix needs room.
    auto words = utils::shortened(mail.title.substr(0, mail.title.find("\n (To All)")), toAll ? 36 : 48);
    ui<Text>(content, "Text_des1").setText((toAll ? "(To All)" : "") + words);
    utils::loadPlayerIcon(ui<Image>(content, "Panel_headimg/Image_headicon"), mail.nIconID);
  }
  void open(const EMail& mail) override {
    auto conversation = fromJson<ChatID>(mail.text).value_or(ChatID());
    // Copied first, because mail refers to what emailMgr handed out and is not touched again after
    // checkEmail.
    std::string with = mail.sender;
    emailMgr->checkEmail({mail._id});
    utils::createView1<ChatUserLayer>(conversation.chatid, with);
  }
};
OPENS(EmailUsrListLayer);

/// Battles, and scouts of either side.
class EmailBattleLayer : public MessageList {
public:
  EmailBattleLayer()
      : MessageList("res/ui/Layer/mail_battlereport.xml", EMAIL_TYPE_FIGHT, texts::mail::reports(), byPages) {
    utils::fadeInLate(ui("ScrollView_mailtype"));
  }

private:
  std::string age(const EMail& mail) override { return utils::computeOffsetStrTime(mail.nCreateTime); }
  // Sets colour, size and position of the title on each call, for battles and scouts alike, so
  // that a row drawn before for another mail keeps nothing of it.
  void fill(Widget& content, const EMail& mail) override {
    utils::loadPlayerIcon(ui<Image>(content, "Panel_headimg/Image_headicon"), mail.nIconID);
    auto &title = ui<Text>(content, "Text_title"), &line = ui<Text>(content, "Text_des1");
    auto& kind = ui<Image>(content, "Panel_headimg/Image_kind");
    title.setColor(themeText("strong").color);
    auto scout = scoutOf(mail);
    // Only a scout of the other side stands alone: its title says everything and the second line
    // stays empty.
    bool own = scout && scout->subType == EMAIL_SUB_TYPE_DETECT, alone = scout && !own;
    title.resize({title.size.x, alone ? 56.f : 36.f});  // without a line below, it has room for two
    title.pos.y = alone ? 52 : 72;
    if (scout) {
      kind.setFrame(own ? "menu_others.png" : "menu_kills.png");
      title.setText(own ? scout->playerName : scout->playerName + texts::PalyerScoutUBaseTips());
      line.setText(own ? texts::EmailBattleResTips() : "");
      return;
    }
    // Reached only if the mail is no scouting report; text that does not parse is shown as a
    // default battle.
    auto battle = fromJson<CFightResultInfo>(mail.text).value_or(CFightResultInfo());
    kind.setFrame(battle.isDefense ? "techicon_defense4.png" : "menu_battles.png");
    int outcome = battle.isDefense ? 1 : 3;  // "emailBattleTile1" to 4: held, raided, won, lost
    // A lost raid on the player gives 1 + 1 = 2, a won attack 3.
    title.setText(getText("emailBattleTile" + std::to_string(battle.isWin ? outcome : outcome + 1)));
    if (!battle.isWin) title.setColor(themeText("lack").color);
    line.setText(texts::KillAndLoseTips(utils::toDiamondChar(battle.mineInfo.killNum),
                                        utils::toDiamondChar(battle.mineInfo.lossNum)));
  }
  void open(const EMail& mail) override {
    if (scoutOf(mail)) utils::createEmailView<EmailScoutLayer>(*this, mail._id);
    else utils::createEmailView<EmailBattleInfoLayer>(*this, mail._id);
    // Opening a report ends the selection here, because this class's mailsChanged does not.
    chooseOrRead(false);
  }
  // Unlike in the other lists, news about mails leaves a selection alone as long as none has gone.
  // If some have, _chosen may hold their ids, so the ticks are cleared while the mode stays.
  void mailsChanged() override {
    if (updateRows()) clearChoice();
  }
  // Parsing alone does not settle it, so the subType has to be one of the two for scouting. fill
  // and open both ask here, which keeps a row and the screen it opens in agreement.
  static std::optional<EmailDetectPara> scoutOf(const EMail& mail) {
    auto report = fromJson<EmailDetectPara>(mail.text);
    bool scouted = report && (report->subType == EMAIL_SUB_TYPE_DETECT || report->subType == EMAIL_SUB_TYPE_BEDETECT);
    return scouted ? report : std::nullopt;
  }
};
OPENS(EmailBattleLayer);
