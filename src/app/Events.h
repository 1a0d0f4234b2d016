#pragma once
#include "engine/core/Geometry.h"
#include "gen/protocol/player.h"
#include "src/app/Services.h"
#include "src/framework/EventMgr.h"
// What the managers tell the screens: `listen(REFRESH_TASK, ...)`. How it stands now the managers know.
struct MoveNear;
struct TilePos;
struct Troop;

/// An item's count, removal or time has changed; type1 is the type of the change record.
struct BagChange {
  int id = 0, type1 = 0;
};
struct ChatTranslation {
  int id = 0;
  std::string text;
};
/// The player's own alliance is another one now, or none.
struct UnionChange {
  enum How { joined, founded, left, other } how = other;
  int id = 0;
};
struct MemberGone {
  int pid = 0;
};
struct MemberRank {
  int pid = 0, nR = 0;
};

inline constexpr Event<BagChange> CHECK_BAG_INFO{"CHECK_BAG_INFO"};
inline constexpr Event<> COMMANDER_LEVELUP{"COMMANDER_LEVELUP"};
inline constexpr Event<> DELETE_ATTACKLIST{"DELETE_ATTACKLIST"};
inline constexpr Event<> REFRESH_ATTACKLIST{"REFRESH_ATTACKLIST"};
inline constexpr Event<> REFRESH_CHAT_INFO{"REFRESH_CHAT_INFO"};
inline constexpr Event<ChatTranslation> REFRESH_CHAT_TRANLATE{"REFRESH_CHAT_TRANLATE"};
inline constexpr Event<> REFRESH_DAILY_REWARD{"REFRESH_DAILY_REWARD"};
inline constexpr Event<> REFRESH_DAILY_TASK{"REFRESH_DAILY_TASK"};
inline constexpr Event<> REFRESH_DIAMOND{"REFRESH_DIAMOND"};  // premium currency or a resource
inline constexpr Event<> REFRESH_EMAIL_INFO{"REFRESH_EMAIL_INFO"};
inline constexpr Event<> REFRESH_LEVEL_LIST{"REFRESH_LEVEL_LIST"};  // back from a battle
inline constexpr Event<> REFRESH_MAINCITY_INFO{"REFRESH_MAINCITY_INFO"};
inline constexpr Event<> REFRESH_NICKNAME{"REFRESH_NICKNAME"};
inline constexpr Event<> REFRESH_PLAYER_ICON{"REFRESH_PLAYER_ICON"};
inline constexpr Event<> REFRESH_RALLY{"REFRESH_RALLY"};
inline constexpr Event<> REFRESH_RESCUE{"REFRESH_RESCUE"};  // one mission, or the free ones
inline constexpr Event<> REFRESH_RESCUE_ALL{"REFRESH_RESCUE_ALL"};
inline constexpr Event<> REFRESH_TASK{"REFRESH_TASK"};
inline constexpr Event<> REFRESH_TASK_TIPS{"REFRESH_TASK_TIPS"};
inline constexpr Event<UnionChange> UNION_CHANGE{"UNION_CHANGE"};
inline constexpr Event<> REFRESH_UNION_BASIC_INFO{"REFRESH_UNION_BASIC_INFO"};
inline constexpr Event<MemberGone> REFRESH_UNION_DELETE{"REFRESH_UNION_DELETE"};
inline constexpr Event<MemberRank> REFRESH_UNION_MEMBER_NR{"REFRESH_UNION_MEMBER_NR"};
inline constexpr Event<> REFRESH_UNION_STORE{"REFRESH_UNION_STORE"};
inline constexpr Event<> REFRESH_WALL_LAYER{"REFRESH_WALL_LAYER"};
inline constexpr Event<TilePos> GOTO_TILE{"GOTO_TILE"};             // to the star map: show that tile and its menu
inline constexpr Event<MoveNear> SHOW_BASE_MOVE{"SHOW_BASE_MOVE"};  // to the open star map
inline constexpr Event<> REFESH_PACKAGE{"REFESH_PACKAGE"};          // a bundle of the real-money store
inline constexpr Event<> REFESH_ITEMS{"REFESH_ITEMS"};              // an offer there

