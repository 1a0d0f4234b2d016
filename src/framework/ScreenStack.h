#pragma once
#include <map>

#include "src/framework/BasicLayer.h"

class BaseScene;

/// What a screen is opened with. SCREEN or SCENE declares it for everybody, OPENS in its .cpp delivers it.
template <class T>
struct ScreenOf;
/// Makes the screen. OPENS defines it, so that one which nobody wrote does not link.
template <class T>
std::shared_ptr<typename ScreenOf<T>::Base> deliver(typename ScreenOf<T>::Args);
#define OPENS_AS(Class, BaseClass, ...)         \
  class Class;                                  \
  template <>                                   \
  struct ScreenOf<Class> {                      \
    static constexpr const char* name = #Class; \
    using Args = std::tuple<__VA_ARGS__>;       \
    using Base = BaseClass;                     \
  };                                            \
  template <>                                   \
  std::shared_ptr<BaseClass> deliver<Class>(ScreenOf<Class>::Args)
#define SCREEN(Class, ...) OPENS_AS(Class, BasicLayer __VA_OPT__(, ) __VA_ARGS__)
#define SCENE(Class, ...) OPENS_AS(Class, BaseScene __VA_OPT__(, ) __VA_ARGS__)

/// All of them by name, each opened with empty arguments.
template <class Base>
std::map<std::string, std::shared_ptr<Base> (*)()>& allScreens() {
  static std::map<std::string, std::shared_ptr<Base> (*)()> all;
  return all;
}

#define OPENS(Class)                                                                              \
  template <>                                                                                     \
  std::shared_ptr<ScreenOf<Class>::Base> deliver<Class>(ScreenOf<Class>::Args args) {             \
    return std::apply([](auto&... a) { return std::make_shared<Class>(std::move(a)...); }, args); \
  }                                                                                               \
  static const bool opens##Class =                                                                \
      allScreens<ScreenOf<Class>::Base>().emplace(#Class, [] { return deliver<Class>({}); }).second

/// Arguments left out are empty.
template <class T, class... A>
typename ScreenOf<T>::Args screenArgs(A&&... given) {
  typename ScreenOf<T>::Args args;
  auto put = []<class To>(To& to, std::type_identity_t<To> value) { to = std::move(value); };
  [&]<size_t... I>(std::index_sequence<I...>) { (put(std::get<I>(args), std::forward<A>(given)), ...); }
  (std::index_sequence_for<A...>{});
  return args;
}

/// The screens of one scene: a full-screen layer, earlier ones under it to go back to, and popups over it.
class ScreenStack {
public:
  explicit ScreenStack(Node& scene) : _scene(scene) {}

  BasicLayer& createLayer(std::shared_ptr<BasicLayer>);  // the only layer; all others and the popups go
  void pushLayer(std::shared_ptr<BasicLayer>);           // the one below sleeps, with its popups, until it is popped
  void popLayer();                                       // nothing when there is none to go back to
  bool gotoLayer(std::string_view name);  // back to that one, past those between; false: it lies not below
  void clearLayer();                      // forgets the layers below, not the current one

  enum class Opening { grows, plain, slides };
  BasicLayer& createView(std::shared_ptr<BasicLayer>, Opening = Opening::grows);
  void popView(bool animated = true);            // the topmost
  void popViewSelf(BasicLayer&, bool animated);  // that one; it leaves as it came
  void clearViews();
  void finishClosing();  // popups that are still leaving go at once

  BasicLayer* layer() const { return _layer.get(); }
  BasicLayer* top() const;  // what the player sees foremost
  size_t pushed() const { return _pushed.size(); }
  std::vector<BasicLayer*> shown() const;  // layer and popups on the stage, from below
  std::shared_ptr<BasicLayer> cachedView(std::string_view name) const;

private:
  struct View {
    std::shared_ptr<BasicLayer> screen;
    Opening opening;
    size_t layers = 0;  // how many were pushed when it went to sleep with the last of them
  };
  void show(std::shared_ptr<BasicLayer>, int z, bool swallow);
  void leave(View, bool animated);
  void letGo(std::shared_ptr<BasicLayer>);
  Node& _scene;
  std::shared_ptr<BasicLayer> _layer;
  std::vector<std::shared_ptr<BasicLayer>> _pushed;
  std::vector<View> _views;  // in the order of opening
  std::vector<std::shared_ptr<BasicLayer>> _closing, _cached;
};
