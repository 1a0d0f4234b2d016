#pragma once
#include "src/app/util/Offer.h"
#include "src/framework/ScreenStack.h"

struct SMShopItem;
struct itemData;

SCREEN(BuyConfirmCommonView, std::string /*text*/, std::string /*label*/, Offer, Callback<> /*paid*/);
SCREEN(BuyConfirmSwishingView, Callback<> /*paid*/, Offer, std::string /*text*/);
/// Finishes the countdown, or with none runs the action.
SCREEN(BuyConfirmCDCreditLayer, int /*countdown, 0: none*/, Callback<> /*paid*/, Offer,
       std::string /*question, empty: the usual one*/);
SCREEN(BuyConfirmAgainView, int /*item*/, int /*count*/, bool /*uses it at once*/);
SCREEN(BuyConfirmLayer, int /*item*/, std::optional<Vec2> /*where it flies; none: it is used at once*/);
SCREEN(BuySmConfirmLayer, SMShopItem, Vec2 /*where its panel stands*/);
SCREEN(EarnCreditLayer);
SCREEN(ProductPopupView, int /*product, 0: the recommended one*/);
SCREEN(CMulativePurchaseLayer);
SCREEN(PackageLayer);
SCREEN(UseItemLayer, int /*item*/);
SCREEN(UseSuccessLayer, std::vector<itemData>);
SCREEN(SmShopLayer);
