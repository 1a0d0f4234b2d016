#pragma once
#include "engine/draw/Pictures.h"
#include "engine/scene/Node.h"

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
  bool blurs = false;  // what lies below it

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
