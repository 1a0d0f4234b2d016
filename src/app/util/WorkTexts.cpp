/*
 * Looks up the table rows behind a piece of work or an effect; the caller's WorkTexts supply the
 * wording. An unknown type or a missing row gives an empty optional from tellWork, and an unknown
 * kind an empty string from tellEffect.
 */
#include "src/app/util/WorkTexts.h"

#include "gen/ProtocolConst.h"
#include "gen/tables/building_data_building_data.h"
#include "gen/tables/building_data_building_index.h"
#include "gen/tables/Enhance_data.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/technology_data.h"
#include "gen/tables/technology_index.h"
#include "src/app/util/Format.h"

std::optional<std::string> utils::tellWork(int type, int about, const WorkTexts& texts) {
  // An empty std::function throws when called, so callers must fill the one for each type they
  // pass.
  if (type == CDFUN_TYPE_REPAIR) return texts.repair();
  if (type == CDFUN_TYPE_BLDLVUP)
    if (auto* level = tables::building_data_building_data.find(about))
      if (auto* building = tables::building_data_building_index.find(level->building_type))
        return texts.building(building->building_name, level->building_lv);
  // The last two digits of `about` are cut off to find the technology: 1203 leads to row 12 of
  // technology_index.
  if (type == CDFUN_TYPE_TECH)
    if (auto* level = tables::technology_data.find(about))
      if (auto* technology = tables::technology_index.find(about / 100))
        return texts.technology(technology->Name, level->Level);
  if (type == CDFUN_TYPE_TRAIN)
    if (auto* ship = tables::ship_ship.find(about)) return texts.ship(ship->ship_name);
  return {};
}

std::string utils::tellEffect(int kind, int value) {
  auto* row = tables::Enhance_data.find(kind);
  if (!row) return "";
  // Type 1 is a plain number, 0 and 2 are per mille, and other types give no text.
  if (row->Type == 1) return toDiamondChar(value);
  return row->Type == 0 || row->Type == 2 ? perMille(value) : "";
}
