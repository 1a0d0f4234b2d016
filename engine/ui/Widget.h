#pragma once
#include "engine/scene/Label.h"
#include "engine/scene/Sprite.h"

enum class TouchPhase { began, moved, ended, cancelled };

/// What layouts are made of. Opacity reaches the children. Anchored in the middle.
class Widget : public Node {
public:
  Widget();
  ~Widget() override;
  std::function<void()> onRelease;                        // a tap that ends inside
  std::function<void(TouchPhase, const Touch&)> onPhase;  // everything the finger does
  bool touchable = false;                                 // buttons are from the start
  bool passTouches = false;                               // what lies below hears the touch too
  bool grey = false;                                      // looks spent; says nothing about touches
  void enable(bool on) { touchable = on, grey = !on; }    // can be used, and looks so
  bool pressZoom = false;                                 // grows a little under the finger
  std::optional<Rect> hitArea;                            // instead of its size
  std::string data;                                       // what the layout's author wrote into `data`

  void onTouch(TouchListener) override;       // in place of all that it does itself
  void resize(Vec2);                          // children follow as their `pin` says
  virtual Widget& inside() { return *this; }  // where its children lie; a scroll view has a place of its own for them
  std::shared_ptr<Widget> clone() const;      // with all below it, without callbacks

  void play(const std::string& timeline, std::function<void()> atEnd = {});
  void loop(const std::string& timeline);
  void stopTimeline(const std::string& timeline);   // values stay where they are
  void pauseTimeline(const std::string& timeline);  // right after play: it waits at its beginning
  void resumeTimeline(const std::string& timeline);
  bool playing(const std::string& timeline) const;
  bool hasTimeline(const std::string& timeline) const;
  void borrowTimelines(const std::string& layout);  // those of another layout, for widgets of the same names
  std::function<void(const std::string& name, const std::string& value)> onFrameEvent;

protected:
  friend class LayoutLoader;
  friend class TimelineRun;
  virtual std::shared_ptr<Widget> blank() const { return std::make_shared<Widget>(); }  // clone's first step
  virtual void copyTo(Widget&) const;                                                   // clone's second step
  virtual void resized(Vec2 /*before*/) {}            // what a kind of widget does beside moving its children
  virtual void finger(TouchPhase, const Touch&) {}    // what it does itself, before its owner hears of it
  virtual bool keepsFinger() const { return false; }  // no scroll view may take the touch over
  virtual void fingerInside() {}                      // the scroll view's side of it: one was put down
  virtual bool wantsFinger(const Touch&) const { return false; }
  virtual void drag(TouchPhase, const Touch&) {}
  virtual bool wheel(float /*notches*/) { return false; }
  void draw(Canvas&) override;
  void drawn(Canvas&) override;
  void onExit() override;
  Rect touchArea() const override;
  bool hearsTouches() const override { return touchable; }
  bool passesTouches() const override { return passTouches; }
  struct Part;  // pins, timelines, the running touch
  std::unique_ptr<Part> _part;

private:
  bool touchBegan(const Touch&);
  void touchMoved(const Touch&);
  void touchEnded(const Touch&, bool cancelled);
  Widget* taker(const Touch&);
  void press(bool);
  void start(const std::string& timeline, bool loop, std::function<void()> atEnd);
};

class Panel : public Widget {
public:
  Color fill{0, 0, 0, 0};
  bool clips = false, blurs = false;  // what lies on it, what lies below it
  void setFrame(const std::string&);  // stretched behind the children; takes its size if it has none; empty: no picture
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Panel>(); }
  void copyTo(Widget&) const override;
  void draw(Canvas&) override;
  void drawn(Canvas&) override;
  bool clipsTouches() const override { return clips; }
  bool _clipped = false;  // in this drawing
  std::shared_ptr<const Frame> _frame;
};

