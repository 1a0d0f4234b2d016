/*
 * A scene node whose look is given by a function, which it owns and calls at each draw.
 */
#pragma once
#include "engine/draw/Canvas.h"

/// Draws what a function draws.
class Painted : public Node {
public:
  explicit Painted(std::function<void(Canvas&)> paint) : _paint(std::move(paint)) {}

protected:
  void draw(Canvas& canvas) override { _paint(canvas); }

private:
  const std::function<void(Canvas&)> _paint;
};
