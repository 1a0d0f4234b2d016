#pragma once
#include <string>

namespace utils {

/// Whether a player may call something so: 3 to 20 bytes of letters of one script, plain digits, "_" and pictures. Who
/// has another name from before keeps it.
enum NameCheck { validName = 1, tooShort = -1, tooLong = -2, illegalName = -3 };
NameCheck judgeName(const std::string& name);

/// Of who has not chosen one yet: his own choice is free.
std::string firstName(int pid);

std::string lowered(const std::string& text);  // for a search, which does not mind capitals
/// What an eye takes for the same name has the same looks: "Rigel", "RIGEL", "R1gel", "Rigël", and Cyrillic letters.
std::string looksOf(const std::string& name);

}  // namespace utils
