#pragma once
#include "engine/core/Core.h"

/// Chat channels and their logs.
class ChatMgr : public Owner {};
