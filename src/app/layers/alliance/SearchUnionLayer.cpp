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
#include "src/app/util/Navigation.h"

/// Alliances to look at and to join, and the founding of one's own.
class SearchUnionLayer : public BasicLayer {
public:
  SearchUnionLayer() {
    initUI("res/ui/Layer/alliance_joinalliance.xml");
    onRelease("Panel_top/Button_back", [this] { close(); });
    auto& wanted = ui<Edit>("TextField_1");
    onRelease("Button_search", [&wanted] {
      auto name = utils::trimmed(wanted.text());
      if (name.empty()) unionMgr->getRecommndUnion();
      else unionMgr->searchUnion(name);
    });
    listen(onSCRecommendGangResp, [this](const SCRecommendGangResp& r) { show(r.list.vResult); });
    listen(onSCSearchGangResp, [this](const SCSearchGangResp& r) { show(r.list.vResult); });
    listen(REFRESH_UNION_BASIC_INFO, [this] {  // some may have come to an end
      auto left = _shown;
      auto isGone = [this](auto& one) { return _known.contains(one._id) && !unionMgr->getUnionBasicData(one._id); };
      if (std::erase_if(left, isGone)) show(left);
    });

    auto& form = ui("Panel_creatalliance_bg/Panel_create");
    _name.bind(form, UnionMgr::Name::alliance);
    listen(onSCGangCheckDunNameResp, [this](const SCGangCheckDunNameResp& r) { _name.answered(r); });
    onRelease("Panel_bottom/Button_creatalliance", [this] { openForm(true); });
    onRelease(ui(form, "Button_close"), [this] { openForm(false); });
    onRelease(ui(form, "Button_create"), [this] { found(); });

    std::vector<GangSearchItem> open;
    for (auto& known : unionMgr->getRecommndUnionList()) open.push_back(alliances::about(known));
    show(open);
    if (!player().nJoinedGang) run(seq({delay(.1f), call([] { utils::createView<UnionJoinRewardLayer>(); })}));
  }

private:
  /// They appear one after another.
  void show(const std::vector<GangSearchItem>& alliances) {
    _shown = alliances;
    _known.clear();
    for (auto& one : alliances)
      if (unionMgr->getUnionBasicData(one._id)) _known.insert(one._id);
    ui("Text_nobody").visible = alliances.empty();
    auto& list = ui<List>("ScrollView_menu");
    list.setRows(alliances.size(), [this, alliances](Widget& row, size_t index) {
      alliance::show(row, alliances[index]);
      onRelease(row, [id = alliances[index]._id] { utils::createView1<ViewUnionLayer>(id, true); });
    });
    list.scrollTo({0, 0});
    float wait = 0;
    for (auto& row : list.inner().children()) {
      row->stopActions();
      row->opacity = 0;
      row->run(seq({delay(wait += .03f), fadeIn(.1f)}));
    }
  }

  static bool isFree() {
    return buildMgr().levelOf(buildings::CommandCenter) >= utils::getParaValue(para::FreeAllianceLevel);
  }
  void openForm(bool open) {
    ui("Panel_creatalliance_bg").visible = open;
    auto& form = ui("Panel_creatalliance_bg/Panel_create");
    bool may = player().nGangID <= 0;
    ui(form, "Button_create").visible = may;
    ui<Text>(form, "Text_price")
        .setText(!may       ? texts::alliance::leaveBeforeFounding()
                 : isFree() ? texts::alliance::foundingIsFree()
                            : texts::alliance::foundingCosts(utils::getParaValue(para::FreeAllianceLevel),
                                                             utils::getParaValue(para::AlliancePrice)));
  }
  void found() {
    _name.take([this](const std::string& name) {
      if (!ui("Panel_creatalliance_bg").visible) return;  // closed meanwhile
      auto slogan = ui<Edit>("Panel_creatalliance_bg/Panel_create/TextField_slogan").text();
      if (isFree()) return unionMgr->createUnion(name, slogan);
      utils::createView<BuyConfirmCommonView>(texts::unionConfirmText11(), texts::unionConfirmText12(),
                                              utils::getParaValue(para::AlliancePrice),
                                              own([name, slogan] { unionMgr->createUnion(name, slogan); }));
    });
  }

  alliance::NameField _name;
  std::vector<GangSearchItem> _shown;
  std::set<int> _known;  // those of them of which the server has told more: it tells their end, too
};
OPENS(SearchUnionLayer);
