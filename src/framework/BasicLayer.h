#pragma once
#include <any>
#include <optional>

#include "src/framework/display.h"
#include "src/framework/EventMgr.h"
#include "src/framework/Widgets.h"

enum class Click { sounds, silent };

/// Base of every screen. The constructor binds; show what is true now in onEnter, which also runs on coming back.
/// Off the stage a screen sleeps: its events are dropped, its actions and timers wait.
class BasicLayer : public Node {
public:
  BasicLayer();

  // Set in the constructor, read by the screen stack.
  std::function<void()> callback;         // a touch that none of my widgets took
  std::function<void()> refreshCallback;  // the popup over me has closed
  std::optional<int> layerOrder;          // z order; a popup that sets it is gone for good when a layer is pushed
  bool swallowTouch = true;               // as a popup: nothing below hears touches
  bool isFull = false;                    // hides the popups below
  bool noScaleAnim = false;               // opens without growing
  bool cached = false;                    // one instance for all openings: see replaceInit
  bool leaving = false;  // set by the stack: closed, though still seen for a moment. Taps do nothing any more
  bool popFlag = false;  // set by the stack: I am back because the layer over me was popped

  const std::shared_ptr<Node> backdrop = std::make_shared<Node>();  // holds the mask; the stack fades it

  virtual void replaceInit(const std::any& /*ScreenOf<...>::Args*/) {}  // a cached screen is opened again
  Widget& widget() const { return *_widget; }                           // the root of the layout
  void close(bool animated = false);  // as a popup or as the current full-screen layer

protected:
  /// Loads the layout in place of an earlier one. With a size it is laid out anew for it.
  void initUI(const std::string& path, std::optional<Vec2> size = {});
  /// A widget by its path, each step a direct child. One that the layout lacks is a warning and a stand-in.
  template <class T = Widget>
  T& ui(std::string_view path) {
    return find<T>(*_widget, path);
  }
  /// The same from a row or a panel.
  template <class T = Widget>
  T& ui(Node& from, std::string_view path) {
    return find<T>(from, path);
  }
  /// What a tap on the widget does, after the common click sound.
  void onRelease(std::string_view path, std::function<void()> f, Click click = Click::sounds) {
    onRelease(ui(path), std::move(f), click);
  }
  void onRelease(Widget&, std::function<void()>, Click = Click::sounds);
  /// Until this screen is gone. Asleep it hears nothing, unless the listener says so.
  template <class P, class F>
  void listen(Event<P> event, F f) {
    eventMgr->addEventListener(event, this, std::move(f));
  }
  template <class P, class F>
  void listenAsleep(Event<P> event, F f) {
    eventMgr->addEventListener(event, &_always, std::move(f));
  }

  /// Opens or closes a part of this screen, as if it were one of its own: a double tap does nothing in what comes
  /// there.
  void reveal(Widget& part, bool open);
  /// Takes no touch for so many seconds: what was begun on the last screen shall not end here.
  void settle(float seconds);

  /// Tells of swipes over the whole screen, through the operations below. The widgets keep their touches.
  void needSimpleGesture();
  virtual bool isCanTouchByPos(const Touch&) { return true; }  // false: this touch is none of ours
  virtual void onTouchBegan() {}
  virtual void isMoving() {}
  virtual void moveLefting(float /*points, below 0*/) {}
  virtual void moveRighting(float /*points*/) {}
  virtual void moveLeft() {}
  virtual void moveRight() {}
  virtual void moveUp() {}      // the finger went down
  virtual void moveDown() {}    // the finger went up
  virtual void moveCancel() {}  // too short sideways, or taken away
  virtual void moveEnd() {}
  virtual void onTouchEnded() {}
  virtual void onTouchCancel() {}
  bool srollFlag = false;  // the current touch has become a swipe

  ColorLayer& mask;  // dims what lies below

private:
  template <class T>
  T& find(Node& from, std::string_view path) {
    if (auto* found = dynamic_cast<T*>(findByPath(from, path))) return *found;
    return utils::standIn<T>(*this, _path.empty() ? className(typeid(*this)) : _path, path);
  }
  void swipeMoved(const Touch&);
  void swipeEnded(const Touch&);
  std::shared_ptr<Widget> _widget = std::make_shared<Widget>();
  std::string _path;
  Owner _always;
};
