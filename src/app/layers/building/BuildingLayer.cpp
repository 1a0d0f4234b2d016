/*
 * Helpers shared by the building screens: finding a slot, fading in, and reading or classifying
 * the values of a level. valueOf builds on para and replaces what has to be computed for mines.
 * isShare and isUnknown take the same value numbers, counted from 1, and tell the screens how to
 * print a value and whether to show it.
 */
#include "src/app/layers/building/BuildingLayer.h"

#include "gen/tables/resData_res.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Labels.h"

using Level = BuildingSlot::Level;

const BuildingSlot& BuildingLayer::slotAt(int position) {
  // Static, so the reference stays valid for as long as a screen keeps it.
  static const BuildingSlot nowhere;
  auto* slot = buildMgr().slot(position);
  return slot ? *slot : nowhere;
}

void BuildingLayer::fadeMask() {
  auto& backdrop = ui("Panel_mask");
  // A fade still running would go on changing the opacity that is set to 0 next.
  backdrop.stopActions();
  backdrop.opacity = 0;
  backdrop.run(ease(Ease::circOut, fadeIn(uiConfig::buildScaleTime)));
  widget().opacity = 0;
  widget().run(fadeIn(.15f));
}

void BuildingLayer::showBuilding(Widget& dialog, const BuildingSlot& slot, int level) {
  ui<Text>(dialog, "Panel_title/Text_name").setText(slot.typeData ? utils::capitals(slot.typeData->building_name) : "");
  // A slot without a building has type 0 and gets an empty frame name.
  ui<Image>(dialog, "Panel_building/Image_building").setFrame(slot.bType ? picture(slot.bType, level) : "");
}

std::string BuildingLayer::picture(int buildingType, int level) {
  return "building_" + std::to_string(buildingType) + "_" + std::to_string(buildings::look(level)) + ".png";
}

// The type is first translated into the key of the resource table, so it must be a valid index of
// ResMapExcel.
std::string BuildingLayer::resourceName(int type) { return tables::resData_res[uiConfig::ResMapExcel[type]].Res; }

int BuildingLayer::para(const Level& level, int number) {
  // number must lie between 1 and 6, as it indexes this array without a check.
  constexpr int Level::*paras[] = {&Level::building_para1, &Level::building_para2, &Level::building_para3,
                                   &Level::building_para4, &Level::building_para5, &Level::building_para6};
  return level.*paras[number - 1];
}

int BuildingLayer::valueOf(const Level& level, int number) {
  // A mine's first two values are computed from the level; its others fall through to the plain
  // parameter.
  if (buildings::isMine(level.building_type)) {
    if (number == 1) return int(buildings::madeAnHour(level));
    if (number == 2) return int(buildings::storeOf(level));
  }
  return para(level, number);
}

bool BuildingLayer::isShare(int buildingType, int number) {
  using namespace buildings;
  constexpr int armory = 24;
  // A value of 125 in one of these places means 12.5 percent.
  return number == 1
             ? buildingType == armory
             : number == 2 && (buildingType == DefenseTurret || buildingType == Market || buildingType == DockAddOn);
}

bool BuildingLayer::isUnknown(int buildingType, int number) {
  if (buildingType != buildings::Depot) return false;
  // Values 3 and 4 depend on what the player can see; the Depot's others count as known.
  return number == 3 ? !utils::canSeeGas() : number == 4 && !utils::canSeeAni();
}
