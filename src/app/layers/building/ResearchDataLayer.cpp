/*
 * Shows what the next level of one technology needs and sends the order to research it, either in
 * the usual time or at once for a price. showNeeds() rebuilds the list of requirements and sets
 * both buttons. watchAcademy() runs on each update and calls it again when the Academy's research
 * changes or its time runs out; in between it refreshes only the waiting text and the price.
 * _underWay and _busyWith record the state that the list was last built from.
 */
#include <cmath>

#include "common/Costs.h"
#include "gen/protocol/buildings.h"
#include "gen/tables/technology_data.h"
#include "gen/Texts.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/layers/building/ResearchLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Prices.h"
#include "src/framework/audio.h"
#include "src/framework/GlobalTools.h"

using Level = tables::technology_dataRow;

/// A technology that can be researched: what its next level brings and needs, and the two ways to have it.
class ResearchDataLayer : public ResearchLayer {
public:
  explicit ResearchDataLayer(int technology) : _technology(technology) {
    initUI("res/ui/Layer/city_build_tech_2_condition.xml");
    closesAside();
    onRelease("Panel_dialog/Button_research", [this] { research(false); });
    onRelease("Panel_dialog/Button_now", [this] {
      utils::createView1<BuyConfirmCommonView>(texts::rescueConfirmSpeedUpText(), texts::rescueConfirmSpeedUpTipsText(),
                                               offer(), own([this] { research(true); }));
    });
    onRelease(ui(needs(), "Panel_build_undone/Button_speedup"),
              [this] { utils::createView<BuyConfirmCDCreditLayer>(_busyWith); });
    setUpdate([this](float) { watchAcademy(); });
  }

private:
  void onEnter() override { show(); }
  void show() {
    if (auto* unit = unitOf(_technology)) showHead(*unit, &next());
    ui<Text>("Panel_dialog/Button_research/Text_timeleft").setText(GetTime(utils::researchSeconds(next())));
    showNeeds();
  }

  const Level& next() const {
    auto* unit = unitOf(_technology);
    // A row's id is technology * 100 + level: technology 203 at level 4 asks for row 20305. When
    // the store has no such unit, row 0 is asked for.
    return tables::technology_data[unit ? _technology * 100 + unit->nowLevel + 1 : 0];
  }
  Scroll& needs() { return ui<Scroll>("Panel_dialog/ScrollView_requirement"); }

  void showNeeds() {
    for (auto& row : needs().inner().children()) row->visible = false;
    // Both run before they are combined. A plain && between the calls would leave the rows of the
    // former technologies hidden whenever the Academy fails.
    bool ready = showAcademy(), known = showFormers();
    _allowed = ready && known;
    bool paid = utils::showCosts(needs(), costsOf(next()));
    ui("Panel_dialog/Button_research").enable(_allowed && paid);
    showPrice();
    utils::fitRows(ui("Panel_dialog"), needs());
  }
  void showPrice() {
    int price = utils::computeTechCostTime(next());
    auto& now = ui("Panel_dialog/Button_now");
    // Missing resources disable only the other button. This one asks for _allowed and a balance
    // that covers the price.
    now.enable(_allowed && price <= player().nRMB);
    ui<Text>(now, "num_gold").setText(utils::toDiamondChar(price));
  }

  /// One research at a time, in an Academy that is large enough.
  bool showAcademy() {
    _underWay = underWay();
    _busyWith = busyWith();
    if (_busyWith)
      utils::showNeed(needs(), {"Panel_build_undone", "ic_clock.png", busyText(), "", false, "Button_speedup"});
    int level = next().DependLvevl;
    auto icon = picture(buildings::Academy, level), name = texts::ResearchDataNeedAcademyTips(level);
    return utils::showNeed(
               needs(), {"Panel_academy", icon, name, "", slotAt(buildings::AcademyPlace).netData.nLevel >= level}) &&
           !_busyWith;
  }
  bool showFormers() {
    auto* unit = unitOf(_technology);
    bool all = true;
    // Rows are numbered by position, so the second former uses Panel_former2. A former that the
    // store does not know keeps its row hidden and does not block the research.
    for (size_t i = 0; unit && i < unit->formerArray.size(); i++)
      if (auto* former = unitOf(unit->formerArray[i])) {
        auto row = "Panel_former" + std::to_string(i + 1), name = texts::ResearchDataNeedLVTips(former->row->Name, 1);
        // &= still calls showNeed() after an unmet former, so that each row gets shown.
        all &= utils::showNeed(needs(), {row, "bulup_xtb01.png", name, "", former->nowLevel > 0});
      }
    return all;
  }

  static int underWay() {
    auto* research = work();
    return research ? research->_id : 0;
  }
  // A countdown at 0 no longer blocks the Academy, though underWay() still gives its id. The list
  // is therefore rebuilt when the time runs out and again when the countdown itself goes away.
  static int busyWith() { return underWay() && work()->nLeftTime > 0 ? underWay() : 0; }
  std::string busyText() const {
    auto* busy = countdown(_busyWith);
    auto* unit = running();
    return texts::ResearchDataLayerTips(unit ? unit->row->Name : "", GetTime(busy ? std::ceil(busy->nLeftTime) : 0));
  }
  void watchAcademy() {
    if (_busyWith != busyWith() || _underWay != underWay()) showNeeds();
    else if (_busyWith) {
      ui<Text>(needs(), "Panel_build_undone/Text_name").setText(busyText());
      showPrice();
    }
  }

  /// Of this very level, while the Academy is free.
  Offer offer() const {
    // Keeps the table row and not the layer, and checks again at each call: row 20305 belongs to
    // technology 203, and the offer is empty unless that stands at level 4 and the Academy is
    // free.
    return [level = &next()]() -> std::optional<Terms> {
      auto* unit = unitOf(level->id / 100);
      if (!unit || unit->nowLevel + 1 != level->Level || busyWith()) return {};
      return Terms{utils::computeTechCostTime(*level)};
    };
  }
  void research(bool atOnce) {
    // If sending fails, the dialog stays open and no sound is played.
    if (!networkManager->send2Socket(CSTechLevelupReq{.nID = next().id, .bRMB = atOnce})) return;
    audio::playSound("sound/city_researchstart.wav");
    close();
  }

  const int _technology;
  int _underWay = 0;      // the research whose end may bring what is missing
  int _busyWith = 0;      // the countdown that the Academy waits for
  bool _allowed = false;  // nothing but resources is missing
};
OPENS(ResearchDataLayer);
