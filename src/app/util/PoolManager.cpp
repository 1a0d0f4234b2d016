/*
 * Reuses scene nodes instead of making new ones each time. The typed getters all end in `take`,
 * which keeps a list of nodes for each key and treats one without a parent as free, so taking a
 * node off its owner is enough to give it back. The pool shares ownership with the scene, and a
 * list grows only when each of its nodes is in use.
 */
#include "src/app/util/PoolManager.h"

#include "engine/scene/Armature.h"

// Undoes what the last user has set, since anything left standing would show up at the next owner.
static void renew(Node& node) {
  node.pos = node.skew = {};
  node.scale = {1, 1};
  node.rotation = 0;
  node.opacity = 255;
  node.color = {};
  node.visible = true;
  node.shader = nullptr;
  if (!dynamic_cast<Widget*>(&node)) node.onTouch({});  // those have their own way
  if (auto* particles = dynamic_cast<Particles*>(&node)) particles->restart();
  if (auto* figure = dynamic_cast<Armature*>(&node)) {
    figure->onMovement = nullptr;
    figure->onEvent = nullptr;
    figure->setShader(nullptr);
  }
}

Node& PoolManager::take(const Key& key, Node& owner, int z, const std::function<std::shared_ptr<Node>()>& make) {
  auto& nodes = _nodes[key];
  auto free = std::ranges::find_if(nodes, [](auto& node) { return !node->parent(); });
  // A node fresh from `make` joins the list at once and needs no renewing.
  if (free == nodes.end()) return owner.add(nodes.emplace_back(make()), z);
  renew(**free);
  return owner.add(*free, z);
}

Armature& PoolManager::figure(Node& owner, const std::string& name, const std::string& movement, int z) {
  auto& figure = static_cast<Armature&>(
      take({typeid(Armature), movement}, owner, z, [&] { return std::make_shared<Armature>(name); }));
  figure.play(movement);
  return figure;
}

Particles& PoolManager::sparks(Node& owner, const std::string& file, Vec2 at, int z) {
  auto& sparks = getFromContainer<Particles>(owner, file, z);
  sparks.free = false;
  sparks.pos = at;
  return sparks;
}

Widget& PoolManager::widget(Node& owner, const std::string& layout, int z) {
  return static_cast<Widget&>(take({typeid(Widget), layout}, owner, z, [&] { return loadLayout(layout); }));
}

Label& PoolManager::label(Node& owner, const std::string& text, const TextStyle& style, int z) {
  // All labels share one key, because style and text are set anew at each use.
  auto& label = static_cast<Label&>(take({typeid(Label), ""}, owner, z, [] { return std::make_shared<Label>(); }));
  label.setStyle(style);
  label.setText(text);
  return label;
}
