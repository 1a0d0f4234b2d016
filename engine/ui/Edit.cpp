/*
 * Edits one line of text: Edit carries the settings and handlers, while its Input holds text,
 * caret, selection and draft and takes the keys as long as director->typing points at it. That
 * pointer alone is the focus, so no two fields have it at once. Typing, pasting and erasing go
 * through insert() and erase(), which report to onChange; setText() does not. Drawing and touch
 * both call lay() first, because beside(), nearest() and paint() read the cells it leaves. Places
 * in the text and in what is shown are both bytes, but differ with a secret field or a draft.
 */
#include <SDL.h>

#include "engine/core/Clock.h"
#include "engine/core/Utf8.h"
#include "engine/draw/Bidi.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Fonts.h"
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
// By letters with their marks, as a caret goes.
static bool atMark(const std::string& s, size_t at) { return at < s.size() && fonts::isMark(nextCharacter(s, at)); }
static size_t nextLetter(const std::string& s, size_t at) {
  do at = next(s, at);
  while (atMark(s, at));
  return at;
}
static size_t previousLetter(const std::string& s, size_t at) {
  do at = previous(s, at);
  while (at > 0 && atMark(s, at));
  return at;
}
// Skips blanks, then runs to the end of the word: in "ab cd" 0 leads to 2, and 2 to 5. The outer
// min turns npos into the end of the text.
static size_t nextWord(const std::string& s, size_t at) {
  return std::min(s.find(' ', std::min(s.find_first_not_of(' ', at), s.size())), s.size());
}
static size_t previousWord(const std::string& s, size_t at) {
  auto last = at ? s.find_last_not_of(' ', at - 1) : s.npos;
  // In "ab cd" 5 leads to 3, and 3 to 0: with no blank before the word, npos + 1 wraps round to 0.
  return last == s.npos ? 0 : s.find_last_of(' ', last) + 1;
}
// Counts every byte that does not continue a character, so a combining mark counts as one of its
// own.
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
  // SDL hands over memory that the caller has to release with SDL_free.
  std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

static constexpr float margin = 12;  // between the field's edge and the text

struct Edit::Input : Typing {
  explicit Input(Edit& e) : edit(e) {}
  // The director holds a bare pointer to this object, so it has to be withdrawn before the object
  // goes. onEnd is not called on this way.
  ~Input() override { leave(); }

