/*
 * Finds what looks broken on one screen: odd, cut, covered or overlapping texts, lists dragged to
 * emptiness, and buttons that can't be used. A Judge takes a snapshot of the stage and strikes out
 * what belongs to other screens or lies below a dialog; faults() then passes the rest through the
 * judging methods, which collect their findings in one list. Whether a text is seen is measured,
 * not derived: the game is painted with and without it, and the pixels that differ are its ink.
 * This hides nodes for a moment and costs two paintings, so cheap tests of boxes mostly come
 * first.
 */
#include "tools/crawl/Faults.h"

#include <regex>

namespace {

bool slidesSideways(const Node& node) {
  // Any list above it counts, not just the nearest, because texts in a list that moves sideways
  // are rightly cut at its edge.
  for (auto* n = node.parent(); n; n = n->parent())
    if (auto* list = dynamic_cast<const Scroll*>(n); list && list->horizontal) return true;
  return false;
}
// More than two fifths of the stage, which is what tells a dialog or a background from a mere
// button.
bool large(Vec2 size) { return size.x * size.y > .4f * design.width * design.height; }
/// A screen may have dialogs of its own.
bool belowDialog(const Item& item) {
  // Climbs from the topmost thing at the item's middle until it meets something that the item lies
  // on. A large node met before that covers the item without belonging to it. Where nothing is
  // touched, the item isn't covered.
  for (const Node* above = director->touched(middle(item)); above && !liesOn(item.node, *above);
       above = above->parent())
    if (large(above->size)) return true;
  return false;
}

// The view in the coordinates of the rows starts at the negative of the inner position: at y -400
// it begins at 400. A list at 0 percent is left out, since it may simply have no rows, and nobody
// has dragged it anywhere.
bool emptied(const Scroll& list) {
  Vec2 at = list.inner().pos;
  Rect view{-at.x, -at.y, list.size.x, list.size.y};
  auto seen = [&](auto& row) { return row->visible && common(view, row->box()).height > 0; };
  return list.percent() != Vec2{} && std::ranges::none_of(list.inner().children(), seen);
}

/// Looks at one screen, as it is now.
class Judge {
public:
  Judge(BasicLayer* screen, Game& game) : _game(game), _stage(Stage::now()) {
    // Slivers under 2 points wide or 4 high are dropped too, such as a row that has almost left
    // its list.
    std::erase_if(_stage.texts, [&](auto& text) {
      Rect shown = common(text.box, common(text.clip, design));
      return text.screen != screen || shown.width < 2 || shown.height < 4;
    });
    for (auto* items : {&_stage.touchables, &_stage.lists})
      std::erase_if(*items, [&](auto& item) { return item.screen != screen; });
    for (auto* items : {&_stage.texts, &_stage.touchables}) std::erase_if(*items, belowDialog);
  }

  std::vector<Finding> faults() {
    for (auto& text : _stage.texts) {
      judgeWords(text);
      judgePlace(text);
      judgeGround(text);
    }
    for (auto& item : _stage.lists)
      if (!item.onMap && emptied(dynamic_cast<Scroll&>(*item.node)))
        report("5 empty list", item, "can be dragged to where nothing is", {item.box});
    judgeCovers();
    // Starting at a + 1 compares each pair once and no text with itself.
    for (size_t a = 0; a < _stage.texts.size(); a++)
      for (size_t b = a + 1; b < _stage.texts.size(); b++) judgePair(_stage.texts[a], _stage.texts[b]);
    for (auto& item : _stage.touchables) judgeTouch(item);
    // The findings are moved out, so a Judge is good for a single call.
    return std::move(_faults);
  }

private:
  void report(const std::string& kind, const Item& item, const std::string& what, std::vector<Rect> marked) {
    _faults.push_back({kind, general(item.path),
                       "`" + item.path + "`" + (item.text.empty() ? "" : " \"" + item.text + "\"") + " " + what,
                       std::move(marked)});
  }

