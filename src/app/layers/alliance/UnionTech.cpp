/*
 * Lists the alliance's technologies in foldable groups, from which members donate or start
 * research. show() adds a group once allLevels() reaches its Dis and then keeps it; its rows are
 * stored by technology and repainted from unionMgr->_stTechInfo at each refresh. Between refreshes
 * a timer calls showTime() every second for the research that is running. A tap on a row opens the
 * donation screen or says what is missing, and the research button sends its request straight to
 * the server.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/tables/alliance_technology_group.h"
#include "gen/tables/alliance_technology_index.h"
#include "gen/Texts.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/alliance/Technology.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Lists.h"
#include "src/app/util/Rows.h"
#include "src/app/util/Toast.h"

/// What the alliance researches together. Members give to a technology until its stars are full, then its research can
/// start.
class UnionTech : public BasicLayer {
public:
  explicit UnionTech(int /*alliance*/) {
    initUI("res/ui/Layer/alliance_tech.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    _head = utils::takeOut(ui(list(), "Panel_tech_lv"));
    _row = utils::takeOut(ui(list(), "Panel_techbar"));
    _folding.bind(list(), {.gap = 5, .gapBelowContent = 10});
    listen(REFRESH_UNION_BASIC_INFO, [this] { show(); });
    every(1, [this] { showTime(); });
  }

private:
  using Technology = alliance::Technology;
  Scroll& list() { return ui<Scroll>("ScrollView_item"); }

  void onEnter() override { show(); }
  void show() {
    ui<Text>("Panel_topbar/Panel_token/num_honor").setText(utils::toDiamondChar(player().nGangHonor));
    int levels = alliance::allLevels();
    for (auto& group : tables::alliance_technology_group) {
      // Dis decides whether a group is listed, Unlock whether its condition is shown. With 10 and
      // 20 the group is absent at 9 levels, listed with its condition at 15 and without it at 20.
      // The contains() test keeps a refresh from cloning the group twice.
      if (levels >= group.Dis && !_heads.contains(group.id)) add(group.id);
      if (_heads.contains(group.id)) showHead(*_heads[group.id], group, levels);
    }
    // The ids come from _stTechInfo itself, and at() relies on their staying there: it throws for
    // one that has gone.
    for (auto& [id, row] : _rows) showRow(*row, unionMgr->_stTechInfo.at(id));
    showTime();
  }

  void add(int group) {
    // The head goes into the list before its rows, so that they follow it. Its pointer is kept in
    // _heads, which also marks the group as added.
    auto& head = *(_heads[group] = &list().inner().add(_head->clone()));
    std::vector<Widget*> rows;
    // A technology's group is its id without the last two digits: 302 / 100 gives 3, so it belongs
    // to group 3.
    for (auto& [id, technology] : unionMgr->_stTechInfo)
      if (id / 100 == group) {
        // The same row is noted twice: in _rows to be repainted by id, and in rows to be folded
        // with its head.
        rows.push_back(_rows[id] = &list().inner().add(_row->clone()));
        fill(*rows.back(), *technology.row);
      }
    _folding.add(head, rows, true);
    _folding.arrange();
  }
  void fill(Widget& row, const tables::alliance_technology_indexRow& about) {
    ui<Text>(row, "Text_techname").setText(about.Name);
    ui<Image>(row, "Image_icon").setFrame(about.icon + ".png");
    // Whether the technology is open is asked at the tap, so a row made while it was closed needs
    // no new handler later. The lambda holds a reference, so the table's row must outlive the
    // widget.
    onRelease(row, [&about] {
      if (alliance::isOpen(about.id / 100)) utils::createView1<UnionTechDonate>(about.id);
      else utils::toast(texts::unionTechUnlock(about.Name));
    });
    onRelease(ui(row, "Button_research"),
              [&about] { networkManager->send2Socket(CSGangTechLevelUpReq{.UnitID = about.id}); });
  }

  void showHead(Widget& head, const tables::alliance_technology_groupRow& group, int levels) {
    ui<Text>(head, "Image_lv/num_lv").setText(std::to_string(group.id));
    auto& condition = ui<Text>(head, "Text_techcondition");
    condition.visible = levels < group.Unlock;
    condition.setText(texts::UnionTechNeedTips(levels, group.Unlock));
  }
  void showRow(Widget& row, const Technology& technology) {
    bool studied = alliance::isStudied(technology), mastered = !alliance::nextLevel(technology);
    // Research under way rules out being ready, so the button doesn't show beside the countdown
    // bar. The bar and the stars likewise take turns.
    bool ready = !studied && alliance::isReady(technology);
    ui<Text>(row, "Text_lv").setText(texts::AttkLevelTips() + std::to_string(technology.netdata.nLevel));
    ui(row, "Image_icon").grey = !alliance::isOpen(technology.row->id / 100);
    ui(row, "Image_countingbar_bg").visible = studied;
    ui(row, "Panel_stars").visible = !studied;
    ui(row, "Text_master").visible = mastered && !studied;
    ui(row, "Button_research").visible = ready;
    // An id other than 0 means that a research is running; the buttons of other ready technologies
    // then stay visible but can't be pressed.
    ui(row, "Button_research").enable(!unionMgr->_ganginfo.nTechLeveupDataID);  // one at a time
    // A row reacts only while donations make sense: not during research, not when no level is left
    // and not when it is ready to start. A closed technology in none of these states still reacts,
    // which lets the tap explain what it needs.
    row.touchable = !studied && !mastered && !ready;
    alliance::showStars(ui(row, "Panel_stars"), technology);
  }
  void showTime() {
    // The running technology may have no row, because none is running or its group isn't listed
    // yet, and its countdown may be unknown. Both must be found before the bar is touched.
    auto row = _rows.find(unionMgr->_ganginfo.nTechLeveupDataID);
    auto* research = cdMgr().getCDByID(unionMgr->_ganginfo.nTechLeveupCDID);
    if (row != _rows.end() && research) utils::showTime(ui(*row->second, "Image_countingbar_bg"), *research);
  }

  std::shared_ptr<Widget> _head, _row;   // patterns
  // Plain pointers to clones that stand in the list. They stay valid because nothing here takes a
  // head or a row out again.
  std::map<int, Widget*> _heads, _rows;  // by group and by technology
  utils::FoldingList _folding;
};
OPENS(UnionTech);
