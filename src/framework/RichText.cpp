/*
 * Cuts marked-up text into tags and runs, and lays out the labels and pictures made from them in
 * lines. setString starts over with a single empty line; tags push and pop stacks of styles, and
 * later parts read the top. Parts are put at the pen of the last line, and a new line begins when
 * the room runs out. Only place gives them positions, so a change of alignment moves them without
 * breaking the lines anew.
 */
#include "src/framework/RichText.h"

#include <numeric>
#include <ranges>

#include "engine/core/Utf8.h"
#include "engine/draw/Bidi.h"
#include "src/framework/GlobalTools.h"

RichText::RichText(TextStyle style, Vec2 area) : _style(std::move(style)), _align(_style.align), _area(area) {
  // The alignment is kept apart, since labels are left-aligned and place shifts whole lines.
  _style.align = Align::left;
  _style.width = 0;  // words are placed one by one
  _style.shrink = false;
  size = area;
}

void RichText::setString(const std::string& markup, const std::vector<std::string>& values) {
  removeChildren();
  _lines.assign(1, {});
  size = _area;
  auto value = values.begin();
  for (size_t at = 0; at < markup.size();) {
    size_t close = markup.find('>', at);
    // Without a closing > further on, all the rest is text, a < included.
    if (markup[at] == '<' && close != markup.npos) {
      tag(markup.substr(at + 1, close - at - 1));
      at = close + 1;
      continue;
    }
    size_t end = close == markup.npos ? close : std::min(markup.find('<', at), markup.size());
    auto run = markup.substr(at, end - at);
    // Filled in after the tags are cut off, and the search goes on behind each value, so neither a
    // < nor a %s in it has an effect. Values last across runs; a %s without one stays.
    for (size_t hole = 0; value != values.end() && (hole = run.find("%s", hole)) != run.npos; hole += value++->size())
      run.replace(hole, 2, *value);
    text(run);
    at = end == markup.npos ? markup.size() : end;
  }
  if (_area.y == 0) size.y = getTotalHeight();
  place();
}

static std::vector<float> numbers(const std::string& list) {
  std::vector<float> all;
  for (auto& piece : split(list, ",")) {
    double value = std::atof(piece.c_str());
    // Keeps the later casts to whole numbers in range; what is no number at all becomes 0 as well.
    all.push_back(std::abs(value) < 1e6 ? float(value) : 0);
  }
  // Five are there to index, whatever was written: "255,0" gives 255, 0, 0, 0, 0, so a colour
  // without its fourth number gets 0 there.
  all.resize(5, 0);
  return all;
}
static Color colorOf(const std::vector<float>& v) {
  auto part = [](float x) { return uint8_t(std::clamp(x, 0.f, 255.f)); };
  return {part(v[0]), part(v[1]), part(v[2]), part(v[3])};
}
template <class T>
static void pop(std::vector<T>& open) {
  if (!open.empty()) open.pop_back();
}

void RichText::tag(const std::string& written) {
  auto body = written;
  std::erase(body, ' ');
  auto equals = body.find('=');
  bool opens = equals != body.npos;
  // The key keeps its =, so "color" alone is no colour tag. It is then shown as written, while
  // unknown keys with = or a leading / vanish.
  auto key = body.substr(0, opens ? equals + 1 : equals), value = opens ? body.substr(equals + 1) : "";
  if (key == "color=") _color.push_back(colorOf(numbers(value)));
  else if (key == "outline=") _outline.push_back({colorOf(numbers(value)), numbers(value)[4]});
  else if (key == "scale=") _scale.push_back(numbers(value)[0]);
  else if (key == "tag=") _tag.push_back(int(numbers(value)[0]));
  else if (key == "img=") image(value);
  else if (key == "link=")
    link(value.substr(0, value.find('|')), value.substr(std::min(value.find('|'), value.size() - 1) + 1));
  else if (key == "/color") pop(_color);
  else if (key == "/outline") pop(_outline);
  else if (key == "/scale") pop(_scale);
  else if (key == "/tag") pop(_tag);
  else if (!opens && !key.starts_with('/')) text("<" + written + ">");
}

void RichText::text(const std::string& run) {
  for (size_t at = 0;;) {
    auto end = std::min(run.find('\n', at), run.size());
    words(run.substr(at, end - at));
    if (end == run.size()) return;
    // An empty line has no part to give it a height, so it borrows that of a letter.
    if (auto& line = _lines.back(); line.parts.empty()) line.height = measureText("A", _style).y;
    breakLine();
    at = end + 1;
  }
}

/// Cut at every blank, and two of them stand behind each word; what has none may break anywhere.
void RichText::words(const std::string& run) {
  if (!levels(run).bytes.empty()) return block(run);
  if (run.find(' ') == run.npos) return write(run, false);
  float blank = measureText("a a", _style).x - measureText("aa", _style).x;
  for (size_t at = 0; at < run.size();) {
    auto end = std::min(run.find(' ', at), run.size());
    write(run.substr(at, end - at), true);
    _lines.back().pen += 2 * blank;
    at = end + 1;
  }
}

