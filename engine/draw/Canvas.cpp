/*
 * Turns pictures, lines and letters into quads whose corners are already in stage coordinates, and
 * gathers them into batches that share one State. The shapes end in box(), quad() or glyphs(),
 * which ask room() for corners; room() drops what lies outside the present clip, then takes the
 * last batch or lets batch() look for an earlier one. A begin call sets the target and empties the
 * list, and end() hands the canvas to the GPU or, without one, counts the batches. The look and
 * the clip are read at the moment of drawing, so they have to be set before the call.
 */
#include "engine/draw/Canvas.h"

#include <numbers>

#include "engine/draw/Fonts.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Textures.h"

// `_clips` gets its first entry here, which wholePixel() and span() read without asking.
Canvas::Canvas(bool gpu) : _gpu(Gpu::shared(gpu)) { start(design); }
Canvas::~Canvas() = default;
float Canvas::windowSharpness() {
  auto gpu = Gpu::shared(false);
  return gpu ? gpu->sharpness : 1;
}
Vec2 Canvas::wholePixel(Vec2 p) const {
  const Rect& all = _clips[0];
  Vec2 k{_port.width / all.width, _port.height / all.height};
  return {std::round((p.x - all.x) * k.x) / k.x + all.x, std::round((p.y - all.y) * k.y) / k.y + all.y};
}

void Canvas::beginWindow(Vec2 pixels) {
  _texture = 0;
  _port = {0, 0, pixels.x, pixels.y};
  _sharpness = 1;
  _clear = colors::black;
  start(_port);
}
void Canvas::begin(Rect fitted, bool keeps) {
  _texture = 0;
  _port = fitted;
  _sharpness = fitted.width / design.width;
  if (keeps) _clear.reset();
  else _clear = colors::black;
  if (_gpu) _gpu->sharpness = _sharpness;
  // Has to come before the first quad of the frame: it may release the pages that letters lie on,
  // and batches gathered earlier would still name them.
  fonts::newFrame();
  start(design);
}
void Canvas::beginTexture(uint32_t texture, Vec2 area) {
  Vec2 pixels = textures::pixels(texture);
  _texture = texture;
  _port = {0, 0, pixels.x, pixels.y};
  _sharpness = pixels.x / area.x;
  _clear.reset();
  start({0, 0, area.x, area.y});
}
// Only the count of open batches goes to zero; the batches and their corner buffers stay allocated
// for reuse.
void Canvas::start(Rect all) {
  place = {};
  tint = {};
  blend = Blend::normal;
  shader = nullptr;
  grey = 0;
  _clips = {_view = all};
  _clipped = {0};
  _open = 0;
}
// What was gathered so far would be covered by the colour, so it is dropped. The look and the
// clips stay.
void Canvas::clear(Color color) {
  _clear = color;
  _open = 0;
}
void Canvas::end() {
  _drawn = 0;
  if (_gpu) _gpu->draw(*this);
  else _drawn = int(_open);
}

// Clips. They are bounds on the stage, where everything ends up.

void Canvas::push(Rect inside) {
  // Cut with the clip around it, so an inner clip can only narrow the outer one.
  _view = common(_view, bounds(place, inside));
  auto at = std::ranges::find(_clips, _view);  // the same place clips for rows and for what lies on them
  // For a new clip this is the index just past the end, the one that push_back() fills next.
  // Afterwards the iterator might no longer be valid.
  _clipped.push_back(uint16_t(at - _clips.begin()));
  if (at == _clips.end()) _clips.push_back(_view);
}
// The lowest entry is the whole target and stays, so one pop too many changes nothing. Rectangles
// remain in `_clips` until the next start(), because batches name them by index.
void Canvas::pop() {
  if (_clipped.size() < 2) return;
  _clipped.pop_back();
  _view = _clips[_clipped.back()];
}
Rect Canvas::view() const { return bounds(place.inverse(), _view); }
bool Canvas::sees(Rect inside) const { return bounds(place, inside).meets(_view); }

// Batches

static constexpr float noPicture = -10000;  // as a texture coordinate: the colour alone, as the vertex shader knows

// A row of cells is one 64 bit word, so there can't be more columns than bits, and `rows` has to
// match the length of Batch::cells.
static constexpr int columns = 64, rows = 72;  // of the target, for telling what touches what

