#include "engine/scene/Label.h"

#include "engine/core/Utf8.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Fonts.h"

/// Two steps: where the glyphs lie, which needs no GPU; and their pictures, once it is known how sharp they have to be.
struct Label::Layout {
  struct Line {
    size_t first, end;
    float width;
    bool leftwards = false;
    float hang = 0;  // blanks at its end, which stand left of it
  };
  struct Part {
    uint32_t texture;
    std::vector<Canvas::Glyph> rims, edges, faces;
  };

  std::vector<fonts::Placed> glyphs;
  std::vector<Line> lines;
  fonts::Metrics line;
  float em = 0;                       // points of a text of size 1; 0: nothing is laid out
  Vec2 measured, fitted;              // fitted: the size that the label has given itself
  bool bitmap = false, torn = false;  // torn: a word is longer than a line

  std::vector<Part> parts;
  Vec2 box;  // that the pictures are made for
  float sharp = 0;
  uint32_t generation = 0;

  void arrange(std::string_view text, const TextStyle&, Vec2 room);
  void breakLines(std::string_view text, float width);
  void evenOut(std::string_view text, float width);
  void turnAround(std::string_view text);
  void picture(const TextStyle&, Vec2 room, float pixelsPerPoint);
  void write(const TextStyle&, float outline, std::vector<Canvas::Glyph> Part::*to);
  Part& part(uint32_t texture) {
    for (auto& p : parts)
      if (p.texture == texture) return p;
    return parts.emplace_back(Part{texture, {}, {}, {}});
  }
};

static char32_t decode(std::string_view s) {
  auto lead = uint8_t(s[0]);
  if (lead < 0xE0 || s.size() < 3) return lead;  // all that matters here takes one byte or three
  return char32_t((lead & 15) << 12 | (uint8_t(s[1]) & 63) << 6 | (uint8_t(s[2]) & 63));
}

/// Whether a number and its unit stand around a blank, as in "3 h" and "5 min".
static bool insideMeasure(std::string_view text, size_t blank) {
  auto is = [&](size_t at, char from, char to) { return at < text.size() && text[at] >= from && text[at] <= to; };
  size_t end = blank + 1;
  while (is(end, 'a', 'z')) end++;
  return blank > 0 && is(blank - 1, '0', '9') && end > blank + 1 && end <= blank + 4;
}

/// Whether a line may end after this hyphen: not if it leaves a crumb like the "Up" of "Speed-Up".
static bool mayPart(std::string_view text, size_t hyphen) {
  return std::min(text.find_first_of(" \n", hyphen), text.size()) > hyphen + 3;
}

/// At blanks and hyphens, where a word ends that has no blank after it, between ideographs, and inside a word that is
/// longer than a line.
void Label::Layout::breakLines(std::string_view text, float width) {
  lines.clear();
  torn = false;
  size_t first = 0, chance = 0;             // chance: the line may end before it
  float used = 0, inked = 0, atChance = 0;  // inked: without blanks at the end
  size_t letter = 0;                        // where it begins: it keeps its marks
  float atLetter = 0;
  auto finish = [&](size_t end, float w) {
    lines.push_back({first, end, w});
    first = chance = end;
  };
  for (size_t i = 0; i < glyphs.size(); i++) {
    const auto& g = glyphs[i];
    char32_t c = decode(text.substr(g.at));
    if (c == '\n') {
      finish(i + 1, inked);
      used = inked = 0;
      continue;
    }
    if (i == first || g.at != glyphs[i - 1].at) {
      letter = i;
      atLetter = inked;
    }
    if (c >= 0x2E80 && i > first && c != 0x3001 && c != 0x3002 &&
        c != 0xFF0C) {  // no line begins with a comma or a full stop
      chance = i;
      atChance = inked;
    }
    if (width > 0 && c != ' ' && used + g.advance > width && letter > first) {
      if (chance > first) finish(chance, atChance);
      else finish(letter, atLetter), torn = true;
      used = inked = 0;
      for (size_t k = first; k < i; k++) inked = used += glyphs[k].advance;
    }
    used += g.advance;
    if (c != ' ') inked = used;
    if ((c == '-' && mayPart(text, g.at)) || c == 0x200B || (c == ' ' && !insideMeasure(text, g.at))) {
      chance = i + 1;
      atChance = inked;
    }
  }
  finish(glyphs.size(), inked);
}