  void judgeWords(const Item& text) {
    // Finds traces of formatting and code in any case: an unfilled "%d", "nil", a doubled sign as
    // in "+-5", a time below zero as in "-3:07", or a name with underscores.
    static const std::regex odd(
        R"(%[sd]|%\.\d|%0\d|\bnil\b|\bnull\b|undefined|\bnan\b|\binf\b|TODO|lorem|\?\?\?|</?[a-z]+[=>]|[+-]-\d|-\d+:\d\d|\b[a-z]+_[a-z_]+\b)",
        std::regex::icase);
    if (std::regex_search(text.text, odd))
      report("5 odd text", text, "looks like nothing that a player should read", {text.box});
  }
  // Both tests ask seen() last, because it paints the whole game twice.
  void judgePlace(const Item& text) {
    auto& box = text.box;
    Rect shown = common(text.clip, design);
    bool isOutside =
        box.x < -2 || box.x + box.width > design.width + 2 || box.y < -4 || box.y + box.height > design.height + 4;
    // Looks at the left and right sides alone. The middle of the text must still show, or else it
    // has mostly been scrolled away.
    bool isCut = box.x < shown.x - 3 || box.x + box.width > shown.x + shown.width + 3;
    if (!text.moves && isOutside && seen(text)) report("5 outside", text, "lies partly outside the stage", {box});
    else if (isCut && !text.onMap && !slidesSideways(*text.node) && shown.contains(box.centre()) &&
             text.screen->awake() && seen(text))
      report("5 cut off", text, "is cut off at the side of what it lies in", {box});
  }
  void judgeGround(const Item& text) {
    auto around = panel(text);
    if (!around) return;
    Rect ink = inkOf(text);
    // The farthest that the ink reaches over any of the four sides, below zero when all of it lies
    // within. Ground from 100 to 300 and ink from 90 to 305 give 10, which is over the limit of 3.
    float out = std::max({around->x - ink.x, ink.x + ink.width - around->x - around->width, around->y - ink.y,
                          ink.y + ink.height - around->y - around->height});
    if (ink.width > 0 && out > 3)
      report("6 too wide", text, "reaches " + std::to_string(int(out)) + " points beyond what it stands on",
             {ink, *around});
  }
  void judgeCovers() {
    // One pair of paintings serves all texts here, and each is then measured within its own box.
    auto ink = inkOfAll(_stage.texts);
    for (size_t i = 0; i < _stage.texts.size(); i++) {
      auto& text = _stage.texts[i];
      Rect shown = common(common(text.box, text.clip), design);
      // A text that is clipped, or begins or ends with a space, has less ink than its box for good
      // reason.
      if (text.onMap || shown.width < text.box.width - 1 || shown.height < text.box.height - 1 ||
          text.text.front() == ' ' || text.text.back() == ' ')
        continue;
      // The wider of the blank strips at the left and right. A box from 100 to 300 with ink from
      // 100 to 240 gives 60; at a height of 30 the limit is 9.
      float hidden = std::max(ink[i].x - text.box.x, text.box.x + text.box.width - ink[i].x - ink[i].width);
      if (ink[i].width > 0 && hidden > std::max(8.f, text.box.height * .3f) && seen(text))
        report("6 partly hidden", text, "is covered in part", {text.box, ink[i]});
    }
  }
  void judgePair(const Item& one, const Item& other) {
    Rect both = common(common(one.box, other.box), common(one.clip, other.clip));
    // Boxes often touch at their empty edges, so they must share 4 points of width and three
    // tenths of the lower height before the costly look at the ink.
    if (both.width < 4 || both.height < std::min(one.box.height, other.box.height) * .3f) return;
    if (one.onMap || other.onMap || liesOn(one.node, *other.node) || liesOn(other.node, *one.node)) return;
    Rect i = inkOf(one), j = inkOf(other), met = common(i, j);
    if (met.width > 2 && met.height > 2)
      report("6 texts overlap", one, "meets `" + other.path + "` \"" + other.text + "\"", {i, j});
  }
  void judgeTouch(const Item& item) {
    auto& widget = dynamic_cast<Widget&>(*item.node);
    // Check boxes, sliders and edits do something by themselves, so they need no handler to count
    // as alive.
    bool acts = widget.onRelease || widget.onPhase || dynamic_cast<CheckBox*>(&widget) ||
                dynamic_cast<Slider*>(&widget) || dynamic_cast<Edit*>(&widget);
    Vec2 at = middle(item);
    bool within = design.contains(at) && item.clip.contains(at);
    if (dynamic_cast<Button*>(&widget) && !acts && !widget.grey && within)
      report("5 idle button", item, "can be pressed, but nothing listens to it", {item.box});
    if (!acts || item.moves) return;
    Rect inside = common(item.box, design);
    if (inside.width < item.box.width * .85f || inside.height < item.box.height * .85f) {
      // Something larger than the stage can't lie within it and isn't reported, and it skips the
      // test for covers as well.
      if (item.box.width <= design.width && item.box.height <= design.height)
        report("5 outside", item, "lies partly outside the stage", {inside});
    } else if (within && !director->deaf() && !reachable(item)) {
      auto* above = director->touched(at);
      // Large things are backgrounds that have others lying on them by design.
      if (!large({item.box.width, item.box.height}))
        report("5 covered", item, "can't be touched in its middle: `" + pathOf(*above) + "` lies above it", {item.box});
    }
  }

