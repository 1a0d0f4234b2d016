/*
 * Keeps one list of players that is fed from two sides. A search by name replaces it, while the
 * server's recommendations are added page by page as the list is pulled. A tap on a card asks for
 * confirmation and then sends an invitation, and a successful reply notes the player as invited
 * and closes the screen.
 */
#include "gen/protocol/alliance.h"
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Navigation.h"

/// Players who could become members: those that the server names, or those of a name.
class SearchPlayerLayer : public BasicLayer {
public:
  explicit SearchPlayerLayer(int /*alliance*/) {
    initUI("res/ui/Layer/alliance_invite.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
    onRelease("Panel_search/Button_search", [this] { search(); });
    list().onScroll = [this](ScrollEvent event) {
      // The offset is the number named so far: after two full pages of 20 the next request skips
      // 40.
      if (event == ScrollEvent::toTop) unionMgr->getRecommendJoinList(page, _recommended);
    };
    listen(onSCSearchPlayerResp, [this](const SCSearchPlayerResp& r) {
      _players = r.list.vResult;
      show();
    });
    listen(onSCRecommendPlayerToGangResp, [this](const SCRecommendPlayerToGangResp& r) {
      // The old list is dropped only when the new page arrives, so the screen does not stand empty
      // meanwhile.
      if (std::exchange(_anew, false)) _players.clear(), _recommended = 0;
      // Counts the whole page, even players already shown. If 3 of 20 are known, 17 are added but
      // the offset still grows by 20; otherwise the next request would overlap this page.
      _recommended += int(r.list.vResult.size());
      for (auto& one : r.list.vResult)
        if (!std::ranges::count(_players, one.pid, &PlayerSearchInfo::pid)) _players.push_back(one);
      show();
    });
    listen(onSCGangInvitedToToinResp, [this](const SCGangInvitedToToinResp& r) {
      if (r.nOk != 1) return;
      // The invited player is taken from _asked, which invite() sets before it sends the request.
      unionMgr->invited.insert(_asked);
      close();
    });
    list().setRows(0, {});
  }

private:
  static constexpr int page = 20;

  List& list() { return ui<List>("ScrollView_menu"); }
  void onEnter() override {
    // Players already listed are kept on a later entry, with no new request.
    if (_players.empty()) unionMgr->getRecommendJoinList(page, 0);
  }
  void search() {
    auto& name = ui<Edit>("Panel_search/TextField_1").text();
    // An empty name means going back to the recommendations, from the first page.
    if (!name.empty()) return unionMgr->searchPlayer(name, page);
    _anew = true;
    unionMgr->getRecommendJoinList(page, 0);
  }
  void show() {
    ui("Text_nobody").visible = _players.empty();
    utils::setCells(list(), {"Panel_user", "Panel_user#2"}, _players.size(),
                    [this](Widget& card, size_t index) { fill(card, _players[index]); });
  }
  void fill(Widget& card, const PlayerSearchInfo& one) {
    alliance::showPlayer(card, one.strName, one.nIcon, one.nFP);
    ui<Text>(card, "text_logstatus")
        .setText(unionMgr->invited.contains(one.pid) ? texts::alliance::invited() : texts::alliance::tapToInvite());
    onRelease(card, [this, pid = one.pid] {
      utils::createView<CommonConfirmView>(texts::unionConfirmText6(), own([this, pid] { invite(pid); }));
    });
  }
  void invite(int pid) {
    // Tested only after the confirmation, so the answer is the one that holds at the moment of
    // sending.
    if (!unionMgr->isCanInvite()) return alliance::refuse(texts::unionResultText2());
    _asked = pid;
    unionMgr->invitePerson(pid);
  }

  std::vector<PlayerSearchInfo> _players;
  int _recommended = 0;  // how many the server has named by itself
  bool _anew = false;    // the next ones that it names replace whoever is shown
  int _asked = 0;        // whom the last invitation is for
};
OPENS(SearchPlayerLayer);
