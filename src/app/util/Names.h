#pragma once
#include "common/Names.h"

namespace utils {
std::string trimmed(const std::string&);      // keyboards leave a blank behind a word
NameCheck checkStr(const std::string& name);  // tells a refusal in a toast
void tellRefusal(NameCheck);
}  // namespace utils
