#pragma once
#include <set>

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
  }
  void unfold(Widget& bar, Vec2 offset, float stays = uiConfig::noticeBarDisplayTime,
              float opens = uiConfig::noticeBarScaleBigTime, float closes = uiConfig::noticeBarScaleSmallTime) {
    bar.pos += offset;
    makeWay(bar);
    bar.scale.y = .01f;
    bar.run(seq({scaleTo(opens, 1), delay(stays), scaleTo(closes, {1, .01f}), call([this] { close(); })}));
  }
  /// It stands above the others that are there, and takes the place of one that says the same.
  void makeWay(Widget& bar) {
    constexpr float gap = 6;
    std::set<float> taken;
    for (auto* screen : utils::screens().shown()) {
      auto* other = dynamic_cast<ToastLayer*>(screen);
      if (!other || !other->_bar) continue;
      if (!_says.empty() && other->_says == _says) other->close();
      else taken.insert(other->_bar->pos.y);
    }
    for (float place : taken)
      if (std::abs(place - bar.pos.y) < bar.size.y) bar.pos.y = place + bar.size.y + gap;
    _bar = &bar;
  }
  std::string _says;

private:
  Widget* _bar = nullptr;
};
