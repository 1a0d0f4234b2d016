/*
 * Finds nodes by a path that begins with a class name, and tells whether touches reach them.
 * onStage searches the shown screens from the top down and then the scene. The touch tests ask the
 * director which node takes a point, and compare ancestors.
 */
#include "src/app/util/OnStage.h"

#include "engine/scene/Director.h"
#include "src/framework/BaseScene.h"

namespace utils {

Node* onStage(std::string_view path) {
  auto* scene = dynamic_cast<BaseScene*>(director->scene());
  if (!scene) return nullptr;
  // Without a slash the whole path is the name and `inside` is empty, as both cuts stop at the
  // path's size.
  auto slash = std::min(path.find('/'), path.size());
  auto name = path.substr(0, slash), inside = path.substr(std::min(slash + 1, path.size()));
  auto screens = scene->screens.shown();
  for (auto screen = screens.rbegin(); screen != screens.rend(); ++screen)
    if (className(typeid(**screen)) == name) {
      // The topmost screen of that class decides: if it lacks the path, those below are not
      // searched.
      auto* found = findByPath((*screen)->widget(), inside);
      return found ? found : findByPath(**screen, inside);  // what it has beside its layout
    }
  if (className(typeid(*scene)) != name) return nullptr;
  for (auto& child : scene->children())  // a scene's own layout
    if (auto* found = findByPath(*child, inside)) return found;
  return findByPath(*scene, inside);
}

static bool liesOn(const Node* node, const Node& other) {
  while (node && node != &other) node = node->parent();
  return node;
}

bool isWithinReach(const Node& node) {
  auto* above = director->touched(node.toWorld(node.size * .5f));
  // It also counts when a child of the node takes the touch, or a parent that the node lies on.
  return !above || liesOn(above, node) || liesOn(&node, *above);
}

bool hears(const Node& node, Vec2 at) {
  auto* above = director->touched(at);
  return above && liesOn(above, node);
}

}  // namespace utils