/// Words that run to the left can't be placed one after another: their label knows how, and wraps by itself.
void RichText::block(const std::string& run) {
  auto all = label(run);
  // Breaking first gives the label the full width to wrap in.
  if (all->size.x > room() && !_lines.back().parts.empty()) breakLine();
  if (all->size.x > room()) {
    auto style = all->style();
    style.width = room();
    all->setStyle(style);
    all->size = all->measured();
  }
  put(all);
}

void RichText::write(std::string text, bool whole) {
  while (!text.empty()) {
    auto all = label(text);
    bool begun = !_lines.back().parts.empty();
    if (all->size.x <= room()) return put(all);
    if (whole && begun) {
      breakLine();
      // On its fresh line the word may be cut, should it be wider than that.
      whole = false;
      continue;
    }
    size_t fits = 0;
    // Grows by whole UTF-8 characters, so none is cut in two; the full text needs no test, as it
    // did not fit above.
    for (size_t next = 0;
         nextCharacter(text, next), next < text.size() && measureText(text.substr(0, next), all->style()).x <= room();)
      fits = next;
    if (!fits && begun) {
      breakLine();
      continue;
    }
    // At least one character goes, or the loop would not end.
    if (!fits) nextCharacter(text, fits);  // wider than a whole line
    put(label(text.substr(0, fits)));
    text.erase(0, fits);
    if (!text.empty()) breakLine();
  }
}

std::shared_ptr<Label> RichText::label(const std::string& text) const {
  auto style = _style;
  if (!_color.empty()) style.color = _color.back();
  if (!_outline.empty())
    std::tie(style.outlineColor, style.outline) = std::tie(_outline.back().color, _outline.back().width);
  return std::make_shared<Label>(text, style);
}

void RichText::image(const std::string& frame) {
  auto sprite = std::make_shared<Sprite>(frame);
  sprite->scale = Vec2{1, 1} * (_scale.empty() ? 1.f : _scale.back());
  if (!_color.empty()) sprite->color = _color.back();
  if (sprite->size.x > room() && !_lines.back().parts.empty()) breakLine();
  put(sprite);
}

void RichText::link(const std::string& words, const std::string& url) {
  auto style = _style;
  if (!_color.empty()) style.color = _color.back();
  auto link = std::make_shared<Label>(words, style);
  link->make<ColorLayer>(0, style.color, Vec2{link->size.x - 10, 3}).pos = {1, -1};
  link->onTouch({.began = [](const Touch&) { return true; },
                 .ended = [url](const Touch&) { info("text", "open url is " + url); }});
  // A link is not cut: too wide for the rest of a line, it moves to the next.
  if (link->size.x > room() && !_lines.back().parts.empty()) breakLine();
  put(link);
}

void RichText::put(std::shared_ptr<Node> part) {
  auto& line = _lines.back();
  Vec2 takes = part->size * part->scale;
  part->anchor = {0, 0};
  if (!_tag.empty()) part->tag = _tag.back();
  // x is reckoned from the line's start, and place adds the shift of the alignment. The child
  // added below keeps the bare pointer valid.
  line.parts.push_back({part.get(), line.pen});
  line.pen += takes.x;
  line.height = std::max(line.height, takes.y);
  add(std::move(part));
}

float RichText::Line::width() const {
  // Measured to the end of the last part, so blanks behind it don't count.
  return parts.empty() ? 0 : parts.back().x + parts.back().node->size.x * parts.back().node->scale.x;
}

// max needs at least one line, and _lines is never empty.
float RichText::getMaxWidth() const { return std::ranges::max(_lines | std::views::transform(&Line::width)); }

float RichText::getTotalHeight() const {
  return std::accumulate(_lines.begin(), _lines.end(), 0.f, [](float sum, auto& line) { return sum + line.height; });
}

void RichText::place() {
  // Lines stand centred in the height, from the top down: with 20 and 30 high in 100, y starts at
  // 75 and they lie at 55 and 25.
  float y = (size.y + getTotalHeight()) / 2, share = _align == Align::left ? 0.f : _align == Align::centre ? .5f : 1.f;
  for (auto& line : _lines) {
    float left = (size.x - line.width()) * share;
    y -= line.height;
    for (auto& [part, x] : line.parts) part->pos = {left + x, y};
  }
}

void RichText::setTextAlignStyle(Align align) {
  _align = align;
  place();
}

void RichText::adapterRenderSize() {
  size = {getMaxWidth(), getTotalHeight()};
  place();
}

/// Words stay on their lines until the next text.
void RichText::resized(Vec2) {
  _area = size;
  place();
}

void RichText::setFlippedX(bool flipped) {
  for (auto& line : _lines)
    for (auto& part : line.parts)
      if (auto* sprite = dynamic_cast<Sprite*>(part.node)) sprite->flipX = flipped;
}

std::vector<Node*> RichText::getNodesByTag(int tag) const {
  std::vector<Node*> found;
  for (auto& node : children())
    if (node->tag == tag) found.push_back(node.get());
  return found;
}

std::shared_ptr<Widget> RichText::blank() const {
  auto twin = std::make_shared<RichText>(_style, _area);
  // _style has lost the alignment in the constructor, so it goes over separately.
  twin->_align = _align;
  return twin;
}
