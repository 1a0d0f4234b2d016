#include "gen/protocol/allianceWork.h"
#include "gen/protocol/session.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Times.h"

/// An alliance's board, on which everybody may write.
class UnionBBSLayer : public BasicLayer {
public:
  explicit UnionBBSLayer(int alliance) : _alliance(alliance) {
    initUI("res/ui/Layer/alliance_bbs.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    field().maxLength = 200;
    field().onReturn = [this] { post(); };
    onRelease("Panel_bottom/Button_sendmsg", [this] { post(); });
    _posts.bind(ui<List>("ScrollView_chat"), "res/ui/Node/alliance_post.xml", fill, [alliance](int skip) {
      networkManager->send2Socket(CSGetGangLeavContentReq{.nSkip = skip, .nCnt = 20, .nGangId = alliance});
    });
    listen(onSCGetGangLeavContentResp, [this](const SCGetGangLeavContentResp& r) {
      _posts.add(r.textInfo.vInfo);
      ui("Text_nothing").visible = !_posts.newest();
    });
    listen(onSCSetGangLeavContentResp, [this] {
      _written.clear();
      _posts.update();
    });
    listen(onSCErrorMsg, [this] {  // what was refused can be written again
      if (!networkManager->refused<CSSetGangLeavContentReq>()) return;
      if (field().text().empty()) field().setText(_written);
      _written.clear();
    });
  }

private:
  Edit& field() { return ui<Edit>("Panel_bottom/TextField_1"); }
  void onEnter() override { _posts.update(); }
  void post() {
    auto text = field().text();
    if (text.empty() || !networkManager->send2Socket(CSSetGangLeavContentReq{.text = text, .nGangId = _alliance}))
      return;
    _written = text;
    field().setText("");
  }

  static float fill(Widget& row, const GangLeaveTextItem& post) {
    bool member = post.nGangMember == 1, portrait = post.nIconType == 1;
    utils::find(row, "Panel_msg_self").visible = member;
    utils::find(row, "Panel_msg_other").visible = !member;
    auto& name = utils::find<Text>(row, "Text_playerid");
    name.setText(post.sname);
    name.setColor(member ? Color{34, 204, 255} : Color{255, 198, 64});
    utils::find<Text>(row, "Text_time").setText(utils::localTime(post.nTime));
    auto& head = utils::find(row, "Panel_headicon");
    utils::find(head, "Image_headiconbg").visible = utils::find(head, "Image_bord").visible = portrait;
    auto& icon = utils::find<Image>(head, "Image_headicon");
    if (portrait) utils::loadPlayerIcon(icon, post.nIcon);
    else utils::doUnionIcon(icon, post.nIcon);
    auto& text = utils::find<Text>(row, "Text_content");
    text.setText(post.text);
    return std::max(text.measured().y + 56, 84.f);
  }

  const int _alliance;
  alliance::Annals<GangLeaveTextItem> _posts;
  std::string _written;  // the last post, until the server has taken it
};
OPENS(UnionBBSLayer);
