/*
 * Turns the server's records of bases, resource points, wormholes and monsters into one
 * description for the star map: stacked pictures, light, name, level and marks. Each constructor
 * looks its record up in the tables and sets what differs from the defaults. A resource or monster
 * without its rows there is left with no parts. flyAt comes after construction, since it needs the
 * finished place, and it replaces the parts.
 */
#include "src/app/layers/map/MapThing.h"

#include "gen/tables/alliance_badges_badges.h"
#include "gen/tables/base_appearance_base_appearance.h"
#include "gen/tables/map_monster_map_monster.h"
#include "gen/tables/map_monster_map_monster_appearence.h"
#include "gen/tables/map_resource_data.h"
#include "gen/tables/nation_flags.h"
#include "gen/Texts.h"
#include "src/app/config/mapConfig.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/modules/map/MarchWay.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Names.h"

// The array follows the order of Whose, so a new value there needs a colour here.
Color lightOf(Whose whose) {
  constexpr Color lights[] = {{0x6C, 0xF5, 0x9A}, {0x5C, 0xC8, 0xFF}, {0xFF, 0x5A, 0x68}, {0xA8, 0xB8, 0xD8}};
  return lights[int(whose)];
}

std::string planet(unsigned number) {
  constexpr const char* worlds[] = {"terra", "desert", "ice", "violet", "ocean", "lava", "jungle", "giant"};
  return "world_" + std::string(worlds[number % std::size(worlds)]);
}

namespace {

MapThing::Picture picture(std::string frame) {
  if (frame.starts_with('#')) frame.erase(0, 1);
  return pictures::find(frame);
}

/// A planet is its owner's for ever; with the base's level it grows, and is girded with more.
void dressBase(MapThing& thing, int owner, int level) {
  constexpr int grown = 9;  // ranks of three levels each
  // Levels 1 to 3 give rank 0, 4 to 6 give 1, and from 28 on it stays 9. A level below 1 counts as
  // 1.
  int rank = std::min(grown, (std::max(level, 1) - 1) / 3);
  float scale = .68f + .32f * float(rank) / float(grown);
  auto add = [&](const std::string& frame) { thing.parts.push_back({picture(frame + ".png"), scale}); };
  std::vector<std::string> belts;
  // Rank 2, from level 7, brings the first belt, and rank 8, from level 25, the fourth.
  for (int belt = 1; belt <= 4; belt++)
    if (rank >= 2 * belt) belts.push_back("belt_" + std::to_string(belt));
  // Parts are drawn from below, so the far halves go in before the planet and the near ones after
  // it.
  for (auto& belt : belts) add(belt + "_far");
  // The product wraps at 32 bits and the shift leaves its top three, so the number is 0 to 7.
  // Owner 1 gets 4, the ocean.
  add(planet(unsigned(owner) * 2654435761u >> 29));
  for (auto& belt : belts) add(belt + "_near");
  thing.lamps = 1 + rank / 2;
}

// Too short a list gives half a tile, which both callers subtract again, so the thing then sits
// right at its middle.
Vec2 pair(const std::vector<int>& numbers) {
  return numbers.size() < 2 ? mapMath::tile * .5f : Vec2{float(numbers[0]), float(numbers[1])};
}

}  // namespace

// The status holds two digits, the units for burning and the tens for the shield: 10 is shielded
// only, 11 is both.
MapThing::MapThing(const RMap_Ship& base, Whose whose)
    : tile(TilePos(base.nPos)),
      middle(mapMath::middleOfFour(TilePos(base.nPos))),
      at{0, 14},
      glow{380, 190},
      light(lightOf(whose)),
      ring{316, 146},
      ringOpacity(whose == Whose::nobody ? 120 : 235),
      burns(base.nStatus % 10 >= 1),
      shielded(base.nStatus / 10 >= 1),
      level(base.nLevel),
      nameHeight(-88),
      namedFromAfar(true) {
  auto* look = tables::base_appearance_base_appearance.find(base.nWaiguan);
  dressBase(*this, base.nID, look ? look->level : base.nLevel);
  // dressBase always adds the planet, so there is a first part, and all of them share one scale.
  // The radius runs from about 57 to 84.
  radius = 84 * parts[0].scale;
  name = whose == Whose::own ? texts::MyName() : base.sName;
  if (base.nGangID) name = utils::withTag(base.sGangName, name);
  nameColor = whose == Whose::own    ? mapConfig::myMainCityColor
              : whose == Whose::ally ? mapConfig::myUnionColor
                                     : mapConfig::mainCityColor;
  if (!base.country.empty()) {
    auto* nation = tables::nation_flags.find(base.country);
    if (!nation) nation = tables::nation_flags.find("US");
    if (nation) flag = picture(nation->res + ".png");
  }
  if (auto* row = tables::alliance_badges_badges.find(base.nIcon)) badge = picture(row->icon_name + ".png");
}

