/*
 * Turns the running scene into flat lists of texts, touchable widgets and scrolling lists, with
 * their boxes in stage coordinates. One walk down the node tree lists parents before children and
 * siblings in order, so a later item lies above an earlier one. Nothing is cached: each
 * Stage::now() walks anew, and its items point at live nodes, so once the game runs on only their
 * copied paths and boxes hold. Paths name a widget for the scripts, while masked() and general()
 * strip what varies, so that like things compare equal.
 */
#include "tools/crawl/Stage.h"

#include <regex>

#include "engine/scene/Director.h"
#include "src/app/util/Navigation.h"
#include "src/framework/BaseScene.h"
#include "src/framework/RichText.h"

Rect around(Rect a, Rect b) {
  float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.x + a.width, b.x + b.width) - x, std::max(a.y + a.height, b.y + b.height) - y};
}
bool liesOn(const Node* node, const Node& other) {
  while (node && node != &other) node = node->parent();
  return node;
}

bool reachable(const Item& item) {
  Vec2 at = middle(item);
  if (!design.contains(at) || !item.clip.contains(at) || director->deaf()) return false;
  auto* above = director->touched(at);
  // What is hit may be a part of the item or something it lies in; anything else covers it. If
  // nothing takes the touch, the item still counts as reachable.
  return !above || liesOn(above, *item.node) || liesOn(item.node, *above);
}

std::optional<Item> touchable(const std::string& path) {
  auto touchables = Stage::now().touchables;
  std::ranges::reverse(touchables);  // of two equal dialogs the upper one
  auto found = std::ranges::find(touchables, path, &Item::path);
  return found == touchables.end() ? std::nullopt : std::optional(*found);
}

// Cuts off the last two steps: "A/b/c/d" gives "A/b". With fewer than two slashes the path stays
// whole.
std::string place(const std::string& path) { return path.substr(0, path.rfind('/', path.rfind('/') - 1)); }
bool inSky(const std::string& path) { return path.find("/sky/") != path.npos; }

// Climbs from the node to the nearest layer, or to the root, and puts each step in front. A
// layer's widget() and a widget's inside() get no step of their own.
std::string pathOf(const Node& node) {
  std::string path;
  auto put = [&](const std::string& step) { path = path.empty() ? step : step + "/" + path; };
  for (const Node* at = &node;; at = at->parent()) {
    auto* parent = at->parent();
    if (dynamic_cast<const BasicLayer*>(at) || !parent) {
      put(className(typeid(*at)));
      return path;
    }
    if (auto* screen = dynamic_cast<const BasicLayer*>(parent); screen && &screen->widget() == at) continue;
    auto* around = dynamic_cast<Widget*>(const_cast<Node*>(parent));
    if (around && &around->inside() == at && at != parent) continue;
    // Counts siblings of the same name up to this one. The second "row" becomes "row#2" while the
    // first stays "row"; a nameless one gets its number even as "#1".
    int nth = 0;
    for (auto& sibling : parent->children()) {
      nth += sibling->name == at->name;
      if (sibling.get() == at) break;
    }
    put(at->name.empty() || nth > 1 ? at->name + "#" + std::to_string(nth) : at->name);
  }
}