// What lies outside the target is clamped into its border cells. The mask has ones from column a
// to b: for 2 and 4 the full word is shifted right by 61, which leaves three ones, then left by 2,
// so bits 2, 3 and 4 are set.
Canvas::Span Canvas::span(float left, float low, float right, float high) const {
  const Rect& all = _clips[0];
  auto cell = [](float at, float from, float length, int count) {
    return int(std::clamp((at - from) / length, 0.f, .9999f) * float(count));
  };
  int a = cell(left, all.x, all.width, columns), b = cell(right, all.x, all.width, columns);
  return {cell(low, all.y, all.height, rows), cell(high, all.y, all.height, rows),
          (~uint64_t(0) >> (columns - 1 - b + a)) << a};
}

// Corners are entered in the grid only when someone asks, and each once, as `mapped` follows
// `used`. Whole cells are compared, so a yes may be wrong where two things are merely close, but a
// no can be relied on.
bool Canvas::touches(Batch& b, const Span& s) const {
  for (; b.mapped < b.used; b.mapped += 4) {
    const Vertex* v = &b.vertices[b.mapped];
    auto [left, right] = std::minmax({v[0].x, v[1].x, v[2].x, v[3].x});
    auto [low, high] = std::minmax({v[0].y, v[1].y, v[2].y, v[3].y});
    Span own = span(left, low, right, high);
    for (int row = own.low; row <= own.high; row++) b.cells[size_t(row)] |= own.columns;
  }
  for (int row = s.low; row <= s.high; row++)
    if (b.cells[size_t(row)] & s.columns) return true;
  return false;
}

/// Room for the corners of so many quads, in the last draw of the same state.
[[gnu::always_inline]] inline Canvas::Vertex* Canvas::room(uint32_t texture, Rect on, size_t quads) {
  if (!on.meets(_view)) return nullptr;  // nor what is no number
  const State wanted{shader, texture, _clipped.back(), grey > 0, blend == Blend::replace};
  Batch* b = _open > 0 ? _batches[_open - 1].get() : nullptr;
  if (!b || b->state != wanted) b = &batch(wanted, span(on.x, on.y, on.x + on.width, on.y + on.height));
  size_t first = b->used;
  b->used += quads * 4;
  // The size of `vertices` is the room there is, `used` the part that is filled. Growing may move
  // them, so a pointer from room() holds only until the next call.
  if (b->used > b->vertices.size()) b->vertices.resize(std::max<size_t>(256, b->used * 2));
  return &b->vertices[first];
}

/// An earlier one will do, as long as nothing drawn since then lies under the new corners.
Canvas::Batch& Canvas::batch(const State& wanted, const Span& area) {
  constexpr size_t reach = 12;
  // With 20 open batches it looks at 19 down to 8, which bounds the cost of a search.
  for (size_t i = _open, end = _open > reach ? _open - reach : 0; i > end; i--) {
    auto& b = *_batches[i - 1];
    State same = b.state;
    if (same.texture == 0 || wanted.texture == 0) same.texture = wanted.texture;  // plain colours go with any picture
    if (same == wanted) {
      // Either both are equal or one is 0, so the larger is the real picture: a batch of plain
      // colours that meets picture 7 becomes one of picture 7.
      b.state.texture = std::max(b.state.texture, wanted.texture);
      return b;
    }
    // Comes after the test for a match, since a matching batch draws its quads in the order they
    // were added. Going back past a batch that is touched would put the new quad beneath it.
    if (touches(b, area)) break;
  }
  return next(wanted);
}
Canvas::Batch& Canvas::next(const State& wanted) {
  if (_open == _batches.size()) _batches.push_back(std::make_unique<Batch>());
  auto& b = *_batches[_open++];
  b.state = wanted;
  // With the cells below, this has to be reset, or quads of an earlier frame would still count as
  // touching.
  b.used = b.mapped = 0;
  b.cells = {};
  return b;
}

/// Colours are premultiplied; one without alpha adds its light, so that glows need no draw of their own.
uint32_t Canvas::packed(Color c) const {
  if (tint.plain() && c.plain()) return blend == Blend::additive ? 0xFFFFFF : 0xFFFFFFFF;
  uint32_t a = (tint.a * c.a + 127) / 255;
  // Three factors of up to 255 stay below 2^24, and dividing by 255 * 255 with half of it added
  // rounds to the nearest: 255 * 128 * 64 gives 32.
  auto part = [a](uint32_t t, uint32_t own) { return (t * own * a + 32512) / 65025; };
  return part(tint.r, c.r) | part(tint.g, c.g) << 8 | part(tint.b, c.b) << 16 |
         (blend == Blend::additive ? 0 : a << 24);
}

