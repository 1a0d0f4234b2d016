#include "src/app/config/uiConfig.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Waiting.h"

/// Keeps all touches while something is awaited. Most answers come before it is seen: it appears only when one takes
/// its time.
class TranBlockLayer : public BasicLayer {
public:
  explicit TranBlockLayer(std::function<bool()> done) {
    mask.blurs = false;
    initUI("res/ui/Layer/transmission_block.xml");
    onTouch({.began = [](const Touch&) { return true; }});
    for (Node* part : {static_cast<Node*>(&mask), static_cast<Node*>(&widget())}) {
      part->run(seq({delay(patience), fadeTo(.15f, part->opacity)}));
      part->opacity = 0;
    }
    auto& image = ui("Panel_block/Image_loading");
    image.every(uiConfig::waitLoadLayerRotTime, [&image] { image.rotation += uiConfig::waitLoadingRotAngle; });
    if (done)
      run(seq({eachFrame([done = std::move(done)](float) { return !done(); }), delay(1 / 60.f),
               call(utils::popLoadingLayer)}));
  }

private:
  static constexpr float patience = .25f;
};
OPENS(TranBlockLayer);
