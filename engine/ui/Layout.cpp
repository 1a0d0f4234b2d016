// Reads layouts: elements become widgets, and what an element does not say its style says.
#include <filesystem>

#include "engine/core/Files.h"
#include "engine/scene/Armature.h"
#include "engine/ui/Part.h"

/// How things look. Read when first needed, and anew when an update has brought another one.
struct Theme {
  // Declared before styles, whose nodes point into this document: it is read first and let go
  // last.
  XmlFile file{"ui", "ui/theme.xml"};
  std::map<std::string, pugi::xml_node, std::less<>> styles;

  // The first style of a name is kept, since emplace leaves an existing entry alone; a second one
  // is only reported.
  Theme() {
    for (auto style : file.root().children())
      if (!styles.emplace(style.attribute("name").value(), style).second)
        file.fault(style, "a second style of that name");
  }
  static std::shared_ptr<const Theme> now() {
    using namespace std::filesystem;
    static std::shared_ptr<const Theme> theme;
    // Path and time of the file that the present theme came from. A change of either makes a new
    // Theme, while loaders that hold the old one keep it alive by their pointer.
    static std::pair<path, file_time_type> from;
    std::error_code ignored;
    auto path = files().find("ui/theme.xml").value_or("");
    std::pair found{path, last_write_time(path, ignored)};
    if (!theme || found != from) theme = std::make_shared<Theme>();
    from = found;
    return theme;
  }
  // Hands the style to the attributes, then its base, then the base of that, nearest first. At
  // most ten are followed, so two styles that name each other as base end the walk too. An empty
  // name does nothing; an unknown one is reported and ends it.
  void inherit(Attributes& a, const char* style) const {
    for (int depth = 0; *style && depth < 10; depth++) {
      auto found = styles.find(std::string_view(style));
      if (found == styles.end()) return a.fault("the theme has no style " + std::string(style));
      a.inherit(file, found->second);
      style = found->second.attribute("base").value();
    }
  }
};

static TextStyle readText(const Attributes& a) {
  TextStyle style;
  if (auto font = a.word("font"); !font.empty()) {
    // The last blank parts name and size, so a name may hold blanks itself: "Sans Bold 24" gives
    // "Sans Bold" and 24. If no number follows it, the whole word is the font, and that passes
    // without a fault only for a .fnt file.
    auto blank = font.rfind(' ');
    auto size = blank == font.npos ? std::nullopt : readNumbers(std::string_view(font).substr(blank));
    style.font = size ? font.substr(0, blank) : font;
    if (size && size->size() == 1) style.size = size->front();
    else if (!font.ends_with(".fnt")) a.fault("font=\"" + font + "\" should be a name and a size");
  }
  style.outline = a.number("outline");
  style.outlineColor = a.color("outlineColor", style.outlineColor);
  style.shadow = a.pair("shadow");
  style.shrink = a.flag("shrink");
  style.color = a.color("color");
  std::string align = a.word("align");
  for (size_t at = 0, end; at < align.size(); at = end + 1) {
    // Without a further blank find gives npos, and min turns that into the end of the text. "left
    // top" gives 0 to 4 and 5 to 8; two blanks in a row give an empty word, which is reported.
    end = std::min(align.find(' ', at), align.size());
    auto word = std::string_view(align).substr(at, end - at);
    if (word == "left") style.align = Align::left;
    else if (word == "center") style.align = Align::centre;
    else if (word == "right") style.align = Align::right;
    else if (word == "top") style.vertical = Align::left;
    else if (word == "bottom") style.vertical = Align::right;
    else a.fault("align knows left, center, right, top and bottom, not " + std::string(word));
  }
  return style;
}

TextStyle themeText(const std::string& style) {
  auto theme = Theme::now();
  // The theme's root takes the place of an element, so that a style can be read without one.
  Attributes a(theme->file, theme->file.root());
  theme->inherit(a, style.c_str());
  return readText(a);
}

