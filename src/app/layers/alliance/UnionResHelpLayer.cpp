/*
 * Loads up to four resources for an ally and sends them to his base. onEnter() asks for the
 * distance and for the level of his base; the content stays hidden until the level comes and
 * show() starts with empty amounts. Slider and text field both end in choose(), which takes or
 * refuses the new amount and repaints the row and the totals. send() asks for confirmation and
 * then sends what _amounts holds at that moment.
 */
#include "common/Parameters.h"
#include "engine/core/Numbers.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/map.h"
#include "gen/tables/resData_res.h"
#include "gen/Texts.h"
#include "gen/texts/alliance.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/Player.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Toast.h"
#include "src/framework/GlobalTools.h"

using utils::toDiamondChar;

/// Sends an ally resources: as much as the freighters carry of what his base can use, less the Market's tax.
class UnionResHelpLayer : public BasicLayer {
public:
  UnionResHelpLayer(int ally, const std::string& /*his name*/, int position) : _ally(ally), _position(position) {
    initUI("res/ui/Layer/alliance_resourcehelp.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_bottom/Button_reshelp", [this] { send(); });
    ui("Panel_content").visible = false;
    ui<Text>("Panel_bottom/Button_reshelp/Text_timeleft").setText("");
    for (size_t i = 0; i < goods.size(); i++) {
      auto& row = this->row(i);
      ui<Image>(row, "Image_icon").setFrame(uiConfig::ResIconArray[goods[i].type]);
      ui<Slider>(row, "Slider_useitem").onChange = [this, i](float percent) {
        // The slider gives a share of mostOf(), and the fraction is cut off: 50 percent of 999 is
        // taken as 499.
        choose(i, int64_t(double(mostOf(i)) * percent / 100));
      };
      ui<Edit>(row, "TextField_num").onEnd = [this, i] { choose(i, typed(i)); };
    }
    // Distance divided by speed gives the time on the button, so 600 at a speed of 20 shows as 30
    // put through GetTime(). The max() guards against dividing by a speed of 0.
    listen(onSCForecastMoveNeedTimeResp, [this](const SCForecastMoveNeedTimeResp& r) {
      ui<Text>("Panel_bottom/Button_reshelp/Text_timeleft")
          .setText(GetTime(r.nDistance / std::max(utils::getParaValue(para::FreighterSpeed), 1)));
    });
    listen(onSCGangMemSInfoResp, [this](const SCGangMemSInfoResp& r) { show(r.nMainCityLv); });
  }

private:
  struct Goods {
    int type, row;  // row: of resData_res
    // At least 1, so that a resource with no weight in the table still takes up room. The 64 bits
    // carry over to the products of amount and weight.
    int64_t weight() const { return std::max(tables::resData_res[row].Weight, 1); }
  };
  // The order matters beyond this table: index i also picks Panel_s1 to Panel_s4 and the entry of
  // _amounts, and send() assigns those entries to its fields by number.
  static constexpr std::array<Goods, 4> goods{{{GAME_RESOURCE_TYPE_CRYSTAL, 1},
                                               {GAME_RESOURCE_TYPE_ELEC, 2},
                                               {GAME_RESOURCE_TYPE_GAS, 3},
                                               {GAME_RESOURCE_TYPE_ANTIMASTER, 4}}};
  Widget& row(size_t i) { return ui("Panel_content/Panel_res_select/Panel_s" + std::to_string(i + 1)); }

  void onEnter() override {
    networkManager->send2Socket(CSForecastMoveNeedTimeReq{
        .nBeginPos = player().nBasePos, .nEndPos = _position, .nMoveType = TroopMoveDest_Exchange});
    networkManager->send2Socket(CSGangMemSInfoReq{.pid = _ally});
  }

