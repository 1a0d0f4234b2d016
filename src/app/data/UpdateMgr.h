#pragma once
#include "engine/core/Core.h"

/// Downloads newer data, which then wins over what the package holds.
class UpdateMgr : public Owner {
public:
  void traverseDir();                                 // forgets all that was downloaded, and begins anew
};
