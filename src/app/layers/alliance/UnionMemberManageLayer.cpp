/*
 * Shows one member and the actions open to the player. It works on its own copy of the member;
 * kicking, handing over the command and changing a rank go through confirm() first, while an
 * appointment to a post is sent at once. Each of these requests goes to unionMgr, and the layer
 * then closes without waiting for the answer. show() decides from ranks and alliance which buttons
 * appear and which are enabled, and it runs again when a new rank for this member is announced.
 */
#include "common/Buildings.h"
#include "gen/protocol/alliance.h"
#include "gen/Texts.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/chat/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Rows.h"

/// A member, and what the player may do about him. The server decides, and the list behind shows what came of it.
class UnionMemberManageLayer : public BasicLayer {
public:
  UnionMemberManageLayer(const GangMember& member, int alliance) : _member(member), _alliance(alliance) {
    initUI("res/ui/Layer/alliance_member_manage.xml");
    onRelease("Panel_bg", [this] { close(); });
    utils::loadPlayerIcon(ui<Image>("Panel_member/Image_head"), member.nIcon);
    ui<Text>("Panel_member/Text_username").setText(member.strName);

    int pid = member.pid;
    // Only a reference here, but the lambdas below capture it by value, so each keeps a string of
    // its own.
    auto& name = _member.strName;
    onRelease(action("Button_mail"), [pid, name] { utils::createView1<ChatUserLayer>(pid, name); });
    onRelease(action("Button_trade"),
              [pid, name, at = member.nPos] { utils::createView1<UnionResHelpLayer>(pid, name, at); });
    // The rank is read from _member at the tap, not now, so the question follows a change that
    // came in meanwhile: a member of rank 2 is offered 3, and after a rise to 3 he is offered 4.
    onRelease(action("Button_increaserank"),
              [this] { moveTo(_member.nR + 1, texts::unionConfirmText1(_member.strName, _member.nR + 1)); });
    onRelease(action("Button_decreaserank_0"),
              [this] { moveTo(_member.nR - 1, texts::unionConfirmText2(_member.strName, _member.nR - 1)); });
    onRelease(action("Button_kick"),
              [this] { confirm(texts::unionConfirmText3(_member.strName), [this] { act(&UnionMgr::kickOut); }); });
    onRelease(action("Button_commandertransfer"), [this] {
      confirm(texts::unionConfirmText13(_member.strName), [this] { act(&UnionMgr::transformCommander); });
    });
    for (auto& [image, post] : posts)
      onRelease(ui(action("Panel_officerappoint"), image), [this, post = post] {
        unionMgr->changeMemberCareer(_member.pid, post);
        close();
      });
    // Of the changes that can happen while the layer is open, only the rank is followed; post and
    // position stay as they were at opening.
    listen(REFRESH_UNION_MEMBER_NR, [this](const MemberRank& r) {
      if (r.pid != _member.pid) return;
      _member.nR = r.nR;
      show();
    });
    show();
  }

private:
  // The numbers are those that changeMemberCareer() is given and nCareer is compared with, and
  // UnionMemberLayer uses the same four for its officers. They must stay in step.
  static constexpr std::pair<const char*, int> posts[] = {
      {"Image_dplomacy", 1}, {"Image_warofficer", 2}, {"Image_overseer", 3}, {"Image_recruitment", 4}};

  Widget& action(const char* name) { return ui(ui("Panel_member/ScrollView_menu"), name); }

  // Repaints all that depends on rank or post. Name and head icon are left out, as the constructor
  // sets them once.
  void show() {
    int rank = _member.nR, mine = player().nGangRLevel;
    bool ally = _alliance == player().nGangID, himself = _member.pid == player().pid;
    ui<Panel>("Panel_member/Panel_icon").setFrame(rank == GANG_RLEVEL_NUM ? "ui_level_gold.png" : "ui_level.png");
    ui<Text>("Panel_member/Panel_icon/Text_rank").setText("R" + std::to_string(rank));
    ui<Text>("Panel_member/Text_title").setText(alliance::rankName(_alliance, rank));
    auto& officer = ui("Panel_member/Panel_officer");
    // The post's icon and name are looked up by its number, so this is skipped for a member who
    // holds none.
    officer.visible = _member.nCareer != GANG_CAREER_NULL;
    if (officer.visible) {
      ui<Image>(officer, "Image_job").setFrame(uiConfig::unionCareerIcon[_member.nCareer], true);
      ui<Text>(officer, "Text_job").setText(utils::postName(_member.nCareer));
    }

    bool market = buildMgr().levelOf(buildings::Market) > 0;
    // Raising and lowering look different here, but on whole numbers both mean that the member
    // stands below the player. Whether the next rank is really allowed is settled after the loop
    // by enabling, not by hiding.
    for (auto [button, may] : {std::pair{"Button_commandertransfer", ally && !himself && mine == GANG_RLEVEL_NUM},
                               {"Button_increaserank", ally && mine - 1 >= rank},
                               {"Button_decreaserank_0", ally && mine > rank},
                               {"Button_kick", ally && unionMgr->isCanKickOut(_member.pid)},
                               {"Button_teleportinvitation", ally},
                               {"Button_mail", !himself},
                               {"Button_trade", ally && !himself && market},
                               {"Panel_officerappoint", !himself && unionMgr->isCanChangeCareer()}})
      action(button).visible = may;
    // For a player of rank 4 and a member of rank 3, both rank buttons are visible, but only
    // lowering is enabled: mayBecome(4) fails, as 4 is not below 4, while mayBecome(2) holds. A
    // member of rank 1 can't be lowered, since 0 is no rank.
    action("Button_increaserank").enable(mayBecome(rank + 1));
    action("Button_decreaserank_0").enable(mayBecome(rank - 1));
    action("Button_teleportinvitation").enable(false);
    for (auto& [name, post] : posts) {
      auto& image = ui(action("Panel_officerappoint"), name);
      // For a member of another alliance only the post he holds stays visible. The post he already
      // has is disabled, so it can't be given to him again.
      image.visible = ally || post == _member.nCareer;
      image.enable(post != _member.nCareer);
    }
    utils::fitRows(ui("Panel_member"), ui<Scroll>("Panel_member/ScrollView_menu"));
  }

  void confirm(const std::string& question, std::function<void()> confirmed) {
    utils::createView<CommonConfirmView>(question, own(std::move(confirmed)));
  }
  // Takes the request as a pointer to a UnionMgr method, so that kicking and handing over the
  // command share one way out. Only requests that need nothing but the pid fit here; a change of
  // rank goes through moveTo().
  void act(void (UnionMgr::*request)(int) const) {
    (unionMgr.get()->*request)(_member.pid);
    close();
  }
  /// A rank below the player's own, and never the leader's.
  static bool mayBecome(int rank) { return rank >= 1 && rank < player().nGangRLevel; }
  void moveTo(int rank, const std::string& question) {
    // Keeps the rank held when the question was asked, because it may change while the question is
    // open. If someone is to go from 2 to 3 and another officer has raised him to 3 by then, from
    // is 2 and nR is 3, so nothing is sent and the layer stays open with the new rank.
    confirm(question, [this, rank, from = _member.nR] {
      if (!mayBecome(rank) || _member.nR != from) return;  // one of the two has another rank by now
      unionMgr->changeMemberNR(_member.pid, rank);
      close();
    });
  }

  // A copy, because the list behind sorts and edits its own members while this layer is open.
  GangMember _member;
  const int _alliance;
};
OPENS(UnionMemberManageLayer);
