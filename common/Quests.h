#pragma once
// What quests ask for.

namespace quests {

/// `Type` of task_task, with its X and Y. The compiler finds each `switch` that has to know of a new one.
enum Type : int {
  Upgrade = 1,  // the best building of type X to level Y
  Build,        // Y buildings of type X
  Produce,      // Y ships or traps of kind X, or better ones from the same building
  WinAttacks,   // Y, on bases
  Collect,      // Y from the base's own buildings of type X
  GrowBase,     // to level Y
  HoldBase,     // against Y attacks
  HuntAny,      // Y aliens
  Hunt,         // Y aliens of level X or above
  JoinAlliance,
  HelpAllies,     // Y times
  Donate,         // Y times
  Gather = 14,    // Y on the star map, of what buildings of type X yield
  UpgradeSecond,  // the second best building of type X to level Y
  Research,       // unit X to level Y
  WinLevel = 20,  // X of the campaign
  Repair,         // most of the damaged ships; it is asked for again and again
};

/// It is of the line that players see one at a time: those ids begin with 1.
constexpr bool isRecommended(int quest) {
  while (quest >= 10) quest /= 10;
  return quest == 1;
}

/// It closes the table, and nobody reaches it: what comes after it opens to nobody.
constexpr int endOfList = 99999;

/// A recommended one that the line leads to. Repairs stand beside it, and those that it does without now stay for who
/// is done with one and has not claimed it.
constexpr bool isInLine(const auto& quest) {
  return isRecommended(quest.id) && quest.UnlockTask1 != endOfList && quest.Type != Repair;
}

}  // namespace quests
