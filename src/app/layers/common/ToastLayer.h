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
    stand(bar);
    bar.scale.y = .01f;
    bar.run(seq({scaleTo(opens, 1), delay(stays), scaleTo(closes, {1, .01f}), call([this] { close(); })}));
  }
  /// Beside others and the dialog below, also when one opens there later. It takes the place of one that says the same.
  void stand(Widget& bar) {
    for (auto* other : others())
      if (!_says.empty() && other->_says == _says) other->close();
    _bar = &bar;
    bar.pos.y = _place = bestPlace(bar.pos.y);
    every(.1f, [this] {
      float place = bestPlace(_place);
      if (place != _place) _bar->run(moveTo(.15f, {_bar->pos.x, _place = place}));
    });
  }
  std::string _says;

private:
  /// As near as leaves them in view.
  float bestPlace(float wanted) const {
    constexpr float gap = 6;
    std::vector<Rect> taken = dialogBelow();
    for (auto* other : others())
      taken.push_back({0, other->_place - other->_bar->size.y / 2, display::width, other->_bar->size.y});
    float half = _bar->size.y / 2;
    std::vector<float> places{wanted};
    for (auto& r : taken) places.push_back(r.y + r.height + gap + half), places.push_back(r.y - gap - half);
    for (auto& y : places) y = std::clamp(y, half, display::height - half);
    return *std::ranges::min_element(places, {}, [&](float y) {
      float hides = 0;
      for (auto& r : taken) hides += std::max(0.f, std::min(y + half, r.y + r.height) - std::max(y - half, r.y));
      return std::pair(hides, std::abs(y - wanted));
    });
  }
  std::vector<ToastLayer*> others() const {
    std::vector<ToastLayer*> found;
    for (auto* screen : utils::screens().shown())
      if (auto* toast = dynamic_cast<ToastLayer*>(screen); toast && toast != this && toast->_bar)
        found.push_back(toast);
    return found;
  }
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
      if (part->covers) return found.clear(), false;
      if (box.height < display::height) found.push_back({box.x, box.y, box.width, box.height + title});
      else if (!findDialogs(*part, found)) return false;
    }
    return true;
  }
  Widget* _bar = nullptr;
  float _place = 0;  // of its middle, where it stands or is going
};
