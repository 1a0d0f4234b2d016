/*
 * Draws nodes that show a picture, a colour or a clipped area, each by handing its size and
 * settings to the canvas. A render texture is a sprite whose frame is a blank texture of its own,
 * filled through a separate canvas by `clear` and `paint`.
 */
#include "engine/scene/Sprite.h"

#include "engine/draw/Canvas.h"
#include "engine/draw/Textures.h"

void Sprite::setFrame(const std::string& frameOrFile, bool keepSize) {
  _frame = pictures::find(frameOrFile);
  if (!keepSize) size = _frame->size;
}
void Sprite::draw(Canvas& canvas) {
  if (!_frame) return;
  canvas.blend = blend;
  // Added and later taken away, not set, so that the canvas gets back the value it came with.
  canvas.grey += grey;
  canvas.picture(*_frame, {0, 0, size.x, size.y}, flipX, flipY);
  canvas.grey -= grey;
}

void TiledSprite::draw(Canvas& canvas) {
  if (!_frame) return;
  canvas.blend = blend;
  canvas.grey += grey;
  canvas.repeat(*_frame, {0, 0, size.x, size.y}, shift);
  canvas.grey -= grey;
}

void ColorLayer::draw(Canvas& canvas) {
  if (blurs) canvas.blur(this);
  canvas.fill({0, 0, size.x, size.y});
}

void RadialClock::draw(Canvas& canvas) {
  if (!_frame) return;
  canvas.blend = blend;
  canvas.grey += grey;
  canvas.clock(*_frame, {0, 0, size.x, size.y}, percent);
  canvas.grey -= grey;
}

// `drawn` takes back what this pushes, so the two must stay a pair.
void ClipNode::draw(Canvas& canvas) { canvas.push({0, 0, size.x, size.y}); }
void ClipNode::drawn(Canvas& canvas) { canvas.pop(); }

// Render textures. What the GPU draws has its first row at the bottom.

RenderTexture::RenderTexture(Vec2 area) {
  float sharp = Canvas::windowSharpness();
  auto frame = std::make_shared<Frame>();
  // Pixels, while `size` stays in points: 100 points at a sharpness of 1.5 take 150. An empty area
  // still gets one pixel.
  frame->texture =
      textures::blank(std::max(1, int(std::ceil(area.x * sharp))), std::max(1, int(std::ceil(area.y * sharp))), true);
  frame->size = size = area;
  frame->part = {0, 0, area.x, area.y};
  _frame = frame;
  // Needs `_frame`, whose texture it draws into.
  clear({0, 0, 0, 0});
}
RenderTexture::~RenderTexture() { textures::release(_frame->texture); }

void RenderTexture::clear(Color color) {
  Canvas canvas;
  canvas.beginTexture(_frame->texture, size);
  canvas.clear(color);
  canvas.end();
}
void RenderTexture::paint(Node& node) {
  Canvas canvas;
  canvas.beginTexture(_frame->texture, size);
  node.paint(canvas);
  canvas.end();
}
