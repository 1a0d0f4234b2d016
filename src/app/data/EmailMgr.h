#pragma once
#include "engine/core/Core.h"

/// The player's mails.
class EmailMgr : public Owner {};
