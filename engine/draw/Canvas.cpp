#include "engine/draw/Canvas.h"

#include <numbers>

#include "engine/scene/Director.h"

struct Canvas::Gpu {};

static constexpr size_t most = 16383 * 4;             // corners in one draw: indices have 16 bits

Canvas::Canvas(bool) : _vertices(most), _clips{design} {}
Canvas::~Canvas() = default;

void Canvas::begin(Vec2, Rect) {
  _clips = {design};
  grey = 0;
  _draws = 0;
}
void Canvas::end() {
  flush();
  _drawn = _draws;
}
void Canvas::flush() {
  if (_used == 0) return;
  _draws++;
  _used = 0;
}

size_t Canvas::firstSeen(const Node& n) {
  if (_way.empty() || _way.back() != &n) return 0;
  _way.pop_back();
  if (_way.empty()) return 0;
  auto at = std::ranges::find(n.children(), _way.back(), &std::shared_ptr<Node>::get);
  return at == n.children().end() ? 0 : size_t(at - n.children().begin());
}

// Clips. They are bounds on the stage, where everything ends up.

static Rect bounds(const Affine& m, Rect r) {
  Vec2 at = m({r.x, r.y});
  float w = std::abs(m.a * r.width) + std::abs(m.c * r.height), h = std::abs(m.b * r.width) + std::abs(m.d * r.height);
  return {at.x + std::min(m.a * r.width, 0.f) + std::min(m.c * r.height, 0.f), at.y + std::min(m.b * r.width, 0.f) + std::min(m.d * r.height, 0.f),
          w, h};
}
static Rect common(Rect a, Rect b) {
  float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.f, std::min(a.x + a.width, b.x + b.width) - x), std::max(0.f, std::min(a.y + a.height, b.y + b.height) - y)};
}
void Canvas::push(Rect inside) {
  flush();
  _clips.push_back(common(_clips.back(), bounds(place, inside)));
}
void Canvas::pop() {
  if (_clips.size() < 2) return;
  flush();
  _clips.pop_back();
}
Rect Canvas::view() const { return bounds(place.inverse(), _clips.back()); }
bool Canvas::sees(Rect inside) const { return bounds(place, inside).meets(_clips.back()); }

// Quads

/// Colours are premultiplied; one without alpha adds its light, so that glows need no draw of their own.
uint32_t Canvas::packed(Color c) const {
  uint32_t a = (tint.a * c.a + 127) / 255;
  auto part = [a](uint32_t t, uint32_t own) { return (t * own * a + 32512) / 65025; };
  return part(tint.r, c.r) | part(tint.g, c.g) << 8 | part(tint.b, c.b) << 16 | (blend == Blend::additive ? 0 : a << 24);
}

void Canvas::quad(const Vec2 (&at)[4], const Vec2 (&uv)[4], const uint32_t (&colors)[4], uint32_t texture) {
  Vec2 p[4] = {place(at[0]), place(at[1]), place(at[2]), place(at[3])};
  const Rect& clip = _clips.back();
  auto beyond = [&](auto out) { return out(p[0]) && out(p[1]) && out(p[2]) && out(p[3]); };
  if (beyond([&](Vec2 q) { return q.x <= clip.x; }) || beyond([&](Vec2 q) { return q.x >= clip.x + clip.width; }) ||
      beyond([&](Vec2 q) { return q.y <= clip.y; }) || beyond([&](Vec2 q) { return q.y >= clip.y + clip.height; }))
    return;
  State wanted{texture ? texture : _state.texture, shader, grey > 0, blend == Blend::replace};
  if (wanted != _state || _used + 4 > most) {
    flush();
    _state = wanted;
  }
  for (int i = 0; i < 4; i++) _vertices[_used++] = {p[i].x, p[i].y, uv[i].x, uv[i].y, colors[i], texture ? 0u : 255u};
}

/// One cell after the other, each cut to `window`. Only a sliced picture has more than one.
static void cells(const Frame& f, Rect to, Rect window, auto draw) {
  struct Stop { float at, uv; };
  auto stops = [](float from, float length, float full, float low, float high, float partAt, float partLength, float uv0, float uv1, bool sliced) {
    float k = length / full, a = from + partAt * k, b = a + partLength * k;
    if (!sliced) return std::vector<Stop>{{a, uv0}, {b, uv1}};
    float fit = std::min(1.f, length / std::max(low + high, 1e-3f)), u = (uv1 - uv0) / full;
    return std::vector<Stop>{{from, uv0}, {from + low * fit, uv0 + low * u}, {from + length - high * fit, uv1 - high * u}, {from + length, uv1}};
  };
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
      Stop l = xs[x], r = xs[x + 1], b = ys[y], t = ys[y + 1];
      if (cut(l, r, window.x, window.x + window.width) && cut(b, t, window.y, window.y + window.height))
        draw(Rect{l.at, b.at, r.at - l.at, t.at - b.at}, l.uv, b.uv, r.uv, t.uv);
    }
}
void Canvas::box(const Frame& f, Rect r, float u0, float v0, float u1, float v1) {
  uint32_t c = packed({});
  quad({{r.x, r.y}, {r.x + r.width, r.y}, {r.x + r.width, r.y + r.height}, {r.x, r.y + r.height}}, {{u0, v0}, {u1, v0}, {u1, v1}, {u0, v1}},
       {c, c, c, c}, f.texture);
}

