/*
 * Looks up a table row by number and shows the picture that it names. A number without a row
 * changes nothing and gives no warning, so the image keeps what it showed before.
 */
#include "src/app/util/Emblems.h"

#include "gen/tables/alliance_badges_badges.h"
#include "gen/tables/player_protrait_potrait.h"

void utils::loadPlayerIcon(Image& head, int portrait) {
  if (auto* row = tables::player_protrait_potrait.find(portrait)) head.setFrame(row->player_headicon + ".png");
}

void utils::loadPlayerPortrait(Image& figure, int portrait) {
  if (auto* row = tables::player_protrait_potrait.find(portrait)) figure.setFrame(row->player_protrait + ".png");
}

void utils::doUnionIcon(Image& image, int badge) {
  if (auto* row = tables::alliance_badges_badges.find(badge)) image.setFrame(row->icon_name + ".png");
}
