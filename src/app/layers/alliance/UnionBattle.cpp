/*
 * Lists the fights that go on and, on a second screen, those that have ended. For the first,
 * battleDataMgr keeps attacks and rallies in two maps, while _rows holds only their kinds and ids
 * in the order shown; a row looks its data up whenever it is filled. Events bring _rows in line
 * with the maps, and a timer refreshes the times. The history asks battleDataMgr for pages and
 * collects the answers in _fights.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/battle.h"
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/Names.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Times.h"
#include "src/framework/GlobalTools.h"

/// The attacks and rallies of the alliance and against it.
class UnionBattle : public BasicLayer {
public:
  explicit UnionBattle(int /*alliance*/) {
    initUI("res/ui/Layer/alliance_battles.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_bottom/Button_battlehistory", [] { utils::createView1<UnionBattleHistory>(); });
    for (auto event : {REFRESH_ATTACKLIST, DELETE_ATTACKLIST, REFRESH_RALLY}) listen(event, [this] { update(); });
    // The time left is written into the rows as text, so they have to be filled again each second
    // to count down.
    every(1, [this] { list().refresh(); });
  }

private:
  // Tells a fight apart from all others. Attacks and rallies come from separate maps, so the same
  // id may stand in both, and the id alone would not do.
  struct Row {
    bool attack;  // or a rally
    int id;
    bool operator==(const Row&) const = default;
  };
  List& list() { return ui<List>("ScrollView"); }

  void onEnter() override {
    // UnionLayer takes the number for its battle hint from unseen() of the same manager.
    battleDataMgr->markSeen();
    update();
  }
  /// New ones come at the end.
  void update() {
    auto& attacks = battleDataMgr->_containers;
    auto& rallies = battleDataMgr->_rallyContainers;
    // What has ended goes first, then what is missing is appended, so the remaining rows keep
    // their order. Attack 1, rally 2, attack 3 become rally 2, attack 3, attack 4 when attack 1
    // ends and attack 4 begins.
    std::erase_if(_rows, [&](Row row) { return row.attack ? !attacks.contains(row.id) : !rallies.contains(row.id); });
    auto add = [this](Row row) {
      if (std::ranges::find(_rows, row) == _rows.end()) _rows.push_back(row);
    };
    for (auto& [id, attack] : attacks) add({true, id});
    for (auto& [id, rally] : rallies) add({false, id});
    ui("Text_empty").visible = _rows.empty();
    constexpr float attackHeight = 182, rallyHeight = 300;
    list().setRows(
        _rows.size(), [this](Widget& row, size_t index) { show(row, _rows[index]); },
        [this](size_t index) { return _rows[index].attack ? attackHeight : rallyHeight; });
  }
  // A row's layout holds a panel for either kind, and one of them is hidden. The timer may fill a
  // row whose fight has left the map, so the id is checked before at(); such a row keeps its old
  // texts.
  void show(Widget& row, Row what) {
    auto &attack = ui(row, "Panel_alliancebattle"), &rally = ui(row, "Panel_alliancerally_battle");
    attack.visible = what.attack;
    rally.visible = !what.attack;
    auto& attacks = battleDataMgr->_containers;
    auto& rallies = battleDataMgr->_rallyContainers;
    if (what.attack && attacks.contains(what.id)) fill(attack, attacks.at(what.id));
    if (!what.attack && rallies.contains(what.id)) fill(rally, rallies.at(what.id));
  }

  // An id of 0 means no alliance. Without the first test, a side without one would count as ours
  // for a player who has none either.
  static bool isOurs(int alliance) { return alliance > 0 && alliance == player().nGangID; }
  // Chooses the pictures by whether our alliance is the one that attacks. A time that has passed
  // shows as zero: an end at 100 with the server at 103 gives 0, not -3.
  void showSide(Widget& panel, bool ours, const std::string& doing, int ends) {
    for (auto* name : {"Image_bg_atk", "Image_bg_attack"}) ui(panel, name).visible = ours;
    for (auto* name : {"Image_bg_def", "Image_bg_defense"}) ui(panel, name).visible = !ours;
    ui<Text>(panel, "Text_time").setText(doing + GetTime(std::max(0., ends - serverNow())));
  }

  // Both persons are filled in the same way; only the attacking side decides about the colours of
  // the panel.
  void fill(Widget& panel, const BattleIngItem& attack) {
    showSide(panel, isOurs(attack.stAttk.nGangId), texts::MarchingTips(), attack.nEndTime);
    for (auto& [name, side] : {std::pair{"Panel_headimg1", &attack.stAttk}, {"Panel_headimg2", &attack.stDef}}) {
      auto& person = ui(panel, name);
      utils::loadPlayerIcon(ui<Image>(person, "Image_head/Image_headicon"), side->nIconID);
      ui<Text>(person, "Text_user1").setText(side->strName);
      utils::addPosListenr(ui<Text>(person, "pos_user1"), TilePos(side->nBasePos));
    }
  }

  void fill(Widget& panel, const BattleIngRallyItem& rally) {
    bool ours = isOurs(rally.stAttk.nGangID);
    // Only our own rally can be shown as still gathering. One against us counts as marching
    // whatever its state is.
    showSide(panel, ours, ours && rally.nState != RALLYSTATE_GOOUT ? texts::RallyingTips() : texts::MarchingTips(),
             rally.nEndTime);
    // The target panel names the other side: whom we rally against, or who rallies against us.
    auto& aim = ours ? rally.stDef : rally.stAttk;
    ui<Text>(panel, "Panel_target/Text_target")
        .setText(ours ? texts::alliance::rallyAgainst() : texts::alliance::rallyFrom());
    ui<Text>(panel, "Panel_target/Text_target_user").setText(aim.strName);
    utils::addPosListenr(ui<Text>(panel, "Panel_target/Text_coord"), TilePos(aim.nPos));
    // The position is copied into the handler, which runs long after the reference to the rally
    // has gone. Position 0 leads nowhere.
    onRelease(ui(panel, "Panel_target"), [at = aim.nPos] {
      if (at) utils::gotoTile(TilePos(at));
    });
    onRelease(panel, [id = rally._id] { utils::createView1<MassDetailLayer>(id); });
    showLegion(ui(panel, "Panel_legion_atk"), rally.stAttk, ours);
    showLegion(ui(panel, "Panel_legion_def"), rally.stDef, !ours);
  }
  /// Who takes part, and of the own side the places that are left.
  void showLegion(Widget& panel, const BattleRallySide& side, bool own) {
    // There are five places for portraits, but the number shown counts all members. With 3 members
    // and nMaxCnt 4, the own side shows three portraits and a plus and hides the fifth place; the
    // other side shows just the three.
    int members = int(side.vUnit.size());
    ui<Text>(panel, "Text_user1").setText(side.strName);
    ui<Text>(panel, "num_member").setText(std::to_string(members));
    for (int i = 0; i < 5; i++) {
      auto& place = ui(panel, "Panel_headimg" + std::to_string(i + 1));
      bool taken = i < members;
      place.visible = taken || (own && i < side.nMaxCnt);
      ui(place, "Image_headicon").visible = taken;
      ui(place, "Image_plus").visible = !taken;
      if (taken) utils::loadPlayerIcon(ui<Image>(place, "Image_headicon"), side.vUnit[size_t(i)].nIconID);
    }
  }

  std::vector<Row> _rows;
};
OPENS(UnionBattle);

