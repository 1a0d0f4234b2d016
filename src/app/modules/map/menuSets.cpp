/*
 * Chooses the names of the menu parts that belong to a tile or a march. Both functions ask first
 * whether the viewer is in his own zone and only then who owns the thing, since a mere onlooker
 * gets a short list whoever the owner is. They return views of the constant arrays below and copy
 * nothing.
 */
#include "src/app/modules/map/menuSets.h"

namespace menuSets {
namespace {
// The spans handed out point into these arrays, so they have to live as long as the program; a
// local array in their place would leave the caller with a dangling view.
constexpr const char* freePoint[] = {"Panel_pos_res", "Button_info", "Button_gather"};
constexpr const char* ownPoint[] = {"Panel_pos_res", "Panel_playerid", "Button_info", "Button_infofleet",
                                    "Button_back"};
constexpr const char* takenPoint[] = {"Panel_pos",    "Panel_playerid", "Button_info_br",
                                      "Button_scout", "Button_attack",  "Button_infouser"};
constexpr const char* alliedPoint[] = {"Panel_pos", "Panel_playerid", "Button_infouser", "Button_info_r"};
constexpr const char* newlyAlliedPoint[] = {"Panel_pos", "Button_infouser", "Button_info_r"};
constexpr const char* farPoint[] = {"Panel_pos_res", "Button_info"};
constexpr const char* wormhole[] = {"Panel_pos", "Button_info", "Button_aliensiege", "Button_explore"};
constexpr const char* farWormhole[] = {"Panel_pos", "Button_info"};
constexpr const char* ownBase[] = {"Panel_pos", "Button_infouser", "Button_citybuff_self", "Button_intocity_self"};
constexpr const char* alliedBase[] = {"Panel_pos", "Button_info", "Button_reinforce", "Button_reshelp"};
constexpr const char* otherBase[] = {"Panel_pos", "Button_info", "Button_scout", "Button_declarewar", "Button_attack"};
constexpr const char* otherBaseAlone[] = {"Panel_pos", "Button_info", "Button_scout_mid", "Button_attack"};
constexpr const char* farBase[] = {"Panel_pos", "Button_info"};
constexpr const char* emptyTile[] = {"Panel_pos", "Button_movecity", "Button_occupy", "Button_invitetele",
                                     "Button_place"};
constexpr const char* farTile[] = {"Panel_pos"};

constexpr const char* fleetOut[] = {"Panel_pos", "Button_infofleet", "Button_fleetreturn", "Button_fleetspeedup"};
constexpr const char* scoutOut[] = {"Panel_pos", "Button_fleetreturn_l", "Button_fleetspeedup"};
constexpr const char* fleetBack[] = {"Panel_pos", "Button_infofleet", "Button_fleetspeedup"};
constexpr const char* scoutBack[] = {"Panel_pos", "Button_fleetspeedup"};
constexpr const char* otherFleet[] = {"Panel_pos", "Panel_playerid"};
constexpr const char* otherScout[] = {"Panel_pos"};
constexpr const char* farFleet[] = {"Panel_pos", "Panel_playerid", "Button_infofleet"};
}  // namespace

Names ofTile(const MapTile& tile, Whose base, Viewer viewer) {
  using Kind = MapTile::Kind;
  switch (tile.resType) {
    case Kind::resource:
      // Asked before the occupant: from another zone a free point and a taken one show the same
      // two parts.
      if (!viewer.ownZone) return farPoint;
      switch (tile.tileType) {
        case MapTile::Occupant::none: return freePoint;
        case MapTile::Occupant::self: return ownPoint;
        case MapTile::Occupant::ally: return alliedPoint;
        case MapTile::Occupant::newAlly: return newlyAlliedPoint;
        case MapTile::Occupant::other: return takenPoint;
      }
      return freePoint;
    // One side has to be made a Names by hand. Two bare arrays of different length would both
    // decay to pointers, and a span cannot be built from a pointer without its length.
    case Kind::wormhole: return viewer.ownZone ? Names(wormhole) : farWormhole;
    case Kind::base:
      if (!viewer.ownZone) return farBase;
      if (base == Whose::own) return ownBase;
      if (base == Whose::ally) return alliedBase;
      // What is neither own nor allied ends here. Without an alliance Button_declarewar is
      // missing, and Button_scout_mid replaces Button_scout.
      return viewer.inAlliance ? Names(otherBase) : otherBaseAlone;
    case Kind::monster: return {};  // has a dialog of its own
    case Kind::empty: break;
  }
  return viewer.ownZone ? Names(emptyTile) : farTile;
}

Names ofMarch(Fleet fleet, bool scouts, Viewer viewer) {
  // An onlooker gets the same list for scouts and fleets, so `scouts` and `fleet` matter only
  // below.
  if (!viewer.ownZone) return farFleet;
  switch (fleet) {
    case Fleet::out: return scouts ? Names(scoutOut) : fleetOut;
    case Fleet::back: return scouts ? Names(scoutBack) : fleetBack;
    case Fleet::others: break;
  }
  return scouts ? Names(otherScout) : otherFleet;
}

}  // namespace menuSets
