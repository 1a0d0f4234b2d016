#include <SDL.h>

#include "engine/core/Clock.h"
#include "engine/draw/Canvas.h"
#include "engine/scene/Director.h"
#include "engine/scene/Typing.h"
#include "engine/ui/Part.h"

// UTF-8 by characters: `at` always stands between two of them.
static bool within(const std::string& s, size_t at) { return at < s.size() && (uint8_t(s[at]) & 0xC0) == 0x80; }
static size_t next(const std::string& s, size_t at) {
  if (at < s.size()) at++;
  while (within(s, at)) at++;
  return at;
}
static size_t previous(const std::string& s, size_t at) {
  if (at > 0) at--;
  while (at > 0 && within(s, at)) at--;
  return at;
}
static size_t characters(std::string_view s) {
  return size_t(std::ranges::count_if(s, [](char c) { return (uint8_t(c) & 0xC0) != 0x80; }));
}

/// The system's, or without a window the program's own.
static std::string& ownClipboard() {
  static std::string text;
  return text;
}
static void copyOut(const std::string& text) {
  ownClipboard() = text;
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}
static std::string clipboard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return ownClipboard();
  std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

static constexpr float margin = 12;  // between the field's edge and the text

struct Edit::Input : Typing {
  explicit Input(Edit& e) : edit(e) {}
  ~Input() override { leave(); }

  Edit& edit;
  std::string text, draft;     // draft: what the input method is at
  size_t caret = 0, mark = 0;  // bytes; what lies between them is selected
  float shift = 0;             // how far a long text has moved to the left
  Align align = Align::left;
  double since = 0;  // the caret blinks from here on
  struct Glyphs : Label {
    using Label::draw;
  } label;
  std::shared_ptr<const Frame> frame;
  std::shared_ptr<Node> watch;  // hears touches elsewhere while it has the focus

  bool focused() const { return director && director->typing == this; }
  void leave() {
    if (focused()) director->typing = nullptr;
    if (auto old = std::exchange(watch, nullptr)) old->remove();
  }

  std::string shown(std::string part) const {
    if (!edit.secret) return part;
    std::string dots;
    for (size_t n = characters(part); n > 0; n--) dots += "•";
    return dots;
  }
  float width(size_t from, size_t to) const {
    return measureText(shown(text.substr(from, to - from)), label.style()).x;
  }
  float start() const { return start(width(0, text.size())); }
  float start(float length) const {  // of a text, from the left edge of the field
    float room = edit.size.x - 2 * margin - length;
    return margin - shift + (room <= 0 || align == Align::left ? 0 : align == Align::centre ? room / 2 : room);
  }

  void insert(std::string_view added) {
    std::string good;
    for (char c : added)
      if (uint8_t(c) >= ' ' && c != 127 && (!edit.numeric || (c >= '0' && c <= '9'))) good += c;
    auto [from, to] = std::minmax(caret, mark);
    size_t kept = characters(text) - characters(std::string_view(text).substr(from, to - from));
    while (edit.maxLength && kept + characters(good) > edit.maxLength && !good.empty())
      good.resize(previous(good, good.size()));
    if (good.empty() && from == to) return;
    text.replace(from, to - from, good);
    caret = mark = from + good.size();
    changed();
  }
  void erase(size_t from, size_t to) {
    if (from == to) return;
    text.erase(from, to - from);
    caret = mark = from;
    changed();
  }
  void changed() {
    since = gameClock().seconds();
    if (auto f = edit.onChange) f();
  }

  void typed(std::string_view utf8) override {
    draft.clear();
    insert(utf8);
  }
  void composing(std::string_view utf8) override { draft = utf8; }
  void pressed(Key key, bool selecting) override {
    auto [from, to] = std::minmax(caret, mark);
    bool any = from != to;
    since = gameClock().seconds();
    switch (key) {
      case Key::left: caret = any && !selecting ? from : previous(text, caret); break;
      case Key::right: caret = any && !selecting ? to : next(text, caret); break;
      case Key::home: caret = 0; break;
      case Key::end: caret = text.size(); break;
      case Key::backspace: return erase(any ? from : previous(text, from), to);
      case Key::erase: return erase(from, any ? to : next(text, to));
      case Key::selectAll:
        mark = 0;
        caret = text.size();
        return;
      case Key::copy:
      case Key::cut:
        if (!any || edit.secret) return;
        copyOut(text.substr(from, to - from));
        if (key == Key::cut) erase(from, to);
        return;
      case Key::paste: return insert(clipboard());
      case Key::enter: {
        auto done = edit.onReturn;
        edit.focus(false);
        if (done) done();
        return;
      }
    }
    if (!selecting) mark = caret;
  }
  Rect place() const override { return edit.worldBox(); }
};

