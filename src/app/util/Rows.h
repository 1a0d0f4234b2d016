#pragma once
#include "common/Amounts.h"
#include "engine/ui/Widget.h"

struct Countdown;

/// Rows and bars that screens of all rooms show, beside the items of Cells.h. Their layouts lie in res/ui/Node.
namespace utils {

/// A row of a list of requirements, which is an Include of need.xml. Its button helps while it is unmet; none for "".
struct Need {
  std::string row, icon, name, value;
  bool met;
  std::string button = "";
};
bool showNeed(Scroll& list, const Need&);  // whether it is met
/// The rows "Panel_res_need" for crystal, and with "_0", "_1" and "_2" behind it for the others. Whether all are there.
bool showCosts(Scroll& list, const Amounts& costs);

/// Stacks the rows that are shown, and makes the dialog as high as they need.
void fitRows(Widget& dialog, Scroll& list);
void makeRoom(Widget& dialog, const Widget& list, float wanted);  // as far as the stage allows

/// A row of a shop, which is an Include of shelf.xml: the item, how many, and what it does.
void showShelf(Widget& row, int item, int count);
/// The same with "use" for what the player owns, and else "buy" with its price.
void showUseOrBuy(Widget& row, int item, int owned);

/// An Include of countdown.xml. True when its whole seconds have changed.
bool showTime(Widget& bar, const Countdown&);

}  // namespace utils
