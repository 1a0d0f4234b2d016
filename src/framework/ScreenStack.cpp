#include "src/framework/ScreenStack.h"

#include "engine/scene/Director.h"
#include "src/framework/DoubleTap.h"

namespace {
constexpr int popupZ = 400, firstLayerZ = 200;  // a layer that is pushed lies at 0
constexpr float slideTime = .3f, dimTime = .15f;
constexpr int motion = 1000003;  // tag of what the stack itself runs on a popup

int popupOrder(const BasicLayer& screen) { return screen.layerOrder.value_or(popupZ); }

Action grow() { return seq({scaleTo(.13f, 1.1f), scaleTo(.08f, 1)}); }
Action shrink() { return seq({scaleTo(.1f, 1.05f), scaleTo(.1f, .01f)}); }

/// Toasts and the tour lie over all others, and take no touches.
bool takesTouches(const BasicLayer& screen) { return screen.swallowTouch || !screen.layerOrder; }

/// One tap too many on the way back opens nothing new.
void goneBack(Node& scene) {
  if (director->handled()) shield(scene);
}

}  // namespace

void ScreenStack::show(std::shared_ptr<BasicLayer> screen, int z, bool swallow) {
  screen->leaving = false;
  auto began = [self = screen.get()](const Touch&) {
    auto touched = self->callback;  // it may close the screen, and with it the callback
    if (touched && !self->leaving) touched();
    return true;
  };
  screen->onTouch({.began = began, .swallow = swallow});
  _scene.add(std::move(screen), z);
}

/// What is asleep has no parent that would keep it until the frame ends, and it may be the one that is calling.
void ScreenStack::letGo(std::shared_ptr<BasicLayer> screen) {
  if (screen->parent()) screen->remove(!screen->cached);
  else _scene.after(0, [screen] {});
}

BasicLayer& ScreenStack::createLayer(std::shared_ptr<BasicLayer> next) {
  if (_layer) letGo(std::exchange(_layer, nullptr));
  clearViews();
  clearLayer();
  show(_layer = std::move(next), firstLayerZ, false);
  return *_layer;
}

void ScreenStack::pushLayer(std::shared_ptr<BasicLayer> next) {
  if (_layer) _layer->remove(false);
  _pushed.push_back(std::exchange(_layer, nullptr));  // over a bare scene it is none, and back leads there
  finishClosing();
  for (auto& view : std::exchange(_views, {})) {
    bool comesBack = view.screen->parent() && !view.screen->layerOrder;  // those of a layer further down never do
    if (!comesBack) {
      letGo(view.screen);
      continue;
    }
    view.screen->remove(false);
    view.layers = _pushed.size();
    _views.push_back(std::move(view));
  }
  if (takesTouches(*next)) shield(*next);
  show(_layer = std::move(next), 0, false);
}

void ScreenStack::popLayer() {
  if (_pushed.empty()) return;
  if (_layer) letGo(std::exchange(_layer, nullptr));
  _layer = std::move(_pushed.back());
  _pushed.pop_back();
  if (_layer) {
    _layer->popFlag = true;
    _scene.add(_layer);
  }
  finishClosing();
  for (auto& view : std::vector(_views))
    if (view.layers == _pushed.size() + 1 && !view.screen->parent()) _scene.add(view.screen, popupOrder(*view.screen));
  auto* tap = director->handled();
  auto* next = tap ? director->touched(tap->at) : nullptr;
  if (!next || next->name != "Button_back") goneBack(_scene);  // else whoever is quick goes on with it
}

bool ScreenStack::gotoLayer(std::string_view name) {
  auto found =
      std::ranges::find_if(_pushed, [&](auto& screen) { return screen && className(typeid(*screen)) == name; });
  if (found == _pushed.end()) return false;
  auto back = *found;
  if (_layer) letGo(std::exchange(_layer, nullptr));
  std::vector above(found + 1, _pushed.end());
  _pushed.erase(found, _pushed.end());
  for (auto& screen : above) letGo(screen);
  _scene.add(_layer = back);
  return true;
}

void ScreenStack::clearLayer() {
  for (auto& screen : std::exchange(_pushed, {}))
    if (screen) letGo(screen);
}

