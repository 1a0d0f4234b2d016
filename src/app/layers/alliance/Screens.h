#pragma once
#include "src/framework/ScreenStack.h"

struct GangMember;
struct SCYuanJunInfoResp;

SCREEN(UnionLayer);
SCREEN(UnionTerritoryLayer);
SCREEN(UnionManagerLayer, int /*alliance*/);
SCREEN(UnionManageChangeInfoLayer, int /*alliance*/);
SCREEN(UnionViewBannerLayer, int /*alliance*/);
SCREEN(SearchUnionLayer);
SCREEN(SearchPlayerLayer, int /*alliance*/);
SCREEN(UnionMemberLayer, int /*alliance*/, bool /*of others*/);
SCREEN(UnionMemberManageLayer, GangMember, int /*alliance*/);
SCREEN(UnionMemberRankInfoLayer);
SCREEN(ViewUnionLayer, int /*alliance*/, bool /*may be joined*/);
SCREEN(UnionJoinRewardLayer);
SCREEN(UnionBBSLayer, int /*alliance*/);
SCREEN(UnionCDList);
SCREEN(UnionTech, int /*alliance*/);
SCREEN(UnionTechDonate, int /*technology*/);
SCREEN(UnionStoreLayer, int /*alliance*/);
SCREEN(BuyUnionConfirmLayer, int /*row of the store*/, bool /*stocks it*/);
SCREEN(BuyUnionConfirmAgainView, int /*row of the store*/, int /*count*/, bool /*stocks it*/);
SCREEN(UnionDonateRankLayer, int /*alliance*/);
SCREEN(UnionBattle, int /*alliance*/);
SCREEN(UnionBattleHistory);
SCREEN(UnionReinforceLayer, SCYuanJunInfoResp);
SCREEN(UnionResHelpLayer, int /*player*/, std::string /*name*/, int /*position*/);
