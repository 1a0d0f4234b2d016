#pragma once
#include "src/app/config/uiConfig.h"
#include "src/app/util/Navigation.h"

struct itemData;
enum class NoticeKind { plain, buildTips, helpedTips, itemUse, notUpgraded, ChapterNotice, armyDaoda };

namespace utils {

/// A line that tells the player what has happened, and goes away by itself. `place`: of uiConfig::noticePos.
void toast(const std::string& text, const std::string& icon = {}, NoticeKind = NoticeKind::plain, int place = 1);
/// "You've received 500 Crystal", "You've received 2 Energy Tank".
void gainToast(const itemData&);

}  // namespace utils
