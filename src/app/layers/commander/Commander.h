#pragma once
#include "gen/tables/items_Item.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/util/Format.h"
#include "src/framework/Widgets.h"

namespace commander {

/// "700/1000" in a track with its bar, which is never more than full.
inline void showProgress(Widget& track, int value, int most) {
  utils::find<Bar>(track, "Bar").percent = most > 0 ? std::clamp(100.f * float(value) / float(most), 0.f, 100.f) : 0;
  utils::find<Text>(track, "Text_num").setText(utils::toDiamondChar(value) + "/" + utils::toDiamondChar(most));
}

/// The next level that the commander has reached, if any waits to be shown.
void celebrateLevel();

/// What a button takes: the item, when the player owns any, in place of credits. Answers how many.
inline int showItemInsteadOfCredits(Widget& button, const char* credits, int item) {
  int owned = itemMgr->getItemCountByID(item);
  auto& icon = utils::find<Image>(button, "Image_item");
  utils::find(button, credits).visible = !owned;
  icon.visible = owned;
  if (auto* row = tables::items_Item.find(item)) icon.setFrame(row->item_icon + ".png");
  return owned;
}

}  // namespace commander
