/*
 * Shows one rally and keeps it current in two ways: show rebuilds the target and the member rows
 * when rally data are refreshed, while tick runs on every update and renews times, bars and
 * buttons. The rally itself is not stored; it is looked up anew by _rallyID, and tick closes the
 * screen once it is gone. Texts, empty places and buttons depend on whether the player's alliance
 * attacks or defends. What the player orders goes to the server or a data manager, and the rows
 * change only with the next refresh.
 */
#include <algorithm>
#include <set>

#include "gen/protocol/battle.h"
#include "gen/protocol/player.h"
#include "gen/Texts.h"
#include "gen/texts/map.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/Player.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/map/Dispatch.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/map/TroopInfoShips.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Emblems.h"
#include "src/app/util/Format.h"
#include "src/app/util/Lists.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/Toast.h"
#include "src/framework/GlobalTools.h"

using utils::toDiamondChar;

/// One rally, from the side of the player's alliance: its target, its time, and who takes part with what.
class MassDetailLayer : public BasicLayer {
public:
  explicit MassDetailLayer(int rally) : _rallyID(rally) {
    initUI("res/ui/Layer/alliance_battles_rallydetails.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_target", [this] {
      // A position of 0 means that the place is not told, and then a tap leads nowhere.
      if (auto* rally = find(); rally && other(*rally).nPos) utils::gotoTile(TilePos(other(*rally).nPos));
    });
    onRelease("Panel_bottom/Button_disband", [this] {
      utils::createView<CommonConfirmView>(texts::rallyDisbandText(),
                                           own([this] { battleDataMgr->cancelRally(_rallyID); }));
    });
    onRelease("Panel_bottom/Button_reinforcement", [this] {
      if (auto* rally = find()) unionMgr->getMemberInforceInfo(mine(*rally).nLeaderPid);
    });
    // These rows of the layout serve as patterns. They are taken out before the first show, which
    // empties the list, and are kept here to be cloned.
    for (auto* name : {"Panel_member", "Panel_empty", "Panel_locked", "Panel_fleet", "Panel_action"})
      _patterns[name] = utils::takeOut(ui(list(), name));
    listen(REFRESH_RALLY, [this] { show(); });
    listen(onSCRallyQuitResp, [this](const SCRallyQuitResp& r) {
      // With another answer the player is still in the rally, so the screen stays.
      if (r.nOK == 1) close();
    });
    setUpdate([this](float) { tick(); });
  }

private:
  // The pointers lead to rows in the list and hold only until show empties it, so the entries are
  // made anew together with the rows.
  struct Member {
    int troop;
    Widget *row, *action;  // action: null when there is nothing that the player may do
  };

  Scroll& list() { return ui<Scroll>("ScrollView_member"); }
  const BattleIngRallyItem* find() const { return battleDataMgr->rally(_rallyID); }
  // The first test keeps a player without an alliance, whose id is 0, from matching a side whose
  // id is 0 too.
  static bool attacks(const BattleIngRallyItem& rally) {
    return player().nGangID && rally.stAttk.nGangID == player().nGangID;
  }
  // Whoever does not attack is taken to stand with the defender; other then gives the attacker.
  static const BattleRallySide& mine(const BattleIngRallyItem& r) { return attacks(r) ? r.stAttk : r.stDef; }
  static const BattleRallySide& other(const BattleIngRallyItem& r) { return attacks(r) ? r.stDef : r.stAttk; }
  static bool leads(const BattleIngRallyItem& rally) { return mine(rally).nLeaderPid == player().pid; }
  static bool isOut(const BattleIngRallyItem& rally) { return rally.nState == RALLYSTATE_GOOUT; }
  static double left(double end) { return std::max(0., end - serverNow()); }

  void onEnter() override { show(); }
  void show() {
    auto* rally = find();
    if (!rally) return;  // `tick` closes it, unless the server is telling all rallies anew
    showTarget(*rally);
    // The rows are about to be removed, so the open ones are remembered by troop and opened again
    // when they are rebuilt.
    std::set<int> open;
    for (auto& member : _members)
      if (_folding.isOpen(*member.row)) open.insert(member.troop);
    // Goes before the rows, to which its entries point.
    _members.clear();
    list().inner().removeChildren();
    _folding.bind(list(), {});
    auto& side = mine(*rally);
    for (auto& unit : side.vUnit) addMember(*rally, unit, open.contains(unit.nTpID));
    if (!isOut(*rally)) {
      // Each free place gets an empty row: 3 units with 5 places leave two. GANG_PLAYERMAX caps
      // the number that the rally names.
      int places = std::min(side.nMaxCnt, int(GANG_PLAYERMAX));
      for (int place = int(side.vUnit.size()); place < places; place++) {
        auto& row = add("Panel_empty");
        onRelease(row, [this] { join(); });
        if (!attacks(*rally)) ui<Text>(row, "Text_join").setText(texts::map::roomForAid());
      }
      if (int(side.vUnit.size()) <= side.nMaxCnt) {
        auto& locked = add("Panel_locked");
        if (!attacks(*rally)) ui<Text>(locked, "Text_lock").setText(texts::map::noMoreAid());
      }
    }
    _folding.arrange();
    // Fills in times, states and the bottom at once, not only at the next update.
    tick();
  }
  // The name must be one of those taken out in the constructor; for another the map would yield a
  // null pattern.
  Widget& add(const char* pattern) { return list().inner().add(_patterns[pattern]->clone()); }

