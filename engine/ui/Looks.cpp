// The widgets that only show something: panel, image, text, button, bar.
#include "engine/draw/Canvas.h"
#include "engine/ui/Part.h"

// Panel

void Panel::setFrame(const std::string& frame) {
  _frame = frameNamed(frame);
  // Only a panel without a size takes that of its picture; once it has one, a later frame leaves
  // it alone.
  if (_frame && size == Vec2{}) resize(_frame->size);
}

void Panel::copyTo(Widget& to) const {
  Widget::copyTo(to);
  auto& panel = static_cast<Panel&>(to);
  panel.fill = fill;
  panel.clips = clips;
  panel.blurs = blurs;
  panel._frame = _frame;
}

void Panel::draw(Canvas& canvas) {
  Widget::draw(canvas);
  Rect all{0, 0, size.x, size.y};
  if (blurs) canvas.blur(this);
  if (fill.a > 0) canvas.fill(all, fill);
  if (_frame) canvas.picture(*_frame, all);
  // Pushed last, so it clips the children and not the panel's own picture. _clipped remembers the
  // push for drawn, which must pop just as often even if clips changes in between.
  if ((_clipped = clips)) canvas.push(all);
}

void Panel::drawn(Canvas& canvas) {
  if (_clipped) canvas.pop();
  Widget::drawn(canvas);
}

// Image

void Image::setFrame(const std::string& frameOrFile, bool keepSize) {
  _frame = frameNamed(frameOrFile);
  // Once keepSize has been given it stays: both flags remain true for later frames, which then
  // leave size alone and are fitted into it by draw.
  _keepsSize = _fitted = _keepsSize || keepSize;
  if (_frame && !_keepsSize) size = _frame->size;
}

Vec2 Image::frameSize() const { return _frame ? _frame->size : Vec2{}; }

void Image::copyTo(Widget& to) const {
  Widget::copyTo(to);
  auto& image = static_cast<Image&>(to);
  image.flipX = flipX;
  image.flipY = flipY;
  image.blend = blend;
  image._frame = _frame;
  image._keepsSize = _keepsSize;
  image._fitted = _fitted;
}

void Image::draw(Canvas& canvas) {
  Widget::draw(canvas);
  canvas.blend = blend;
  if (!_frame) return;
  Vec2 shown = size;
  // The smaller ratio keeps the proportions: a frame of 100 by 50 in 200 by 200 is shown at 200 by
  // 100, 50 above the lower edge. A sliced frame fills the whole size.
  if (_fitted && !_frame->sliced()) shown = _frame->size * std::min(size.x / _frame->size.x, size.y / _frame->size.y);
  canvas.picture(*_frame, {(size.x - shown.x) / 2, (size.y - shown.y) / 2, shown.x, shown.y}, flipX, flipY);
}

// Text

void joinPicture(Text& text) {
  if (!text.parent()) return;
  constexpr float gap = 4;
  std::vector<Widget*> pictures;  // several at one place: only one of them is seen
  for (auto& child : text.parent()->children()) {
    if (child.get() == &text) break;
    auto* picture = dynamic_cast<Image*>(child.get());
    if (!picture) continue;
    // A picture at another place begins a new group, so what remains is the last group before the
    // text.
    if (!pictures.empty() && picture->pos != pictures.back()->pos) pictures.clear();
    pictures.push_back(picture);
  }
  if (pictures.empty()) return;
  float width = pictures.back()->size.x + gap, glyphs = std::min(text.measured().x, text.size.x);
  // With a parent of 200, a picture of 20 and glyphs of 76, left is 50, the picture's middle 60,
  // and the text begins at 74, so both together fill 50 to 150. This counts on anchors in the
  // middle.
  float left = (text.parent()->size.x - width - glyphs) / 2;
  for (auto* picture : pictures) picture->pos.x = left + (width - gap) / 2;
  text.pos.x = left + width + text.size.x / 2;
}

void Text::setText(std::string_view text) {
  if (text == _label.text()) return;
  _label.setText(text);
  fit();
  if (_part->joined) joinPicture(*this);
}
const std::string& Text::text() const { return _label.text(); }