BasicLayer& ScreenStack::createView(std::shared_ptr<BasicLayer> screen, Opening opening) {
  if (screen->parent()) {  // a cached one that is still there begins anew, on top
    popViewSelf(*screen, false);
    std::erase(_closing, screen);
    screen->remove(false);
  }
  if (screen->isFull && opening == Opening::grows)
    for (auto& view : _views) view.screen->visible = false;
  if (screen->cached && std::ranges::find(_cached, screen) == _cached.end()) _cached.push_back(screen);
  _views.push_back({screen, opening});
  show(screen, popupOrder(*screen), opening != Opening::grows || screen->swallowTouch);
  if (takesTouches(*screen)) {
    director->cancelOthers();  // they are on what is covered now
    shield(*screen);
  }
  screen->backdrop->stopActions();
  screen->backdrop->opacity = 0;
  screen->add(screen->backdrop, -1).run(fadeIn(dimTime));  // a cached one has left it in the scene
  auto& widget = screen->widget();
  widget.stopActions(motion);
  widget.scale = {1, 1};
  if (opening == Opening::grows && !screen->noScaleAnim) {
    widget.scale = {.01f, .01f};
    widget.run(grow(), motion);
  } else if (opening == Opening::slides) {
    widget.pos = {1.5f * display::width, display::centre.y};
    widget.run(moveTo(slideTime, display::centre), motion);
  }
  return *screen;
}

void ScreenStack::popView(bool animated) {
  if (_views.empty()) return;
  for (auto& view : _views) view.screen->visible = true;
  auto top = std::move(_views.back());
  _views.pop_back();
  leave(std::move(top), animated);
}

void ScreenStack::popViewSelf(BasicLayer& screen, bool animated) {
  for (auto& view : _views) view.screen->visible = true;
  auto found = std::ranges::find(_views, &screen, [](View& view) { return view.screen.get(); });
  if (found == _views.end()) return;
  auto view = std::move(*found);
  _views.erase(found);
  std::shared_ptr<BasicLayer> below;
  if (takesTouches(screen))  // a toast has covered nothing, and a screen that asks the server anew may get the next one
    for (auto& left : _views)
      if (takesTouches(*left.screen)) below = left.screen;
  leave(std::move(view), animated);
  if (below && below->refreshCallback) below->refreshCallback();
}

void ScreenStack::leave(View view, bool animated) {
  auto screen = std::move(view.screen);
  if (!screen->parent()) return letGo(screen);
  screen->leaving = true;
  bool isLast = std::ranges::none_of(_views, [](View& view) { return takesTouches(*view.screen); });
  auto* tap = director->handled();
  auto* tapped = tap ? director->touched(tap->at) : nullptr;
  bool goesOn = !isLast && tapped && tapped->name == "Button_back";  // the next one has its own in the same place
  if (takesTouches(*screen) && !goesOn) goneBack(_scene);
  auto gone = call([this, screen = screen.get()] {
    auto found = std::ranges::find(_closing, screen, [](auto& closing) { return closing.get(); });
    if (found == _closing.end()) return;
    auto held = *found;
    _closing.erase(found);
    letGo(held);
  });
  _closing.push_back(screen);
  screen->backdrop->stopActions();
  _scene.add(screen->backdrop, screen->z() - 1).run(seq({fadeOut(dimTime), removeSelf()}));
  auto& widget = screen->widget();
  if (!animated) return screen->run(seq({delay(.01f), gone}));
  widget.stopActions(motion);
  if (view.opening == Opening::slides) widget.run(seq({moveBy(slideTime, {display::width, 0}), gone}), motion);
  else widget.run(seq({shrink(), gone}), motion);
}

void ScreenStack::finishClosing() {
  for (auto& screen : std::exchange(_closing, {})) letGo(screen);
}

void ScreenStack::clearViews() {
  finishClosing();
  if (std::ranges::any_of(_views, [](View& view) { return takesTouches(*view.screen); })) goneBack(_scene);
  for (auto& view : std::exchange(_views, {})) letGo(view.screen);
}

BasicLayer* ScreenStack::top() const {
  auto screens = shown();
  return screens.empty() ? nullptr : screens.back();
}

std::vector<BasicLayer*> ScreenStack::shown() const {
  std::vector<BasicLayer*> all;
  if (_layer) all.push_back(_layer.get());
  for (auto& view : _views)
    if (view.screen->parent()) all.push_back(view.screen.get());
  std::ranges::stable_sort(all, {}, [](auto* screen) { return screen->z(); });
  return all;
}

std::shared_ptr<BasicLayer> ScreenStack::cachedView(std::string_view name) const {
  auto found = std::ranges::find(_cached, name, [](auto& screen) { return className(typeid(*screen)); });
  return found == _cached.end() ? nullptr : *found;
}