/// A size that the layout gives, or resize, stays: other pictures are fitted into it, undistorted. Without one it is as
/// large as its picture.
class Image : public Widget {
public:
  /// keepSize: from now on. Empty: nothing is drawn.
  void setFrame(const std::string& frameOrFile, bool keepSize = false);
  Vec2 frameSize() const;
  bool flipX = false, flipY = false;
  Blend blend = Blend::normal;

protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Image>(); }
  void copyTo(Widget&) const override;
  void resized(Vec2) override { _keepsSize = true; }
  void draw(Canvas&) override;
  std::shared_ptr<const Frame> _frame;
  bool _keepsSize = false, _fitted = false;
};

/// Without a size of its own it is as large as its glyphs; a height of 0 follows the wrapped lines.
class Text : public Widget {
public:
  void setText(std::string_view);
  const std::string& text() const;
  void setStyle(TextStyle);
  const TextStyle& style() const;
  void setColor(Color);
  Vec2 measured() const;  // width and height of the glyphs, wrapped at the widget's width
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Text>(); }
  void copyTo(Widget&) const override;
  void resized(Vec2 before) override;
  void draw(Canvas&) override;
  void fit();
  struct Glyphs : Label {
    using Label::draw;
  } _label;
  bool _fitsWidth = true, _fitsHeight = true, _wraps = false;
  friend class LayoutLoader;
};
TextStyle themeText(const std::string& style);  // how the theme writes, for labels made by code

/// Has a face for each state: what lacks a picture is darker when pressed, and without colour when grey.
/// Its caption is its first Text child, which the attribute `text` makes.
class Button : public Panel {
public:
  Button() { touchable = pressZoom = true; }
  void setText(std::string_view);
  void setFaces(const std::string& pressed, const std::string& disabled);

protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Button>(); }
  void copyTo(Widget&) const override;
  void finger(TouchPhase, const Touch&) override;
  void draw(Canvas&) override;
  std::shared_ptr<const Frame> _pressed, _disabled;
  bool _down = false;
};

/// Fills from the left, or turns like a clock when `radial`.
class Bar : public Image {
public:
  float percent = 100;
  bool radial = false;

protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Bar>(); }
  void copyTo(Widget&) const override;
  void draw(Canvas&) override;
};

class CheckBox : public Widget {
public:
  CheckBox() { touchable = true; }
  bool checked = false;
  std::function<void(bool)> onChange;  // by touch only
  void setFaces(const std::string& box, const std::string& mark);

protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<CheckBox>(); }
  void copyTo(Widget&) const override;
  void finger(TouchPhase, const Touch&) override;
  void draw(Canvas&) override;
  std::shared_ptr<const Frame> _box, _mark;
};

class Slider : public Widget {
public:
  Slider() { touchable = true; }
  float percent() const { return _percent; }
  void setPercent(float);                       // calls nobody
  std::function<void(float percent)> onChange;  // by touch only
  void setFaces(const std::string& track, const std::string& fill, const std::string& thumb);

protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Slider>(); }
  void copyTo(Widget&) const override;
  void finger(TouchPhase, const Touch&) override;
  bool keepsFinger() const override { return _held; }
  Rect touchArea() const override;
  void draw(Canvas&) override;
  bool _held = false;
  std::shared_ptr<const Frame> _track, _fill, _thumb;
  float _percent = 0;
};

/// A line that a person writes. It has the focus from a tap on it until a tap elsewhere, the return key, or
/// focus(false).
class Edit : public Widget {
public:
  Edit();
  ~Edit() override;
  void setText(std::string_view);  // calls nobody; cut to what is allowed
  const std::string& text() const;
  size_t maxLength = 0;  // characters, 0: any number
  bool numeric = false, secret = false;
  bool writesOn = false;  // keeps the focus at Enter
  std::string hint;
  std::function<void()> onBegin, onChange, onEnd, onReturn;  // onChange: by typing only
  void focus(bool);
  bool focused() const;
  void setFrame(const std::string&);
  void setStyle(TextStyle);
  const TextStyle& style() const;

protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Edit>(); }
  void copyTo(Widget&) const override;
  void finger(TouchPhase, const Touch&) override;
  bool keepsFinger() const override;
  void onExit() override;
  void draw(Canvas&) override;
  struct Input;
  std::unique_ptr<Input> _input;
};

