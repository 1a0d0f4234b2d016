/*
 * Shows an alliance's members in foldable groups, one for each rank, beside a panel with the
 * holders of its four posts. onEnter() asks for the member list; the answer fills _members, and
 * later events about rank, post or departure edit that copy and have build() make the rows anew.
 * The heads are made once in the constructor and stay. The officers' names come from unionMgr's
 * alliance data and not from _members, so showOfficers() is called beside build(), and alone when
 * that data is refreshed.
 */
#include <set>

#include "gen/protocol/alliance.h"
#include "gen/protocol/player.h"
#include "gen/Texts.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Times.h"
#include "src/app/util/Toast.h"

/// The members of an alliance by rank, and its officers. Of others nobody sees who is in the game.
class UnionMemberLayer : public BasicLayer {
public:
  UnionMemberLayer(int alliance, bool ofOthers) : _alliance(alliance), _ofOthers(ofOthers) {
    initUI("res/ui/Layer/alliance_member.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
    onRelease("Panel_top/Button_info", [] { utils::createView1<UnionMemberRankInfoLayer>(); });
    auto& list = ui<Scroll>("ScrollView_menu");
    // The row and the head are taken out of the list to serve as patterns for clone(). The row
    // pattern is kept for later builds; the head pattern is needed only in this constructor.
    _row = utils::takeOut(ui(list, "Panel_user_box"));
    auto head = utils::takeOut(ui(list, "Panel_head"));
    for (int rank = GANG_RLEVEL_NUM; rank >= 1; rank--) {
      auto& own = list.inner().add(head->clone(), place(rank));
      if (rank == GANG_RLEVEL_NUM) ui<Panel>(own, "Panel_rank").setFrame("ui_level_gold.png");
      ui<Text>(own, "Text_rank").setText("R" + std::to_string(rank));
      ui<Text>(own, "text_title").setText(alliance::rankName(_alliance, rank));
      _heads[rank] = &own;
    }
    // Sets up the empty groups before the answer is here. _told is still false, so the heads show
    // no count instead of a misleading 0.
    build(false);

    listen(onSCGetGangMemResp, [this](const SCGetGangMemResp& r) {
      _members = r.list.vMem;
      _told = true;
      // A full list keeps the groups open that the player had opened. The changes to single
      // members below pass false, so the groups are added folded.
      build(true);
    });
    listen(onSCGangRankOperResp, [this](const SCGangRankOperResp& r) { setRank(r.pid, r.nRChangeTo); });
    listen(REFRESH_UNION_MEMBER_NR, [this](const MemberRank& r) { setRank(r.pid, r.nR); });
    listen(onSCSetGangCareerResp, [this](const SCSetGangCareerResp& r) { appoint(r.pid, r.nCareerType); });
    listen(REFRESH_UNION_DELETE, [this](const MemberGone& r) { remove(r.pid); });
    listen(onSCGangMgrKickingResp, [this](const SCGangMgrKickingResp& r) {
      // The same departure may also be told by REFRESH_UNION_DELETE; removing a pid twice is
      // harmless, as the second time nothing matches.
      if (r.nOk == 1) remove(r.nPid);
    });
    listen(onSCGangMgrTtransferResp, [this](const SCGangMgrTtransferResp& r) {
      if (r.nOk != 1) return;
      // The old leader falls to rank 1 before the new one rises, so the highest rank doesn't have
      // two holders in between. Only the list's copy changes here, not player().
      setRank(player().pid, 1);
      setRank(r.nPid, GANG_RLEVEL_NUM);
    });
    listen(REFRESH_UNION_BASIC_INFO, [this] { showOfficers(); });
  }

private:
  // Heads get even places and the rows of a rank the odd one after it, so rows cloned later still
  // land between their head and the next. The highest rank has its head at 0 and rows at 1, the
  // rank below it 2 and 3.
  static int place(int rank) { return 2 * (GANG_RLEVEL_NUM - rank); }  // of its head; its members lie right below

  void onEnter() override {
    showOfficers();
    unionMgr->getMemberList(_alliance);
  }

  void showOfficers() {
    auto* about = unionMgr->getUnionBasicData(_alliance);
    // Only the leader of this very alliance gets the first hint at a vacant post; a leader looking
    // at another alliance gets the same one as everybody else.
    bool leads = _alliance == player().nGangID && player().nGangRLevel == GANG_RLEVEL_NUM;
    for (auto& [panel, post] :
         {std::pair{"Panel_diplomach", 1}, {"Panel_warofficer", 2}, {"Panel_overseer", 3}, {"Panel_recruitment", 4}}) {
      std::string name;
      // While the alliance's data is not known the names stay empty, and each post looks vacant
      // until a refresh calls this again.
      if (about)
        for (auto& held : about->careerInfos.vCareers)
          if (held.nCareerType == post) name = held.strName;
      auto& officer = ui(ui("Panel_officer"), panel);
      ui<Text>(officer, "Text_username").setText(name);
      ui<Text>(officer, "Text_empty")
          .setText(!name.empty() ? ""
                   : leads       ? texts::unionTapMemberConstituteText()
                                 : texts::unionTapApplyJobText());
    }
  }

  // Throws away the rows and makes them again from _members. The steps depend on their order: the
  // open groups are noted before the folding list is bound anew, and the sorting comes before the
  // grouping, because the groups hold pointers into _members and sorting would put other members
  // behind them.
  void build(bool keepOpen) {
    auto& list = ui<Scroll>("ScrollView_menu");
    std::set<int> open;
    for (auto& [rank, head] : _heads)
      if (keepOpen && _ranks.isOpen(*head)) open.insert(rank);
    // _rows must be emptied together with the widgets, or the next build would call remove() on
    // rows that have already gone.
    for (auto* row : _rows) row->remove();
    _rows.clear();
    _ranks.bind(list, {});
    // Sorts downwards, first by being in the game, then by nFP. Someone online with 100 comes
    // before someone offline with 900. For another alliance the first part is false throughout, so
    // the 900 comes first and the order doesn't give away who is online.
    std::ranges::sort(_members, std::greater(), [this](const GangMember& one) {
      return std::tuple(!_ofOthers && one.nOnlineTime == 0, one.nFP);
    });
    for (auto& [rank, head] : _heads) {
      std::vector<const GangMember*> group;
      for (auto& one : _members)
        if (one.nR == rank) group.push_back(&one);
      std::vector<Widget*> rows;
      // Two members share a row. Five members give rows at i = 0, 2 and 4; in the last one i + 1
      // is 5, which is not below 5, so the right card is hidden.
      for (size_t i = 0; i < group.size(); i += 2) {
        auto& row = list.inner().add(_row->clone(), place(rank) + 1);
        row.pos.x = list.size.x / 2;
        auto &left = ui(row, "Panel_user"), &right = ui(row, "Panel_user#2");
        fill(left, *group[i]);
        // The highest rank normally has a single holder, whose card stands in the middle of the
        // row instead of on the left.
        if (rank == GANG_RLEVEL_NUM) left.pos.x = row.size.x / 2;
        right.visible = i + 1 < group.size();
        if (right.visible) fill(right, *group[i + 1]);
        rows.push_back(&row);
      }
      _rows.insert(_rows.end(), rows.begin(), rows.end());
      ui<Text>(*head, "num_user").setText(_told ? std::to_string(group.size()) : "");
      _ranks.add(*head, rows, open.contains(rank));
    }
    _ranks.arrange();
  }
  void fill(Widget& card, const GangMember& one) {
    alliance::showPlayer(card, one.strName, one.nIcon, one.nFP);
    bool here = one.nOnlineTime == 0;
    auto &dot = ui(card, "Image_online"), &job = ui(card, "Image_job");
    auto& status = ui<Text>(card, "text_logstatus");
    // An nOnlineTime of 0 means that he is in the game now; another value goes into the time text.
    // Both dot and text are hidden for another alliance.
    dot.visible = !_ofOthers && here;
    if (dot.visible) dot.run(forever(seq({scaleTo(.5f, 1.02f), scaleTo(.5f, .96f)})));
    status.visible = !_ofOthers;
    status.setText(here ? texts::OnlineTips() : utils::computeOffsetStrTime(one.nOnlineTime));
    // The shift is added to the place the pattern gave, so a card may be filled only once. That
    // holds because build() clones new rows each time.
    if (dot.visible) status.setColor({0, 255, 0}), status.pos.x += 24;
    // The icon is looked up by the post's number, so a member without a post must not get that
    // far.
    job.visible = one.nCareer != GANG_CAREER_NULL;
    if (job.visible) static_cast<Image&>(job).setFrame(uiConfig::unionCareerIcon[one.nCareer], true);
    // The member is captured by value: _members is sorted and edited later, and a reference into
    // it could then mean somebody else.
    onRelease(card, [this, one] { utils::createView1<UnionMemberManageLayer>(one, _alliance); });
  }

  // The pointer is good only until _members is next sorted or changed, so callers finish with it
  // before build(). It is null for a pid that is not in the list, for example before the list has
  // come.
  GangMember* find(int pid) {
    auto found = std::ranges::find(_members, pid, &GangMember::pid);
    return found == _members.end() ? nullptr : &*found;
  }
  void setRank(int pid, int rank) {
    if (auto* one = find(pid)) one->nR = rank;
    build(false);
    showOfficers();
  }
  void appoint(int pid, int post) {
    // A post has one holder, so whoever had it loses it first. If post 2 goes from one member to
    // another, the first ends with GANG_CAREER_NULL and the second with 2, and a post the second
    // held before is overwritten.
    for (auto& one : _members)
      if (one.nCareer == post) one.nCareer = GANG_CAREER_NULL;
    if (auto* one = find(pid)) {
      one->nCareer = post;
      utils::toast(texts::unionSetCareerNotice(one->strName, utils::postName(post)));
    }
    build(false);
    showOfficers();
  }
  void remove(int pid) {
    std::erase_if(_members, [pid](auto& one) { return one.pid == pid; });
    build(false);
    showOfficers();
  }

  const int _alliance;
  const bool _ofOthers;
  std::vector<GangMember> _members;
  bool _told = false;                             // who they are
  std::shared_ptr<Widget> _row;                   // pattern
  // Sorted downwards, so build() hands the groups to the folding list from the highest rank to the
  // lowest, as they stand on the screen.
  std::map<int, Widget*, std::greater<>> _heads;  // by rank
  std::vector<Widget*> _rows;
  utils::FoldingList _ranks;
};
OPENS(UnionMemberLayer);
