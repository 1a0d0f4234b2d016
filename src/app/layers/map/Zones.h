#pragma once
#include "gen/protocol/session.h"
#include "gen/tables/nation_flags.h"
#include "gen/Texts.h"
#include "src/framework/Widgets.h"

/// What several screens tell of a star zone, which is a game server.
namespace zones {

inline std::string nameOf(const ServerItem& zone) { return texts::MiniMap2Tips() + std::to_string(zone.ID); }

/// The flag of its country, whose two letters are one number. Hidden when there is none.
inline void showFlag(Image& flag, const ServerItem& zone) {
  std::string letters{char(zone.nCountry >> 8), char(zone.nCountry & 255)};
  auto* nation = tables::nation_flags.find(letters);
  flag.visible = nation;
  if (nation) flag.setFrame(nation->res + ".png");
}

}  // namespace zones
