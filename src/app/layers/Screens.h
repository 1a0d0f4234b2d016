#pragma once
#include "src/app/modules/map/MapTile.h"
#include "src/app/util/Offer.h"
#include "src/framework/ScreenStack.h"
// Every screen and scene with what it is opened with: utils::createView<NoticeLayer>("", text) needs no other header.
// Arguments left out are empty. A slot is a building's position in the base, a countdown, item, level or alliance its
// id. Records are the server's: gen/Protocol.h.
struct CFightResultInfo;
struct DunResultInfo;
struct Formation;
struct GActivtyItem;
struct GangMember;
struct itemData;
struct RallyIngUnit;
struct RMap_Monster;
struct SCAliensInvadeInfoResp;
struct SCOtherCommanderInfoResp;
struct SCYuanJunInfoResp;
struct SMShopItem;

// Scenes
SCENE(LoginScene);
SCENE(emptyScene, std::string /*next scene*/, bool);  // black, while the next one is made
SCENE(MainScene);
SCENE(TutorialScene);
SCENE(BattleScene, Formation);

// common: dialogs, toasts, effects
enum class NoticeKind { plain, buildTips, helpedTips, itemUse, notUpgraded, ChapterNotice, armyDaoda };
SCREEN(NoticeLayer, std::string /*icon*/, std::string /*text*/, Vec2 /*offset from the middle*/, NoticeKind,
       bool /*dims*/);
SCREEN(NoticeLayerShip, Vec2 /*offset*/, int /*slot*/);
SCREEN(MessageBoxView, std::string /*text*/, Callback<> /*ok*/, std::optional<Color>,
       std::optional<Vec2> /*size of the text*/);
SCREEN(CommonConfirmView, std::string /*text*/, Callback<> /*confirmed*/, std::string /*label*/);
SCREEN(DailyRewardInfoLayer, std::string /*text*/);
SCREEN(ServerErrorView, std::string /*text*/);
enum class Locked { merchant, comingSoon };
SCREEN(MerchantLock, Locked);
SCREEN(UpdateNoticeLayer, Callback<> /*download*/);
SCREEN(TranBlockLayer, std::function<bool()> /*is the wait over?*/);
SCREEN(LoadingLayer, MapEntry);  // the curtain before the star map
SCREEN(AwardView, int /*experience gained*/, int /*now*/, int /*needed*/, int /*level*/, int /*power gained*/);
SCREEN(TaskResult, std::vector<itemData>);
SCREEN(ItemAnimationView, Vec2 /*from*/, int /*item*/, int /*count*/);
SCREEN(RewardBoxLayer, std::vector<itemData>, std::optional<Callback<>> /*claim*/, bool /*claimable*/);
SCREEN(GetRewardAnimationLayer, std::shared_ptr<Node> /*the item's picture*/, Vec2 /*from*/);

// account
SCREEN(SettingAll);
SCREEN(AccountSetting);
enum class Account { bind, change };
SCREEN(AccountBinding, Account);
SCREEN(AccountServerSelection);
SCREEN(SettingNationFlag);
SCREEN(WarningView, std::string /*text*/, Callback<> /*confirmed*/, int /*server for a new game, 0: none*/);
SCREEN(RatingView);

// base
SCREEN(MainCityLayer);

// building
SCREEN(BuildingUpgradeMenuView, int /*slot*/, Callback<> /*opened*/, Callback<> /*closed*/,
       Callback<int> /*show that slot*/);
SCREEN(BuildingInfoMenuView, int /*slot*/, Callback<> /*opened*/, Callback<> /*closed*/);
SCREEN(BuildingInfoView, int /*slot*/);
SCREEN(UpgradeMaterialBuyLayer, int /*item*/, int /*needed*/);
SCREEN(BuildTraining, int /*ship class, 1 to 4*/, int /*slot*/);
SCREEN(TrapProduceLayer, int /*slot*/);
SCREEN(BuildingRepairLayer, int /*slot*/);
enum class SpeedUp { none, build, training, research, repair, defence };
SCREEN(AccerateView, SpeedUp, int /*countdown*/);
SCREEN(ResearchInstituteLayer);
SCREEN(ResearchUnitLayer, int /*research group*/);
SCREEN(ResearchDataLayer, int /*technology*/);
SCREEN(ResearchDataLayerUping, int /*technology*/);
SCREEN(ResearchDataLayerMax, int /*technology*/);
SCREEN(ResearchTechInfoView, int /*technology*/);
SCREEN(CityBuffLayer);
SCREEN(CityBuffListLayer, int /*buff*/);
SCREEN(CommandcenterBaseinfo);
SCREEN(WallLayer);
SCREEN(WishingLayer);
SCREEN(RescueStationLayer);
SCREEN(TelePortLockLayer);

// map
SCREEN(ResMapLayer, MapEntry);
SCREEN(MiniMapView, Vec2 /*where the map stands*/, Vec2 /*its size*/, Vec2 /*the player's base on it*/,
       Callback<TilePos> /*go there*/);
