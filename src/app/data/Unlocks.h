#pragma once
#include "gen/tables/building_data_building_data.h"

struct BuildingSlot;

/// The nearest level above this one that opens something, as its row tells: a ship or trap (`building_para1`) at the
/// docks and the Defense Center, a function (`building_des1`) at the Radar Station. Null when nothing is left.
const tables::building_data_building_dataRow* nextUnlock(int buildingType, int level);
/// The building level that opens a ship or trap; null when none does.
const tables::building_data_building_dataRow* unlockOf(int ship);
/// What can be worked on now so that a building grows, or comes: it, or what it waits for.
const BuildingSlot& firstStep(const BuildingSlot&);
/// While no robot is free, the countdown of the upgrade that ends first; else 0.
int robotsBusyWith();
