#pragma once
#include <map>

#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"

/// What is offered to the player for a time: by the merchant, and in the real-money store. The player store feeds it.
class Offers {
public:
  SMShop stSmShop;                        // the merchant's special offer, and what a refresh costs
  std::map<int, SMShopItem> nSmShopData;  // his offers by place
  std::map<int, RMBShopPkgItem> pkgRmbList;
  std::map<int, RMBShopSellItem> itemRmbList;
  int nTuijian = 0;  // the bundle that is recommended

  void init(SMShop merchant, const RmbShop& money);
  void merchantChange(const SMShop&);
  bool change(const ItemChangeItem&);  // true when the record was about the real-money store

  double merchantFlushLeft() const;  // seconds until he brings something else
  double packageLeft(int id) const;  // until that bundle ends

private:
  double _merchantFlushAt = 0;  // server time
  std::map<int, double> _packageEnds;
};
Offers& ownOffers();  // the player's