  void showTarget(const BattleIngRallyItem& rally) {
    auto& panel = ui("Panel_target");
    bool attack = attacks(rally);
    for (auto* name : {"Image_bg_atk", "Image_bg_attack"}) ui(panel, name).visible = attack;
    for (auto* name : {"Image_bg_def", "Image_bg_defense"}) ui(panel, name).visible = !attack;
    auto& side = mine(rally);
    ui<Text>(panel, "Text_user").setText(side.strName);
    ui<Text>(panel, "Text_target_user").setText(other(rally).strName);
    ui<Text>(panel, "Text_coord").setText(utils::coordinates(TilePos(other(rally).nPos)));
    ui(panel, "Text_coord").visible = other(rally).nPos;  // else the radar does not tell
    ui<Text>(panel, "Text_fleets")
        .setText(texts::FleetsStatusTips(toDiamondChar(side.nCurShipNum), toDiamondChar(side.nMaxShipNum)));
    ui<Text>("Panel_members/num_member").setText(std::to_string(side.vUnit.size()));
    // Only someone who helps a defender gets this button. tick reads the flag again to decide
    // whether the bottom is shown.
    ui("Panel_bottom/Button_reinforcement").visible = !attack && !leads(rally);
  }

  void addMember(const BattleIngRallyItem& rally, const RallyIngUnit& unit, bool open) {
    auto ships = shipRows::of(unit.stShipInfo);
    auto& row = add("Panel_member");
    ui<Text>(row, "Text_name").setText(unit.strName);
    if (!attacks(rally)) ui<Text>(row, "Text_rallied").setText(texts::map::defends());
    ui<Text>(row, "Text_fleet").setText(texts::FleetsTips() + toDiamondChar(shipRows::total(ships)));
    utils::loadPlayerIcon(ui<Image>(row, "Panel_head/Image_head"), unit.nIconID);
    std::vector<Widget*> contents;
    // Lower tiers come first, and within one tier the order is by Job.
    std::ranges::sort(ships, {}, [](auto& some) { return std::pair(some.type->ship_tier, some.type->Job); });
    for (auto& four : shipRows::inOrder(ships))
      shipRows::show(*contents.emplace_back(&add("Panel_fleet")), four, {.named = true, .plainTier = true});
    bool own = unit.nPid == player().pid;
    Widget* action = nullptr;
    // The leader may act on the fleets of others, and everyone else only on their own. So exactly
    // one of the two must be true, and once the rally has set out there is no action at all.
    if (!isOut(rally) && own != leads(rally)) {
      contents.push_back(action = &add("Panel_action"));
      // The troop's number is copied, because the tap comes after this call, when the reference to
      // unit need not hold any more.
      onRelease(ui(*action, "Button_speedup"), [this, id = unit.nTpID] {
        utils::createEmailView<BattleSpeedUpLayer>(*this, MarchLine{.troop = id, .rally = _rallyID});
      });
      onRelease(ui(*action, "Button_Repatriate"), [this, id = unit.nTpID] { sendHome(id); });
    }
    _folding.add(row, contents, open);
    _members.push_back({unit.nTpID, &row, action});
  }
  void sendHome(int troop) {
    // The rally may have ended since the row was made.
    auto* rally = find();
    if (!rally) return;
    auto question = attacks(*rally) ? texts::rallyFireText() : texts::map::sendsAidHome();
    utils::createView<CommonConfirmView>(question, this->own([this, troop] {
      networkManager->send2Socket(CSRallyQianfanReq{.nRallyID = _rallyID, .nTpID = troop});
    }));
  }