static std::string lines(std::string text) {  // "\n" breaks a line
  for (size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
  return text;
}

// Builds the widgets of one file. For each element build makes the node, dress gives it what its
// kind has, and finish gives it what all have and then builds its children, measured by the size
// of their parent. An Include starts a loader of its own, linked to this one by _outer, which
// stays alive on the stack meanwhile.
class LayoutLoader {
public:
  explicit LayoutLoader(const std::string& path, const LayoutLoader* outer = nullptr)
      : _file("ui", path), _outer(outer) {}

  std::shared_ptr<Widget> load() {
    auto root = std::make_shared<Panel>();
    auto element = _file.root();
    // A file without a root gives an empty panel and not null, so include can go on with it.
    if (!element) return root;
    if (std::string_view(element.name()) != "Layout") _file.fault(element, "a layout begins with Layout");
    Attributes a(_file, element);
    _theme->inherit(a, element.attribute("style").value());
    dress(*root, a);
    finish(*root, a, element, {});
    // Only now, as the paths in a timeline are looked up in the finished tree. A path that leads
    // nowhere is reported, but the timeline is kept; a later one of the same name replaces it.
    for (auto child : element.children("Timeline")) {
      auto timeline = std::make_shared<Timeline>(_file, child);
      for (auto part : child.children())
        if (auto node = part.attribute("node"); node && !findByPath(*root, node.value()))
          _file.fault(part, "there is no " + std::string(node.value()));
      root->_part->timelines[child.attribute("name").value()] = timeline;
    }
    return root;
  }

  void readTimelines(Widget& into) {
    for (auto child : _file.root().children("Timeline"))
      into._part->timelines[child.attribute("name").value()] = std::make_shared<Timeline>(_file, child);
  }

private:
  struct Built {
    std::shared_ptr<Node> node;
    int z;
  };

  Built build(pugi::xml_node element, Vec2 parent) {
    static const std::map<std::string_view, std::shared_ptr<Node> (LayoutLoader::*)(const Attributes&)> kinds{
        {"Node", &LayoutLoader::make<Widget>},       {"Panel", &LayoutLoader::make<Panel>},
        {"Image", &LayoutLoader::make<Image>},       {"Text", &LayoutLoader::make<Text>},
        {"Button", &LayoutLoader::make<Button>},     {"Bar", &LayoutLoader::make<Bar>},
        {"CheckBox", &LayoutLoader::make<CheckBox>}, {"Slider", &LayoutLoader::make<Slider>},
        {"Edit", &LayoutLoader::make<Edit>},         {"Scroll", &LayoutLoader::make<Scroll>},
        {"List", &LayoutLoader::make<List>},         {"Pages", &LayoutLoader::make<Pages>},
        {"Include", &LayoutLoader::include},         {"Armature", &LayoutLoader::armature},
        {"Particles", &LayoutLoader::particles}};
    Attributes a(_file, element);
    _theme->inherit(a, element.attribute("style").value());
    auto kind = kinds.find(element.name());
    if (kind == kinds.end()) _file.fault(element, "there is no element " + std::string(element.name()));
    auto node = kind == kinds.end() ? std::make_shared<Panel>() : (this->*kind->second)(a);
    // Read before finish, whose reportUnknown would otherwise count z among the unknown ones.
    int z = a.whole("z");
    finish(*node, a, element, parent);
    return {node, z};
  }

  template <class T>
  std::shared_ptr<Node> make(const Attributes& a) {
    // The overload of dress is chosen by T: a kind without its own takes that of its nearest base,
    // as Pages takes the one for Scroll.
    auto widget = std::make_shared<T>();
    dress(*widget, a);
    return widget;
  }

  // What each kind of element has of its own.

  void dress(Widget&, const Attributes&) {}
  void dress(Panel& panel, const Attributes& a) {
    panel.setFrame(a.word("image"));
    panel.fill = a.color("fill", panel.fill);
    panel.clips = a.flag("clip");
    panel.blurs = a.flag("blur");
  }
  void dress(Image& image, const Attributes& a) {
    image.setFrame(a.word("image"));
    // The place in the list is used as two bits: "x" is 1, "y" is 2 and "x y" is 3, which sets
    // both. So the order of the words must stay.
    auto flip = a.choice("flip", {"", "x", "y", "x y"});
    image.flipX = flip & 1;
    image.flipY = flip & 2;
    image.blend = Blend(a.choice("blend", {"normal", "additive", "replace"}));
  }
  void dress(Text& text, const Attributes& a) {
    text._wraps = a.flag("wrap");
    text._part->joined = a.flag("joined");
    text.setStyle(readText(a));
    text.setText(lines(a.word("text")));
  }
  void dress(Button& button, const Attributes& a) {
    dress(static_cast<Panel&>(button), a);
    button.setFaces(a.word("pressed"), a.word("disabled"));
  }
  void dress(Bar& bar, const Attributes& a) {
    dress(static_cast<Image&>(bar), a);
    bar.percent = a.number("percent", bar.percent);
    bar.radial = a.flag("radial");
  }
  void dress(CheckBox& box, const Attributes& a) {
    box.setFaces(a.word("image"), a.word("mark"));
    box.checked = a.flag("checked");
  }
  void dress(Slider& slider, const Attributes& a) {
    slider.setFaces(a.word("image"), a.word("fillImage"), a.word("thumb"));
    slider.setPercent(a.number("percent"));
  }
  void dress(Edit& edit, const Attributes& a) {
    edit.setFrame(a.word("image"));
    edit.setStyle(readText(a));
    // A negative number would turn into a huge size_t, so it counts as 0.
    edit.maxLength = size_t(std::max(0, a.whole("max")));
    edit.numeric = a.flag("numeric");
    edit.secret = a.flag("secret");
    edit.hint = a.word("hint");
    edit.setText(a.word("text"));
  }
  void dress(Scroll& scroll, const Attributes& a) {
    // Asked only if it is there, so Pages keeps the horizontal way that its constructor set.
    // Vertical is 0, horizontal 1 and both 2; each test rules out the one word that excludes its
    // direction.
    if (a.has("direction")) {
      auto direction = a.choice("direction", {"vertical", "horizontal", "both"});
      scroll.vertical = direction != 1;
      scroll.horizontal = direction != 0;
    }
    scroll.bounces = a.flag("bounce", true);
    if (a.has("inner")) scroll.setInnerSize(a.pair("inner"));
  }
  void dress(List& list, const Attributes& a) {
    dress(static_cast<Scroll&>(list), a);
    list.gap = a.number("gap");
    list.margin = a.number("margin");
  }

  std::shared_ptr<Node> include(const Attributes& a) {
    auto file = a.word("file");
    // Goes through the files that are open just now, from this one outwards. If a holds b and b
    // holds a, the loader of b finds a as its _outer; the same file twice side by side is allowed.
    for (const auto* loader = this; loader; loader = loader->_outer)
      if (loader->_file.name() == file) {
        a.fault(file + " would hold itself");
        return std::make_shared<Panel>();
      }
    return LayoutLoader(file, this).load();
  }
  std::shared_ptr<Node> armature(const Attributes& a) {
    auto figure = std::make_shared<Armature>(a.word("armature"), a.word("file"));
    auto movement = a.word("play");
    // Read even if nothing plays, so that reportUnknown does not name it.
    int loop = a.whole("loop", -1);
    if (!movement.empty()) figure->play(movement, loop);
    return figure;
  }
  std::shared_ptr<Node> particles(const Attributes& a) {
    auto cloud = std::make_shared<Particles>(a.word("file"));
    if (a.flag("stopped")) cloud->stopEmission();
    return cloud;
  }

  // What all of them have.

  void finish(Node& node, const Attributes& a, pugi::xml_node element, Vec2 parent) {
    a.has("name"), a.has("style"), a.has("base");  // read elsewhere, so not unknown
    // From the element alone: through the attributes the name of its style could come in, as
    // styles carry a name too.
    if (auto name = element.attribute("name")) node.name = name.value();
    node.tag = a.whole("tag", node.tag);
    node.visible = a.flag("visible", node.visible);
    node.opacity = a.number("opacity", node.opacity);
    // For these two readText has taken color as that of the glyphs.
    if (!dynamic_cast<Text*>(&node) && !dynamic_cast<Edit*>(&node)) node.color = a.color("color", node.color);
    node.scale = a.pair("scale", node.scale);
    node.rotation = a.number("rotation", node.rotation);
    node.skew = a.numbers("skew", 2, 2).empty() ? node.skew : a.pair("skew");
    node.covers = a.flag("covers", node.covers);
    auto* widget = dynamic_cast<Widget*>(&node);
    place(node, widget, a, element, parent);
    if (widget) {
      behave(*widget, a);
      fill(*widget, a, element);
    }
    a.reportUnknown();
  }

  void place(Node& node, Widget* widget, const Attributes& a, pugi::xml_node element, Vec2 parent) {
    node.anchor = a.pair("anchor", node.anchor);
    auto size = a.numbers("size", 2, 2), box = a.numbers("box", 4, 4);
    auto at = a.word("at", "center");
    if (!element.attribute("box") && (element.attribute("at") || element.attribute("size")))
      box.clear();  // the style's place is not meant
    Vec2 wanted = size.empty() ? node.size : Vec2{size[0], size[1]};
    if (!box.empty()) wanted = {box[2], box[3]};
    // No size from anywhere. A text is left out, as it takes the size of its glyphs. Of the others
    // a plain Widget stays at nothing, while a panel in a parent of 320 by 200 becomes 320 by 200.
    bool shapeless = size.empty() && box.empty() && node.size == Vec2{} && widget && !dynamic_cast<Text*>(widget);
    if (shapeless && typeid(node) != typeid(Widget)) wanted = parent;
    if (widget && (wanted != node.size || !size.empty() || !box.empty())) widget->resize(wanted);
    if (!box.empty()) {
      // A box gives the lower left corner, while pos is where the anchor lies: box 10 20 100 40
      // with the anchor at .5 .5 gives 60 40. It takes node.size and not wanted, since a node that
      // is no widget was not resized.
      node.pos = Vec2{box[0], box[1]} + node.anchor * node.size;
    } else if (auto numbers = at == "center" ? std::vector{parent.x / 2, parent.y / 2} : a.numbers("at", 2, 2);
               !numbers.empty()) {
      node.pos = {numbers[0], numbers[1]};
    }
  }

  void behave(Widget& widget, const Attributes& a) {
    widget.data = a.word("data", widget.data);
    widget.touchable = a.flag("touch", widget.touchable);
    widget.passTouches = a.flag("pass", widget.passTouches);
    widget.pressZoom = a.flag("zoom", widget.pressZoom);
    widget.grey = a.flag("grey", widget.grey);
    if (auto hit = a.numbers("hit", 4, 4); !hit.empty()) widget.hitArea = {hit[0], hit[1], hit[2], hit[3]};
    auto sides = a.word("pin");
    auto has = [&](const char* side) { return sides.find(side) != sides.npos; };
    if (!sides.empty()) widget._part->pin = {has("left"), has("right"), has("top"), has("bottom")};
  }

  void fill(Widget& widget, const Attributes& a, pugi::xml_node element) {
    auto* list = dynamic_cast<List*>(&widget);
    bool hasRow = false;
    if (auto* button = dynamic_cast<Button*>(&widget)) caption(*button, a);
    for (auto child : element.children()) {
      if (child.type() != pugi::node_element || std::string_view(child.name()) == "Timeline") continue;
      auto [node, z] = build(child, widget.inside().size);
      if (!list) {
        widget.inside().add(node, z);
        // Only after add, as joinPicture looks for the pictures among the parent's earlier
        // children.
        if (auto* text = dynamic_cast<Text*>(node.get()); text && text->_part->joined) joinPicture(*text);
      } else if (auto row = std::dynamic_pointer_cast<Widget>(node); row && !std::exchange(hasRow, true))
        list->setTemplate(row);
      else _file.fault(child, "a List holds one template");
    }
  }

  void caption(Button& button, const Attributes& a) {
    // Both are asked before the return, so that a button without text does not have its caption
    // style reported as unknown.
    auto text = a.word("text"), style = a.word("caption", "caption");
    if (text.empty()) return;
    auto& caption = button.make<Text>(0);
    caption.setStyle(themeText(style));
    caption.resize({button.size.x - 20, button.size.y - 3});
    caption.pos = {button.size.x / 2, button.size.y / 2 + 1.5f};  // a button's lower edge is part of its picture
    caption._part->pin = {true, true, true, true};
    caption.setText(lines(text));
  }

  XmlFile _file;
  const LayoutLoader* _outer;
  // Held as long as the loader, so that its nodes outlive the attributes that use them, also when
  // now() has moved on to another theme.
  std::shared_ptr<const Theme> _theme = Theme::now();
};

std::shared_ptr<Widget> loadLayout(const std::string& path) { return LayoutLoader(path).load(); }
void Widget::borrowTimelines(const std::string& layout) { LayoutLoader(layout).readTimelines(*this); }
