#pragma once
#include "engine/core/Core.h"

/// Pictures, sounds and animations, held for as long as somebody who asked for them stands.
class ResLoader : public Owner {};
