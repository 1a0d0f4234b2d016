#pragma once
#include <array>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Core.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Shader.h"

class Node;

/// Where nodes draw. Before each draw() the look is set for that node; all points are the node's own, from its lower
/// left corner. Quads of one picture are gathered into one draw, also past others that they don't touch. Without a GPU
/// they are only counted.
class Canvas {
public:
  explicit Canvas(bool gpu = false);  // true: a window's own, with its GL context current; others draw with it, too
  ~Canvas();

  // The look. What a draw() changes of it ends with the node, only `grey` stays until it is lowered again.
  Affine place;  // from the node's points to the stage
  Color tint;    // the node's colour; a: its opacity. Both with what cascades from above
  Blend blend = Blend::normal;
  const ShaderState* shader = nullptr;
  int grey = 0;  // above 0: without colour. Raised in draw() and lowered in drawn(): the children too

  void picture(const Frame&, Rect to, bool flipX = false, bool flipY = false);  // stretched as its slices say
  void picture(const Frame& f) { picture(f, {0, 0, f.size.x, f.size.y}); }
  /// Only what lies in `of`, from 0 to 1 of the picture, at its place in `to`.
  void part(const Frame&, Rect to, Rect of);
  void repeat(const Frame&, Rect to, Vec2 shift = {});  // tiled, from the lower left corner
  void clock(const Frame&, Rect to, float percent);     // clockwise from the top
  void fill(Rect, Color = {});                          // costs no picture change
  void line(Vec2 from, Vec2 to, float width, Color = {});
  /// All that the window shows so far, wholly from an opacity of 102 on. `by`: whose blur it is, from frame to frame.
  void blur(const void* by);

  struct Corner {
    Vec2 at, in;  // in: 0 to 1 of what is drawn of the picture, from its lower left corner
    Color color;
  };
  struct Glyph {
    Rect at;
    float u0, v0, u1, v1;
  };
  void glyphs(uint32_t texture, std::span<const Glyph>, Vec2 shift, Color);
  void quads(const Frame*, std::span<const Corner>);      // four each, around; without a picture: plain colour
  void triangles(const Frame*, std::span<const Corner>);  // three each

  void push(Rect inside);  // clips what follows; a turned rectangle clips by its bounds
  void pop();
  Rect view() const;  // what can be seen now, in the node's points
  bool sees(Rect inside) const;

  int draws() const { return _drawn; }  // of the last frame

  // For those who own what is drawn on.
  /// A frame of the window; `fitted`: where the design lies in it, in pixels. `keeps` what was drawn beside it.
  void begin(Rect fitted, bool keeps = false);
  void beginWindow(Vec2 pixels);                   // all of the window, in its own pixels, before the frame
  void beginTexture(uint32_t texture, Vec2 area);  // a picture, in its own points
  void clear(Color);
  void end();
  float sharpness() const { return _sharpness; }  // pixels a point
  Vec2 wholePixel(Vec2 onTarget) const;           // the nearest place where a pixel begins
  static float windowSharpness();                 // of the frame that the person sees

private:
  friend class Node;
  friend class Director;
  std::weak_ptr<const Owner> _cover;  // a node that may hide all below it, as the last frame has met it
  std::vector<const Node*> _way;      // from what hides everything below it up to the scene

  struct Vertex {
    float x, y, u, v;
    uint32_t color;
  };
  struct State {  // what one draw has in common
    const ShaderState* shader = nullptr;
    uint32_t texture = 0;  // 0: any, only plain colours so far
    uint16_t clip = 0;
    bool grey = false, replace = false;
    uint8_t blur = 0;  // above 0: nothing but that, so strongly
    friend bool operator==(const State&, const State&) = default;
  };
  struct Batch {
    State state;
    std::vector<Vertex> vertices;
    size_t used = 0, mapped = 0;
    const void* blurredBy = nullptr;
    std::array<uint64_t, 72> cells;  // which parts of the target it touches, as far as mapped
  };
  void start(Rect all);
  struct Span {
    int low, high;
    uint64_t columns;
  };
  Span span(float left, float low, float right, float high) const;
  bool touches(Batch&, const Span&) const;
  Batch& batch(const State&, const Span&);
  Batch& next(const State&);
  Vertex* room(uint32_t texture, Rect on, size_t quads);  // none: out of sight
  static void corners(Vertex*, const Affine&, const Rect&, float u0, float v0, float u1, float v1, uint32_t color);
  void box(uint32_t texture, const Rect&, float u0, float v0, float u1, float v1, uint32_t color);
  void quad(uint32_t texture, const Vec2 (&at)[4], const Vec2 (&uv)[4], const uint32_t (&colors)[4]);
  uint32_t packed(Color) const;

  struct Gpu;
  std::shared_ptr<Gpu> _gpu;                     // all canvases share it
  std::vector<std::unique_ptr<Batch>> _batches;  // the first `_open` are this frame's
  size_t _open = 0;
  std::vector<Rect> _clips;        // on the target; the first is all of it
  std::vector<uint16_t> _clipped;  // which of them holds now, and those around it
  Rect _view;                      // the one that holds now
  std::optional<Color> _clear;
  uint32_t _texture = 0;  // what is drawn on; 0: the window
  Rect _port = design;    // where on it, in pixels
  float _sharpness = 1;
  int _drawn = 0;
};