/// As narrow as they can be without another line, so that none is left with a single word.
void Label::Layout::evenOut(std::string_view text, float width) {
  auto count = lines.size();
  float least = width / 2;
  for (int step = 0; step < 6; step++) {
    float middle = (least + width) / 2;
    breakLines(text, middle);
    (torn || lines.size() > count ? least : width) = middle;
  }
  breakLines(text, width);
}

/// What runs to the left changes its place in each line. Deeper changes first.
void Label::Layout::turnAround(std::string_view text) {
  for (auto& l : lines) {
    auto begin = glyphs.begin() + ptrdiff_t(l.first), end = glyphs.begin() + ptrdiff_t(l.end);
    int deepest = 0;
    for (auto i = begin; i != end; ++i) deepest = std::max<int>(deepest, i->level);
    if (!deepest) continue;
    l.leftwards = begin->line % 2;
    for (auto i = end; i != begin;) {
      --i;
      if (text[i->at] != ' ' && text[i->at] != '\n') break;
      i->level = i->line;
      if (l.leftwards) l.hang += i->advance;
    }
    for (; deepest > 0; deepest--)
      for (auto i = begin; i != end;) {
        auto from = std::find_if(i, end, [&](auto& g) { return g.level >= deepest; });
        i = std::find_if(from, end, [&](auto& g) { return g.level < deepest; });
        std::reverse(from, i);
      }
  }
}

void Label::Layout::arrange(std::string_view text, const TextStyle& style, Vec2 room) {
  const auto& font = fonts::named(style.font);
  bitmap = fonts::isBitmap(font);
  line = fonts::metrics(font);
  em = bitmap ? 1 : std::max(style.size, 1.f);
  sharp = 0;
  glyphs.clear();
  for (size_t from = 0;;) {
    size_t end = std::min(text.find('\n', from), text.size());
    auto row = text.substr(from, end - from);
    if (row.ends_with('\r')) row.remove_suffix(1);
    if (!row.empty()) fonts::shape(font, row, uint32_t(from), glyphs);
    if (end == text.size()) break;
    glyphs.push_back({nullptr, 0, uint32_t(end), 0, 0, 0});
    from = end + 1;
  }
  auto lay = [&] {
    breakLines(text, style.width / em);
    if (style.align == Align::centre && style.width > 0 && lines.size() > 1 && !torn) evenOut(text, style.width / em);
    measured = {0, float(lines.size()) * line.height * em};
    for (auto& l : lines) measured.x = std::max(measured.x, l.width * em);
  };
  lay();
  if (style.shrink && !bitmap && room.x > 0) {
    float least = em / 2;
    if (style.width <= 0) {
      em = std::max(least, em * std::min(1.f, room.x / std::max(measured.x, 1.f)));
      lay();
    }
    while (em > least && room.y > 0 && measured.y > room.y + line.height * em * .2f) {
      em *= .94f;
      lay();
    }
  }
  turnAround(text);
}

void Label::Layout::picture(const TextStyle& style, Vec2 room, float pixelsPerPoint) {
  sharp = pixelsPerPoint;
  box = room;
  generation = fonts::generation();
  for (auto& p : parts) p.rims.clear(), p.edges.clear(), p.faces.clear();
  if (style.rim > 0 && !bitmap) write(style, style.outline + style.rim, &Part::rims);
  if (style.outline > 0 && !bitmap) write(style, style.outline, &Part::edges);
  write(style, 0, &Part::faces);
}

void Label::Layout::write(const TextStyle& style, float outline, std::vector<Canvas::Glyph> Part::*to) {
  auto share = [](Align a) { return a == Align::left ? 0.f : a == Align::centre ? .5f : 1.f; };
  const float unit = bitmap ? 1 : sharp;  // pixels a point; the pictures of a bitmap font are measured in points
  const float size = em;
  const fonts::Font* font = nullptr;
  fonts::Cut* cut = nullptr;
  float baseline = box.y - (box.y - measured.y) * share(style.vertical) - line.ascent * size;
  for (auto& l : lines) {
    float pen = (box.x - l.width * size) * share(style.align) - l.hang * size;
    if (l.leftwards && style.align == Align::left) pen += measured.x - l.width * size;
    float y = bitmap ? baseline : std::round(baseline * unit);
    for (size_t i = l.first; i < l.end; i++) {
      const auto& g = glyphs[i];
      if (!g.font) continue;
      if (g.font != font) cut = &fonts::cut(*(font = g.font), size * unit, outline * unit);
      float x = (pen + g.dx * size) * unit, whole = bitmap ? x : std::floor(x);
      float rise = g.dy == 0 ? 0 : std::round(g.dy * size * unit);  // of marks
      pen += g.advance * size;
      auto& p = fonts::picture(*cut, g.glyph, uint8_t((x - whole) * 4));
      if (!p.texture) continue;
      Rect at{(whole + p.left) / unit, (y + rise + p.low) / unit, p.width / unit, p.height / unit};
      (part(p.texture).*to).push_back({at, p.u0, p.v0, p.u1, p.v1});
    }
    baseline -= line.height * size;
  }
}

