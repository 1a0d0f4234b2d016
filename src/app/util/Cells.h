#pragma once
#include "engine/ui/Widget.h"
#include "gen/protocol/player.h"
#include "gen/tables/ship_ship.h"
// Pieces that many screens show. Layouts include them from res/ui/Node: property_bar, item, item_row, item_named, ship.

namespace utils {

/// The resources of a panel that has a Panel_property_bar. A tap on it leads to more of them.
void fillTopBar(Node& panel);
void setTouchTopBar(Node& bar);
void judgeTopBarDisplay(Node& bar);  // hides what the player does not have yet
/// The credits in a screen's top bar. A tap on them leads to the store.
void fillCredits(Node& topbar);
bool canSeeGas();
bool canSeeAni();  // antimatter

/// The icon in its quality's frame, and how much one of it holds. `cell`: what holds the icon.
void fillItemWidgets(Node& cell, int item, Text* name = nullptr);
/// A dialog's list of rows with item_row: "Crystal", and `sign` before how many. The dialog becomes no higher than they
/// need.
void fillItemList(Widget& dialog, const std::vector<itemData>&, const std::string& sign);
/// "Crystal +3"; one goes without its number.
void doItemIconWidget(Node& cell, int item, int amount = 1);
/// `plainTier`: in digits, from 0 on.
void doShipUI(Node& cell, const tables::ship_shipRow&, int count, bool plainTier = false);
void loadMonsterBigIcon(Image&, int monster);

}  // namespace utils
