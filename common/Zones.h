#pragma once

/// The other star zones are there to look at. Whoever lives there has the zone's number before his own: nobody reaches
/// him.
constexpr int zoneIds = 100'000'000;
constexpr bool isFar(int pid) { return pid >= zoneIds; }
