#pragma once
#include <typeindex>

#include "engine/draw/Label.h"
#include "src/app/Services.h"

/// Nodes that come and go many times a second. One that is taken off its owner, or whose owner is gone, waits here for its next use.
class PoolManager : public Owner {
public:
  /// An Armature, Particles, Sprite or TiledSprite of that name: on `owner`, and as if just made.
  template <class T> T& getFromContainer(Node& owner, const std::string& name, int z = 0) {
    return static_cast<T&>(take({typeid(T), name}, owner, z, [&] { return std::make_shared<T>(name); }));
  }
  Label& label(Node& owner, const std::string& text, const TextStyle&, int z = 0);
  void clear() { _nodes.clear(); }                    // what is in use stays with its owner
  bool usePool = true;                                // false: each one is new

private:
  using Key = std::pair<std::type_index, std::string>;
  Node& take(const Key&, Node& owner, int z, const std::function<std::shared_ptr<Node>()>& make);
  std::map<Key, std::vector<std::shared_ptr<Node>>> _nodes;
};
