#pragma once
#include <array>

#include "common/Effects.h"
#include "common/Sums.h"
#include "gen/protocol/alliance.h"
#include "gen/tables/alliance_technology_data.h"

namespace alliances {

/// What everybody may know of an alliance.
inline GangSearchItem about(const AlianceMainInfo& a) {
  return {._id = a._id,
          .strName = a.strName,
          .strDeclare = a.strDeclare,
          .strLeader = a.strLeader,
          .nMemNum = a.nMemNum,
          .nMemMax = a.nMemMax,
          .nFP = a.nFP,
          .nIcon = a.nIcon,
          .stGangName = a.stGangName};
}

/// What an alliance technology gives at that level. For some effects the table tells what each level adds, for the
/// others what all levels up to this one give together.
inline int effect(int technology, int level) {
  constexpr std::array addedUp{enhance::BuildingSpeed, enhance::AllianceMembership, enhance::RalliedNumber};
  auto* row = tables::alliance_technology_data.find(technology * 100 + level);
  if (!row) return 0;
  if (!std::ranges::count(addedUp, row->BffType)) return row->BuffValue;
  int all = 0;
  for (; row; row = tables::alliance_technology_data.find(technology * 100 + --level)) addTo(all, row->BuffValue);
  return all;
}

/// Credits to donate again at once: 125 for each four hours of the pause.
constexpr int64_t priceOfPause(int64_t seconds) { return (seconds * 125 + 14399) / 14400; }

}  // namespace alliances
