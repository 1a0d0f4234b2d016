#pragma once
#include "src/app/data/EmailMgr.h"
#include "src/app/layers/mail/Screens.h"
#include "src/app/util/Navigation.h"

/// Thimble brings each letter once.
inline void bringPost(const EMail& letter) {
  EmailMgr::toldOf(letter);
  utils::createView<PostLayer>(letter._id);
}
