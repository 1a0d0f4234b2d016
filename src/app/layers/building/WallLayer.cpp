/*
 * Shows how much of the wall's defence is left, whether it burns and how long repair must wait,
 * and offers a paid repair and a paid extinguishing. show() derives the whole picture from the
 * player store and keeps no state of its own. The two buttons go through pay(), which only sends a
 * request; the wall changes on screen once the store does and show() runs again.
 */
#include "common/Parameters.h"
#include "gen/protocol/buildings.h"
#include "gen/Texts.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Premium.h"
#include "src/framework/GlobalTools.h"

namespace {
// One cycle takes twice the given seconds: down to the opacity, then back to 255. It never ends,
// so the constructor starts it once and show() merely switches the visibility of the pulsing
// images.
Action pulse(float seconds, float opacity) { return forever(seq({fadeTo(seconds, opacity), fadeTo(seconds, 255)})); }
}  // namespace

/// The durability of the base's shield, and what mends it.
class WallLayer : public BuildingLayer {
public:
  WallLayer() {
    initUI("res/ui/Layer/city_build_wall.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    onRelease("Panel_image/Image_defbar/Button_info",
              [] { utils::createView<DailyRewardInfoLayer>(texts::shieldHelpText()); });
    onRelease("Panel_function/Panel_repair/Button_repair",
              [this] { pay(para::WallRepairPrice, CSRepairWallDefenceReq{.nOk = 1}); });
    onRelease("Panel_function/Panel_extinguish/Button_extinguish",
              [this] { pay(para::WallFirePrice, CSWallOutFireReq{.nOk = 1}); });
    ui<Text>("Panel_function/Panel_repair/Button_repair/Panel_price/Text_num")
        .setText(utils::toDiamondChar(utils::getParaValue(para::WallRepairPrice)));
    ui<Text>("Panel_function/Panel_extinguish/Button_extinguish/Image_gold/gold_num")
        .setText(utils::toDiamondChar(utils::getParaValue(para::WallFirePrice)));
    ui("Panel_image/Image_defbar/Image_borddamage/Image_bardamage")
        .run(pulse(uiConfig::wallDefenseFadeTime, uiConfig::wallDefenseOpacity));
    ui("Panel_function/Panel_extinguish/Image_burning")
        .run(pulse(uiConfig::wallDefenseFadeTime, uiConfig::wallDefenseOpacity));
    ui("Panel_bottom/Image_damage").run(pulse(uiConfig::wallDefenseFadeTime2, uiConfig::wallDefenseDamageOpacity));
    follow(*this, [this] { show(); });
    // The repair countdown moves without any change in the store, so it needs a redraw each
    // second.
    every(1, [this] { show(); });
  }

private:
  void onEnter() override { show(); }

  // price is the id of a parameter, not an amount; it is looked up when the button is pressed. The
  // request is captured by value because callers pass a temporary, which a reference in the
  // callback could outlive.
  template <class Request>
  void pay(int price, const Request& request) {
    utils::costDiamond(utils::getParaValue(price), own([request] { networkManager->send2Socket(request); }));
  }

  void show() {
    auto& wall = store()._playerData.stWallStatusInfo;
    double rest = store().getRepairLeftTime();
    bool burns = wall.nCDID > 0, rests = rest > 0;
    bool damaged = wall.nDefValue < wall.nMaxDefValue;
    ui<Text>("Panel_image/Image_defbar/Text_num")
        .setText(utils::toDiamondChar(wall.nDefValue) + "/" + utils::toDiamondChar(wall.nMaxDefValue));
    ui("Panel_image/Image_defbar/Image_bordfull").visible = !damaged;
    ui("Panel_image/Image_defbar/Image_borddamage").visible = damaged;
    // The lower bound of 1 keeps an unset maximum from dividing by zero. With 300 of 1200 left the
    // bar stands at 25.
    ui<Bar>("Panel_image/Image_defbar/Image_borddamage/Image_bardamage").percent =
        100 * float(wall.nDefValue) / float(std::max(1, wall.nMaxDefValue));
    // The warning is for damage without fire; a burning wall shows the fire signs instead.
    ui("Panel_image/Panel_warning").visible = damaged && !burns;
    ui<Image>("Panel_image/Image_wall").setFrame(burns ? "wall_burning.png" : "wall_view.png");

    auto& repair = ui("Panel_function/Panel_repair/Button_repair");
    // Repair needs both damage and an expired wait. During the wait the countdown takes the place
    // of caption and price, even on an undamaged wall.
    repair.enable(damaged && !rests);
    for (auto* part : {"Text_attack", "Panel_price"}) ui(repair, part).visible = !rests;
    ui(repair, "BitmapFontLabel_1").visible = rests;
    ui<Text>(repair, "BitmapFontLabel_1").setText(GetTime(rest));

    auto& extinguish = ui("Panel_function/Panel_extinguish/Button_extinguish");
    extinguish.enable(burns);
    ui("Panel_function/Panel_extinguish/Image_burning").visible = burns;
    ui("Panel_function/Panel_extinguish/text_des").visible = !burns;
    ui("Panel_bottom/Image_damage").visible = burns;
  }
};
OPENS(WallLayer);
