#pragma once
#include <optional>

#include "common/BaseView.h"

namespace quests {

/// A building where one goes on with a quest.
struct Place {
  int position = 0, type = 0;  // the type of quest that its buttons are for
  bool comesFirst = false;     // it holds up the building that the quest means
  int waitsFor = 0;            // the position of another one that holds up this one
  bool operator==(const Place&) const = default;
};

/// Where a quest is done, as far as one can be led there.
enum class Ground { none, base, starMap, campaign };
/// What its X names.
enum class About { nothing, building, ship, study, aliens, level };

/// What client and server have to know of a type of quest.
struct Kind {
  Ground ground = Ground::none;
  About about = About::nothing;
  std::optional<Place> (*place)(const BaseView&, int x) = nullptr;  // in the base
};
Kind kindOf(int type);

inline Ground groundOf(int type) { return kindOf(type).ground; }
/// Where a quest of that type, with its X, is done in the base. None: it is done elsewhere.
std::optional<Place> placeInBase(const BaseView&, int type, int x);

}  // namespace quests
