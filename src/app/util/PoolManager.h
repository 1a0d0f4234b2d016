#pragma once
#include <typeindex>

#include "engine/scene/Label.h"
#include "engine/ui/Widget.h"
#include "src/app/Services.h"

class Armature;
class Particles;

/// Nodes that come and go many times a second. One that is taken off its owner, or whose owner is gone, waits here for
/// its next use.
class PoolManager : public Owner {
public:
  /// An Armature, Particles, Sprite or TiledSprite of that name: on `owner`, and as if just made.
  template <class T>
  T& getFromContainer(Node& owner, const std::string& name, int z = 0) {
    return static_cast<T&>(take({typeid(T), name}, owner, z, [&] { return std::make_shared<T>(name); }));
  }
  /// An armature that plays at once. Each movement has its own: one keeps the parts of all that it has ever played.
  Armature& figure(Node& owner, const std::string& name, const std::string& movement, int z = 0);
  /// Particles that move with what they lie on.
  Particles& sparks(Node& owner, const std::string& file, Vec2 at, int z = 0);
  Widget& widget(Node& owner, const std::string& layout, int z = 0);  // filled as it was left
  Label& label(Node& owner, const std::string& text, const TextStyle&, int z = 0);
  void clear() { _nodes.clear(); }  // what is in use stays with its owner

private:
  using Key = std::pair<std::type_index, std::string>;
  Node& take(const Key&, Node& owner, int z, const std::function<std::shared_ptr<Node>()>& make);
  std::map<Key, std::vector<std::shared_ptr<Node>>> _nodes;
};
