#include "common/Names.h"

#include <algorithm>

#include "engine/net/Bytes.h"

utils::NameCheck utils::judgeName(const std::string& name) {
  auto welcome = [](unsigned char c) { return c >= 0x80 || std::isalnum(c) || c == '_'; };
  if (!isUtf8(name) || !std::ranges::all_of(name, welcome)) return illegalName;
  return name.size() > 20 ? tooLong : name.size() < 3 ? tooShort : validName;
}
