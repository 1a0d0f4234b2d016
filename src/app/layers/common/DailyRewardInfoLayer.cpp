#include "src/app/layers/common/Dialog.h"
#include "src/app/layers/common/Screens.h"

/// Explains a screen. Without a text it is the one about daily rewards.
class DailyRewardInfoLayer : public DialogLayer {
public:
  DailyRewardInfoLayer(const std::string& text, bool grows) {
    noScaleAnim = !grows;
    initUI("res/ui/Layer/function_info_box.xml");
    auto& panel = ui("Panel_info/Panel_info");
    auto& label = ui<Text>(panel, "Text_info");
    say(panel, label, text.empty() ? label.text() : text);
    onRelease("Panel_info", [this, grows] { close(grows); });
  }
};
OPENS(DailyRewardInfoLayer);
