#pragma once
#include "engine/scene/Node.h"

/// A picture from a sheet or a file, as it is kept for drawing.
struct Frame {
  std::string name;
  uint32_t texture = 0;
  Vec2 size;  // points, the whole picture with what was trimmed
  Rect part;  // what is drawn of it, from its lower left corner
  float u0 = 0, v0 = 0, u1 = 1, v1 = 1;
  struct {
    float left = 0, top = 0, right = 0, bottom = 0;
  } slice;  // points that keep their size when stretched
  bool sliced() const { return slice.left + slice.top + slice.right + slice.bottom > 0; }
};

/// Where pictures come from. A sprite is found by its frame name, whichever sheet holds it; sheets load when first
/// asked. What is missing is a placeholder, one log line, and remembered.
namespace pictures {
void index();  // reads which frame lies in which sheet; no pictures yet
std::shared_ptr<const Frame> find(const std::string& frameOrFile);
bool has(const std::string& frame);
bool load(const std::string& sheetOrFile);     // ahead of its use, by a worker; false: there is none
bool ready(const std::string& sheetOrFile);    // showing it waits for nobody
void release(const std::string& sheetOrFile);  // when nobody shows it any more
size_t memory();
}  // namespace pictures

enum class Blend { normal, additive, replace };  // replace: (source alpha, zero), cuts holes

class Sprite : public Node {
public:
  Sprite() { anchor = {.5f, .5f}; }
  explicit Sprite(const std::string& frameOrFile) : Sprite() { setFrame(frameOrFile); }
  void setFrame(const std::string& frameOrFile, bool keepSize = false);
  const Frame* frame() const { return _frame.get(); }
  bool flipX = false, flipY = false, grey = false;
  Blend blend = Blend::normal;

protected:
  void draw(Canvas&) override;
  std::shared_ptr<const Frame> _frame;
};

/// Repeats its picture over its size.
class TiledSprite : public Sprite {
public:
  using Sprite::Sprite;
  Vec2 shift;  // of the pattern, in points
protected:
  void draw(Canvas&) override;
};

class ColorLayer : public Node {
public:
  ColorLayer(Color c, Vec2 area) {
    color = {c.r, c.g, c.b};
    opacity = c.a;
    size = area;
  }

protected:
  void draw(Canvas&) override;
};

/// A frame shown as far as a clock hand has passed over it.
class RadialClock : public Sprite {
public:
  using Sprite::Sprite;
  float percent = 0;  // 0 to 100, clockwise from the top
protected:
  void draw(Canvas&) override;
};

/// Children are drawn and touched only inside its size.
class ClipNode : public Node {
protected:
  bool clipsTouches() const override { return true; }
  void draw(Canvas&) override;
  void drawn(Canvas&) override;
};

/// Nodes drawn once into a picture of their own.
class RenderTexture : public Sprite {
public:
  explicit RenderTexture(Vec2 area);  // transparent
  ~RenderTexture() override;
  void clear(Color);
  void paint(Node&);  // at the node's place
};
