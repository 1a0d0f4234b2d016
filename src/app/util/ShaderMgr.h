#pragma once
#include "engine/core/Core.h"

/// One shared state for each shader.
class ShaderMgr : public Owner {};
