#pragma once
#include "engine/core/Core.h"
#include "gen/tables/items_Item.h"

struct Countdown;

namespace utils {

/// What ends a buff of the base; null when it does not run.
const Countdown* runningBuff(int buff);
/// Before an item is used. The buff that it gives would replace one that runs: that is asked first.
void beforeBuff(const tables::items_ItemRow& item, const Callback<>& use);

}  // namespace utils
