#pragma once
#include <vector>

#include "common/BaseView.h"
#include "gen/tables/technology_data.h"
#include "gen/tables/technology_index.h"

/// A technology's next level; null for one that is known to its end.
const tables::technology_dataRow* nextLevelOf(const BaseView&, int technology);
/// What has to be known before the Academy teaches a technology.
std::vector<int> formersOf(const tables::technology_indexRow&);
/// Whether what a level asks for is known, and the Academy high enough.
bool isTaught(const BaseView&, const tables::technology_dataRow& level);
/// What leads to a technology: itself, or one that has to be known before. 0: nothing does.
int nextStudy(const BaseView&, int technology);