/// toTop and its like: its content has come to that edge, or a finger pulls it against it. bounce...: it was pulled
/// beyond and comes back.
enum class ScrollEvent { scrolling, toTop, toBottom, toLeft, toRight, bounceTop, bounceBottom, settled };

/// Its children lie on `inner`, which the finger moves. Starts at the top.
class Scroll : public Widget {
public:
  Scroll();
  Widget& inner() const { return *_inner; }
  Widget& inside() override { return *_inner; }
  void setInnerSize(Vec2);    // never smaller than the view; the top stays where it is
  void stack(float gap = 0);  // the visible children below one another, from the top; `inner` is made to hold them
  void stack(const std::function<float(const Node&)>& gapBelow);
  Vec2 percent() const;  // 0 at the left and top, 100 at the right and bottom
  void scrollTo(Vec2 percent, float seconds = 0);
  void stop();  // where it is now
  bool vertical = true, horizontal = false, draggable = true, bounces = true;
  std::function<void(ScrollEvent)> onScroll;

protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Scroll>(); }
  void copyTo(Widget&) const override;
  void resized(Vec2 before) override;
  void fingerInside() override;
  bool wantsFinger(const Touch&) const override;
  void drag(TouchPhase, const Touch&) override;
  bool clipsTouches() const override { return true; }
  bool wheel(float notches) override;
  void onEnter() override;
  void draw(Canvas&) override;
  void drawn(Canvas&) override;
  virtual void arrange() {}           // each frame: what a kind of view shows depends on where inner lies
  virtual void released(Vec2 speed);  // points a second
  void glideTo(Vec2 place, float seconds);
  /// inner's place at the right and top; at the left and bottom it is 0.
  Vec2 lowest() const { return size - _inner->size; }
  Vec2 within(Vec2 place) const;
  void tell(ScrollEvent);
  std::shared_ptr<Widget> _inner;

private:
  void step(float dt);
  void keepAbove(float above);
  void watchEdges(Vec2 way);
  enum { rests, dragged, glides, travels } _state = rests;
  bool _caught = false;                      // the finger that is down has halted it, and does nothing else
  bool _wheeled = false;                     // a person has moved it last, without a finger
  Vec2 _speed, _seen, _from, _to;            // _seen: where inner was in the last frame
  std::optional<Vec2> _wanted;               // inner's size, were the view small
  float _time = 0, _seconds = 0, _hint = 0;  // _hint: seconds that the bar at its edge is still seen
  bool _told[4] = {};                        // of having come to the top, bottom, left, right
};

/// Rows of one template, made only while they are in view.
class List : public Scroll {
public:
  float gap = 0, margin = 0;
  void setTemplate(std::shared_ptr<Widget> row);  // a layout's first child is the template
  /// `fill` shows item `index` in a row that may have shown another one. `height` answers a row's own height, where
  /// they differ.
  void setRows(size_t count, std::function<void(Widget& row, size_t index)> fill,
               std::function<float(size_t index)> height = {});
  void refresh();  // fills again those in view
  void scrollToRow(size_t index, float seconds = 0);

protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<List>(); }
  void copyTo(Widget&) const override;
  void arrange() override;
  struct Rows;
  std::shared_ptr<Rows> _rows;
};

/// One child a page; a swipe goes to the next.
class Pages : public Scroll {
public:
  Pages();
  size_t page() const;
  size_t count() const { return _inner->children().size(); }
  void turnTo(size_t page, float seconds = .3f);
  float threshold = 60;                     // points that a finger must go
  std::function<void(size_t page)> onPage;  // by touch only
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Pages>(); }
  void copyTo(Widget&) const override;
  void arrange() override;
  void drag(TouchPhase, const Touch&) override;
  void released(Vec2 speed) override;
  bool wheel(float notches) override;
  void swiped(size_t to);
  size_t _page = 0, _arranged = 0;
  float _way = 0;  // of the finger, to the left
};

/// A layout file as a tree of widgets. Missing or broken: one warning, and an empty panel.
std::shared_ptr<Widget> loadLayout(const std::string& path);
/// Each step a direct child; "row#3" is the third of that name.
Node* findByPath(Node& from, std::string_view path);
