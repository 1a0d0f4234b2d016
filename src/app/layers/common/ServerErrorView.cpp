#include "src/app/layers/common/Screens.h"
#include "src/app/util/Navigation.h"

/// What the server has refused.
class ServerErrorView : public BasicLayer {
public:
  explicit ServerErrorView(const std::string& text) {
    layerOrder = 1020;     // over the box in which the refused order was given
    swallowTouch = false;  // covers nothing: a screen that asks the server anew once it is on top would ask for ever
    mask.blurs = false;
    initUI("res/ui/Node/node_server_error.xml");
    ui<Text>("Panel_item/Text_des").setText(text);
    widget().opacity = 0;
    widget().run(seq({fadeIn(.3f), delay(1), fadeOut(.3f), call([this] { close(); })}));
  }
};
OPENS(ServerErrorView);
