/*
 * Runs one long sequence on the picture of a claimed item: to the centre, shine, hint, to the bag,
 * fade out, close. The constructor starts it through begin(), or just closes when it was given no
 * picture. shine() and tell() are called from inside the sequence and start animations of their
 * own beside it, so the delays in begin() have to leave room for them.
 */
#include "src/app/config/uiConfig.h"
#include "src/app/HandOver.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"

/// An item that was claimed comes to the middle, shines, and goes into the bag.
class GetRewardAnimationLayer : public BasicLayer {
public:
  GetRewardAnimationLayer(std::shared_ptr<Node> item, Vec2 from) : _item(std::move(item)) {
    mask.opacity = 0;
    noScaleAnim = true;
    initUI("res/ui/Layer/getRewardAnimation.xml");
    ui("panel_hint").visible = false;
    if (_item) begin(from);
    else after(0, [this] { close(); });
  }

private:
  void begin(Vec2 from) {
    audio::playSound("sound/common_buyitem.wav");
    widget().add(_item, 1);  // between the light and the hint
    _item->pos = from;
    _item->scale = {1, 1};
    _item->cascade = true;
    // The wait after tell() covers the unfolding, showing and folding of the hint, plus one
    // second, before the item leaves for the bag. Whoever changes the times in tell() has to
    // change this sum too.
    _item->run(
        seq({together({utils::flyTo(display::centre, uiConfig::buyItemMoveTo1), scaleTo(uiConfig::buyItemMoveTo1, 1)}),
             call([this] { shine(); }), delay(uiConfig::buyDisplayItemTime), call([this] { tell(); }),
             delay(2 * uiConfig::buyEndShowHintTime + uiConfig::buyShowHintTime + 1),
             together({utils::flyTo(handOver.PackagePos, uiConfig::buyItemMoveTo2, {-20, -30}, {-15, -15}),
                       scaleTo(uiConfig::buyItemMoveTo2, uiConfig::buyItemMoveTo2Scale)}),
             together({fadeOut(uiConfig::buyItemFadeOutTime),
                       scaleTo(uiConfig::buyItemFadeOutTime, uiConfig::buyItemFadeOutScale)}),
             call([this] { close(); })}));
  }
  void shine() {
    widget().play("shine");
    utils::shine(*this, display::centre, 1);
  }
  void tell() {
    auto& hint = ui("panel_hint");
    hint.visible = true;
    // Starts at a hundredth of its height, so that the scaling looks like unfolding.
    hint.scale.y = .01f;
    hint.run(seq({scaleTo(uiConfig::buyEndShowHintTime, {1, 1}), delay(uiConfig::buyShowHintTime),
                  scaleTo(uiConfig::buyEndShowHintTime, {1, .01f}), hide()}));
  }
  std::shared_ptr<Node> _item;
};
OPENS(GetRewardAnimationLayer);
