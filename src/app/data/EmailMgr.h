#pragma once
#include "engine/core/Core.h"

/// The player's mails.
class EmailMgr : public Owner {
public:
  int getTotalUnreadNum() const { return 0; }         // until it keeps them
};
