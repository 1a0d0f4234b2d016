#pragma once
#include "engine/scene/Sprite.h"

/// Sparks, smoke, trails: from a .plist that describes them.
class Particles : public Node {
public:
  explicit Particles(const std::string& file);  // missing: nothing is drawn, one log line
  ~Particles() override;
  std::shared_ptr<Particles> clone() const;  // of the same file, with none alive
  void restart();
  void stopEmission();  // those alive go on
  void resumeEmission();
  bool active() const;  // emits, or some are alive
  bool free = true;     // they stay where they were when the emitter moves; else they follow it
  bool removeWhenDone = false;
  Blend blend = Blend::normal;

protected:
  void onEnter() override;
  void draw(Canvas&) override;

private:
  struct Recipe;
  struct State;
  void step(float dt);
  Affine toGround() const;
  std::unique_ptr<State> _state;
};
