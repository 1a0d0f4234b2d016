#pragma once
#include "gen/protocol/player.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Player.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Rows.h"

/// What the screens of the buildings show alike.
class BuildingLayer : public BasicLayer {
protected:
  static const Countdown* countdown(int id) { return cdMgr().getCDByID(id); }
  static const BuildingSlot& slotAt(int position);  // an empty one where the map has none

  /// The screen and its own backdrop appear: the base zooms in on the building meanwhile.
  void fadeMask();
  /// Name and picture on top of a dialog.
  void showBuilding(Widget& dialog, const BuildingSlot&, int level);
  /// The building as it will look at that level.
  static std::string picture(int buildingType, int level);
  static std::string resourceName(int type);
  /// A value of a building's level: `building_para1` is the first.
  static int para(const BuildingSlot::Level&, int number);
  /// The same, but what a mine makes in an hour.
  static int valueOf(const BuildingSlot::Level&, int number);
  static bool isShare(int buildingType, int number);  // in tenths of a percent
  /// A Depot's values are those of the resources, of which the player may not know all yet.
  static bool isUnknown(int buildingType, int number);
};
