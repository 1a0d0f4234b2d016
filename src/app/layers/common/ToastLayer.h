#pragma once
#include "src/app/config/uiConfig.h"
#include "src/app/util/Navigation.h"

/// A bar that opens, stays for a moment and goes away by itself. Several may show at once; none takes a touch.
class ToastLayer : public BasicLayer {
protected:
  ToastLayer() {
    layerOrder = 1000;
    noScaleAnim = true;
    swallowTouch = false;
    mask.opacity = 0;
    mask.blurs = false;
  }
  void unfold(Widget& bar, Vec2 offset, float stays = uiConfig::noticeBarDisplayTime,
              float opens = uiConfig::noticeBarScaleBigTime, float closes = uiConfig::noticeBarScaleSmallTime) {
    bar.pos += offset;
    bar.scale.y = .01f;
    bar.run(seq({scaleTo(opens, 1), delay(stays), scaleTo(closes, {1, .01f}), call([this] { close(); })}));
  }
};
