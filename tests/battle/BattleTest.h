/*
 * Gives battle tests short names for ships, file access from the working directory and lineups
 * built from slot numbers.
 */
#pragma once
#include <gtest/gtest.h>

#include "common/battle/Battle.h"
#include "engine/core/Files.h"

using battle::Battle, battle::Dice, battle::Lineup, battle::Side, battle::Stack;

constexpr int Sparrowhawk = 90000001, Pike = 90000002, Slinger = 90000003, Ember = 90000004;
constexpr int Interceptor = 1001, Strong = 1012, Destroyer = 4001;

class BattleTest : public testing::Test {
protected:
  BattleTest() { files().setRoots({}, "."); }

  /// Stacks in these slots that last for a while.
  static Lineup lineup(const std::vector<int>& own, const std::vector<int>& enemy, int ship = Sparrowhawk) {
    Lineup all;
    // Slots count from 1: own ones fill places 0 to 5, enemy ones 6 to 11.
    for (int slot : own) all[size_t(slot - 1)] = {ship, 1'000'000};
    for (int slot : enemy) all[size_t(slot + 5)] = {Strong, 100'000};
    return all;
  }
};
