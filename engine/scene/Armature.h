#pragma once
#include "engine/scene/Particles.h"

enum class Movement { start, complete, loopComplete };

/// A figure of moving parts, from a .skel.xml.
class Armature : public Node {
public:
  /// `file` holds the armature `name`; without a file it is looked for in all that are indexed.
  explicit Armature(const std::string& name, const std::string& file = {});
  ~Armature() override;
  std::shared_ptr<Armature> clone() const;  // with the movement that it plays, from the beginning
  /// loop: 0 once, 1 for ever, -1 as the file says. One that is missing ends after half a second, so that nobody waits
  /// for ever.
  void play(const std::string& movement, int loop = -1);
  void pause();  // right after play: on its first picture
  void resume();
  const std::string& playing() const;  // empty once it has ended
  bool has(const std::string& movement) const;
  std::function<void(Movement, const std::string& movement)> onMovement;  // replaceable, also by itself
  std::function<void(const std::string& event)> onEvent;
  void removeAtEnd();                   // of what it plays now
  std::vector<Node*> bones();           // what the parts show now: sprites and particles
  Node* bone(const std::string& part);  // the last one of that name, or none. Its middle: toWorld(size * anchor)
  // On every part, also of later movements.
  void setShader(std::shared_ptr<ShaderState>);
  void setBlend(Blend);

protected:
  void onEnter() override;

private:
  struct State;
  void step(float dt);
  void show();
  std::unique_ptr<State> _state;
};
namespace armatures {
void index();  // which armature lies in which file
bool load(const std::string& file);
void release(const std::string& file);
}  // namespace armatures
