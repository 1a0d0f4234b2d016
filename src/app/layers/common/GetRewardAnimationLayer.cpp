#include "engine/draw/Armature.h"
#include "src/app/config/uiConfig.h"
#include "src/app/HandOver.h"
#include "src/app/util/ScreenStack.h"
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
    widget().add(_item, 1);                           // between the light and the hint
    _item->pos = from;
    _item->scale = {1, 1};
    _item->cascade = true;
    _item->run(seq({flyTo(display::centre, {-20, 20}, {-10, 10}, uiConfig::buyItemMoveTo1, 1), call([this] { shine(); }),
                    delay(uiConfig::buyDisplayItemTime), call([this] { tell(); }),
                    delay(2 * uiConfig::buyEndShowHintTime + uiConfig::buyShowHintTime + 1),
                    flyTo(handOver.PackagePos, {-20, -30}, {-15, -15}, uiConfig::buyItemMoveTo2, uiConfig::buyItemMoveTo2Scale),
                    together({fadeOut(uiConfig::buyItemFadeOutTime), scaleTo(uiConfig::buyItemFadeOutTime, uiConfig::buyItemFadeOutScale)}),
                    call([this] { close(); })}));
  }
  static Action flyTo(Vec2 to, Vec2 control1, Vec2 control2, float seconds, float scale) {
    return together({easeIn(.5f, bezierTo(seconds, to + control1, to + control2, to)), scaleTo(seconds, scale)});
  }
  void shine() {
    widget().play("shine");
    auto& light = make<Armature>(1, "city_res_collect");
    light.pos = display::centre;
    light.play("notice_powexp_bgefff");
  }
  void tell() {
    auto& hint = ui("panel_hint");
    hint.visible = true;
    hint.scale.y = .01f;
    hint.run(seq({scaleTo(uiConfig::buyEndShowHintTime, {1, 1}), delay(uiConfig::buyShowHintTime),
                  scaleTo(uiConfig::buyEndShowHintTime, {1, .01f}), hide()}));
  }
  std::shared_ptr<Node> _item;
};
OPENS(GetRewardAnimationLayer);
