#pragma once
#include <set>

#include "gen/texts/mail.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Toast.h"

namespace mail {

/// Asks first when gifts would go with these mails.
inline void confirmDeletion(const std::set<int>& mails, const Callback<>& remove) {
  if (std::ranges::none_of(mails, [](int mail) { return emailMgr->hasGift(mail); })) return remove();
  utils::createView<CommonConfirmView>(texts::mail::deleteWithGifts(), remove, texts::mail::deleteAll());
}

inline constexpr int page = 20;  // mails that are asked for at once
/// Older ones are asked for at the end of their list.
inline void bindPages(Scroll& list, int category) {
  list.onScroll = [category](ScrollEvent event) {
    if (event == ScrollEvent::toBottom) emailMgr->getMoreEmail(category, page);
  };
}

/// What arrives comes at the end of an open list, which may be out of view.
inline void tellOfArrival(const Scroll& list) {
  if (list.inner().size.y > list.size.y) utils::toast(texts::mail::newAtEnd());
}

}  // namespace mail
