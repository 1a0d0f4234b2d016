/*
 * Spreads cells over the rows of a list, and folds groups of rows under their heads. A FoldingList
 * keeps each head with its contents and whether it is open. A tap goes through `open`, which folds
 * the heads concerned and restacks the list, while `add` and `remove` leave the restacking to the
 * caller.
 */
#include "src/app/util/Lists.h"

#include "src/app/util/Navigation.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/Widgets.h"

namespace utils {

void setCells(List& list, std::vector<std::string> names, size_t count, std::function<void(Widget&, size_t)> fill) {
  // Rounds up: 7 cells with 3 names need 3 rows, and the last one shows a single cell. There has
  // to be at least one name, as their number divides.
  size_t across = names.size(), rows = (count + across - 1) / across;
  list.setRows(rows, [names = std::move(names), count, fill = std::move(fill)](Widget& row, size_t index) {
    for (size_t i = index * names.size(); auto& name : names) {
      auto& cell = find(row, name);
      cell.visible = i < count;
      if (cell.visible) fill(cell, i);
      i++;
    }
  });
}

void FoldingList::add(Widget& head, std::vector<Widget*> contents, bool open) {
  auto& arrow = find(head, "Image_arrow");
  auto& handle = arrow.touchable ? arrow : head;
  registerButtonCallBack(handle, [this, &head] {
    this->open(head, !isOpen(head));
    shield(*screens().top());  // a double tap would fold it back
  });
  _heads.push_back({&head, std::move(contents), open});
  fold(_heads.back(), open, 0);
}

void FoldingList::remove(Widget& head) {
  auto found = std::ranges::find(_heads, &head, &Head::head);
  if (found == _heads.end()) return;
  // Moved out before the erase, which makes `found` invalid. The widgets go only after the entry
  // has left the list.
  auto gone = std::move(*found);
  _heads.erase(found);
  for (auto* row : gone.contents) row->remove();
  head.remove();
}

void FoldingList::clear() {
  while (!_heads.empty()) remove(*_heads.back().head);
}

void FoldingList::open(Widget& head, bool open) {
  // Closing a head leaves the others alone. Only opening one under `single` folds those that are
  // open.
  for (auto& other : _heads)
    if (other.head == &head) fold(other, open, .1f);
    else if (open && _look.single && other.open) fold(other, false, .1f);
  arrange();
}

bool FoldingList::isOpen(const Widget& head) const {
  auto found = std::ranges::find(_heads, &head, &Head::head);
  return found != _heads.end() && found->open;
}

void FoldingList::arrange() {
  _list->stack([this](const Node& row) {
    bool isHead = std::ranges::find(_heads, &row, &Head::head) != _heads.end();
    return isHead ? _look.gap : _look.gapBelowContent;
  });
}

void FoldingList::fold(Head& head, bool open, float seconds) {
  head.open = open;
  for (auto* row : head.contents) row->visible = open;
  auto& arrow = find(*head.head, "Image_arrow");
  // A turn from an earlier tap may still be running and would work against the new one.
  arrow.stopActions();
  arrow.run(rotateTo(seconds, open ? _look.open : _look.closed));
}

}  // namespace utils
