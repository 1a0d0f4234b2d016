/*
 * Shows two given texts and runs the given callback when the player confirms; the background and
 * the close button only close it.
 */
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Labels.h"

/// Why no more fleets may set out, and a way to change that.
class MarchnumLayer : public BasicLayer {
public:
  MarchnumLayer(const std::string& text, Callback<> confirmed, const std::string& label, const std::string& second) {
    initUI("res/ui/Layer/worldmap_confirm_exceed_marchnum.xml");
    ui<Text>("Panel_dialog/Text_1").setText(text);
    ui<Text>("Panel_dialog/Text_2").setText(second);
    // Without a label the button keeps the text of its layout.
    if (!label.empty()) ui<Text>("Panel_dialog/Button_confirm/Text_confirm").setText(utils::capitals(label));
    for (auto* way : {"panel_bg", "Panel_dialog/Button_close"}) onRelease(way, [this] { close(); });
    onRelease("Panel_dialog/Button_confirm", [this, confirmed = std::move(confirmed)] {
      close();
      confirmed();
    });
  }
};
OPENS(MarchnumLayer);
