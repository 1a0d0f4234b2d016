#pragma once
#include "common/Names.h"

namespace utils {
std::string trimmed(const std::string&);      // keyboards leave a blank behind a word
NameCheck checkStr(const std::string& name);  // tells a refusal in a toast
void tellRefusal(NameCheck);
std::string postName(int post);                                        // of an alliance's officer, 1 to 4
std::string withTag(const std::string& tag, const std::string& name);  // of who is in an alliance: "[TAG]Name"
}  // namespace utils
