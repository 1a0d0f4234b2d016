/*
 * Forms the entry to everything about the alliance: getMyUnion() opens the main screen for a
 * member and the search for everybody else. The main screen leads on to the others and shows the
 * alliance's data from unionMgr, hints with counts, and a log that comes in pages from the server.
 * On entering it asks for new data and at once draws what is already held; later events replace
 * it. The territory screen has nothing but its layout and a way back.
 */
#include "common/Alliances.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/tables/alliance_log_game_text.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/chat/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Times.h"

/// The player's own alliance: what it is, where to go, what has happened.
class UnionLayer : public BasicLayer {
public:
  UnionLayer() {
    initUI("res/ui/Layer/alliance_main.xml");
    // This one clears the views, where the other screens close only themselves.
    onRelease("Panel_top/Button_back", [] { utils::clearViews(); });
    leadsTo<UnionStoreLayer>("Panel_menu/ScrollView_menu/Panel_alliancestore");
    leadsTo<UnionBBSLayer>("Panel_menu/ScrollView_menu/Panel_alliancemessage");
    leadsTo<UnionTech>("Panel_menu/ScrollView_menu/Panel_alliancetech");
    leadsTo<UnionBattle>("Panel_menu/ScrollView_menu/Panel_alliancebattle");
    leadsTo<SearchPlayerLayer>("Panel_bottom/Panel_invite");
    leadsTo<UnionMemberLayer>("Panel_bottom/Panel_member");
    leadsTo<UnionManagerLayer>("Panel_bottom/Panel_manage");
    onRelease("Panel_menu/ScrollView_menu/Panel_alliancehelp", [] { utils::createView1<UnionCDList>(); });
    onRelease("Panel_menu/ScrollView_menu/Panel_allianceteritory", [] { utils::createView1<UnionTerritoryLayer>(); });
    // mine() may be null; then the button does nothing.
    onRelease("Panel_bottom/Panel_mailall", [] {
      if (auto* mine = unionMgr->mine()) utils::createView1<MaillAllLayer>(mine->strName);
    });

    onRelease("Panel_log", [this] { reveal(ui("Panel_log_expand"), true); });
    onRelease("Panel_log_expand/Panel_bottom", [this] { reveal(ui("Panel_log_expand"), false); });
    _log.bind(ui<List>("Panel_log_expand/Panel_log/ScrollView_log"), "res/ui/Node/alliance_event.xml", fill,
              [](int skip) {
                networkManager->send2Socket(CSGetGangOptLogReq{.nSkip = skip, .nCnt = 20, .nGangId = player().nGangID});
              });

    listen(REFRESH_UNION_BASIC_INFO, [this] { show(); });
    // These events change only the counts, so the rest of the screen is left alone.
    for (auto event : {CHANGE_NEED_HELP, REFRESH_RALLY, REFRESH_ATTACKLIST, DELETE_ATTACKLIST})
      listen(event, [this] { showHints(); });
    listen(onSCGetGangOptLogResp, [this](const SCGetGangOptLogResp& r) {
      // The answer is const, so a copy is sorted, the latest first: times 10, 30, 20 become 30,
      // 20, 10. Entries of the same time keep the server's order.
      auto page = r.log.vInfo;
      std::ranges::stable_sort(page, std::greater{}, &GangOptItem::nTime);
      _log.add(page);
      ui("Panel_log_expand/Panel_log/Text_nothing").visible = !_log.newest();
      showLast();
    });
    refreshCallback = [this] { show(); };
  }

private:
  // For screens that are made from an alliance's id. The id is read at the click, not when this
  // screen is built, so a change in between counts.
  template <class Screen>
  void leadsTo(const char* entry) {
    onRelease(entry, [] { utils::createView1<Screen>(player().nGangID); });
  }

  void onEnter() override {
    unionMgr->getUnion(player().nGangID);
    _log.update();
    show();
    showLast();
  }
  void onExit() override { networkManager->send2Socket(CSGangLevelUI{.nOK = 1}); }

  void show() {
    // Without data the panel keeps what it shows; the hints do not depend on it.
    if (auto* mine = unionMgr->mine()) alliance::show(ui("Panel_info"), alliances::about(*mine));
    showHints();
  }
  void showHints() {
    // Both hints work alike: the entry's name leads to its hint, and a count of 0 hides it.
    for (auto& [entry, count] :
         {std::pair{"Panel_alliancebattle", battleDataMgr->unseen()}, {"Panel_alliancehelp", player().nNeedGangHelp}}) {
      auto& hint = ui(ui("Panel_menu/ScrollView_menu"), entry + std::string("/Image_hint"));
      hint.visible = count > 0;
      ui<Text>(hint, "num_font").setText(std::to_string(count));
    }
  }

  static float fill(Widget& row, const GangOptItem& event, size_t) {
    auto* kind = tables::alliance_log_game_text.find(event.nType);
    // A type that is not in the table looks like an announcement. The table names the panel to
    // show, and the others are hidden.
    std::string look = kind ? kind->_panel_index : "Panel_log_announce";
    for (auto* each : {"Panel_log_announce", "Panel_log_joinalliance", "Panel_log_allianceattack"})
      utils::find(row, each).visible = look == each;
    utils::find<Text>(row, "Text_time").setText(utils::localTime(event.nTime));
    auto& text = utils::find<Text>(row, "Text_log");
    text.setText(event.text);
    // The height follows the text: one that measures 46 makes a row of 100.
    return text.measured().y + 54;
  }
  void showLast() {
    // The folded log shows only the latest entry, shortened with a limit of 52. As long as there
    // is none, both texts are emptied.
    auto* last = _log.newest();
    ui<Text>("Panel_log/Panel_log_announce/Text_log").setText(last ? utils::shortened(last->text, 52) : "");
    ui<Text>("Panel_log/Panel_time/Text_time").setText(last ? utils::localTime(last->nTime) : "");
  }

  alliance::Annals<GangOptItem> _log;
};
OPENS(UnionLayer);

class UnionTerritoryLayer : public BasicLayer {
public:
  UnionTerritoryLayer() {
    initUI("res/ui/Layer/alliance_territory.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
  }
};
OPENS(UnionTerritoryLayer);

// An id of 0 or less means that the player has no alliance.
void UnionMgr::getMyUnion() const {
  if (player().nGangID > 0) utils::createView1<UnionLayer>();
  else utils::createView1<SearchUnionLayer>();
}
