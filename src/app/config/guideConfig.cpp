/*
 * Holds the script of the tutorial and the lists that tie its steps to screens and events.
 * guideArray is the script, and stepOf fetches one step of it by guide and step number, both
 * counted from 1. The lists further down name steps by the same two numbers: some by the screen
 * they belong to, others by the event that goes with their end. Nothing but these numbers links
 * them, so a step that is added, moved or taken out shifts those behind it, and every list that
 * names them must follow.
 */
#include "src/app/config/guideConfig.h"

#include "common/Buildings.h"

using namespace uiConfig::mapCityMenuButtonTemplate;

namespace guideConfig {

static constexpr auto girl = Step::girl;
// The stargate has no place among the buildings' constants, so -1 stands for it wherever a place
// is asked for: in pos and scalePos, and as a key of clickBuildingEnd.
static constexpr int stargate = -1, oldShip = 300001;  // this one flies over the base
// Places of the base
static constexpr int mine = buildings::FirstMinePlace, plant = buildings::FirstPlantPlace,
                     secondPlant = buildings::SecondPlantPlace, centre = buildings::CentrePlace,
                     dock = buildings::InterceptorDockPlace, frigateDock = buildings::FrigateDockPlace,
                     depot = buildings::SupplyDepotPlace, radar = buildings::RadarPlace;

// Any number out of range gives the same empty step, so callers get a valid reference and need no
// test for null. Guide 2, step 4 is guideArray[1][3].
const Step& stepOf(int guide, int step) {
  // Static because a reference to it is returned and must outlive the call.
  static const Step none;
  // The size is made an int so that a negative guide compares as a number; this test must come
  // before the indexing below.
  if (guide < 1 || guide > int(guideArray.size())) return none;
  auto& steps = guideArray[size_t(guide - 1)];
  return step < 1 || step > int(steps.size()) ? none : steps[size_t(step - 1)];
}

// A guide's number is its position here, and a step's number its position in the guide; the
// comments only repeat them. The fields of a step must be named in the order in which Step
// declares them, or it doesn't compile. Steps of the girl with notClosed run on into the next one,
// and only the last of such a run stands in clickDialogEnd.
std::vector<std::vector<Step>> guideArray{
    // 1: the base is shown
    {{.wait = 4.3f, .scaleSize = .8f, .animWait = .3f, .MCAnimName = "tutorial_enter1"},
     {.wait = .4f, .MCAnimName = "tutorial_enter2"},
     {.wait = 2.8f, .scaleSize = 1.1f, .scaleTime = 1.2f, .cameraBindByTag = oldShip},
     {.guideType = girl, .strArray = {"t1", "t1_1", "t1_2"}, .notClosed = true, .scalePos = centre, .scaleTime = 1},
     {.guideType = girl, .strArray = {"t1_3"}, .talkMan = true, .notClosed = true},
     {.guideType = girl, .strArray = {"t1_4"}}},
    // 2: a mine
    {{.strArray = {"h2_1"}, .guideViewRes = "guide_place", .nodeName = "Node_hint", .pos = mine},
     {.strArray = {"h2_2"}, .guideViewRes = "guide_build"},
     {.wait = 8},
     {.strArray = {"h2_4"}, .guideViewRes = "guide_claim"}},
    // 3: a dock
    {{.strArray = {"h3_1"}, .guideViewRes = "guide_place", .nodeName = "Node_hint", .pos = dock},
     {.guideViewRes = "guide_build"},
     {.wait = 8},
     {.guideViewRes = "guide_claim"}},
    // 4: and ships for it
    {{.guideType = girl, .strArray = {"t4"}, .scalePos = dock, .scaleTime = 1.5f},
     {.strArray = {"h4_2"}, .guideViewRes = "guide_ring_train", .pos = dock, .openMenu = {&TRAINING}},
     {.strArray = {"h4_3"}, .guideViewRes = "guide_train", .endflag = true},
     {.wait = 8},
     {.strArray = {"h4_5"}, .guideViewRes = "guide_fetch", .pos = dock},
     {.wait = 2.5f, .scaleSize = 1.2f, .scaleTime = .8f, .cameraBindByTag = newShip},
     {.strArray = {"h4_7"}, .guideViewRes = "guide_claim", .scalePos = dock, .scaleTime = .6f}},
    // 5, 6: electricity
    {{.strArray = {"h5_1"}, .guideViewRes = "guide_place", .nodeName = "Node_hint", .pos = plant},
     {.guideViewRes = "guide_build"},
     {.wait = 8}},
    {{.strArray = {"h6_1"}, .guideViewRes = "guide_claim"}},
    // 7: a depot
    {{.strArray = {"h7_1"}, .guideViewRes = "guide_place", .nodeName = "Node_hint", .pos = depot},
     {.guideViewRes = "guide_build"},
     {.wait = 8},
     {.guideViewRes = "guide_claim"}},
    // 8, 9: the first battle
    {{.guideType = girl, .strArray = {"t8", "t8_1"}, .notClosed = true, .scalePos = stargate, .scaleTime = 1.5f},
     {.guideType = girl, .strArray = {"t8_2"}, .talkMan = true},
     {.strArray = {"h8_3"}, .guideViewRes = "guide_gate", .pos = stargate},
     {.strArray = {"h8_4"}, .guideViewRes = "guide_chapter"},
     {.strArray = {"h8_5"}, .guideViewRes = "guide_level"},
     {.strArray = {"h8_6"}, .guideViewRes = "guide_attack"},
     {.strArray = {"h8_7"}, .guideViewRes = "guide_march"},
     {.guideType = girl, .strArray = {"t8_3", "t8_4"}}},
    {{.strArray = {"h9_1"}, .guideViewRes = "guide_claim"}},
    // 10: more electricity
    {{.strArray = {"h10_1"}, .guideViewRes = "guide_place", .nodeName = "Node_hint", .pos = secondPlant},
     {.guideViewRes = "guide_build"},
     {.wait = 8}},
    // 11: the command centre grows until 21
    {{.guideType = girl, .strArray = {"t11"}, .scalePos = centre, .scaleTime = 1},
     {.strArray = {"h11_2"}, .guideViewRes = "guide_ring_upgrade", .pos = centre, .openMenu = {&UPGRADE}},
     {.strArray = {"h11_3"}, .guideViewRes = "guide_build"}},
    // 12, 13: a fleet gathers
    {{.strArray = {"h12_1"}, .guideViewRes = "guide_home"},
     {.guideType = girl, .strArray = {"t12"}},
     {.targetType = "resMap", .scrollImmediately = true},
     {.strArray = {"h12_4"}, .guideViewRes = "guide_tile", .targetType = "resMap"},
     {.strArray = {"h12_5"}, .guideViewRes = "guide_gather"},
     {.strArray = {"h12_6"}, .guideViewRes = "guide_march"},
     {.strArray = {"h12_7"}, .wait = 3, .targetType = "mc"},
     {.strArray = {"h12_8"}, .guideViewRes = "guide_back"}},
    {{.strArray = {"h13_1"}, .guideViewRes = "guide_ring_collect", .pos = mine, .openMenu = {&COLLECT_CRYSTAL}}},
    // 14, 15: somebody comes
    {{.guideType = girl, .strArray = {"t14"}, .scalePos = radar, .scaleTime = 2},
     {.strArray = {"h14_2"}, .guideViewRes = "guide_place", .nodeName = "Node_hint", .pos = radar},
     {.guideViewRes = "guide_build"},
     {.waitBuiled = "Radar"},
     {.guideType = girl, .strArray = {"t14_1"}, .scalePos = centre, .scaleTime = 2}},
    {{.strArray = {"h15_1"}, .guideViewRes = "guide_home"},
     {.strArray = {"h15_2"}, .wait = 4, .jumpTo = "mosterMoveLineMap"},
     {.guideType = girl, .strArray = {"t15", "t15_1"}},
     {.strArray = {"h15_4"}, .guideViewRes = "guide_back"}},
    // 16, 17: ships against them
    {{.strArray = {"h16_1"}, .guideViewRes = "guide_place", .nodeName = "Node_hint", .pos = frigateDock},
     {.guideViewRes = "guide_build"},
     {.wait = 8}},
    {{.strArray = {"h17_1"}, .guideViewRes = "guide_ring_train", .pos = frigateDock, .openMenu = {&TRAINING}},
     {.strArray = {"h17_2"}, .guideViewRes = "guide_train", .endflag = true},
     {.wait = 8},
     {.strArray = {"h17_4"}, .guideViewRes = "guide_fetch", .pos = frigateDock}},
    // 18, 19: the fight, and the flag
    {{.strArray = {"h18_1"}, .guideViewRes = "guide_home"},
     {.strArray = {"h18_2"}, .wait = 7, .jumpTo = "attackMonster"},
     {.wait = 9},
     {.strArray = {"h18_4"}, .guideViewRes = "guide_back", .waitBuiled = "Radar_END"}},
    {{.guideType = girl, .strArray = {"t19", "t19_1"}, .waitBuiled = "Radar_END", .scalePos = centre, .scaleTime = 1},
     {.guideViewRes = "guide_flag", .pos = centre},
     {.wait = 2.5f}},
    // 20: a message
    {{.guideType = girl, .strArray = {"t20", "t20_1"}, .notClosed = true},
     {.guideType = girl, .strArray = {"t20_2"}, .talkMan = true, .notClosed = true},
     {.guideType = girl, .strArray = {"t20_3"}}},
    // 21, 22: the command centre is done
    {{.strArray = {"h21_1"}, .guideViewRes = "guide_fetch", .pos = centre}, {.wait = 3}},
    {{.strArray = {"h22_1"}, .guideViewRes = "guide_claim"},
     {.guideType = girl, .strArray = {"t22"}, .notClosed = true, .scalePos = centre, .scaleTime = 1.5f},
     {.guideType = girl, .strArray = {"t22_1"}, .talkMan = true, .notClosed = true},
     {.guideType = girl, .strArray = {"t22_2"}}},
};

// Tells for a guide which place its work is at and, where given, in what state; an entry with a
// place alone takes the default of Work. The place doesn't identify an entry: dock, frigateDock
// and centre each occur twice, with different states.
const std::map<int, Work> works{
    {mainCityStartArray2, {mine}},
    {mainCityStartArray3, {dock}},
    {mainCityStartArray4, {dock, Work::busy}},
    {mainCityStartArray5, {plant}},
    {mainCityStartArray9, {depot}},
    {mainCityStartArray9_2, {secondPlant}},
    {mainCityStartArray10, {centre, Work::upgraded}},
    {MapGuide, {stargate, Work::fleetOut}},
    {back2CityGuide0, {radar}},
    {back2CityGuide01, {frigateDock}},
    {back2CityGuide02, {frigateDock, Work::busy}},
    {back2CityGuide3, {centre, Work::finished}},
};

// Each entry is a guide, its step, and how long a camera or a small celebration may take before that step ends.

namespace {
// A run of steps within one guide, with first and last both included.
struct Steps {
  int guide, first, last;
};
// Writes runs out as single triggers, in the order given: {2, 1, 4} becomes {2, 1}, {2, 2}, {2, 3}
// and {2, 4}. Their other fields keep the defaults, so a step that needs a time is written out by
// hand instead. A run whose last lies before its first adds nothing.
GuideTriggers all(std::initializer_list<Steps> parts) {
  GuideTriggers triggers;
  for (auto& part : parts)
    for (int step = part.first; step <= part.last; step++) triggers.push_back({part.guide, step});
  return triggers;
}
}  // namespace

// Guides 8, 12, 15 and 18 leave the base, so only their first steps stand here and the rest in the
// lists for the map, the chapters and the battle below. Together these lists name each step of the
// 22 guides once. A step added to a guide needs its run made longer here or an entry there.
const GuideTriggers mainCityLayerArray =
    all({{1, 1, 6},  {2, 1, 4},  {3, 1, 4},  {4, 1, 7},  {5, 1, 3},  {6, 1, 1},  {7, 1, 4},  {8, 1, 3},
         {9, 1, 1},  {10, 1, 3}, {11, 1, 3}, {12, 1, 1}, {13, 1, 1}, {14, 1, 5}, {15, 1, 1}, {16, 1, 3},
         {17, 1, 4}, {18, 1, 1}, {19, 1, 3}, {20, 1, 3}, {21, 1, 2}, {22, 1, 4}});
// A copy made at start-up, so it must stay below the list it copies; within one file such objects
// are set up from top to bottom.
const GuideTriggers LevelUpLayerArray = mainCityLayerArray;
// Step 6 of guide 12 is left out because it belongs to Map_march_prepare.
const GuideTriggers MapTipsArray = all({{12, 2, 5}, {12, 7, 8}, {15, 2, 4}, {18, 2, 4}});
// Guide 8 walks through these screens and comes back: its step 8, the closing talk, belongs to the
// level selection again, after the preparation of step 7.
const GuideTriggers cheapterSelectArray{{8, 4}}, levelSelectTriggerArray{{8, 5}, {8, 8}}, levelInfoArray{{8, 6}},
    battlePrepareArray{{8, 7}}, Map_march_prepare{{12, 6}};

// By the place that is clicked. Every step listed has that same place as its pos in guideArray, so
// the two must be changed together. The steps that choose a place to build on, those with
// "guide_place", carry the extra .6 seconds.
const std::map<int, GuideTriggers> clickBuildingEnd{
    {stargate, {{8, 3}}},
    {mine, {{2, 1, .6f}}},
    {plant, {{5, 1, .6f}}},
    {secondPlant, {{10, 1, .6f}}},
    {centre, {{21, 1}}},
    {dock, {{3, 1, .6f}, {4, 5}}},
    {frigateDock, {{16, 1, .6f}, {17, 4}}},
    {depot, {{7, 1, .6f}}},
    {radar, {{14, 2, .6f}}},
};
// By the place whose building is done. Apart from the centre's, these are the steps that just wait
// 8 seconds, the third of their guides. The radar has no entry, since guide 14 waits for it with
// waitBuiled, so a lookup must allow for a missing key.
const std::map<int, GuideTriggers> BuildBuildingEnd{
    {mine, {{2, 3, 2.5f}}}, {plant, {{5, 3, 2.5f}}},        {secondPlant, {{10, 3, 2.5f}}}, {centre, {{21, 1}}},
    {dock, {{3, 3, 2.5f}}}, {frigateDock, {{16, 3, 2.5f}}}, {depot, {{7, 3, 2.5f}}},
};
// Holds the "guide_build" steps and those that open a building's ring menu for training or
// upgrading. Only the ring steps, {4, 2}, {11, 2} and {17, 1}, carry a time.
const GuideTriggers clickBuildMenuEnd{{2, 2},       {3, 2},  {4, 2, .4f}, {5, 2},  {7, 2},      {10, 2},
                                      {11, 2, .6f}, {11, 3}, {14, 3},     {16, 2}, {17, 1, .4f}};
// A step may stand in several lists: {4, 5} and {17, 4} are also in clickBuildingEnd, and {21, 1}
// is there, in BuildBuildingEnd and in clickFree. ClickGotoBigMapEnd holds every "guide_home" step
// and ClickTaskEnd every "guide_claim" step, so a new step with one of these belongs in its list.
const GuideTriggers clickGetShipEnd{{4, 5}, {17, 4, 1.5f}}, CloseTrainingViewEnd{{4, 3}, {17, 2}},
    WaitTrainingEnd{{4, 4}, {17, 3}}, greedItemEnd{{13, 1}}, clickFree{{21, 1}},
    ClickGotoBigMapEnd{{12, 1}, {15, 1}, {18, 1}},
    ClickTaskEnd{{2, 4}, {3, 4}, {4, 7}, {6, 1}, {7, 4}, {9, 1}, {22, 1}};
// The same pairing holds here: clickChuZhengEnd has the "guide_march" steps and clickBackCityEnd
// the "guide_back" steps, one for each trip to the map in guides 12, 15 and 18.
const GuideTriggers cheapterSelectEnd{{8, 4}}, levelSelectEnd{{8, 5}}, levelInfoEnd{{8, 6}},
    clickChuZhengEnd{{8, 7}, {12, 6}}, clickMapMenuEnd{{12, 5}}, clickMapObjectEnd{{12, 4, .4f}},
    clickBackCityEnd{{12, 8}, {15, 4}, {18, 4}};
// Every step of the girl without notClosed, and no other. Step 8 of guide 8 names its fields
// because it sets returnFlag and leaves the time between at its default.
const GuideTriggers clickDialogEnd{{1, 6},  {4, 1},  {8, 2},  {.id = 8, .seq = 8, .returnFlag = true},
                                   {11, 1}, {12, 2}, {14, 1}, {14, 5},
                                   {15, 3}, {19, 1}, {20, 3}, {22, 4}};
// These are numbers of guides, not steps: the ones with a "guide_build" step. A guide that gains
// or loses such a step changes this list too.
const std::vector<int> buildEndArray{2, 3, 5, 7, 10, 11, 14, 16};

}  // namespace guideConfig