SCREEN(MapPosInputLayer, TilePos);
SCREEN(WorldMapLayer);
enum class March { gather, battle, mass, reInforce, massSelf, other };
using SendFleet = Callback<int /*position*/, const Formation&, bool /*with the commander*/>;
SCREEN(BattlePrepareLayer, SendFleet, int /*position*/, March, MapTile, int /*most ships, 0: the march size*/,
       int /*energy*/);
SCREEN(MarchnumLayer, std::string /*text*/, Callback<> /*confirmed*/, std::string /*label*/,
       std::string /*second text*/);
SCREEN(BattleRecallLayer, MarchLine);
SCREEN(BattleSpeedUpLayer, MarchLine);
SCREEN(MassChoiceTimeLayer, int /*position*/);
SCREEN(MassDetailLayer, int /*rally*/);
SCREEN(ResStationLayer);
SCREEN(BeAttackingListLayer);
SCREEN(FleetInfoLayer);
SCREEN(MonsterInfoLayer, RMap_Monster, Callback<const Formation&> /*attack*/, Callback<> /*closed*/, int /*position*/);
SCREEN(ResInstrictLayer, int /*resource type*/);
SCREEN(YiJiInfoView, MapTile, Callback<int> /*chosen difficulty*/);
SCREEN(TroopInfoLayer, int /*troop*/);
SCREEN(TroopInfoResLayer, MapTile, int /*troop*/);
SCREEN(WormholeExploreLayer, int /*troop*/);

// battle
SCREEN(ChapterSelectLayer, int /*chapter to show, 0: the current one*/);
SCREEN(LevelSelectLayer, int /*chapter*/, int /*level to show*/);
SCREEN(LevelInfoLayer, int /*level*/);
SCREEN(BattleResultLayer, DunResultInfo);

// alliance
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

// mail
SCREEN(EmailLayer);
SCREEN(EmailUsrListLayer);
SCREEN(EmailUnionListLayer);
SCREEN(EmailEventListLayer);
SCREEN(EmailSystemListLayer);
SCREEN(EmailStudioLayer);
SCREEN(EmailSystemInfoLayer, int /*mail*/);
SCREEN(EmailUpdateInfoLayer, int /*mail*/);
SCREEN(EmailInviteLayer, int /*mail*/);
SCREEN(EmailBattleLayer);
SCREEN(EmailBattleInfoLayer, int /*mail*/);
SCREEN(EmailBattleDetailView, CFightResultInfo);
SCREEN(EmailScoutLayer, int /*mail*/);
SCREEN(EmailResMonsterLayer, int /*category*/);
SCREEN(EmailAlienInfoLayer);

// chat
SCREEN(ChatMainLayer);
SCREEN(ChatUserLayer, int /*the other player*/, std::string /*title*/);
SCREEN(MaillAllLayer, std::string /*alliance*/);

// commander
SCREEN(CommanderLayer);
SCREEN(CommanderInfoLayer, SCOtherCommanderInfoResp);
SCREEN(CommanderOtherLayer, SCOtherCommanderInfoResp);
SCREEN(CommanderOtherInfoLayer, SCOtherCommanderInfoResp);
SCREEN(CommanderRenameView);
SCREEN(ChangeCommanderIconLayer);
SCREEN(CommanderLevelUpView, int /*level*/);
SCREEN(RankMainLayer);
SCREEN(RankDetailLayer, int /*rank type*/, std::string /*title*/, std::string /*caption of the value*/);

// shop
SCREEN(BuyConfirmCommonView, std::string /*text*/, std::string /*label*/, Offer, Callback<> /*paid*/);
SCREEN(BuyConfirmSwishingView, Callback<> /*paid*/, Offer, std::string /*text*/);
/// Finishes the countdown, or with none runs the action.
SCREEN(BuyConfirmCDCreditLayer, int /*countdown, 0: none*/, Callback<> /*paid*/, Offer);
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

// task
SCREEN(TaskLayer);
SCREEN(DailyTaskLayer);
SCREEN(DailyRewardLayer);
SCREEN(DailyRewardConfirmLayer);
SCREEN(ActivityCenterLayer);
SCREEN(ActivityCenterHelpInfoLayer);
SCREEN(ActivityRewardHelpInfoLayer);
SCREEN(ActivityCenterAlienSiegeLayer, GActivtyItem);
SCREEN(ActivityCenterAlienSiegeRewardLayer, GActivtyItem, SCAliensInvadeInfoResp);

// guide
SCREEN(GuideView, int /*guide*/, int /*step*/, Callback<> /*ended*/);
SCREEN(GuideGirlLayer, int /*guide*/, int /*step*/, Callback<> /*ended*/);
SCREEN(TutorialStoryLayer, int /*story step*/);
SCREEN(TutorialStoryView, int /*story step*/);