Edit::Edit() : _input(std::make_unique<Input>(*this)) { touchable = true; }
Edit::~Edit() = default;

void Edit::setText(std::string_view text) {
  _input->text = text;
  if (maxLength)
    while (characters(_input->text) > maxLength) _input->text.resize(previous(_input->text, _input->text.size()));
  _input->caret = _input->mark = _input->text.size();
}
const std::string& Edit::text() const { return _input->text; }
void Edit::setFrame(const std::string& frame) {
  _input->frame = frameNamed(frame);
  if (_input->frame && size == Vec2{}) size = _input->frame->size;
}
void Edit::setStyle(TextStyle style) {
  _input->align = std::exchange(style.align, Align::left);  // placed here, since the caret has to follow
  _input->label.setStyle(std::move(style));
}
const TextStyle& Edit::style() const { return _input->label.style(); }
bool Edit::focused() const { return _input->focused(); }

void Edit::focus(bool wanted) {
  if (wanted == focused() || !director || (wanted && !awake())) return;
  if (!wanted) {
    _input->draft.clear();
    _input->leave();
    if (auto f = onEnd) f();
    return;
  }
  if (auto* other = dynamic_cast<Input*>(director->typing)) other->edit.focus(false);
  director->typing = _input.get();
  _input->since = gameClock().seconds();
  _input->watch = std::make_shared<Node>();
  _input->watch->onTouch({.began =
                              [this](const Touch& touch) {
                                if (!touchArea().contains(toNode(touch.at))) focus(false);
                                return false;
                              },
                          .swallow = false});
  director->overlay().add(_input->watch);
  if (auto f = onBegin) f();
}

void Edit::onExit() {
  focus(false);
  Widget::onExit();
}

void Edit::copyTo(Widget& to) const {
  Widget::copyTo(to);
  auto& twin = static_cast<Edit&>(to);
  twin.maxLength = maxLength;
  twin.numeric = numeric;
  twin.secret = secret;
  twin.hint = hint;
  twin._input->frame = _input->frame;
  twin.setStyle(style());
  twin._input->align = _input->align;
  twin.setText(text());
}

/// A tap brings the focus, a finger that then moves selects.
void Edit::finger(TouchPhase phase, const Touch& touch) {
  if (phase == TouchPhase::cancelled) return;
  bool had = focused();
  if (phase == TouchPhase::ended) focus(true);
  if (!focused()) return;
  auto& in = *_input;
  float x = toNode(touch.at).x - in.start();
  size_t at = 0;
  for (size_t end; at < in.text.size() && in.width(0, at) + in.width(at, end = next(in.text, at)) / 2 < x;) at = end;
  in.caret = at;
  if (phase == TouchPhase::began || !had) in.mark = at;
}
bool Edit::keepsFinger() const { return focused(); }

void Edit::draw(Canvas& canvas) {
  Widget::draw(canvas);
  auto& in = *_input;
  if (in.frame) canvas.picture(*in.frame, {0, 0, size.x, size.y});
  bool active = focused(), empty = in.text.empty() && in.draft.empty();
  float room = size.x - 2 * margin, before = in.width(0, in.caret),
        draft = in.draft.empty() ? 0 : measureText(in.draft, style()).x;
  in.shift = std::clamp(in.shift, std::max(0.f, before + draft - room), std::max(0.f, before));
  if (!active) in.shift = 0;
  float left = in.start(in.width(0, in.text.size()) + draft), high = style().size * 1.3f, low = (size.y - high) / 2;
  canvas.push({margin / 2, 0, size.x - margin, size.y});
  if (active && in.caret != in.mark) {
    auto [from, to] = std::minmax(in.caret, in.mark);
    canvas.fill({left + in.width(0, from), low, in.width(from, to), high}, {63, 196, 255, 90});
  }
  auto place = canvas.place;
  auto tint = canvas.tint;
  if (empty) canvas.tint.a = uint8_t(canvas.tint.a * .5f);
  in.label.setText(empty ? hint
                         : in.shown(in.text.substr(0, in.caret)) + in.draft + in.shown(in.text.substr(in.caret)));
  in.label.size = {in.label.measured().x, size.y};
  canvas.place = place * Affine{1, 0, 0, 1, in.start(in.label.size.x), 0};
  in.label.draw(canvas);
  canvas.place = place;
  canvas.tint = tint;
  if (draft > 0) canvas.fill({left + before, low, draft, 1}, style().color);
  if (active && std::fmod(gameClock().seconds() - in.since, 1) < .6)
    canvas.fill({left + before + draft, low, 2, high}, style().color);
  canvas.pop();
}
