#include "src/app/layers/common/Screens.h"
#include "src/app/layers/common/ToastLayer.h"

/// What the server has refused. It stands as long as it takes to read.
class ServerErrorView : public ToastLayer {
public:
  explicit ServerErrorView(const std::string& text) {
    layerOrder = 1020;  // over the box in which the refused order was given
    initUI("res/ui/Node/node_server_error.xml");
    ui<Text>("Panel_item/Text_des").setText(text);
    _says = text;
    stand(ui("Panel_item"));
    constexpr float letter = .06f, shortest = 3;  // seconds
    widget().opacity = 0;
    widget().run(seq({fadeIn(.3f), delay(std::max(shortest, letter * float(text.size()))), fadeOut(.3f),
                      call([this] { close(); })}));
  }
};
OPENS(ServerErrorView);
