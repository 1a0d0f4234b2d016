#pragma once
#include "common/Names.h"

namespace utils {
NameCheck checkStr(const std::string& name);  // tells a refusal in a toast
}  // namespace utils
