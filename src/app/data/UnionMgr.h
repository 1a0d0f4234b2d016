#pragma once
#include "engine/core/Core.h"

/// The player's alliance, and others as far as they are known.
class UnionMgr : public Owner {
public:
  int getTotalNoticeNum() const { return 0; }  // requests for help, attacks, rallies: until it hears of them
  void loginSuccess();                         // the server may now send what the client never asks for
};
