#pragma once
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"

enum class TouchPhase { began, moved, ended, cancelled };

/// What layouts are made of. Opacity reaches the children. Anchored in the middle.
class Widget : public Node {
public:
  Widget();
  ~Widget() override;
  std::function<void()> onRelease;                    // a tap that ends inside
  std::function<void(TouchPhase, const Touch&)> onPhase;   // everything the finger does
  bool touchable = false;                             // buttons are from the start
  bool passTouches = false;                           // what lies below hears the touch too
  bool grey = false;                                  // looks spent; says nothing about touches
  bool pressZoom = false;                             // grows a little under the finger
  std::optional<Rect> hitArea;                        // instead of its size
  std::string data;                                   // what the layout's author wrote into `data`

  void resize(Vec2);                                  // children follow as their `pin` says
  std::shared_ptr<Widget> clone() const;              // with all below it, without callbacks

  void play(const std::string& timeline, std::function<void()> atEnd = {});
  void loop(const std::string& timeline);
  void stopTimeline(const std::string& timeline);     // values stay where they are
  bool playing(const std::string& timeline) const;
  bool hasTimeline(const std::string& timeline) const;
  void borrowTimelines(const std::string& layout);    // those of another layout, for widgets of the same names
  std::function<void(const std::string& name, const std::string& value)> onFrameEvent;

protected:
  friend class LayoutLoader;
  virtual std::shared_ptr<Widget> blank() const { return std::make_shared<Widget>(); }   // clone's first step
  virtual void copyTo(Widget&) const;                 // clone's second step
  struct Part;                                        // pins, timelines, the running touch
  std::unique_ptr<Part> _part;
};

class Panel : public Widget {
public:
  Color fill{0, 0, 0, 0};
  bool clips = false;
  void setFrame(const std::string&);                  // stretched behind the children
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Panel>(); }
  void copyTo(Widget&) const override;
  void draw(Canvas&) override;
  void drawn(Canvas&) override;
  std::shared_ptr<const Frame> _frame;
};

class Image : public Widget {
public:
  void setFrame(const std::string& frameOrFile, bool keepSize = false);
  Vec2 frameSize() const;
  bool flipX = false, flipY = false;
  Blend blend = Blend::normal;
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Image>(); }
  void copyTo(Widget&) const override;
  void draw(Canvas&) override;
  std::shared_ptr<const Frame> _frame;
};

class Text : public Widget {
public:
  void setText(std::string_view);
  const std::string& text() const;
  void setStyle(TextStyle);
  const TextStyle& style() const;
  void setColor(Color);
  Vec2 measured() const;                              // width and height of the glyphs, wrapped at the widget's width
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Text>(); }
  void copyTo(Widget&) const override;
  void draw(Canvas&) override;
  Label _label;
};

/// Has a face for each state; its caption is a Text child or the attribute `text`.
class Button : public Panel {
public:
  Button() { touchable = pressZoom = true; }
  void setText(std::string_view);
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Button>(); }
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
  std::function<void(bool)> onChange;                 // by touch only
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<CheckBox>(); }
  void copyTo(Widget&) const override;
  void draw(Canvas&) override;
};

class Slider : public Widget {
public:
  Slider() { touchable = true; }
  float percent() const { return _percent; }
  void setPercent(float);                             // calls nobody
  std::function<void(float percent)> onChange;        // by touch only
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Slider>(); }
  void copyTo(Widget&) const override;
  void draw(Canvas&) override;
  float _percent = 0;
};

class Edit : public Widget {
public:
  Edit();
  ~Edit() override;
  void setText(std::string_view);
  const std::string& text() const;
  size_t maxLength = 0;                               // characters, 0: any number
  bool numeric = false, secret = false;
  std::string hint;
  std::function<void()> onBegin, onChange, onEnd, onReturn;
  void focus(bool);
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Edit>(); }
  void copyTo(Widget&) const override;
  void draw(Canvas&) override;
  struct Input;
  std::unique_ptr<Input> _input;
};

enum class ScrollEvent { scrolling, toTop, toBottom, toLeft, toRight, bounceTop, bounceBottom, settled };

/// Its children lie on `inner`, which the finger moves. Starts at the top.
class Scroll : public Widget {
public:
  Scroll();
  Widget& inner() const { return *_inner; }
  void setInnerSize(Vec2);                            // never smaller than the view; the top stays where it is
  Vec2 percent() const;                               // 0 at the left and top, 100 at the right and bottom
  void scrollTo(Vec2 percent, float seconds = 0);
  bool vertical = true, horizontal = false, draggable = true, bounces = true;
  std::function<void(ScrollEvent)> onScroll;
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Scroll>(); }
  void copyTo(Widget&) const override;
  void draw(Canvas&) override;
  void drawn(Canvas&) override;
  std::shared_ptr<Widget> _inner;
};

/// Rows of one template, made only while they are in view.
class List : public Scroll {
public:
  float gap = 0, margin = 0;
  void setTemplate(std::shared_ptr<Widget> row);      // a layout's first child is the template
  /// `fill` shows item `index` in a row that may have shown another one. `height` answers a row's own height, where they differ.
  void setRows(size_t count, std::function<void(Widget& row, size_t index)> fill, std::function<float(size_t index)> height = {});
  void refresh();                                     // fills again those in view
  void scrollToRow(size_t index, float seconds = 0);
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<List>(); }
  struct Rows;
  std::shared_ptr<Rows> _rows;
};

/// One child a page; a swipe goes to the next.
class Pages : public Scroll {
public:
  size_t page() const;
  void turnTo(size_t page, float seconds = .3f);
  std::function<void(size_t page)> onPage;
protected:
  std::shared_ptr<Widget> blank() const override { return std::make_shared<Pages>(); }
};

/// A layout file as a tree of widgets. Missing or broken: one warning, and an empty panel.
std::shared_ptr<Widget> loadLayout(const std::string& path);
/// Each step a direct child; "row#3" is the third of that name.
Node* findByPath(Node& from, std::string_view path);
