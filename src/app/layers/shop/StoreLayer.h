#pragma once
#include <cmath>

#include "engine/core/Numbers.h"
#include "gen/tables/productid_data.h"
#include "gen/Texts.h"
#include "src/app/data/SdkMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/util/Navigation.h"

/// What is sold for real money, as both of its screens show it.
class StoreLayer : public BasicLayer {
protected:
  using Product = tables::productid_dataRow;
  static std::string dollars(double cents) {
    auto all = std::llround(cents);
    auto rest = std::to_string(100 + all % 100);
    return "$" + grouped(all / 100) + "." + rest.substr(1);
  }
  static std::string limit(const Product& product, int left) {
    if (product.buy_maxcount < 0) return texts::rmbShopOnlyNoLimit();
    return product.buy_maxcount > 1 ? texts::rmbShopOnlyMany(left) : texts::rmbShopOnlyOne();
  }
  /// The phone's store knows it by another name.
  static void buy(const Product& product) {
    sdkMgr->purchase(GlobalVar->needGoogleIAP ? product.ItemID : product.productid);
  }
};