void Text::setStyle(TextStyle style) {
  _wraps = _wraps || style.width > 0;
  if (style.width > 0 && _fitsWidth) {
    size.x = style.width;
    _fitsWidth = false;
  }
  // The label gets a width to break lines at only if the text wraps and its own width is fixed. A
  // width that follows the glyphs cannot limit them, so it is passed as 0.
  style.width = _wraps && !_fitsWidth ? size.x : 0;
  _label.setStyle(std::move(style));
  fit();
}
const TextStyle& Text::style() const { return _label.style(); }

void Text::setColor(Color color) {
  if (color == style().color) return;
  auto changed = style();
  changed.color = color;
  _label.setStyle(std::move(changed));
}

Vec2 Text::measured() const { return _label.measured(); }

void Text::resized(Vec2) {
  // A side of 0 asks to be fitted to the glyphs. Setting the same style again hands the new width
  // to the label.
  _fitsWidth = size.x == 0;
  _fitsHeight = size.y == 0;
  setStyle(style());
}

void Text::fit() {
  if (_fitsWidth || _fitsHeight) {
    Vec2 glyphs = measured();
    if (_fitsWidth) size.x = glyphs.x;
    if (_fitsHeight) size.y = glyphs.y;
  }
  _label.size = size;
}

void Text::copyTo(Widget& to) const {
  Widget::copyTo(to);
  auto& text = static_cast<Text&>(to);
  text._fitsWidth = _fitsWidth;
  text._fitsHeight = _fitsHeight;
  text._wraps = _wraps;
  text._label.setStyle(_label.style());
  text._label.setText(_label.text());
}

void Text::draw(Canvas& canvas) {
  Widget::draw(canvas);
  _label.size = size;
  _label.draw(canvas);
}

// Button

void Button::setText(std::string_view text) {
  for (auto& child : children())
    if (auto* caption = dynamic_cast<Text*>(child.get())) return caption->setText(text);
  auto& caption = make<Text>(0);
  caption.pos = size * .5f;
  caption.setStyle(themeText("caption"));
  caption.setText(text);
}

void Button::setFaces(const std::string& pressed, const std::string& disabled) {
  _pressed = frameNamed(pressed);
  _disabled = frameNamed(disabled);
}

void Button::copyTo(Widget& to) const {
  Panel::copyTo(to);
  auto& button = static_cast<Button&>(to);
  button._pressed = _pressed;
  button._disabled = _disabled;
}

void Button::finger(TouchPhase phase, const Touch& touch) {
  // A finger that slides off lets the button up, and one that comes back presses it again. Phases
  // other than these two let it go.
  _down = phase == TouchPhase::began || (phase == TouchPhase::moved && touchArea().contains(toNode(touch.at)));
}

void Button::draw(Canvas& canvas) {
  // Panel::draw shows _frame, so the face is lent to it and the normal one put back after. Grey
  // goes before pressed; without a picture for pressed the tint falls to 70 percent, 255 to 178.
  auto normal = _frame;
  if (grey && _disabled) _frame = _disabled;
  else if (_down && _pressed) _frame = _pressed;
  else if (_down)
    canvas.tint = {uint8_t(canvas.tint.r * .7f), uint8_t(canvas.tint.g * .7f), uint8_t(canvas.tint.b * .7f),
                   canvas.tint.a};
  Panel::draw(canvas);
  _frame = normal;
}

// Bar

void Bar::copyTo(Widget& to) const {
  Image::copyTo(to);
  auto& bar = static_cast<Bar&>(to);
  bar.percent = percent;
  bar.radial = radial;
}

void fillBar(Canvas& canvas, const Frame& frame, Rect all, float share) {
  share = std::clamp(share, 0.f, 1.f);
  if (share <= 0) return;
  if (frame.sliced()) canvas.picture(frame, {all.x, all.y, all.width * share, all.height});  // keeps both of its ends
  else canvas.part(frame, all, {0, 0, share, 1});
}

void Bar::draw(Canvas& canvas) {
  Widget::draw(canvas);
  canvas.blend = blend;
  if (!_frame) return;
  // The clock takes percent as it is, fillBar a share: 25 becomes .25.
  if (radial) canvas.clock(*_frame, {0, 0, size.x, size.y}, percent);
  else fillBar(canvas, *_frame, {0, 0, size.x, size.y}, percent / 100);
}