  int64_t load() const {
    int64_t all = 0;
    for (size_t i = 0; i < goods.size(); i++) all += _amounts[i] * goods[i].weight();
    return all;
  }
  /// At the slider's end.
  int mostOf(size_t i) const { return std::min(stockOf(goods[i].type), player().nResGiveMax); }
  /// What is no number changes nothing.
  int64_t typed(size_t i) {
    auto text = ui<Edit>(row(i), "TextField_num").text();
    // Lets a grouped number be read back: 12,500 becomes 12500.
    std::erase(text, ',');
    return wholeNumber<int64_t>(text).value_or(_amounts[i]);
  }
  /// What doesn't fit beside the others is not taken.
  void choose(size_t i, int64_t amount) {
    // What the load leaves free, plus what this resource takes up itself, since its amount is
    // being replaced. With a limit of 1000, 600 loaded of others and 40 of weight 5 here, the load
    // is 800 and the room 1000 - 800 + 200 = 400. So 80 is taken, but 81 would weigh 405 and the
    // 40 stays.
    int64_t room = player().nResGiveMax - load() + _amounts[i] * goods[i].weight();
    if (amount >= 0 && amount * goods[i].weight() <= room) _amounts[i] = int(amount);
    // Also runs after a refusal, so that slider and text field go back to the amount that was
    // kept.
    showAmount(i);
    showTotals();
  }
  void showAmount(size_t i) {
    int most = mostOf(i);
    // With nothing in stock or no load limit mostOf() is 0, and the slider is put at 0 instead of
    // dividing by it.
    ui<Slider>(row(i), "Slider_useitem").setPercent(most ? 100.f * float(_amounts[i]) / float(most) : 0);
    ui<Edit>(row(i), "TextField_num").setText(toDiamondChar(_amounts[i]));
  }

  void show(int level) {  // of the ally's base
    ui("Panel_content").visible = true;
    auto usable = playerDataMgr->getResUnlockList(level);
    // Back to zero before the rows are shown or hidden, so that no amount remains in a row the
    // ally's base can't use.
    _amounts = {};
    for (size_t i = 0; i < goods.size(); i++) {
      row(i).visible = usable.contains(goods[i].type);
      ui<Text>(row(i), "num_stock").setText(utils::formatnumberCharE(stockOf(goods[i].type)));
      showAmount(i);
    }
    ui<Scroll>("Panel_content/Panel_res_select").stack(10);
    auto tax = utils::perMille(player().nResTax);
    // Drops a decimal that says nothing: 5.0% becomes 5%, while 5.5% stays.
    if (tax.ends_with(".0%")) tax.replace(tax.size() - 3, 3, "%");
    ui<Text>("Panel_content/Panel_taxrate/Text_tax").setText(texts::TaxRateTips() + tax);
    showTotals();
  }
  void showTotals() {
    ui<Text>("Panel_content/Panel_taxrate/Text_num")
        .setText(texts::CargoLoadTips() + toDiamondChar(load()) + "/" + toDiamondChar(player().nResGiveMax));
    for (size_t i = 0; i < goods.size(); i++) {
      // nResTax is in thousandths, and the 999 rounds what arrives upwards. Of 101 at a tax of 50,
      // 101 * 950 + 999 is 96949, which gives 96. Reckoned in 64 bits, because an amount of some
      // millions times 1000 no longer fits an int.
      int64_t arrives = (int64_t(_amounts[i]) * (1000 - player().nResTax) + 999) / 1000;
      ui<Text>(row(i), "num_result").setText(toDiamondChar(arrives));
    }
  }

  void send() {
    // An empty load has two explanations: with a load limit nothing has been chosen yet, without
    // one nothing can be.
    if (!load())
      return utils::toast(player().nResGiveMax > 0 ? texts::resHelpErrorText() : texts::alliance::needsMarket());
    utils::createView<CommonConfirmView>(texts::resHelpConfirmText(), own([this] {
                                           networkManager->send2Socket(CSTroopOutGiveResReq{.nTargetPos = _position,
                                                                                            .nANTIMASTER = _amounts[3],
                                                                                            .nCRYSTAL = _amounts[0],
                                                                                            .nELEC = _amounts[1],
                                                                                            .nGAS = _amounts[2]});
                                           close();
                                         }));
  }

  const int _ally, _position;
  std::array<int, goods.size()> _amounts{};
};
OPENS(UnionResHelpLayer);
