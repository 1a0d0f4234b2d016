#pragma once
#include "engine/draw/Sprite.h"

/// Sparks, smoke, trails: from a .plist that describes them.
class Particles : public Node {
public:
  explicit Particles(const std::string& file);        // missing: nothing is drawn, one log line
  ~Particles() override;
  void restart();
  void stopEmission();                                // those alive go on
  void resumeEmission();
  bool active() const;                                // emits, or some are alive
  bool free = true;                                   // they stay in the world when the emitter moves; else they follow it
  bool removeWhenDone = false;
  Blend blend = Blend::normal;

protected:
  void draw(Canvas&) override;

private:
  struct State;
  std::unique_ptr<State> _state;
};