void Canvas::quad(uint32_t texture, const Vec2 (&at)[4], const Vec2 (&uv)[4], const uint32_t (&colors)[4]) {
  Vec2 p[4] = {place(at[0]), place(at[1]), place(at[2]), place(at[3])};
  auto [left, right] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
  auto [low, high] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
  if (auto* v = room(texture, {left, low, right - left, high - low}, 1))
    for (int i = 0; i < 4; i++) v[i] = {p[i].x, p[i].y, texture ? uv[i].x : noPicture, uv[i].y, colors[i]};
}

/// Of a rectangle that is upright in its node, as nearly all are.
[[gnu::always_inline]] inline void Canvas::corners(Vertex* v, const Affine& m, const Rect& r, float u0, float v0,
                                                   float u1, float v1, uint32_t color) {
  // One corner is transformed in full; the others are reached by adding the two transformed edges.
  const float x = m.a * r.x + m.c * r.y + m.tx, y = m.b * r.x + m.d * r.y + m.ty;
  const float ax = m.a * r.width, ay = m.b * r.width, cx = m.c * r.height, cy = m.d * r.height;
  v[0] = {x, y, u0, v0, color};
  v[1] = {x + ax, y + ay, u1, v0, color};
  v[2] = {x + ax + cx, y + ay + cy, u1, v1, color};
  v[3] = {x + cx, y + cy, u0, v1, color};
}
[[gnu::always_inline]] inline void Canvas::box(uint32_t texture, const Rect& r, float u0, float v0, float u1, float v1,
                                               uint32_t color) {
  const Affine m = place;
  if (auto* v = room(texture, bounds(m, r), 1)) corners(v, m, r, u0, v0, u1, v1, color);
}

