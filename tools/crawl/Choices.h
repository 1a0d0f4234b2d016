#pragma once
#include "tools/crawl/Hand.h"

/// What can be done with the foremost screen: a key for each thing, and the line of the script that does it. `far`:
/// also with what a map has to be moved for.
std::map<std::string, std::string> choices(const Hand&, bool far = true);
