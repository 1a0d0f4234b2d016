/*
 * Shows an alliance's public data, with ways to join it, to see its members and messages, and to
 * write to its leader. The data have two sources: the server's answer, which brings the leader's
 * id, and the manager's record, which show() prefers whenever there is one. Entering draws what is
 * known and then asks the server; later refreshes redraw, and ask again while the leader's id is
 * missing. A second, plain layer shows a fixed layout that a tap closes.
 */
#include "common/Alliances.h"
#include "common/Buildings.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/session.h"
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/chat/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Toast.h"

/// An alliance as everybody sees it.
class ViewUnionLayer : public BasicLayer {
public:
  ViewUnionLayer(int alliance, bool mayBeJoined) : _alliance(alliance), _mayBeJoined(mayBeJoined) {
    initUI("res/ui/Layer/alliance_viewalliance.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
    onRelease("Panel_bottom/Button_join", [alliance] { unionMgr->joinUnion(alliance); });
    onRelease("Panel_function/Button_alliancemember",
              [alliance] { utils::createView1<UnionMemberLayer>(alliance, true); });
    onRelease("Panel_function/Button_alliancemessage", [alliance] { utils::createView1<UnionBBSLayer>(alliance); });
    onRelease("Panel_function/Button_contact",
              [this] { utils::createView1<ChatUserLayer>(_about.nLeardPid, _about.strLeader); });
    listen(onSCGetPlayerGangInfoResp, [this](const SCGetPlayerGangInfoResp& r) {
      // The answer may belong to a request about another alliance.
      if (r.gangInfo._id != _alliance) return;
      _about = r.gangInfo;
      show();
    });
    listen(onSCErrorMsg, [this] {  // one that had ended before he came
      auto* asked = networkManager->refused<CSGetPlayerGangInfoReq>();
      // With a name already on show the layer stays open; only one that has nothing to tell closes
      // on a refusal.
      if (asked && asked->nGngId == _alliance && _about.strName.empty()) close();
    });
    listen(REFRESH_UNION_BASIC_INFO, [this] {
      // A missing record means the end of the alliance only if there was one before. One that the
      // manager never knew stays on show from the server's answer.
      if (_isKnown && !unionMgr->getUnionBasicData(_alliance)) {
        utils::toast(texts::alliance::hasEnded(_about.strName));
        return close();
      }
      show();
      if (!_about.nLeardPid) ask();  // somebody else leads it
    });
  }

private:
  void onEnter() override {
    show();
    ask();
  }
  /// Only this names the leader's id.
  void ask() { networkManager->send2Socket(CSGetPlayerGangInfoReq{.nGngId = _alliance}); }
  /// In red what the player lacks.
  void showConditions(const AlianceMainInfo* known) {
    auto& panel = ui("Panel_conditions");
    // The conditions are read from the manager's record, so without one the panel is hidden.
    panel.visible = known && known->bTurnOnJoinCond == 1;
    if (!panel.visible) return;
    auto ask = [&](const char* label, const std::string& text, bool fits) {
      ui<Text>(panel, label).setText(text);
      ui<Text>(panel, label).setColor(themeText(fits ? "strong" : "lack").color);
    };
    ask("Text_level", texts::AttkLevelTips() + std::to_string(known->nJoinLevel),
        buildMgr().levelOf(buildings::CommandCenter) >= known->nJoinLevel);
    ask("Text_power", utils::toDiamondChar(known->nJoinFP), player().nFP >= known->nJoinFP);
  }
  void show() {
    auto* known = unionMgr->getUnionBasicData(_alliance);
    if (known) {
      // The record brings the leader's name but not the id, so the old id is kept only while the
      // name is the same. After a change it becomes 0, which disables the contact button and makes
      // the refresh handler ask again. This must be worked out before _about is overwritten.
      int leader = known->strLeader == _about.strLeader ? _about.nLeardPid : 0;
      _about = alliances::about(*known);
      _about.nLeardPid = leader;
      _isKnown = true;
    }
    alliance::show(ui("Panel_info"), _about);
    ui<Text>("Panel_slogan/Text_recruitment").setText(_about.strDeclare);
    // Neither an unknown leader nor the player himself can be written to.
    ui("Panel_function/Button_contact").enable(_about.nLeardPid > 0 && _about.nLeardPid != player().pid);
    ui("Panel_bottom").visible = _mayBeJoined && player().nGangID <= 0;
    showConditions(known);
  }

  const int _alliance;
  const bool _mayBeJoined;
  GangSearchItem _about;
  bool _isKnown = false;  // to the manager of alliances
};
OPENS(ViewUnionLayer);

/// Why whoever has never had an alliance should look for one.
class UnionJoinRewardLayer : public BasicLayer {
public:
  UnionJoinRewardLayer() {
    initUI("res/ui/Layer/activity_join_reward.xml");
    onRelease("Panel_donate_bg", [this] { close(); });
  }
};
OPENS(UnionJoinRewardLayer);