  Edit& edit;
  std::string text, draft;         // draft: what the input method is at
  size_t caret = 0, mark = 0;      // bytes; what lies between them is selected
  float shift = 0;                 // how far a long text has moved to the left
  std::vector<Label::Cell> cells;  // of what is shown; none: the hint
  float left = 0;                  // where the label stands in the field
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
    // A dot takes three bytes whatever it stands for, so a place in the text is converted by
    // measuring shown() of the part before it.
    for (size_t n = characters(part); n > 0; n--) dots += "•";
    return dots;
  }
  /// Puts the text into the label, with the draft at the caret, and the label where the caret can be seen.
  void lay() {
    auto before = shown(text.substr(0, caret)) + draft;
    bool empty = text.empty() && draft.empty();
    label.setText(empty ? edit.hint : before + shown(text.substr(caret)));
    label.size = {label.measured().x, edit.size.y};
    cells = empty ? std::vector<Label::Cell>() : label.cells();
    float begin = cells.empty() ? 0 : cells.front().left,
          length = cells.empty() ? label.size.x : cells.back().right - begin;
    // pen is the caret's distance from the left end of the text, and rest the room that a short
    // text leaves free.
    float pen = beside(before.size()) - begin, room = edit.size.x - 2 * margin, rest = std::max(0.f, room - length);
    bool leftwards = !empty && levels(label.text()).line % 2;
    // Moves no further than the caret needs: with room 200 and pen 260, shift is held between 60
    // and 260. Without the focus a long text goes back to its start, which is the right end if it
    // runs leftwards.
    if (focused()) shift = std::clamp(shift, std::max(0.f, pen - room), std::max(0.f, pen));
    else shift = leftwards ? std::max(0.f, length - room) : 0;  // its beginning
    // begin is taken off since the first cell need not start at 0. With 60 to spare, centred text
    // moves 30 to the right, right-aligned text 60.
    left = margin - shift - begin + (align == Align::left ? 0 : align == Align::centre ? rest / 2 : rest);
  }
  /// Where a caret stands in the label: beside the letter before it, on the side to which that runs.
  float beside(size_t at) const {
    // Cells stand in the order seen, not the order written, so the letter before the caret is the
    // one with the greatest offset below `at`.
    const Label::Cell *before = nullptr, *first = nullptr;
    for (auto& c : cells) {
      if (c.at < at && (!before || c.at > before->at)) before = &c;
      if (c.at == 0) first = &c;
    }
    if (before) return before->leftwards ? before->left : before->right;
    return !first ? 0 : first->leftwards ? first->right : first->left;
  }
  /// The place in the text that lies nearest to a point of the label.
  size_t nearest(float x) const {
    if (cells.empty()) return 0;
    const auto& all = label.text();
    size_t at;
    if (x < cells.front().left || x >= cells.back().right) {
      // Left of a line that runs rightwards is its start, right of it its end; for a line that
      // runs leftwards it is the other way round.
      at = (x < cells.front().left) == (levels(all).line % 2 == 0) ? 0 : all.size();
    } else {
      // There is such a cell, since x lies left of the last one's right edge.
      auto& cell = *std::ranges::find_if(cells, [x](auto& c) { return x < c.right; });
      at = (x < (cell.left + cell.right) / 2) != cell.leftwards ? cell.at : nextLetter(all, cell.at);
    }
    // Takes the draft out again, as it is not in the text: with the caret at 4 and a draft of 3
    // bytes, 6 becomes 4 and 9 becomes 6.
    if (size_t before = shown(text.substr(0, caret)).size(); at > before) at -= std::min(draft.size(), at - before);
    size_t found = 0;
    // Goes from shown to real bytes by counting characters: byte 9 among dots means three
    // characters into the text.
    for (size_t n = characters(shown(text).substr(0, at)); n > 0; n--) found = next(text, found);
    return found;
  }
  /// Fills behind or below a part of what is shown.
  void paint(Canvas& canvas, size_t from, size_t to, float low, float high, Color color) const {
    // Cell by cell, because in text of mixed direction a run of bytes may lie in several separate
    // pieces.
    for (auto& c : cells)
      if (c.at >= from && c.at < to) canvas.fill({left + c.left, low, c.right - c.left, high}, color);
  }

  void insert(std::string_view added) {
    std::string good;
    bool broken = false;  // by line ends or tabs: a blank stands for them
    for (char c : added) {
      if (c == '\n' || c == '\r' || c == '\t') broken = true;
      if (uint8_t(c) < ' ' || c == 127 || (edit.numeric && (c < '0' || c > '9'))) continue;
      // The blank waits for the next accepted character, so "a\r\nb" becomes "a b", and line ends
      // at either end of the input leave nothing.
      if (std::exchange(broken, false) && !good.empty() && !edit.numeric) good += ' ';
      good += c;
    }
    // minmax returns references, so from and to follow caret and mark and have to be read before
    // those are set.
    auto [from, to] = std::minmax(caret, mark);
    // What is selected will be replaced and does not count: with maxLength 10, nine characters and
    // two of them selected, three more fit. Zero means no limit.
    size_t kept = characters(text) - characters(std::string_view(text).substr(from, to - from));
    while (edit.maxLength && kept + characters(good) > edit.maxLength && !good.empty())
      good.resize(previous(good, good.size()));
    // With a selection an empty insert goes on and deletes it; otherwise nothing has changed and
    // onChange stays silent.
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
    // Restarting the blink shows the caret at once after each change.
    since = gameClock().seconds();
    if (auto f = edit.onChange) f();
  }

  /// To the next field of the layout, or back.
  void goOn(bool back) {
    // Climbs to the topmost widget in an unbroken line of widgets, so the search covers that whole
    // layout.
    Node* whole = &edit;
    while (dynamic_cast<Widget*>(whole->parent())) whole = whole->parent();
    std::vector<Edit*> fields;
    auto gather = [&](auto& self, Node& node) -> void {
      if (auto* field = dynamic_cast<Edit*>(&node); field && field->touchable && field->seen()) fields.push_back(field);
      for (auto& child : node.children()) self(self, *child);
    };
    gather(gather, *whole);
    auto here = std::ranges::find(fields, &edit);
    if (here == fields.end() || fields.size() == 1) return;
    // From B among A, B, C the order becomes B, C, A: forward is C, back is A, and both ends wrap
    // round.
    std::ranges::rotate(fields, here);
    auto& next = *(back ? fields.back() : fields[1]);
    next.focus(true);
    // focus() may have refused. Selecting everything lets the next typing replace the old text.
    if (next.focused()) next._input->pressed(Key::selectAll, false, false);
  }

  void typed(std::string_view utf8) override {
    // The finished text takes the draft's place; kept, the draft would be shown beside it.
    draft.clear();
    insert(utf8);
  }
  void composing(std::string_view utf8) override { draft = utf8; }
  void pressed(Key key, bool selecting, bool words) override {
    auto [from, to] = std::minmax(caret, mark);
    bool any = from != to;
    since = gameClock().seconds();
    // Moves are reckoned in the order of the bytes, so in a line that runs leftwards the left
    // arrow means onwards.
    if ((key == Key::left || key == Key::right) && levels(text).line % 2)
      key = key == Key::left ? Key::right : Key::left;
    size_t back = words ? previousWord(text, caret) : previousLetter(text, caret),
           on = words ? nextWord(text, caret) : nextLetter(text, caret);
    switch (key) {
      // Without selecting, an arrow only drops the selection: from 2 to 5, left goes to 2 and
      // right to 5.
      case Key::left: caret = any && !selecting ? from : back; break;
      case Key::right: caret = any && !selecting ? to : on; break;
      case Key::home: caret = 0; break;
      case Key::end: caret = text.size(); break;
      // Backspace takes a single character, so a mark goes before its letter; Key::erase takes the
      // letter together with its marks.
      case Key::backspace: return erase(any ? from : words ? back : previous(text, from), to);
      case Key::erase: return erase(from, any ? to : on);
      case Key::selectAll:
        mark = 0;
        caret = text.size();
        // Returns, since the last line of this method would pull the mark to the caret.
        return;
      case Key::copy:
      case Key::cut:
        if (!any || edit.secret) return;
        copyOut(text.substr(from, to - from));
        if (key == Key::cut) erase(from, to);
        return;
      case Key::paste: return insert(clipboard());
      case Key::tab: return goOn(selecting);
      case Key::enter: {
        // Fetched before the focus goes, because onChange and onEnd may run in between and set
        // another onReturn.
        auto done = edit.onReturn;
        if (!edit.writesOn) edit.focus(false);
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
  // Cuts whole characters from the end. Digits, line ends and tabs are not filtered here as
  // insert() does.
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
    // The focus goes first, so a handler run below that calls focus(false) again finds nothing to
    // do. The draft follows, then onEnd.
    _input->leave();
    if (auto draft = std::exchange(_input->draft, {}); !draft.empty()) _input->insert(draft);  // as it was read
    if (auto f = onEnd) f();
    return;
  }
  // The other field takes in its draft and calls its onEnd before this one begins.
  if (auto* other = dynamic_cast<Input*>(director->typing)) other->edit.focus(false);
  director->typing = _input.get();
  _input->since = gameClock().seconds();
  _input->watch = std::make_shared<Node>();
  _input->watch->onTouch({.began =
                              [this](const Touch& touch) {
                                // Only listens, claiming no touch. leave() removes the node, so
                                // its handler does not outlast the field.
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
  twin.writesOn = writesOn;
  twin.hint = hint;
  twin._input->frame = _input->frame;
  // setStyle() resets the alignment, as the stored style always says left, so the real one has to
  // be copied after it. maxLength precedes setText(), which cuts by it.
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
  // The text may have changed since the last drawing, and nearest() needs fresh cells.
  in.lay();
  in.caret = in.nearest(toNode(touch.at).x - in.left);
  // Later moves leave the mark where the finger began, and the stretch up to the caret becomes the
  // selection.
  if (phase == TouchPhase::began || !had) in.mark = in.caret;
}
bool Edit::keepsFinger() const { return focused(); }

void Edit::draw(Canvas& canvas) {
  Widget::draw(canvas);
  auto& in = *_input;
  if (in.frame) canvas.picture(*in.frame, {0, 0, size.x, size.y});
  in.lay();
  bool active = focused();
  float high = style().size * 1.3f, low = (size.y - high) / 2;
  size_t before = in.shown(in.text.substr(0, in.caret)).size(), after = before + in.draft.size();
  canvas.push({margin / 2, 0, size.x - margin, size.y});
  // Painted before the label, so the letters lie on top. A draft would shift the places behind the
  // caret, so no selection is shown with one.
  if (active && in.draft.empty()) {
    size_t marked = in.shown(in.text.substr(0, in.mark)).size();
    auto [from, to] = std::minmax(before, marked);
    in.paint(canvas, from, to, low, high, {63, 196, 255, 90});
  }
  auto place = canvas.place;
  auto tint = canvas.tint;
  // No cells means that the hint is showing, at half strength.
  if (in.cells.empty()) canvas.tint.a = uint8_t(canvas.tint.a * .5f);
  canvas.place = place * Affine{1, 0, 0, 1, in.left, 0};
  in.label.draw(canvas);
  canvas.place = place;
  canvas.tint = tint;
  in.paint(canvas, before, after, low, 1, style().color);
  // On for the first 0.6 of each second, and behind the draft if there is one.
  if (active && std::fmod(gameClock().seconds() - in.since, 1) < .6)
    canvas.fill({in.left + in.beside(after), low, 2, high}, style().color);
  canvas.pop();
}
