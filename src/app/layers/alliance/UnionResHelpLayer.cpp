#include <cmath>

#include "common/Parameters.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/map.h"
#include "gen/tables/resData_res.h"
#include "gen/Texts.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/Player.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/map/Dispatch.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/CountPicker.h"
#include "src/app/util/Format.h"
#include "src/app/util/Toast.h"
#include "src/framework/GlobalTools.h"

using utils::toDiamondChar;

/// Sends an ally resources: as much as the freighters carry of what his base can use, less the Market's tax.
class UnionResHelpLayer : public BasicLayer {
public:
  UnionResHelpLayer(int ally, const std::string& name, int position) : _ally(ally), _position(position) {
    initUI("res/ui/Layer/alliance_resourcehelp.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_bottom/Button_reshelp", [this] { send(); });
    ui<Text>("Panel_title/Text_name").setText(name);
    ui("Panel_content").visible = false;
    ui<Text>("Panel_bottom/Button_reshelp/Text_timeleft").setText("");
    for (size_t i = 0; i < goods.size(); i++) {
      auto& row = this->row(i);
      ui<Image>(row, "Image_icon").setFrame(uiConfig::ResIconArray[goods[i].type]);
      _pickers[i].bind({.slider = &ui<Slider>(row, "Slider_useitem"),
                        .field = &ui<Edit>(row, "TextField_num"),
                        .less = &ui(row, "Slider_useitem/Button_-"),
                        .more = &ui(row, "Slider_useitem/Button_+")},
                       [this, i] {
                         _pickers[i].set(std::min(_pickers[i].count(), roomFor(i)));
                         showTotals();
                       });
    }
    listen(onSCForecastMoveNeedTimeResp, [this](const SCForecastMoveNeedTimeResp& r) {
      ui<Text>("Panel_bottom/Button_reshelp/Text_timeleft")
          .setText(GetTime(r.nDistance / std::max(utils::getParaValue(para::FreighterSpeed), 1)));
    });
    listen(onSCGangMemSInfoResp, [this](const SCGangMemSInfoResp& r) {
      _level = r.nMainCityLv;
      show();
    });
    listen(UPDATE_RES, [this] { show(); });
  }

private:
  struct Goods {
    int type, row;  // row: of resData_res
    int64_t weight() const {
      auto* about = tables::resData_res.find(row);
      return about ? std::max(about->Weight, 1) : 1;
    }
  };
  static constexpr std::array<Goods, 4> goods{{{GAME_RESOURCE_TYPE_CRYSTAL, 1},
                                               {GAME_RESOURCE_TYPE_ELEC, 2},
                                               {GAME_RESOURCE_TYPE_GAS, 3},
                                               {GAME_RESOURCE_TYPE_ANTIMASTER, 4}}};
  Widget& row(size_t i) { return ui("Panel_content/Panel_res_select/Panel_s" + std::to_string(i + 1)); }

  void onEnter() override {
    networkManager->send2Socket(CSForecastMoveNeedTimeReq{
        .nBeginPos = player().nBasePos, .nEndPos = _position, .nMoveType = TroopMoveDest_Exchange});
    networkManager->send2Socket(CSGangMemSInfoReq{.pid = _ally});
    show();
  }

  int64_t load() const {
    int64_t all = 0;
    for (size_t i = 0; i < goods.size(); i++) all += _pickers[i].count() * goods[i].weight();
    return all;
  }
  /// How many of one kind fit beside the others.
  int roomFor(size_t i) const {
    int64_t others = load() - _pickers[i].count() * goods[i].weight();
    return int(std::max<int64_t>(0, (player().nResGiveMax - others) / goods[i].weight()));
  }

  void show() {
    if (!_level) return;
    ui("Panel_content").visible = true;
    auto usable = playerDataMgr->getResUnlockList(_level);
    for (size_t i = 0; i < goods.size(); i++) {
      int stock = stockOf(goods[i].type);
      bool used = usable.contains(goods[i].type);
      row(i).visible = used;
      ui<Text>(row(i), "num_stock").setText(utils::formatnumberCharE(stock));
      _pickers[i].setRange(0, used ? int(std::min<int64_t>(stock, player().nResGiveMax / goods[i].weight())) : 0);
    }
    ui<Scroll>("Panel_content/Panel_res_select").stack(10);
    auto tax = utils::perMille(player().nResTax);
    if (tax.ends_with(".0%")) tax.replace(tax.size() - 3, 3, "%");
    ui<Text>("Panel_content/Panel_taxrate/Text_tax").setText(texts::TaxRateTips() + tax);
    showTotals();
  }
  void showTotals() {
    ui<Text>("Panel_content/Panel_taxrate/Text_num")
        .setText(texts::CargoLoadTips() + toDiamondChar(load()) + "/" + toDiamondChar(player().nResGiveMax));
    for (size_t i = 0; i < goods.size(); i++) {
      int64_t arrives = (int64_t(_pickers[i].count()) * (1000 - player().nResTax) + 999) / 1000;
      ui<Text>(row(i), "num_result").setText(toDiamondChar(arrives));
    }
  }

  void send() {
    if (!load()) return utils::toast(texts::resHelpErrorText());
    if (dispatch::allOut()) return;
    utils::createView<CommonConfirmView>(
        texts::resHelpConfirmText(), own([this] {
          networkManager->send2Socket(CSTroopOutGiveResReq{.nTargetPos = _position,
                                                           .nANTIMASTER = _pickers[3].count(),
                                                           .nCRYSTAL = _pickers[0].count(),
                                                           .nELEC = _pickers[1].count(),
                                                           .nGAS = _pickers[2].count()});
          close();
        }));
  }

  const int _ally, _position;
  int _level = 0;  // of the ally's base, once the server has told
  std::array<utils::CountPicker, goods.size()> _pickers;
};
OPENS(UnionResHelpLayer);