/// One cell after the other, each cut to `window`. Only a sliced picture has more than one.
static void cells(const Frame& f, Rect to, Rect window, auto draw) {
  struct Stop {
    float at, uv;
  };
  // Where the cuts lie along one axis, each with its texture coordinate. Unsliced, a picture of
  // 100 whose part begins at 10 and is 50 long, stretched to 200, gives 20 and 120. Sliced, a
  // picture of 30 with borders of 10, stretched to 90, gives 0, 10, 80 and 90.
  auto stops = [](float from, float length, float full, float low, float high, float partAt, float partLength,
                  float uv0, float uv1, bool sliced) {
    float k = length / full, a = from + partAt * k, b = a + partLength * k;
    if (!sliced) return std::vector<Stop>{{a, uv0}, {b, uv1}};
    // Borders shrink only when both no longer fit: in a length of 15, two of 10 become 7.5 each
    // and the middle is empty. The 1e-3 prevents a division by zero where there are no borders.
    float fit = std::min(1.f, length / std::max(low + high, 1e-3f)), u = (uv1 - uv0) / full;
    return std::vector<Stop>{{from, uv0},
                             {from + low * fit, uv0 + low * u},
                             {from + length - high * fit, uv1 - high * u},
                             {from + length, uv1}};
  };
  // Both ends are copied first, because moving `a` would spoil the slope for `b`. A cell from 0 to
  // 10 cut at 4 begins 40 % of the way through its texture. The answer is false when nothing is
  // left, which also drops an empty middle.
  auto cut = [](Stop& a, Stop& b, float low, float high) {
    Stop from = a, to = b;
    auto uv = [&](float at) { return from.uv + (to.uv - from.uv) * (at - from.at) / (to.at - from.at); };
    if (a.at < low) a = {low, uv(low)};
    if (b.at > high) b = {high, uv(high)};
    return b.at > a.at;
  };
  if (f.size.x <= 0 || f.size.y <= 0) return;
  bool sliced = f.sliced() && (to.width != f.size.x || to.height != f.size.y);
  auto xs = stops(to.x, to.width, f.size.x, f.slice.left, f.slice.right, f.part.x, f.part.width, f.u0, f.u1, sliced);
  auto ys = stops(to.y, to.height, f.size.y, f.slice.bottom, f.slice.top, f.part.y, f.part.height, f.v0, f.v1, sliced);
  for (size_t y = 0; y + 1 < ys.size(); y++)
    for (size_t x = 0; x + 1 < xs.size(); x++) {
      // Copies, since cut() moves them and the neighbouring cells use the same stops.
      Stop l = xs[x], r = xs[x + 1], b = ys[y], t = ys[y + 1];
      if (cut(l, r, window.x, window.x + window.width) && cut(b, t, window.y, window.y + window.height))
        draw(Rect{l.at, b.at, r.at - l.at, t.at - b.at}, l.uv, b.uv, r.uv, t.uv);
    }
}
void Canvas::picture(const Frame& f, Rect to, bool flipX, bool flipY) {
  if (!flipX && !flipY && !f.sliced()) {  // nearly all
    if (f.part.width == f.size.x && f.part.height == f.size.y)
      return box(f.texture, to, f.u0, f.v0, f.u1, f.v1, packed({}));
    float kx = to.width / f.size.x, ky = to.height / f.size.y;
    return box(f.texture, {to.x + f.part.x * kx, to.y + f.part.y * ky, f.part.width * kx, f.part.height * ky}, f.u0,
               f.v0, f.u1, f.v1, packed({}));
  }
  Affine before = place;
  // x becomes 2 * to.x + to.width - x: with 10 and 40, the edges 10 and 50 change places. `place`
  // is put back below, as the caller goes on with it.
  if (flipX) place = place * Affine{-1, 0, 0, 1, 2 * to.x + to.width, 0};
  if (flipY) place = place * Affine{1, 0, 0, -1, 0, 2 * to.y + to.height};
  part(f, to, {0, 0, 1, 1});
  place = before;
}
void Canvas::part(const Frame& f, Rect to, Rect of) {
  // With {0, 0, .5, 1} the left half is shown: the picture is cut, not squeezed, and its slices
  // stay where they are in the full `to`.
  Rect window{to.x + of.x * to.width, to.y + of.y * to.height, of.width * to.width, of.height * to.height};
  uint32_t color = packed({});
  cells(f, to, window,
        [&](Rect r, float u0, float v0, float u1, float v1) { box(f.texture, r, u0, v0, u1, v1, color); });
}
void Canvas::repeat(const Frame& f, Rect to, Vec2 shift) {
  if (f.size.x <= 0 || f.size.y <= 0) return;
  uint32_t color = packed({});
  if (f.u0 == 0 && f.u1 == 1 && f.v0 + f.v1 == 1) {  // a file of its own: the GPU repeats it
    textures::repeat(f.texture);
    // A shift of 16 with tiles of 64 starts at u = -.25, which moves the tiles 16 to the right.
    // `way` is negative where v runs downwards.
    float u = -shift.x / f.size.x, v = -shift.y / f.size.y, way = f.v1 - f.v0;
    return box(f.texture, to, u, f.v0 + v * way, u + to.width / f.size.x, f.v0 + (v + to.height / f.size.y) * way,
               color);
  }
  Rect seen = common(to, view());
  // The last tile edge at or before `from`: with origin 5 and step 10, for 32 it is 25. Tiles out
  // of sight are thus never visited.
  auto first = [](float from, float origin, float step) { return origin + std::floor((from - origin) / step) * step; };
  for (float y = first(seen.y, to.y + shift.y, f.size.y); y < seen.y + seen.height; y += f.size.y)
    for (float x = first(seen.x, to.x + shift.x, f.size.x); x < seen.x + seen.width; x += f.size.x)
      cells(f, {x, y, f.size.x, f.size.y}, to,
            [&](Rect r, float u0, float v0, float u1, float v1) { box(f.texture, r, u0, v0, u1, v1, color); });
}

void Canvas::clock(const Frame& f, Rect to, float percent) {
  if (percent >= 100) return picture(f, to);
  if (percent <= 0 || f.size.x <= 0 || f.size.y <= 0) return;
  float kx = to.width / f.size.x, ky = to.height / f.size.y;
  Rect r{to.x + f.part.x * kx, to.y + f.part.y * ky, f.part.width * kx, f.part.height * ky};
  // rim() needs a point inside the drawn part, so where trimming has left the centre outside, the
  // part's own centre serves.
  Vec2 middle = r.contains(to.centre()) ? to.centre() : r.centre();
  auto corner = [&](Vec2 p) { return Corner{p, {(p.x - r.x) / r.width, (p.y - r.y) / r.height}, {}}; };
  auto rim = [&](float angle) {  // where the hand leaves the picture
    Vec2 way{std::sin(angle), std::cos(angle)};
    // How far the hand goes until it meets a side, for x and y apart; the nearer one wins. Along
    // an axis it never meets the other two sides, hence the huge distance.
    float x = way.x > 0 ? (r.x + r.width - middle.x) / way.x : way.x < 0 ? (r.x - middle.x) / way.x : 1e9f;
    float y = way.y > 0 ? (r.y + r.height - middle.y) / way.y : way.y < 0 ? (r.y - middle.y) / way.y : 1e9f;
    return middle + way * std::min(x, y);
  };
  constexpr float whole = 2 * std::numbers::pi_v<float>;
  // Corners that the hand has passed are added, so that the triangles follow the outline instead
  // of cutting across it. A square at 30 % ends at 108 degrees and passes the corner at 45, which
  // makes two triangles.
  std::vector<float> angles{0, whole * percent / 100};
  for (Vec2 c : {Vec2{r.x + r.width, r.y + r.height}, {r.x + r.width, r.y}, {r.x, r.y}, {r.x, r.y + r.height}}) {
    // With x before y the angle starts at the top and grows clockwise; the left half comes out
    // negative and is lifted by a whole turn.
    float angle = std::atan2(c.x - middle.x, c.y - middle.y);
    if (angle < 0) angle += whole;
    // `angles[1]` is still the end here, as corners are added behind it and the sort comes later.
    if (angle < angles[1]) angles.push_back(angle);
  }
  std::ranges::sort(angles);
  std::vector<Corner> fan;
  for (size_t i = 0; i + 1 < angles.size(); i++)
    for (Vec2 p : {middle, rim(angles[i]), rim(angles[i + 1])}) fan.push_back(corner(p));
  triangles(&f, fan);
}

