#pragma once
#include <string>

#include "gen/protocol/allianceWork.h"

/// What the screens of timed events share.
namespace siege {
/// When a running event ends, or a waiting one begins, after the words for it; empty in any other state.
std::string timeLeft(const GActivtyItem&, const std::string& begins);
}  // namespace siege
