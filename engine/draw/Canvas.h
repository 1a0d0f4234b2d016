#pragma once
#include <array>
#include <memory>
#include <span>
#include <vector>

#include "engine/draw/Shader.h"
#include "engine/draw/Sprite.h"

/// Where nodes draw. Before each draw() the look is set for that node; all points are the node's own, from its lower left corner.
/// Quads are gathered and go to the GPU when picture, shader, blend or clip changes. Without a GPU they are only counted.
class Canvas {
public:
  explicit Canvas(bool gpu = false);                  // true: a GL context is current
  ~Canvas();

  // The look. What a draw() changes of it ends with the node, only `grey` stays until it is lowered again.
  Affine place;                                       // from the node's points to the stage
  Color tint;                                         // the node's colour; a: its opacity. Both with what cascades from above
  Blend blend = Blend::normal;
  const ShaderState* shader = nullptr;
  int grey = 0;                                       // above 0: without colour. Raised in draw() and lowered in drawn(): the children too

  void picture(const Frame&, Rect to, bool flipX = false, bool flipY = false);   // stretched as its slices say
  void picture(const Frame& f) { picture(f, {0, 0, f.size.x, f.size.y}); }
  void part(const Frame&, Rect to, Rect of);          // only what lies in `of`, from 0 to 1 of the picture, at its place in `to`
  void repeat(const Frame&, Rect to, Vec2 shift = {});   // tiled, from the lower left corner
  void clock(const Frame&, Rect to, float percent);   // clockwise from the top
  void fill(Rect, Color = {});                        // costs no picture change
  void line(Vec2 from, Vec2 to, float width, Color = {});

  struct Corner { Vec2 at, in; Color color; };        // in: 0 to 1 of what is drawn of the picture, from its lower left corner
  void quads(const Frame*, std::span<const Corner>);  // four each, around; without a picture: plain colour
  void triangles(const Frame*, std::span<const Corner>);   // three each

  void push(Rect inside);                             // clips what follows; a turned rectangle clips by its bounds
  void pop();
  Rect view() const;                                  // what can be seen now, in the node's points
  bool sees(Rect inside) const;

  int draws() const { return _drawn; }                // of the last frame

  // For those who own the target.
  void begin(Vec2 pixels, Rect fitted);               // a frame of the window; `fitted`: where the design lies in it, in pixels
  void end();
  void beginTexture(uint32_t target, Vec2 area, Vec2 pixels);   // until endTexture, into a picture
  void endTexture();

private:
  friend class Node;
  friend class Director;
  size_t firstSeen(const Node&);                      // the first child that an opaque one doesn't hide
  Color _cascade;
  std::weak_ptr<const Owner> _cover;                  // a node that may hide all below it, as the last frame has met it
  std::vector<const Node*> _way;                      // from what hides everything below it up to the scene

  struct Vertex { float x, y, u, v; uint32_t color, solid; };
  struct State {                                      // what one draw has in common
    uint32_t texture = 0;
    const ShaderState* shader = nullptr;
    bool grey = false, replace = false;
    friend bool operator==(const State&, const State&) = default;
  };
  struct Gpu;
  void quad(const Vec2 (&at)[4], const Vec2 (&uv)[4], const uint32_t (&colors)[4], uint32_t texture);
  void box(const Frame&, Rect to, float u0, float v0, float u1, float v1);
  uint32_t packed(Color) const;
  void flush();

  std::unique_ptr<Gpu> _gpu;
  std::vector<Vertex> _vertices;
  size_t _used = 0;
  State _state;
  std::vector<Rect> _clips;                           // on the stage; the first is all that can be seen
  int _draws = 0, _drawn = 0;
};
