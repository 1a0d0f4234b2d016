#pragma once
#include <ranges>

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
  /// As near to its place as leaves other toasts and the dialog below in view. One that says the same gives way.
  void makeWay(Widget& bar) {
    constexpr float gap = 6;
    std::vector<Rect> taken = dialogBelow();
    for (auto* screen : utils::screens().shown()) {
      auto* other = dynamic_cast<ToastLayer*>(screen);
      if (!other || !other->_bar) continue;
      if (!_says.empty() && other->_says == _says) other->close();
      else taken.push_back(placeOf(*other->_bar, other->_bar->pos.y));
    }
    float wanted = bar.pos.y, half = bar.size.y / 2;
    std::vector<float> places{wanted};
    for (auto& r : taken) places.push_back(r.y + r.height + gap + half), places.push_back(r.y - gap - half);
    for (auto& y : places) y = std::clamp(y, half, display::height - half);
    bar.pos.y = *std::ranges::min_element(places, {}, [&](float y) {
      float hides = 0;
      for (auto& r : taken) hides += std::max(0.f, std::min(y + half, r.y + r.height) - std::max(y - half, r.y));
      return std::pair(hides, std::abs(y - wanted));
    });
    _bar = &bar;
  }
  std::string _says;

private:
  static Rect placeOf(const Widget& bar, float y) { return {0, y - bar.size.y / 2, bar.size.x, bar.size.y}; }
  /// The foremost one. A page and what lies below it have none.
  static std::vector<Rect> dialogBelow() {
    std::vector<Rect> found;
    for (auto* screen : std::views::reverse(utils::screens().shown()))
      if (!dynamic_cast<ToastLayer*>(screen))
        if (screen == utils::screens().layer() || !findDialogs(screen->widget(), found) || !found.empty()) break;
    return found;
  }
  /// With their titles. False: it is a page.
  static bool findDialogs(const Node& whole, std::vector<Rect>& found) {
    constexpr float title = 31;  // stands over the upper edge
    for (auto& part : whole.children()) {
      Rect box = part->box();
      if (!part->visible || box.width < display::width / 2) continue;
      if (part->covers) return false;
      if (box.height < display::height) found.push_back({box.x, box.y, box.width, box.height + title});
      else if (!findDialogs(*part, found)) return false;
    }
    return true;
  }
  Widget* _bar = nullptr;
};
