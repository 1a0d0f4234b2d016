#pragma once
#include <array>
#include <map>
#include <vector>

#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "gen/tables/items_Item.h"
#include "src/app/Services.h"

/// The bag: what the player owns, what can be bought, and the requests to use, buy and spend it.
class ItemMgr : public Owner {
public:
  using Row = tables::items_ItemRow;
  /// The picture behind an item of that quality, 1 to 6.
  static const std::string& colorFrame(int quality);

  void clear() { _containers.clear(); }
  void initData(const std::vector<itemData>&);  // adds and replaces
  void actionChange(const ItemChangeItem&);

  std::vector<itemData> getItemList() const;  // by id
  std::vector<itemData> getItemListBytype(int item_paratype) const;
  int getItemCountByID(int id) const;
  bool hasMoveCityTool() const;

  /// The cheapest to name: of several rows of that kind, the one with the lowest id. Null when there is none.
  static const Row* getItemBytype(int item_paratype);
  static std::map<int, std::vector<const Row*>> getShopItemList();  // by tab
  /// What fills the stores, by resource type: antimatter, crystal, electricity, gas.
  static std::array<std::vector<const Row*>, 4> getUseResList();

  void useItem(int id, int count);                         // a double tap uses them once: util/Premium.cpp
  bool useSpeedUpTools(int countdown, int id, int count);  // the same; false: nothing was asked for
  void buyItem(int id, int count);                         // into the bag
  void buyAndUse(int id, int count);                       // checks the balance for one of them: util/Premium.cpp
  void buyAndUseBuffItem(int slot);                        // boosts the resource building there
  void wishingBuy(int type);

private:
  std::map<int, itemData> _containers;
};
