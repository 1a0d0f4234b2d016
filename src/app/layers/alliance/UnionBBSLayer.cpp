/*
 * Shows one alliance's posts in a scrolling list and sends the player's own. Posts are asked for
 * page by page; the answers are appended to _posts, and the rows are built from that vector. A
 * text that was sent is left with _written until the server confirms or refuses it. Entering and
 * leaving the screen open and leave the draft under one key, 0 with the alliance's id.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/session.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Drafts.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Times.h"

/// An alliance's board, on which everybody may write. Each page of posts goes below those that are there.
class UnionBBSLayer : public BasicLayer {
public:
  explicit UnionBBSLayer(int alliance) : _alliance(alliance) {
    initUI("res/ui/Layer/alliance_bbs.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    field().maxLength = 200;
    field().onReturn = [this] { post(); };
    onRelease("Panel_bottom/Button_sendmsg", [this] { post(); });
    list().onScroll = [this](ScrollEvent event) {
      if (event == ScrollEvent::toTop) ask();
    };
    listen(onSCGetGangLeavContentResp, [this](const SCGetGangLeavContentResp& r) { add(r.textInfo.vInfo); });
    listen(onSCSetGangLeavContentResp, [this] { _written.arrived([](auto&) { return true; }); });  // the oldest
    listenAsleep(onSCErrorMsg, [this] {
      // The error message may concern another request. Only a refused post goes on from here, and
      // not while the screen is leaving.
      auto* post = networkManager->refused<CSSetGangLeavContentReq>();
      if (!post || leaving) return;
      _written.arrived([post](auto& text) { return text == post->text; });
      // The refused text is found by its content, and then the field is opened anew. post() had
      // already hidden Text_nothing, so that is worked out again.
      _written.open(field(), {0, _alliance});  // it is a draft now
      ui("Text_nothing").visible = _posts.empty();
    });
    listen(onSCPlayerLoginEndResp, [this] { _written.lost(); });  // the line was broken
    ask();
  }

private:
  struct Post {
    GangLeaveTextItem text;
    float height;
  };
  void onEnter() override { _written.open(field(), {0, _alliance}); }
  void onExit() override { _written.leave(); }
  Edit& field() { return ui<Edit>("Panel_bottom/TextField_1"); }
  List& list() { return ui<List>("ScrollView_chat"); }

  // The number of posts held is the offset: with 40 held, it skips 40 and asks for the next 20.
  void ask() {
    networkManager->send2Socket(CSGetGangLeavContentReq{.nSkip = int(_posts.size()), .nCnt = 20, .nGangId = _alliance});
  }
  void add(const std::vector<GangLeaveTextItem>& page) {
    // With 20 posts held, one new post on the server makes the page after them begin with a post
    // that is already here. The whole item is compared, so the repeated one is dropped. The height
    // is measured once, on arrival.
    for (auto& post : page)  // a new one moves the others to the next page
      if (!std::ranges::count(_posts, post, &Post::text)) _posts.push_back({post, fill(*_measure, post)});
    list().setRows(
        _posts.size(), [this](Widget& row, size_t index) { fill(row, _posts[index].text); },
        [this](size_t index) { return _posts[index].height; });
    list().scrollTo({0, 100});
    ui("Text_nothing").visible = _posts.empty();
  }
  // An empty text or a failed sending leaves the field as it is; sent() may follow only a request
  // that went out.
  void post() {
    auto text = field().text();
    if (text.empty() || !networkManager->send2Socket(CSSetGangLeavContentReq{.text = text, .nGangId = _alliance}))
      return;
    _written.sent();
    ui("Text_nothing").visible = false;
  }

  // Fills a row and returns its height. add() runs it on _measure, the list on the visible rows,
  // so both get the same layout. A text 60 high gives a bubble of 80 and a row of 173.
  static float fill(Widget& row, const GangLeaveTextItem& post) {
    bool member = post.nGangMember == 1, portrait = post.nIconType == 1;
    auto& name = utils::find<Text>(row, "Text_playerid");
    name.setText(post.sname);
    name.setColor(member ? Color{34, 204, 255} : Color{255, 198, 64});
    auto& time = utils::find(row, "Panel_time");
    utils::doLabelTime(utils::find<Text>(time, "Text_Date"), utils::find<Text>(time, "Text_Time"), post.nTime);
    auto& head = utils::find(row, "Panel_headicon");
    utils::find(head, "Image_headiconbg").visible = utils::find(head, "Image_bord").visible = portrait;
    auto& icon = utils::find<Image>(head, "Image_headicon");
    // nIcon is a player's portrait or an alliance's emblem, depending on nIconType; the frame
    // belongs to portraits.
    if (portrait) utils::loadPlayerIcon(icon, post.nIcon);
    else utils::doUnionIcon(icon, post.nIcon);
    auto& text = utils::find<Text>(row, "Text_content");
    text.setText(post.text);
    Vec2 size = text.measured() + Vec2{40, 20};
    for (auto [bubble, shows] : {std::pair{"Panel_msg_self", member}, {"Panel_msg_other", !member}}) {
      utils::find(row, bubble).visible = shows;
      utils::find(row, bubble).resize(size);
    }
    return size.y + 93;
  }

  const int _alliance;
  const std::shared_ptr<Widget> _measure = loadLayout("res/ui/Node/alliance_post.xml");  // a row that nobody sees
  std::vector<Post> _posts;
  utils::Lines _written;
};
OPENS(UnionBBSLayer);
