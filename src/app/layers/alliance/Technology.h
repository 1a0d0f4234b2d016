#pragma once
#include "gen/tables/alliance_technology_data.h"
#include "src/app/data/UnionMgr.h"

class Widget;

/// How far the alliance is with what it researches.
namespace alliance {

using Technology = UnionMgr::Technology;

/// What the next level needs; null: there is none.
const tables::alliance_technology_dataRow* nextLevel(const Technology&);
bool isReady(const Technology&);    // it has its points and stars: it may be researched
bool isStudied(const Technology&);  // it is being researched
int allLevels();                    // of all technologies together. Groups open by it
bool isOpen(int group);
constexpr float starStep = 45;  // from one to the next
/// A star for each part of the way, as copies of the panel's first one. The one that is being filled blinks.
void showStars(Widget& panel, const Technology&);

}  // namespace alliance
