#pragma once
#include "src/framework/BasicLayer.h"

// What a person sees on the stage, and can touch there.

struct Item {
  Node* node;
  std::string path;    // as the client's scripts name it
  Rect box;            // on the stage: a text's glyphs, or what can be touched
  Rect clip;           // what the lists and panels around it let through
  BasicLayer* screen;  // on which it lies
  std::string text;
  bool moves;  // lies on what can be scrolled
  bool onMap;  // on a map, where things may lie over one another
};
struct Stage {
  static Stage now();
  std::vector<Item> texts, touchables, lists;
};

Rect around(Rect, Rect);
bool liesOn(const Node*, const Node& other);
inline Vec2 middle(const Item& item) { return item.box.centre(); }
bool reachable(const Item&);  // by a finger, in its middle
std::optional<Item> touchable(const std::string& path);
std::string place(const std::string& path);          // what that lies on
bool inSky(const std::string& path);                 // on the star map's menu, which closes when the map moves
std::string pathOf(const Node&);                     // as the client's scripts name it
std::string nameOf(const Node*);                     // of its class
std::vector<BasicLayer*> screens();                  // from below, without toasts, which no touch reaches
BasicLayer* front();                                 // the topmost of them
std::string masked(std::string text, bool numbers);  // without times, and on demand without numbers
std::string general(const std::string& path);        // the same for all rows of a list

/// Members that every kind of widget keeps to its heirs.
struct PanelLook : Panel {
  static bool seen(const Panel& p) { return (p.*(&PanelLook::_frame)) || p.fill.a > 20; }
};