/// How the alliance's fights have ended.
class UnionBattleHistory : public BasicLayer {
public:
  UnionBattleHistory() {
    initUI("res/ui/Layer/alliance_battlehistory.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    // The list calls back with the number of fights to skip; a page has 20.
    _fights.bind(ui<List>("ScrollView_history"), "res/ui/Node/alliance_fight.xml", fill,
                 [](int skip) { battleDataMgr->getBattleHistory(skip, 20); });
    listen(onSCGetGBattleHistoryInfoResp, [this](const SCGetGBattleHistoryInfoResp& r) {
      _fights.add(r.retInfo.historyInfo);
      // newest() is null as long as there is no fight, so either the notice or the heads of the
      // two sides can be seen.
      ui("Text_empty").visible = !_fights.newest();
      ui("Panel_sides").visible = _fights.newest();
    });
  }

private:
  void onEnter() override { _fights.update(); }

  static std::string nameOf(const GBattlePlayerInfo& one) { return utils::withTag(one.strGangNickName, one.strPName); }
  static float fill(Widget& row, const GBattleHistoryInfo& fight, size_t index) {
    // Even and odd rows get different backgrounds.
    utils::find(row, "Panel_battlelog1").visible = index % 2 == 0;
    utils::find(row, "Panel_battlelog2").visible = index % 2 == 1;
    bool won = fight.bAttackWin == 1;
    utils::find<Text>(row, "Text_player1").setText(nameOf(fight.attckInfo));
    utils::find<Text>(row, "Text_player2").setText(nameOf(fight.defInfo));
    utils::find<Text>(row, "Text_time").setText(utils::computeOffsetStrTime(fight.nTime));
    // There is no draw: whatever is not a win of the attacking side is shown as one of the
    // defending side.
    for (auto [name, wins] : {std::pair{"Text_battleresult1", won}, {"Text_battleresult2", !won}}) {
      auto& result = utils::find<Text>(row, name);
      result.setText(wins ? texts::WinTips() : texts::FailedTips());
      result.setColor(themeText(wins ? "gain" : "lack").color);
    }
    return row.size.y;
  }

  alliance::Annals<GBattleHistoryInfo> _fights;
};
OPENS(UnionBattleHistory);
