/*
 * Asks for a confirmation in a panel that say() fits to the text. A tap on the background closes
 * without calling the callback; the button closes first and calls it afterwards.
 */
#include "src/app/layers/common/Dialog.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Labels.h"

/// Yes, or a tap beside it.
class CommonConfirmView : public DialogLayer {
public:
  CommonConfirmView(const std::string& text, Callback<> confirmed, const std::string& label) {
    initUI("res/ui/Layer/buy_confirm_research_immediately.xml");
    auto& panel = ui("Panel_buy_confirm");
    say(panel, ui<Text>(panel, "Text_use_confirm"), text);
    // An empty label keeps the caption that the layout gives the button.
    if (!label.empty()) ui<Text>(panel, "Button_confirm/Text_confirm").setText(utils::capitals(label));
    onRelease("panel_bg", [this] { close(); });
    onRelease(ui(panel, "Button_confirm"), [this, confirmed = std::move(confirmed)] {
      close();
      confirmed();
    });
  }
};
OPENS(CommonConfirmView);