MapThing::MapThing(const RMap_Res& point, Whose whose, bool changed) : tile(TilePos(point.nPos)) {
  constexpr Color kinds[] = {{0xFF, 0x5C, 0xC8}, {0xA4, 0x5C, 0xFF}, {0xFF, 0xC6, 0x40},
                             {0x3C, 0xFF, 0x8A}, {0x5C, 0xE8, 0xFF}, {0x9A, 0x5C, 0xFF}};  // by what lies there
  auto* row = tables::map_resource_data.find(point.nID);
  middle = mapMath::centreOf(tile);
  if (!row) return;
  parts.push_back({picture(row->mapres_appearance)});
  at = pair(row->mapres_offset) - mapMath::tile * .5f;
  glow = {240, 150};
  // A type outside the range takes the colour at the nearer end instead of reading past the array.
  light = kinds[std::clamp(row->mapres_type, 0, wormholeType)];
  name = row->res_name;
  nameColor = mapConfig::resColor;
  if (row->mapres_type == wormholeType) {
    middle = mapMath::middleOfFour(tile);
    at = {};
    glow = {420, 260};
    nameColor = mapConfig::warmHoleColor;
    nameOutline = mapConfig::warmHoleOutline;
    nameHeight = -84;
    namedFromAfar = true;
    sway = 0;
    // A wormhole that is not the player's own ends here, without an occupant and with the light of
    // its kind.
    if (whose != Whose::own) return;
  } else {
    level = row->mapres_lv;
    if (changed) name = texts::WorldMapResLvTips(level, row->res_name, point.sName);
    else if (!point.sName.empty()) name = row->res_name + "\n " + point.sName;
  }
  locked = (row->mapres_type == GAME_RESOURCE_TYPE_GAS && !utils::canSeeGas()) ||
           (row->mapres_type == GAME_RESOURCE_TYPE_ANTIMASTER && !utils::canSeeAni());
  // A place that is nobody's keeps the light of its kind; otherwise the owner's replaces it below.
  if (whose == Whose::nobody) return;
  constexpr int icons[] = {3, 2, 1, 1};  // by Whose
  occupant = picture(mapConfig::resGetIcon[icons[int(whose)]]);
  light = lightOf(whose);
}

MapThing::MapThing(const RMap_Monster& monster) : tile(TilePos(monster.nPos)), middle(mapMath::centreOf(tile)) {
  auto* look = tables::map_monster_map_monster_appearence.find(monster.nID);
  auto* row = tables::map_monster_map_monster.find(monster.nID);
  if (!look || !row) return;
  parts.push_back({picture(look->map_monsterappearance)});
  at = pair(look->map_monsteroffset) - mapMath::tile * .5f;
  mirrored = monster.nPos % 2;  // not all of them the same way
  sway = 2.5f;
  swayTime = 2;
  glow = {240, 150};
  light = {0xFF, 0x40, 0x30};
  name = texts::WorldMapMonsterLvTips(row->map_monsterlv, look->map_monstername);
  namedFromAfar = true;
  nameColor = mapConfig::monsterColor;
  nameOutline = mapConfig::monsterOutline;
}

// The start lies a fifth of the way off, on the side away from the base. With the base 500 points
// to the right, it begins 100 to the left and moves right, the way its frame faces.
void MapThing::flyAt(Vec2 base) {
  Vec2 way = base - middle - at;
  comes = way * -.2f;
  parts = {{picture("mapship_alienship_" + std::to_string(facing(way)) + ".png"), 1.5f}};
  // The frame is already chosen by direction, and a mirror would turn it the wrong way.
  mirrored = false;
}