  // The order of the checks matters: a leader is turned away first, a defender is led to the
  // reinforcement instead, and only an attacker whom allOut does not stop reaches breakingShield
  // and the choice of ships.
  void join() {
    auto* rally = find();
    if (!rally) return;
    auto& side = mine(*rally);
    if (leads(*rally)) return utils::toast(texts::map::oneTeamOnly(), uiConfig::dungeonNoticeIcon);
    if (!attacks(*rally)) return unionMgr->getMemberInforceInfo(side.nLeaderPid);  // stands by the one under attack
    if (dispatch::allOut()) return;
    dispatch::breakingShield(own([this] { chooseShips(); }));
  }
  void chooseShips() {
    // This runs as a callback, so the rally is looked up again and may be gone.
    auto* rally = find();
    if (!rally) return;
    auto& side = mine(*rally);
    // Ships that still fit in: 380 of 500 leave 120.
    int room = side.nMaxShipNum - side.nCurShipNum;
    utils::createView1<BattlePrepareLayer>(
        SendFleet(&everyone(),  // when the rally has ended meanwhile, and this screen with it, the server says so
                  [rally = _rallyID](int, const Formation& fleet, bool) {
                    // Holds the rally's number instead of this, since the screen may be gone when
                    // the fleet is chosen.
                    networkManager->send2Socket(CSRallyAddUnitReq{.nRallyID = rally, .stFM = fleet});
                  }),
        0, March::mass, MapTile(), room > 0 ? room : -1);  // -1: it is full
  }

  void tick() {
    auto* rally = find();
    if (!rally) return close();
    showTime(ui("Panel_target"), *rally);
    // Disbanding is for the leader of an attack that has neither set out nor run out of time. The
    // time runs out without any new data, so this has to be asked on every update.
    bool ends = ui("Panel_bottom/Button_disband").visible =
        attacks(*rally) && leads(*rally) && !isOut(*rally) && left(rally->nEndTime) > 0;
    showBottom(ends || ui("Panel_bottom/Button_reinforcement").visible);
    // A member whose unit is no longer in the rally keeps its last state until show drops the row.
    for (auto& member : _members) {
      auto& units = mine(*rally).vUnit;
      auto unit = std::ranges::find(units, member.troop, &RallyIngUnit::nTpID);
      if (unit != units.end()) showState(member, *unit);
    }
  }
  void showBottom(bool show) {  // without a button there is more room for members
    auto& bottom = ui("Panel_bottom");
    // exchange stores the new state and returns the old one. Without this way out the list would
    // grow or shrink again on every update.
    if (std::exchange(bottom.visible, show) == show) return;
    // With a bottom 100 high, hiding it makes the list 100 higher and moves it down by 50, half
    // the gain, so that its upper edge stays where it was.
    float more = show ? -bottom.size.y : bottom.size.y;
    list().resize(list().size + Vec2{0, more});
    list().pos.y -= more / 2;
    _folding.arrange();
  }
  void showTime(Widget& panel, const BattleIngRallyItem& rally) {
    showBar(panel, isOut(rally) ? texts::MarchingTips() : texts::RallyingTips(), rally.nStartTime, rally.nEndTime);
  }
  void showBar(Widget& panel, const std::string& what, double begin, double end) {
    // At least one second, so that equal times do not lead to a division by zero.
    double all = std::max(1., end - begin);
    // With 25 of 100 seconds left the bar stands at 75. Before the beginning more than the whole
    // span is left, and min then holds the bar at 0.
    ui<Bar>(panel, "Image_countingbar_bg/Image_bar").percent = float(100 * (1 - std::min(1., left(end) / all)));
    ui<Text>(panel, "Image_countingbar_bg/Text_count").setText(what + GetTime(left(end)));
  }
  void showState(const Member& member, const RallyIngUnit& unit) {
    bool flies = unit.state == RALLYSTATE_MOVEING;
    auto& row = *member.row;
    // Either the flight and its time are shown or the note that the fleet has joined, never both.
    ui(row, "Text_rallying").visible = ui(row, "Text_rallyingtime").visible = flies;
    ui(row, "Text_rallied").visible = !flies;
    ui<Text>(row, "Text_rallyingtime").setText(GetTime(left(unit.nMoveEndTime)));
    if (!member.action) return;
    auto& action = *member.action;
    ui(action, "Button_speedup").visible = ui(action, "Image_countingbar_bg").visible = flies;
    // This goes by the clock and not by the state, so the button appears as soon as the flight
    // time is up, even before new data say so.
    ui(action, "Button_Repatriate").visible = left(unit.nMoveEndTime) <= 0;
    showBar(action, texts::MarchingTips(), unit.nMoveStartTime, unit.nMoveEndTime);
  }

  const int _rallyID;
  std::map<std::string, std::shared_ptr<Widget>> _patterns;  // of the rows
  std::vector<Member> _members;
  utils::FoldingList _folding;
};
OPENS(MassDetailLayer);
