/*
 * Lists alliances, first those already known and then whatever a recommendation or a search
 * brings, and opens one when its row is tapped. Over the list lies a form for founding an
 * alliance: the name is checked with the server, the price depends on the command center's level,
 * and create() sends the request. Name and slogan are kept as drafts when the screen is left and
 * taken up again on entering.
 */
#include "common/Alliances.h"
#include "common/Buildings.h"
#include "common/Parameters.h"
#include "gen/protocol/alliance.h"
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Alliance.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Drafts.h"
#include "src/app/util/Navigation.h"

/// Alliances to look at and to join, and the founding of one's own.
class SearchUnionLayer : public BasicLayer {
public:
  SearchUnionLayer() {
    initUI("res/ui/Layer/alliance_joinalliance.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
    auto& wanted = ui<Edit>("TextField_1");
    wanted.onEnd = [&wanted] {
      if (utils::checkStr(wanted.text()) != utils::validName) wanted.setText("");
    };
    onRelease("Button_search", [&wanted] {
      if (wanted.text().empty()) unionMgr->getRecommndUnion();
      else unionMgr->searchUnion(wanted.text());
    });
    listen(onSCRecommendGangResp, [this](const SCRecommendGangResp& r) { show(r.list.vResult); });
    listen(onSCSearchGangResp, [this](const SCSearchGangResp& r) { show(r.list.vResult); });

    auto& form = ui("Panel_creatalliance_bg/Panel_create");
    _name.bind(form, UnionMgr::Name::alliance);
    // The check comes first, since it may wipe the text that mark() then judges.
    _name.field().onReturn = [this] {
      _name.check();
      _name.mark();
    };
    listen(onSCGangCheckDunNameResp, [this](const SCGangCheckDunNameResp& r) {
      // The reply reaches each listener, so an empty field here is the sign that this form did not
      // ask.
      if (_name.text().empty()) return;  // somebody asks on the alliance's settings, above
      if (r.nOK == 1 || r.nOK == 2) _name.answered(r);
    });
    onRelease("Panel_bottom/Button_creatalliance", [this] { openForm(); });
    onRelease(ui(form, "Button_close"), [this] { reveal(ui("Panel_creatalliance_bg"), false); });
    onRelease(ui(form, "Button_create"), [this] { found(); });

    std::vector<GangSearchItem> open;
    for (auto& known : unionMgr->getRecommndUnionList()) open.push_back(alliances::about(known));
    show(open);
    if (!player().nJoinedGang) run(seq({delay(.1f), call([] { utils::createView<UnionJoinRewardLayer>(); })}));
  }

private:
  Edit& slogan() { return ui<Edit>("Panel_creatalliance_bg/Panel_create/TextField_slogan"); }
  void onEnter() override {
    bool named = utils::resumeDraft(_name.field(), utils::allianceName);
    // Both drafts have to be resumed. The name's result is therefore stored beforehand, and the
    // slogan's call stands left of the ||, where it cannot be skipped. Either one reopens the
    // form, unless the player is in an alliance by now.
    if ((utils::resumeDraft(slogan(), utils::allianceSlogan) || named) && player().nGangID <= 0) openForm();
  }
  void onExit() override {
    utils::leaveDraft(_name.field(), utils::allianceName);
    utils::leaveDraft(slogan(), utils::allianceSlogan);
  }

  /// They appear one after another.
  void show(const std::vector<GangSearchItem>& alliances) {
    ui("Text_nobody").visible = alliances.empty();
    auto& list = ui<List>("ScrollView_menu");
    // The lambda holds its own copy of the alliances, because rows may be filled after the
    // caller's list is gone.
    list.setRows(alliances.size(), [this, alliances](Widget& row, size_t index) {
      alliance::show(row, alliances[index]);
      onRelease(row, [id = alliances[index]._id] { utils::createView1<ViewUnionLayer>(id, true); });
    });
    list.scrollTo({0, 0});
    constexpr float each = .01f;
    float wait = 0;
    for (auto& row : list.inner().children()) {
      // A fade left from an earlier list would go on beside the new one, so it is stopped before
      // the row is made invisible. The waits then run 0, .01, .02 and so on, each row starting as
      // the one before it ends.
      row->stopActions();
      row->opacity = 0;
      row->run(seq({delay(wait), fadeIn(each)}));
      wait += each;
    }
  }

  // The parameter is the lowest level that founds for free: if it is 6, level 5 pays and level 6
  // does not.
  static bool isFree() {
    return buildMgr().levelOf(buildings::CommandCenter) >= utils::getParaValue(para::FreeAllianceLevel);
  }
  void openForm() {
    reveal(ui("Panel_creatalliance_bg"), true);
    auto& form = ui("Panel_creatalliance_bg/Panel_create");
    // A member can still open the form, but finds no button to create and is told to leave first.
    bool may = player().nGangID <= 0;
    ui(form, "Button_create").visible = may;
    ui<Text>(form, "Text_price")
        .setText(!may       ? texts::alliance::leaveBeforeFounding()
                 : isFree() ? texts::alliance::foundingIsFree()
                            : texts::alliance::foundingCosts(utils::getParaValue(para::FreeAllianceLevel),
                                                             utils::getParaValue(para::AlliancePrice)));
    _name.mark();
  }
  void found() {
    if (_name.text().empty()) return;
    // A free founding goes ahead at once; a paid one calls create() only from the confirmation.
    if (isFree()) return create();
    utils::createView1<BuyConfirmCommonView>(texts::unionConfirmText11(), texts::unionConfirmText12(),
                                             utils::getParaValue(para::AlliancePrice), own([this] { create(); }));
  }
  void create() { unionMgr->createUnion(_name.text(), slogan().text()); }

  alliance::NameField _name;
};
OPENS(SearchUnionLayer);
