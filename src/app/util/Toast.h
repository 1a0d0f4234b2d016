#pragma once
#include "gen/protocol/player.h"
#include "src/app/config/uiConfig.h"
#include "src/app/util/Navigation.h"

struct itemData;

namespace utils {

/// A line that tells the player what has happened, and goes away by itself. `place`: of uiConfig::noticePos.
inline void toast(const std::string& text, const std::string& icon = {}, NoticeKind kind = NoticeKind::plain,
                  int place = 1) {
  createView<NoticeLayer>(icon, text, uiConfig::noticePos[place], kind);
}
/// "You've received 500 Crystal".
void gainToast(const itemData&);

}  // namespace utils
