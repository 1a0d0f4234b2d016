#pragma once
#include "engine/core/Core.h"

/// Nodes that are made often, kept for their next use.
class PoolManager : public Owner {};
