/*
 * Does the arithmetic of the flat stage with small values that are copied freely. Affine carries
 * points from an inner space to an outer one: `*` chains two of them, inverse leads back, and
 * bounds carries a whole Rect. Rect keeps a corner and a size, so its far edges are computed at
 * each use.
 */
#pragma once
#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>

/// Points of the 640 by 1136 design, y up.
struct Vec2 {
  float x = 0, y = 0;
  friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
  Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  friend bool operator==(Vec2, Vec2) = default;
  float length() const { return std::hypot(x, y); }
};
// `t` is not limited: 0 gives `a`, 1 gives `b`, and 1.5 lies beyond `b`.
inline Vec2 mix(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;  // x, y: lower left corner
  static constexpr Rect around(Vec2 middle, Vec2 size) {
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
  }
  // Edges count here but not in meets: boxes from 0 to 10 and from 10 to 20 both contain 10, yet
  // do not meet.
  bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x <= x + width && p.y <= y + height; }
  bool meets(const Rect& r) const {
    return x < r.x + r.width && r.x < x + width && y < r.y + r.height && r.y < y + height;
  }
  Vec2 centre() const { return {x + width / 2, y + height / 2}; }
  friend bool operator==(const Rect&, const Rect&) = default;
};
inline constexpr Rect design{0, 0, 640, 1136};  // the whole stage
/// What lies in both; nothing is 0 wide or high.
inline Rect common(const Rect& a, const Rect& b) {
  // For 0 to 10 and 20 to 30 this gives x = 20 and a width of 10 - 20, which is raised to 0.
  float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.f, std::min(a.x + a.width, b.x + b.width) - x),
          std::max(0.f, std::min(a.y + a.height, b.y + b.height) - y)};
}

struct Color {
  uint8_t r = 255, g = 255, b = 255, a = 255;
  friend bool operator==(Color, Color) = default;
  // All four bytes have to be 255, so their order in memory doesn't matter.
  bool plain() const { return std::bit_cast<uint32_t>(*this) == ~0u; }  // white and opaque
};
namespace colors {
inline constexpr Color white{}, black{0, 0, 0};
}

/// x' = a x + c y + tx, y' = b x + d y + ty.
struct Affine {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
  Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  /// First `inner`, then this.
  Affine operator*(const Affine& inner) const {
    // Order matters: doubling times a shift by 5 has tx = 2 * 5 = 10, the shift times doubling has
    // tx = 5.
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
  }
  Affine inverse() const {  // of something flat: the same, rather than infinities
    float det = a * d - b * c;
    // For doubling with tx = 10 the determinant is 4, and the result has a = 0.5 and tx = -5: 20
    // goes back to 5.
    if (std::abs(det) < 1e-12f) return *this;
    return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
  }
};
/// Around what becomes of `r`.
[[gnu::always_inline]] inline Rect bounds(const Affine& m, const Rect& r) {
  Vec2 at = m({r.x, r.y});
  // A side that turns negative adds its length here and moves the corner below. A quarter turn
  // with b = 1, c = -1 makes a box 4 by 2 at the origin 2 wide and 4 high, with x = -2.
  float w = std::abs(m.a * r.width) + std::abs(m.c * r.height), h = std::abs(m.b * r.width) + std::abs(m.d * r.height);
  return {at.x + std::min(m.a * r.width, 0.f) + std::min(m.c * r.height, 0.f),
          at.y + std::min(m.b * r.width, 0.f) + std::min(m.d * r.height, 0.f), w, h};
}
