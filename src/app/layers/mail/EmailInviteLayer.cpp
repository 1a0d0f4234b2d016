/*
 * Shows an alliance's invitation from a mail and sends the player's answer to the server. Both
 * buttons go through answer, which sends the mail's id with 1 for joining or 0 for rejecting.
 * Rejecting closes the screen at once; joining leaves it open, so that the listener for
 * UNION_CHANGE can still announce the new membership.
 */
#include "gen/protocol/mail.h"
#include "gen/Texts.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Toast.h"

/// An alliance asks the player to join.
class EmailInviteLayer : public BasicLayer {
public:
  explicit EmailInviteLayer(int id) {
    initUI("res/ui/Layer/mail_alliance_text_invitation.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(true); });
    onRelease("Button_join", [id] { answer(id, 1); });
    onRelease("Button_reject", [this, id] {
      answer(id, 0);
      close(true);
    });
    auto* mail = emailMgr->find(id);
    auto invitation = fromJson<InvitationJoinNotice>(mail ? mail->text : "").value_or(InvitationJoinNotice());
    // Answering is offered only while the mail exists and nOpt is zero; with a missing mail the
    // panel shows the values of a default invitation without buttons.
    for (auto* button : {"Button_join", "Button_reject", "Panel_bottom"}) ui(button).visible = mail && !invitation.nOpt;
    auto& panel = ui("Panel_text/ScrollView_initation/Panel_invitation");
    ui<Text>(panel, "num_power").setText(utils::toDiamondChar(invitation.unionPower));
    ui<Text>(panel, "num_member")
        .setText(std::to_string(invitation.curNum) + "/" + std::to_string(invitation.totalNum));
    ui<Text>(panel, "FileNode_banner/Text_alliance").setText(invitation.UnionName);
    ui<Text>(panel, "FileNode_banner/Text_commander").setText(invitation.commander);
    auto& sentence = ui<Text>(panel, "Text_alliance_inivte");
    std::string text = sentence.text();
    // The sentence comes from the layout. Its first "%s" becomes the alliance's name, and without
    // one it stays as it is.
    if (auto place = text.find("%s"); place != text.npos)
      sentence.setText(text.replace(place, 2, invitation.UnionName));
    listen(UNION_CHANGE, [name = invitation.UnionName](const UnionChange& change) {
      if (change.how == UnionChange::other && change.id > 0) utils::toast(texts::joinUnionSuccessText(name));
    });
    if (mail && !mail->bRead) emailMgr->sendSingleEmail(id);
  }

private:
  static void answer(int mail, int joins) {
    networkManager->send2Socket(CSInvitationJoinNoticeReq{.nEMailId = mail, .nJoin = joins});
  }
};
OPENS(EmailInviteLayer);
