#pragma once
#include <string>

namespace utils {
/// Whether a player may call something so: 3 to 20 bytes of letters, digits and "_", or of any other script. A refusal
/// is told in a toast.
enum NameCheck { validName = 1, tooShort = -1, tooLong = -2, illegalName = -3 };
NameCheck checkStr(const std::string& name);
}  // namespace utils