void Canvas::picture(const Frame& f, Rect to, bool flipX, bool flipY) {
  if (!flipX && !flipY && !f.sliced()) {              // nearly all
    float kx = to.width / f.size.x, ky = to.height / f.size.y;
    return box(f, {to.x + f.part.x * kx, to.y + f.part.y * ky, f.part.width * kx, f.part.height * ky}, f.u0, f.v0, f.u1, f.v1);
  }
  Affine before = place;
  if (flipX) place = place * Affine{-1, 0, 0, 1, 2 * to.x + to.width, 0};
  if (flipY) place = place * Affine{1, 0, 0, -1, 0, 2 * to.y + to.height};
  part(f, to, {0, 0, 1, 1});
  place = before;
}
void Canvas::part(const Frame& f, Rect to, Rect of) {
  Rect window{to.x + of.x * to.width, to.y + of.y * to.height, of.width * to.width, of.height * to.height};
  cells(f, to, window, [&](Rect r, float u0, float v0, float u1, float v1) { box(f, r, u0, v0, u1, v1); });
}
void Canvas::repeat(const Frame& f, Rect to, Vec2 shift) {
  if (f.size.x <= 0 || f.size.y <= 0) return;
  Rect seen = common(to, view());
  auto first = [](float from, float origin, float offset, float step) { return origin + offset + std::floor((from - origin - offset) / step) * step; };
  for (float y = first(seen.y, to.y, shift.y, f.size.y); y < seen.y + seen.height; y += f.size.y)
    for (float x = first(seen.x, to.x, shift.x, f.size.x); x < seen.x + seen.width; x += f.size.x)
      cells(f, {x, y, f.size.x, f.size.y}, to, [&](Rect r, float u0, float v0, float u1, float v1) { box(f, r, u0, v0, u1, v1); });
}

void Canvas::clock(const Frame& f, Rect to, float percent) {
  if (percent >= 100) return picture(f, to);
  if (percent <= 0 || f.size.x <= 0 || f.size.y <= 0) return;
  float kx = to.width / f.size.x, ky = to.height / f.size.y;
  Rect r{to.x + f.part.x * kx, to.y + f.part.y * ky, f.part.width * kx, f.part.height * ky};
  Vec2 middle = r.contains(to.centre()) ? to.centre() : r.centre();
  auto corner = [&](Vec2 p) { return Corner{p, {(p.x - r.x) / r.width, (p.y - r.y) / r.height}, {}}; };
  auto rim = [&](float angle) {                       // where the hand leaves the picture
    Vec2 way{std::sin(angle), std::cos(angle)};
    float x = way.x > 0 ? (r.x + r.width - middle.x) / way.x : way.x < 0 ? (r.x - middle.x) / way.x : 1e9f;
    float y = way.y > 0 ? (r.y + r.height - middle.y) / way.y : way.y < 0 ? (r.y - middle.y) / way.y : 1e9f;
    return middle + way * std::min(x, y);
  };
  constexpr float whole = 2 * std::numbers::pi_v<float>;
  std::vector<float> angles{0, whole * percent / 100};
  for (Vec2 c : {Vec2{r.x + r.width, r.y + r.height}, {r.x + r.width, r.y}, {r.x, r.y}, {r.x, r.y + r.height}}) {
    float angle = std::atan2(c.x - middle.x, c.y - middle.y);
    if (angle < 0) angle += whole;
    if (angle < angles[1]) angles.push_back(angle);
  }
  std::ranges::sort(angles);
  std::vector<Corner> fan;
  for (size_t i = 0; i + 1 < angles.size(); i++)
    for (Vec2 p : {middle, rim(angles[i]), rim(angles[i + 1])}) fan.push_back(corner(p));
  triangles(&f, fan);
}

void Canvas::fill(Rect r, Color color) {
  uint32_t c = packed(color);
  quad({{r.x, r.y}, {r.x + r.width, r.y}, {r.x + r.width, r.y + r.height}, {r.x, r.y + r.height}}, {}, {c, c, c, c}, 0);
}
void Canvas::line(Vec2 from, Vec2 to, float width, Color color) {
  Vec2 way = to - from;
  float length = way.length();
  if (length <= 0) return;
  Vec2 side{-way.y / length * width / 2, way.x / length * width / 2};
  uint32_t c = packed(color);
  quad({from - side, to - side, to + side, from + side}, {}, {c, c, c, c}, 0);
}

static Vec2 inside(const Frame* f, Vec2 in) { return f ? Vec2{f->u0 + (f->u1 - f->u0) * in.x, f->v0 + (f->v1 - f->v0) * in.y} : Vec2{}; }
void Canvas::quads(const Frame* f, std::span<const Corner> c) {
  for (size_t i = 0; i + 4 <= c.size(); i += 4)
    quad({c[i].at, c[i + 1].at, c[i + 2].at, c[i + 3].at}, {inside(f, c[i].in), inside(f, c[i + 1].in), inside(f, c[i + 2].in), inside(f, c[i + 3].in)},
         {packed(c[i].color), packed(c[i + 1].color), packed(c[i + 2].color), packed(c[i + 3].color)}, f ? f->texture : 0);
}
void Canvas::triangles(const Frame* f, std::span<const Corner> c) {
  for (size_t i = 0; i + 3 <= c.size(); i += 3) quads(f, std::array{c[i], c[i + 1], c[i + 2], c[i + 2]});
}
