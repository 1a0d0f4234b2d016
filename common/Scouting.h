#pragma once

/// The numbers that figures and forces have in a scout's report.
namespace scouting {

enum Section { Resources = 3, Wall, FullWall, Fleets, Reinforcements, Facilities, Turrets };

/// With this added a figure says what could not be seen, and is the level from which a Radar Station sees it.
constexpr int unseen = 100;

}  // namespace scouting
