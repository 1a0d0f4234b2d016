/*
 * Shows the technology under research with the time left, and opens the ways to shorten or end it.
 * tick() runs on each update, refreshes the bar and the price, and closes the dialog once the
 * Academy has no countdown.
 */
#include <cmath>

#include "gen/tables/technology_data.h"
#include "gen/Texts.h"
#include "src/app/layers/building/ResearchLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Format.h"
#include "src/app/util/Premium.h"
#include "src/app/util/Prices.h"
#include "src/app/util/SpeedUps.h"
#include "src/framework/audio.h"

/// The technology under research. It closes with the research.
class ResearchDataLayerUping : public ResearchLayer {
public:
  explicit ResearchDataLayerUping(int technology) {
    initUI("res/ui/Layer/city_build_tech_3_speedup.xml");
    closesAside();
    if (auto* unit = unitOf(technology))
      showHead(*unit, tables::technology_data.find(technology * 100 + unit->nowLevel + 1));
    onRelease("Panel_dialog/Button_speedup", [] {
      if (auto* research = work()) utils::createAccerateView(SpeedUp::research, research->_id);
    });
    onRelease("Panel_dialog/Button_buy", [this] { buy(); });
    setUpdate([this](float) { tick(); });
  }

private:
  static int price(double seconds) { return int(prices::toSkip(seconds)); }

  void tick() {
    auto* research = work();
    if (!research) return close();
    if (utils::showTime(ui("Panel_dialog/Image_countingbar_bg"), *research))
      ui<Text>("Panel_dialog/Button_buy/num_gold")
          .setText(utils::toDiamondChar(price(std::floor(research->nLeftTime))));
  }

  void buy() {
    auto* research = work();
    if (!research) return close();
    // Keeps the id and not the countdown, which may be gone by the time the purchase is confirmed.
    auto finish = own([id = research->_id] {
      if (utils::finishCountdown(id)) audio::playSound("sound/common_buyitem.wav");
    });
    utils::createView1<BuyConfirmCommonView>(texts::rescueConfirmSpeedUpText(), texts::rescueConfirmSpeedUpTipsText(),
                                             utils::offerToEnd(research->_id), finish);
  }
};
OPENS(ResearchDataLayerUping);
