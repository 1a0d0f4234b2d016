#pragma once
#include <map>

#include "engine/draw/Armature.h"

/// Nodes that come and go over the buildings. One that is given back waits for its next use, and none is made while one of its kind waits.
class Pool {
public:
  template <class Make> auto& take(const std::string& kind, Node& layer, int z, Make make) {
    using T = std::remove_reference_t<decltype(*make())>;
    auto& waiting = _waiting[kind];
    std::shared_ptr<T> node;
    if (waiting.empty()) {
      node = make();
      node->name = kind;
    } else {
      node = std::static_pointer_cast<T>(waiting.back());
      waiting.pop_back();
    }
    return layer.add(node, z);
  }
  Armature& armature(const std::string& name, const std::string& movement, Node& layer, int z = 0) {
    auto& figure = take(movement, layer, z, [&] { return std::make_shared<Armature>(name); });   // it keeps the parts of all that it has played
    figure.play(movement);
    return figure;
  }
  Particles& particles(const std::string& file, Node& layer, Vec2 at, int z = 0) {
    auto& cloud = take(file, layer, z, [&] {
      auto made = std::make_shared<Particles>(file);
      made->free = false;                             // they move with the map
      return made;
    });
    cloud.pos = at;
    cloud.restart();
    return cloud;
  }

  /// Null is fine. The pointer is null afterwards.
  template <class T> void give(T*& node) {
    if (auto* it = std::exchange(node, nullptr)) give(*it);
  }
  void give(Node& node) {
    if (!node.parent()) return;
    auto kept = node.hold();
    node.remove();
    node.pos = {};
    node.opacity = 255;
    node.scale = {1, 1};
    node.rotation = 0;
    node.visible = true;
    if (auto* figure = dynamic_cast<Armature*>(&node)) figure->onMovement = nullptr;
    _waiting[node.name].push_back(std::move(kept));
  }
  void giveAll(Node& layer) {
    for (auto& node : std::vector(layer.children())) give(*node);
  }

private:
  std::map<std::string, std::vector<std::shared_ptr<Node>>> _waiting;
};