/// Which step of the guided tour a screen's moment starts or ends.
struct GuideTrigger {
  int id = 0, seq = 0;
  std::optional<float> wait;
  bool returnFlag = false;
};
using GuideTriggers = std::vector<GuideTrigger>;
struct SlotChange {
  int id = 0;  // position of the building
};
struct SlotLevel {
  int id = 0, lv = 0;
};
struct SlotsChange {
  std::vector<int> id;
};
struct TroopChange {
  int id = 0;
};
struct TechnologyChange {
  int id = 0;
};
struct ShopSlot {
  int id = 0;
};
struct ShopSlots {
  std::vector<int> idArray;
};
struct BundleGone {
  int id = 0;
};
struct RewardFlight {
  int itemID = 0;
  Vec2 scrPos;
  int count = 0;
};
/// Gained experience or power that flies to the top bar.
struct Gain {
  enum class Type { exp, power } type = Type::exp;
  std::string res;  // the particles that fly
  int expNow = 0, expMax = 0, expLv = 0, num = 0;
  Vec2 pos;
};

// Of the player store
inline constexpr Event<> UPDATE_RES{"UPDATE_RES"};  // at the end of a push that changes what a top bar shows
inline constexpr Event<TechnologyChange> CHANGE_TECH_STATE{"CHANGE_TECH_STATE"};
inline constexpr Event<SlotsChange> BUILDING_LEVEL_CHANGE{"BUILDING_LEVEL_CHANGE"};
inline constexpr Event<SlotLevel> UP_LEVEL_CHANGE{"UP_LEVEL_CHANGE"};
inline constexpr Event<SlotChange> BUILDING_STATE_CHANGE{"BUILDING_STATE_CHANGE"};
inline constexpr Event<SlotChange> RES_BUILDING_CHANGE{"RES_BUILDING_CHANGE"};
inline constexpr Event<> INJURY_CHANGE{"INJURY_CHANGE"};
inline constexpr Event<GuideTriggers> PRODUCE_END{"PRODUCE_END"};
inline constexpr Event<Troop> ADD_TROOP{"ADD_TROOP"};        // it has set out, and the store has it
inline constexpr Event<TroopChange> DEL_TROOP{"DEL_TROOP"};  // it is home
inline constexpr Event<> CHANGE_MINRATE_E{"CHANGE_MINRATE_E"};
inline constexpr Event<> CHANGE_NEED_HELP{"CHANGE_NEED_HELP"};
inline constexpr Event<> SHIELD_UP{"SHIELD_UP"};              // over a base that had none
inline constexpr Event<> ACCOUNT_SETTING{"ACCOUNT_SETTING"};  // an account has been bound
inline constexpr Event<> CHANGE_SM_FLUSH_COST{"CHANGE_SM_FLUSH_COST"};
inline constexpr Event<ShopSlots> CHANGE_SM_COMMON_ITEM{"CHANGE_SM_COMMON_ITEM"};
inline constexpr Event<ShopSlot> BUY_SM_ITEM{"BUY_SM_ITEM"};
inline constexpr Event<> CHANGE_BUY_DIAMOND{"CHANGE_BUY_DIAMOND"};
inline constexpr Event<> CHANGE_BUY_PACKAGE{"CHANGE_BUY_PACKAGE"};
inline constexpr Event<GuideTriggers> GUIDE_START{"GUIDE_START"};
inline constexpr Event<GuideTriggers> GUIDE_END{"GUIDE_END"};
inline constexpr Event<> RAISE_NATION_FLAG{"RAISE_NATION_FLAG"};
inline constexpr Event<> TUTORIAL_END{"TUTORIAL_END"};
inline constexpr Event<> TUTORIAL_BUTTON_SHOW{"TUTORIAL_BUTTON_SHOW"};
inline constexpr Event<> TUTORIAL_BUTTON_HIDE{"TUTORIAL_BUTTON_HIDE"};
inline constexpr Event<std::vector<Gain>> ADD_POWER_EXP{"ADD_POWER_EXP"};
inline constexpr Event<RewardFlight> ADD_TASK_REWARD{"ADD_TASK_REWARD"};
inline constexpr Event<> TASK_FLY_ITEM{"TASK_FLY_ITEM"};
inline constexpr Event<> GET_DETAIL{"GET_DETAIL"};      // of an alliance technology
inline constexpr Event<> GET_UNION_CD{"GET_UNION_CD"};  // all requests for help
inline constexpr Event<std::vector<int>> ADD_UNION_CD{"ADD_UNION_CD"};
inline constexpr Event<std::vector<int>> DEL_UNION_CD{"DEL_UNION_CD"};
inline constexpr Event<std::vector<int>> CHANGE_UNION_COUNT{"CHANGE_UNION_COUNT"};
// These share their names with types of change records.
inline constexpr Event<BundleGone> RMBSHOP_PKG_DEL_EVENT{"RMBSHOP_PKG_DEL"};
inline constexpr Event<> RMBSHOP_TUIJIANID_EVENT{"RMBSHOP_TUIJIANID"};