namespace {
// Where the words stand in their field, y upwards: 60x20 centred both ways in 100x40 gives top =
// 40 - 20 * .5 = 30, so {20, 10, 60, 20}.
Rect glyphs(Vec2 size, Vec2 measured, const TextStyle& style) {
  auto share = [](Align a) { return a == Align::left ? 0.f : a == Align::centre ? .5f : 1.f; };
  float top = size.y - (size.y - measured.y) * share(style.vertical);
  return {(size.x - measured.x) * share(style.align), top - measured.y, measured.x, measured.y};
}

class Walk {
public:
  static Stage all() {
    Walk walk;
    walk.visit(*director->scene(), {}, 1, {-1e5f, -1e5f, 2e5f, 2e5f}, nullptr, false, false);
    return std::move(walk._stage);
  }

private:
  void visit(Node& n, const Affine& outer, float alpha, Rect clip, BasicLayer* screen, bool moves, bool onMap) {
    Affine here = outer * n.toParent();
    if (!n.visible) {  // out of view on a map: a person would go there
      if (!onMap || design.meets(bounds(here, {-100, -100, n.size.x + 200, n.size.y + 200}))) return;
      alpha = 0;
    }
    float own = alpha * n.opacity / 255;
    // An opacity of 25 makes .098, too faint to see, and with cascade that goes for the whole
    // subtree. Without cascade the children start again at 1, unless own is exactly 0.
    if (n.cascade && own < .1f && !onMap) return;
    if (auto* layer = dynamic_cast<BasicLayer*>(&n)) screen = layer;
    auto add = [&](std::vector<Item>& to, Rect box, std::string text = {}) {
      to.push_back({&n, pathOf(n), bounds(here, box), clip, screen, std::move(text), moves, onMap});
    };
    if (auto* widget = dynamic_cast<Widget*>(&n); widget && widget->touchable) {
      auto* list = dynamic_cast<Scroll*>(widget);
      add(list ? _stage.lists : _stage.touchables, widget->hitArea.value_or(Rect{0, 0, n.size.x, n.size.y}));
    }
    if (own >= .1f) {
      if (auto* text = dynamic_cast<Text*>(&n); text && !text->text().empty())
        add(_stage.texts, glyphs(n.size, text->measured(), text->style()), text->text());
      if (auto* label = dynamic_cast<Label*>(&n); label && !label->text().empty())
        add(_stage.texts, glyphs(n.size, label->measured(), label->style()), label->text());
      if (auto* rich = dynamic_cast<RichText*>(&n)) return addRich(*rich, here, clip, screen, moves, onMap);
    }
    auto* panel = dynamic_cast<Panel*>(&n);
    bool scrolls = dynamic_cast<Scroll*>(&n), clips = scrolls || dynamic_cast<ClipNode*>(&n) || (panel && panel->clips);
    // Narrowed only after the node's own items were added: a panel clips its children, not itself.
    if (clips) clip = common(clip, bounds(here, {0, 0, n.size.x, n.size.y}));
    // A child placed or sized beyond two design widths, or placed beyond two heights, tells a map.
    // Lists and their direct contents are excepted, since a long list reaches as far.
    if (!scrolls && !dynamic_cast<Scroll*>(n.parent()))
      onMap |= std::ranges::any_of(n.children(), [](auto& c) {
        return std::max(c->pos.x, c->size.x) > 2 * design.width || c->pos.y > 2 * design.height;
      });
    for (auto& child : n.children())
      visit(*child, here, n.cascade || own == 0 ? own : 1, clip, screen, moves || scrolls || onMap, onMap);
  }
  /// Its words are one text.
  void addRich(RichText& rich, const Affine& here, Rect clip, BasicLayer* screen, bool moves, bool onMap) {
    std::string text;
    std::optional<Rect> box;
    for (auto& child : rich.children())
      if (auto* label = dynamic_cast<Label*>(child.get()); label && !label->text().empty()) {
        text += label->text();
        Rect part = bounds(here * label->toParent(), {0, 0, label->size.x, label->size.y});
        box = box ? around(*box, part) : part;
      }
    if (box) _stage.texts.push_back({&rich, pathOf(rich), *box, clip, screen, text, moves, onMap});
  }
  Stage _stage;
};
}  // namespace

Stage Stage::now() { return Walk::all(); }

std::vector<BasicLayer*> screens() {
  auto* scene = dynamic_cast<BaseScene*>(director->scene());
  if (!scene) return {};
  auto hears = [](auto& self, const Node& n) -> bool {
    auto* widget = dynamic_cast<const Widget*>(&n);
    return n.visible && ((widget && widget->touchable) ||
                         std::ranges::any_of(n.children(), [&](auto& c) { return self(self, *c); }));
  };
  auto shown = scene->screens.shown();
  // What lets touches through and has no visible touchable widget is dropped. The order stays, so
  // front() can take the last.
  std::erase_if(shown, [&](auto* screen) { return !screen->swallowTouch && !hears(hears, *screen); });
  return shown;
}
BasicLayer* front() {
  auto all = screens();
  return all.empty() ? nullptr : all.back();
}
std::string nameOf(const Node* node) { return node ? className(typeid(*node)) : "nothing"; }

std::string masked(std::string text, bool numbers) {
  static const std::regex times(R"(\d+:\d\d(:\d\d)?|\d+ ?(d|h|m|s|days?|hours?|min(utes)?|sec(onds)?)\b)"),
      digits(R"(\d[\d.,]*[KMB]?)");
  // Times go first, or their digits would be masked as numbers: "1:05:30 left, 1,200 gold" becomes
  // "TIME left, N gold".
  text = std::regex_replace(text, times, "TIME");
  return numbers ? std::regex_replace(text, digits, "N") : text;
}
std::string general(const std::string& path) {
  static const std::regex nth("#\\d+");
  return std::regex_replace(path, nth, "");
}