  /// The nearest thing with a face that the text stands on: around it, or beside it in the layout and drawn before.
  std::optional<Rect> panel(const Item& text) {
    Vec2 c = text.box.centre();
    // The box of a node that can carry text: visible, not nearly transparent, around the text's
    // middle and at least 0.7 of its height. `plate` is for neighbours, which must not be higher
    // than 2.5 times the text either.
    auto face = [&](Node& n, bool plate) -> std::optional<Rect> {
      auto* panel = dynamic_cast<Panel*>(&n);
      auto* image = dynamic_cast<Image*>(&n);
      if (!n.visible || n.opacity < 30 || !((panel && PanelLook::seen(*panel)) || (image && image->frameSize().x > 0)))
        return {};
      auto diagonal = [&](Vec2 a, Vec2 b) {
        a = n.toWorld(a), b = n.toWorld(b);
        return Rect{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
      };
      // Takes both diagonals, since the corners of a turned node needn't be the outermost along
      // one of them.
      Rect box = around(diagonal({}, n.size), diagonal({n.size.x, 0}, {0, n.size.y}));
      if (plate && box.height > 2.5f * text.box.height) return {};  // a picture behind it
      return box.contains(c) && box.height >= text.box.height * .7f ? std::optional(box) : std::nullopt;
    };
    const Node* below = text.node;
    for (auto* n = text.node->parent(); n && n != text.screen; below = n, n = n->parent()) {
      std::optional<Rect> nearest;
      for (auto& child : n->children()) {
        // Children from here on are drawn after the text's own branch, so it can't stand on them.
        // Of those before, the last that fits wins, as it is drawn nearest below.
        if (child.get() == below) break;
        if (auto box = face(*child, true)) nearest = box;
      }
      if (!nearest) nearest = face(*n, false);
      if (nearest) {
        // Nothing is returned when the text's box fits, with a point to spare at each side and a
        // fifth of its height above and below. So an empty answer means either no ground or no
        // need to look at the ink.
        bool inside = text.box.x >= nearest->x - 1 && text.box.x + text.box.width <= nearest->x + nearest->width + 1 &&
                      text.box.y + text.box.height * .2f >= nearest->y &&
                      text.box.y + text.box.height * .8f <= nearest->y + nearest->height;
        return inside ? std::nullopt : nearest;
      }
    }
    return {};
  }
  bool seen(const Item& text) { return inkOf(text).width > 0; }
  // Searches the whole stage rather than the text's box, so ink that reaches beyond the box is
  // found too.
  Rect inkOf(const Item& text) { return inkOfAll({text}, design)[0]; }
  /// Where a person sees these texts: what changes in the picture without them, each in its own place.
  std::vector<Rect> inkOfAll(const std::vector<Item>& texts, std::optional<Rect> anywhere = {}) {
    auto with = _game.paint();
    // All nodes are made visible again below, whatever they were before, so they have to be
    // visible when they are handed in.
    for (auto& text : texts) text.node->visible = false;
    auto without = _game.paint();
    for (auto& text : texts) text.node->visible = true;
    std::vector<Rect> all;
    for (auto& text : texts) {
      Rect in = common(anywhere.value_or(text.box), design);
      // These bounds are inside out until a pixel differs. An x1 still below 0 means that nothing
      // did, and the empty Rect then stands for "not seen".
      int x0 = 9999, x1 = -1, y0 = 9999, y1 = -1;
      for (int y = int(in.y); y < int(in.y + in.height); y++)
        for (int x = int(in.x); x < int(in.x + in.width); x++)
          if (size_t i = size_t(y) * size_t(design.width) + size_t(x); with[i] != without[i])
            x0 = std::min(x0, x), x1 = std::max(x1, x), y0 = std::min(y0, y), y1 = std::max(y1, y);
      // Both end pixels belong to the ink, hence the 1: from 10 to 14 it is 5 wide.
      all.push_back(x1 < 0 ? Rect{} : Rect{float(x0), float(y0), float(x1 - x0 + 1), float(y1 - y0 + 1)});
    }
    return all;
  }

  Game& _game;
  Stage _stage;
  std::vector<Finding> _faults;
};

}  // namespace

std::vector<Finding> faultsOf(BasicLayer* screen, Game& game) { return Judge(screen, game).faults(); }
