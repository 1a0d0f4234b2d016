#include "src/app/GlobalVar.h"
#include "src/app/layers/common/Dialog.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/net/NetworkManager.h"

/// Something that the player has to know. A touch beside it closes it too, without the action.
class MessageBoxView : public DialogLayer {
public:
  MessageBoxView(const std::string& text, Callback<> ok, std::optional<Color> color, std::optional<Vec2> size)
      : _aboutNetwork(text == GlobalVar->netWorkErrorText) {
    layerOrder = 1010;
    initUI("res/ui/Layer/messageBox.xml");
    auto& panel = ui("Panel_confirmspeedup");
    auto& label = ui<Text>(panel, "Text_confirmspeedup");
    if (color) label.setColor(*color);
    if (size) label.resize(*size);
    say(panel, label, text);
    callback = [this] { close(); };
    onRelease(ui(panel, "Button_upgradenow"), [this, ok = std::move(ok)] {
      close();
      ok();
    });
  }

private:
  void onEnter() override { GlobalVar->showNetErrorBox |= _aboutNetwork; }
  void onExit() override {
    if (!_aboutNetwork) return;
    GlobalVar->showNetErrorBox = false;
    if (!leaving) networkManager->remind();  // it went with what lay below, and nobody has read it
  }
  const bool _aboutNetwork;
};
OPENS(MessageBoxView);
