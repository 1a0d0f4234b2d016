/*
 * Shows short notices; gainToast chooses picture, word and sentence for an item and passes them to
 * toast.
 */
#include "src/app/util/Toast.h"

#include <cctype>

#include "gen/protocol/player.h"
#include "gen/tables/items_Item.h"
#include "gen/Texts.h"
#include "gen/texts/common.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Format.h"

void utils::toast(const std::string& text, const std::string& icon, NoticeKind kind, int place) {
  createView<NoticeLayer>(icon, text, uiConfig::noticePos[place], kind);
}
void utils::gainToast(const itemData& gain) {
  auto* item = tables::items_Item.find(gain.nItemID);
  std::string icon = uiConfig::noticeBarResIcon[gain.nItemID];
  // The configured picture wins over the item's own. An id with neither gives a notice without a
  // picture.
  if (icon.empty() && item) icon = item->item_icon + ".png";
  std::string word = gain.nItemID == GAME_RESOURCE_TYPE_ELEC ? texts::common::electricity() : item ? item->name : "";
  bool stored = gain.nItemID <= GAME_RESOURCE_TYPE_GAS;
  auto count = toDiamondChar(gain.nCnt);
  // The word is empty for an unknown item, so that is tested before its first character. The cast
  // keeps bytes above 127 from reaching isdigit as negative numbers, which it doesn't allow.
  if (!word.empty() && std::isdigit(uint8_t(word[0]))) count += " x";  // "3 x 10,000 Crystal"
  toast(stored ? texts::noticeBarContent_type_res(count, word) : texts::noticeBarContent_type_gold(count, word), icon);
}
