#pragma once
#include "engine/ui/Widget.h"

namespace utils {

/// Several cells a row, those of these names in its template. Of the last row only as many show as there are left.
void setCells(List&, std::vector<std::string> names, size_t count,
              std::function<void(Widget& cell, size_t index)> fill);

/// Heads that a tap opens and closes. What belongs to a head lies below it, and its "Image_arrow" turns.
class FoldingList {
public:
  struct Look {
    float gap = 0, gapBelowContent = gap;
    float closed = -90, open = 0;  // degrees of the arrow
    bool single = false;           // opening one closes the others
  };
  void bind(Scroll& list, Look look) { _list = &list, _look = look, _heads.clear(); }
  /// Both are children of the list already, the contents right below their head. Where the arrow is a button the head
  /// keeps its own taps. Call `arrange` after the last one.
  void add(Widget& head, std::vector<Widget*> contents, bool open = false);
  void remove(Widget& head);  // with its contents
  void clear();               // all of them
  void open(Widget& head, bool open = true);
  bool isOpen(const Widget& head) const;
  void arrange();  // when rows have come, gone or grown

private:
  struct Head {
    Widget* head;
    std::vector<Widget*> contents;
    bool open;
  };
  void fold(Head&, bool open, float seconds);
  Scroll* _list = nullptr;
  Look _look;
  std::vector<Head> _heads;
};

}  // namespace utils
