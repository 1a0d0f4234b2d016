#pragma once
#include "engine/draw/Particles.h"

enum class Movement { start, complete, loopComplete };

/// A figure of moving parts, from a .skel.xml.
class Armature : public Node {
public:
  /// `file` holds the armature `name`; without a file it is looked for in all that are indexed.
  explicit Armature(const std::string& name, const std::string& file = {});
  ~Armature() override;
  void play(const std::string& movement, int loop = -1);   // loop: 0 once, 1 for ever, -1 as the file says
  void stop();
  void pause();
  void resume();
  const std::string& playing() const;
  bool has(const std::string& movement) const;
  std::function<void(Movement, const std::string& movement)> onMovement;   // replaceable, also by itself
  std::function<void(const std::string& event)> onEvent;
  std::vector<Node*> bones();                         // what the parts show now: sprites and particles
  void setShader(std::shared_ptr<ShaderState>);       // on every part, also of later movements

private:
  struct State;
  std::unique_ptr<State> _state;
};
namespace armatures {
void index();                                         // which armature lies in which file
bool load(const std::string& file);
void release(const std::string& file);
}
