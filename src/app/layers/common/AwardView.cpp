/*
 * Shows gained experience and power in a panel, then hands the gains to whoever listens for
 * ADD_POWER_EXP. The constructor lays out the rows and fills _gains, and begin() starts the
 * panel's animation, whose end closes the screen. Two timers run beside that animation, one for
 * the shine and its sound, one for the message that carries _gains.
 */
#include "src/app/config/uiConfig.h"
#include "src/app/Events.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"

/// Experience and power that an upgrade has brought light up, then fly to the top bar.
class AwardView : public BasicLayer {
public:
  AwardView(int exp, int now, int needed, int level, int power) {
    layerOrder = 1000;
    noScaleAnim = true;
    swallowTouch = false;
    mask.opacity = 0;
    initUI("res/ui/Node/node_power_exp_up.xml");
    // With both gains each row keeps its place from the layout and has its own starting point for
    // the particles. With only one, the band is resized, the row moves to the middle and the
    // particles start at powerParStartCenter.
    bool both = exp > 0 && power > 0;
    show("exp", exp, both);
    show("pow", power, both);
    if (!both) ui("Panel_exp_pow/Image_band").resize({display::width, 84});
    auto from = [both](Vec2 row) { return both ? row : uiConfig::powerParStartCenter; };
    if (exp > 0)
      _gains.push_back({.type = Gain::Type::exp,
                        .res = "map/png/ui_par_exp.plist",
                        .expNow = now,
                        .expMax = needed,
                        .expLv = level,
                        .num = exp,
                        .pos = from(uiConfig::powerParStartPos1)});
    if (power > 0)
      _gains.push_back({.type = Gain::Type::power,
                        .res = "map/png/ui_par_power.plist",
                        .num = power,
                        .pos = from(uiConfig::powerParStartPos2)});
    // Without a gain there is nothing to play, so no animation would ever close the screen. The
    // close is put off with after(0) because the object is still being constructed here.
    if (_gains.empty()) after(0, [this] { close(); });
    else begin();
  }

private:
  void begin() {
    widget().play("show", [this] { close(); });
    after(uiConfig::awardAnim_delay, [this] {
      utils::shine(*this, display::centre, -1);
      audio::playSound("sound/city_pow_expup_fly.wav");
    });
    after(uiConfig::awardAnim_fly_ball, [this] { eventMgr->sendMessage(ADD_POWER_EXP, _gains); });
  }
  void show(const std::string& what, int gained, bool both) {
    auto& panel = ui("Panel_exp_pow");
    ui<Text>("Panel_exp_pow/Text_" + what + "_num").setText(utils::toDiamondChar(gained));
    for (auto& name : {"Image_icon_" + what, "Text_" + what + "_title", "Text_" + what + "_num"}) {
      auto& part = ui(panel, name);
      part.visible = gained > 0;
      if (!both) part.pos.y = panel.size.y / 2;  // alone it stands in the middle
    }
  }
  std::vector<Gain> _gains;
};
OPENS(AwardView);
