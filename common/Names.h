#pragma once
#include <string>

namespace utils {
/// Whether a player may call something so: 3 to 20 bytes of letters, digits and "_", or of any other script.
enum NameCheck { validName = 1, tooShort = -1, tooLong = -2, illegalName = -3 };
NameCheck judgeName(const std::string& name);
}  // namespace utils