void Canvas::fill(Rect r, Color color) { box(0, r, noPicture, 0, noPicture, 0, packed(color)); }
/// Nothing is drawn past it. What it hides wholly need not be blurred before.
void Canvas::blur(const void* by) {
  if (_texture || tint.a == 0) return;
  State state{.blur = uint8_t(std::min(tint.a * 5 / 2, 255))};
  if (state.blur == 255)
    for (size_t i = 0; i < _open; i++) _batches[i]->state.blur = 0;
  auto& batch = next(state);
  // With all cells set, touches() says yes to whatever comes later, so batch() never moves a quad
  // back past the blur.
  batch.cells.fill(~uint64_t(0));
  batch.blurredBy = by;
}
void Canvas::line(Vec2 from, Vec2 to, float width, Color color) {
  Vec2 way = to - from;
  float length = way.length();
  // Without a length there is no direction, and the next line would divide by zero.
  if (length <= 0) return;
  Vec2 side{-way.y / length * width / 2, way.x / length * width / 2};
  uint32_t c = packed(color);
  quad(0, {from - side, to - side, to + side, from + side}, {}, {c, c, c, c});
}

/// A text is seen, or not, as a whole.
void Canvas::glyphs(uint32_t texture, std::span<const Glyph> all, Vec2 shift, Color color) {
  if (all.empty()) return;
  Vec2 low{all[0].at.x, all[0].at.y}, high = low;
  for (auto& g : all) {
    low = {std::min(low.x, g.at.x), std::min(low.y, g.at.y)};
    high = {std::max(high.x, g.at.x + g.at.width), std::max(high.y, g.at.y + g.at.height)};
  }
  const Affine m = place;
  // One reservation holds all letters, so the pointer stays good through the loop.
  auto* v = room(texture, bounds(m, {low.x + shift.x, low.y + shift.y, high.x - low.x, high.y - low.y}), all.size());
  if (!v) return;
  const uint32_t c = packed(color);
  for (auto& g : all) {
    corners(v, m, {g.at.x + shift.x, g.at.y + shift.y, g.at.width, g.at.height}, g.u0, g.v0, g.u1, g.v1, c);
    v += 4;
  }
}

static Vec2 inside(const Frame* f, Vec2 in) {
  return f ? Vec2{f->u0 + (f->u1 - f->u0) * in.x, f->v0 + (f->v1 - f->v0) * in.y} : Vec2{};
}
void Canvas::quads(const Frame* f, std::span<const Corner> c) {
  for (size_t i = 0; i + 4 <= c.size(); i += 4)
    quad(f ? f->texture : 0, {c[i].at, c[i + 1].at, c[i + 2].at, c[i + 3].at},
         {inside(f, c[i].in), inside(f, c[i + 1].in), inside(f, c[i + 2].in), inside(f, c[i + 3].in)},
         {packed(c[i].color), packed(c[i + 1].color), packed(c[i + 2].color), packed(c[i + 3].color)});
}
// Batches hold nothing but quads, so the third corner is given twice and half of the quad has no
// area.
void Canvas::triangles(const Frame* f, std::span<const Corner> c) {
  for (size_t i = 0; i + 3 <= c.size(); i += 3) quads(f, std::array{c[i], c[i + 1], c[i + 2], c[i + 2]});
}