Label::Label() : _layout(std::make_unique<Layout>()) { anchor = {.5f, .5f}; }
Label::Label(std::string text, TextStyle style) : Label() {
  _text = std::move(text);
  setStyle(std::move(style));
}
Label::~Label() = default;

void Label::setText(std::string_view text) {
  if (text == _text) return;
  _text = text;
  changed();
}
void Label::setStyle(TextStyle style) {
  _style = std::move(style);
  changed();
}
void Label::changed() {
  bool own = size == _layout->fitted;
  _layout->em = 0;
  if (!own) return;
  Vec2 all = measured();
  size = _layout->fitted = {std::max(all.x, _style.width), all.y};
}
Vec2 Label::measured() const {
  if (_layout->em == 0) _layout->arrange(_text, _style, size == _layout->fitted ? Vec2{} : size);
  return _layout->measured;
}

std::vector<Label::Cell> Label::cells() const {
  if (_text.empty()) return {};
  measured();  // lays it out
  auto& l = *_layout;
  std::vector<size_t> starts{_text.size()};
  for (auto& g : l.glyphs) starts.push_back(g.at);
  std::ranges::sort(starts);
  std::vector<Cell> all;
  float pen = -l.lines[0].hang * l.em;
  for (size_t i = 0, next; i < l.glyphs.size(); i = next) {
    const auto& g = l.glyphs[i];
    float wide = 0;
    for (next = i; next < l.glyphs.size() && l.glyphs[next].at == g.at; next++) wide += l.glyphs[next].advance * l.em;
    std::vector<size_t> letters;  // several may share a glyph
    for (size_t at = g.at, end = *std::ranges::upper_bound(starts, g.at); at < end;) {
      size_t begin = at;
      if (!fonts::isMark(nextCharacter(_text, at)) || begin == g.at) letters.push_back(begin);
    }
    if (g.level % 2) std::ranges::reverse(letters);
    wide /= float(letters.size());
    for (size_t at : letters) all.push_back({at, pen, pen + wide, g.level % 2 == 1}), pen += wide;
  }
  return all;
}

void Label::draw(Canvas& canvas) {
  if (_text.empty()) return;
  auto& l = *_layout;
  if (l.em == 0 || (_style.shrink && size != l.box)) l.arrange(_text, _style, size == l.fitted ? Vec2{} : size);
  // Glyphs are drawn pixel by pixel, unless the label is turned or on its way to another size.
  const Affine& m = canvas.place;
  float scale = std::hypot(m.a, m.b), sharp = canvas.sharpness() * (scale > 3 ? 4.f : scale > 1.25f ? 2.f : 1.f);
  if (sharp != l.sharp || size != l.box || l.generation != fonts::generation()) l.picture(_style, size, sharp);
  Vec2 still;
  if (m.a == 1 && m.d == 1 && m.b == 0 && m.c == 0) still = canvas.wholePixel({m.tx, m.ty}) - Vec2{m.tx, m.ty};
  if (_style.shadow != Vec2{})
    for (auto& p : l.parts)
      canvas.glyphs(p.texture, p.edges.empty() ? p.faces : p.edges, still + _style.shadow, colors::black);
  for (auto& p : l.parts) canvas.glyphs(p.texture, p.rims, still, colors::black);
  for (auto& p : l.parts) canvas.glyphs(p.texture, p.edges, still, _style.outlineColor);
  for (auto& p : l.parts) canvas.glyphs(p.texture, p.faces, still, _style.color);
}

Vec2 measureText(std::string_view text, const TextStyle& style) {
  Label::Layout layout;
  layout.arrange(text, style, {});
  return layout.measured;
}
