/*
 * Turns layout files into widget trees and carries out the directives written in their `data`.
 * loadWidget builds the tree, then doWidget walks it from the root down, and doText cuts each
 * `data` at "@" and hands the pieces to applyDirective. Pieces that match no branch there are
 * passed over.
 */
#include "src/framework/Widgets.h"

#include "src/framework/audio.h"
#include "src/framework/display.h"
#include "src/framework/GlobalTools.h"
#include "src/framework/RichText.h"

namespace utils {

std::shared_ptr<Widget> loadWidget(const std::string& path, std::optional<Vec2> size) {
  auto root = loadLayout(path);
  // The size comes before the directives, because hitR measures its area from the size the widget
  // has at that moment.
  if (size) root->resize(*size);
  doWidget(*root);
  root->anchor = {.5f, .5f};
  root->pos = display::centre;
  return root;
}

void doWidget(Widget& widget) {
  doText(widget, widget.data);
  // Walks a copy of the list: richL and richC add and remove siblings in the middle of it, and the
  // copy keeps a replaced text alive until its turn ends.
  for (auto& child : std::vector(widget.children()))
    if (auto* below = dynamic_cast<Widget*>(child.get())) doWidget(*below);
}

static void outline(Text& text, std::string_view directive) {
  // "o_2_3" gives a cream outline of width 3, a bare "o" a black one of width 1.
  auto parts = split(directive, "_");  // o, colour, width
  auto style = text.style();
  style.outlineColor = parts.size() > 1 && parts[1] == "2" ? Color{255, 238, 202} : colors::black;
  style.outline = parts.size() > 2 ? float(std::atof(parts[2].c_str())) : 1;
  text.setStyle(style);
}

/// Screens find it under the old name.
static void enrich(Text& text, Align align) {
  // The style is taken as it stands now, so in "@s@richL" the shadow carries over.
  auto style = text.style();
  style.align = align;
  auto rich = std::make_shared<RichText>(style, text.size);
  rich->name = text.name;
  rich->pos = text.pos;
  rich->anchor = text.anchor;
  rich->scale = text.scale;
  if (auto* parent = text.parent()) parent->add(rich, text.z());
  text.remove();
}

static void applyDirective(Widget& widget, std::string_view directive) {
  auto* text = dynamic_cast<Text*>(&widget);
  if (directive == "s" && text) {
    auto style = text->style();
    style.shadow = {2, -2};
    text->setStyle(style);
  } else if (directive == "doUI") {
    widget.resize(widget.size);
  } else if ((directive == "richL" || directive == "richC") && text) {
    enrich(*text, directive == "richL" ? Align::left : Align::centre);
  } else if (directive.starts_with("o") && text) {
    outline(*text, directive);
  } else if (directive.starts_with("add") || directive.starts_with("adx")) {
    if (auto* image = dynamic_cast<Image*>(&widget)) image->blend = Blend::additive;
  } else if (directive.starts_with("hitR|")) {
    auto parts = split(directive.substr(5), ",");
    if (parts.size() != 2) return warn("ui", widget.name + " has a bad hit area: " + std::string(directive));
    Vec2 share{float(std::atof(parts[0].c_str())), float(std::atof(parts[1].c_str()))};
    // For a widget of 200 by 100, "hitR|0.5,0.4" gives an area of 100 by 40 with its corner at 50,
    // 30.
    Vec2 area = widget.size * share, corner = (widget.size - area) * .5f;
    widget.hitArea = Rect{corner.x, corner.y, area.x, area.y};
  }
}

void doText(Widget& widget, std::string_view text) {
  if (text.find('@') == text.npos) return;
  for (auto& directive : split(text, "@")) applyDirective(widget, directive);
}

std::shared_ptr<Widget> takeOut(Widget& pattern) {
  // Held before it is removed, since the parent's reference may be the last one.
  auto taken = std::static_pointer_cast<Widget>(pattern.hold());
  taken->remove();
  return taken;
}

void registerButtonCallBack(Widget& widget, std::function<void()> released, bool silent) {
  widget.touchable = true;
  widget.onRelease = [released = std::move(released), silent] {
    if (!silent) audio::playSound(audio::clickSound);
    released();
  };
}

}  // namespace utils
