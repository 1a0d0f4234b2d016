/*
 * Shows a single letter with its text and the items attached to it. MailText does the common work:
 * its constructor fills in title, text and rewards, and show sets what depends on the items still
 * being there to claim. show runs on entering and again on REFRESH_EMAIL_INFO, so it stacks the
 * parts after the derived constructors have hidden or resized theirs. The two derived screens
 * differ in layout and in when items are shown or can be claimed.
 */
#include "gen/protocol/mail.h"
#include "gen/protocol/player.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/data/Version.h"
#include "src/app/Events.h"
#include "src/app/layers/mail/Mails.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Times.h"

namespace {

/// Mails write a line break as a backslash and an n.
std::string lines(std::string text) {
  // After a replacement the search goes on behind the new line break: the four characters a,
  // backslash, n, b become three, and at moves on to b.
  for (size_t at = 0; (at = text.find("\\n", at)) != text.npos; at++) text.replace(at, 2, "\n");
  return text;
}

/// One letter, with the items that came with it.
class MailText : public BasicLayer {
protected:
  using Letter = EmailServerVersionUpdateLog;  // a plain one lacks the version and what is new in it
  // When the mail is gone this returns early with the texts of the layout. Derived constructors
  // still run, and letter gives them an empty one.
  MailText(const char* layout, int id) : _id(id) {
    initUI(layout);
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_bottom/Button_clean", [this] {
      mail::confirmDeletion({_id}, own([this] {
                              emailMgr->delEmail(_id);
                              close();
                            }));
    });
    // This only sends the request. The button goes when REFRESH_EMAIL_INFO comes and show finds
    // nothing left to claim.
    onRelease(part("Button_receive"),
              [this] { networkManager->send2Socket(CSGetEMailAttachmentsRewardReq{.id = _id}); });
    listen(REFRESH_EMAIL_INFO, [this] { show(); });

    auto* mail = emailMgr->find(_id);
    if (!mail) return;
    ui<Text>("Panel_topbar/Text_title").setText(utils::capitals(mail->sender));
    ui<Text>("Panel_title/Text_battleresult").setText(mail->title);
    utils::doLabelTime(ui<Text>("Panel_title/Text_Date"), ui<Text>("Panel_title/Text_Time"), mail->nCreateTime);
    auto& content = part("Panel_content");
    auto& text = ui<Text>(content, "Text_content");
    text.setText(lines(letter().content));
    // The text must be set first, as its height is read here. A text 100 high makes the panel 160
    // high and puts the text at 140.
    content.resize({content.size.x, text.size.y + 3 * edge});
    text.pos.y = content.size.y - edge;
    showRewards(letter().rewords.vRewards);
    if (!mail->bRead) emailMgr->sendSingleEmail(_id);
  }

  // Parses the mail anew on each call, so callers that need several fields keep the result.
  Letter letter() const {
    auto* mail = emailMgr->find(_id);
    return mail ? fromJson<Letter>(mail->text).value_or(Letter()) : Letter();
  }
  Scroll& scroll() { return ui<Scroll>("Panel_text/ScrollView_initation"); }
  Widget& part(const char* name) { return ui(scroll(), name); }
  bool claimable() const { return emailMgr->hasGift(_id); }
  void show() {
    part("Button_receive").visible = claimable();
    part("panel_rewardList").opacity = claimable() ? 255 : 135;
    scroll().stack();
  }
  static constexpr float edge = 20;

private:
  void onEnter() override { show(); }
  void showRewards(const std::vector<RewordItem>& rewards) {
    auto& list = part("panel_rewardList");
    // The pattern is cloned before removeChildren takes the layout's own rows away.
    auto pattern = ui(list, "Panel_reward1").clone();
    list.removeChildren();
    float pitch = pattern->size.y;
    // Three rewards 80 high give 3 * 80 + 40 = 280, and the loop places them at 240, 160 and 80,
    // the first at the top. Without rewards the list has no height.
    list.size.y = rewards.empty() ? 0 : pitch * float(rewards.size()) + 2 * edge;
    for (size_t i = 0; i < rewards.size(); i++) {
      auto& row = static_cast<Widget&>(list.add(pattern->clone()));
      row.pos.y = list.size.y - pattern->size.y / 2 - pitch * float(i);
      utils::fillItemWidgets(ui(row, "FileNode_item/Panel_item"), rewards[i].nExlID, &ui<Text>(row, "Text_title"));
      ui<Text>(row, "Text_num").setText("X" + utils::toDiamondChar(rewards[i].nCnt));
    }
  }
  const int _id;
};

}  // namespace

/// What was claimed before it is opened is not shown again.
class EmailSystemInfoLayer : public MailText {
public:
  explicit EmailSystemInfoLayer(int mail) : MailText("res/ui/Layer/mail_system_text.xml", mail) {
    // Decided once, on opening, whereas show runs again later: items claimed while the letter is
    // open stay in view, only dimmed.
    part("panel_rewardList").visible = claimable();
  }
};
OPENS(EmailSystemInfoLayer);

/// A new version: its items are for those who have it.
class EmailUpdateInfoLayer : public MailText {
public:
  explicit EmailUpdateInfoLayer(int mail) : MailText("res/ui/Layer/mail_newupdate.xml", mail) {
    auto news = letter();
    // compareVersion decides only if the letter's version can be parsed; one that cannot leaves
    // the button enabled.
    part("Button_receive").enable(!utils::parseVersion(news.strVersion) || utils::compareVersion(news.strVersion));
    part("panel_rewardList").visible = news.subType != EMAIL_SUB_TYPE_NOTICE;
    auto& panel = part("Panel_whatsnew");
    auto& text = ui<Text>(panel, "Text_content");
    // The distance from the panel's top to the text is kept while the text changes its height:
    // with a panel of 100 and the text at 80 it is 20, and a text 200 high makes the panel 20 +
    // 200 + 10 = 230.
    float above = panel.size.y - text.pos.y;
    text.setText(lines(news.strUpdateLog));
    panel.resize({panel.size.x, above + text.size.y + 10});
  }
};
OPENS(EmailUpdateInfoLayer);
