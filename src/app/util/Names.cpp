#include "src/app/util/Names.h"

#include <algorithm>

#include "engine/net/Bytes.h"
#include "src/app/util/Toast.h"

static utils::NameCheck refuse(utils::NameCheck why, const char* text) {
  utils::toast(text);
  return why;
}

utils::NameCheck utils::checkStr(const std::string& name) {
  auto welcome = [](unsigned char c) { return c >= 0x80 || std::isalnum(c) || c == '_'; };
  if (!isUtf8(name) || !std::ranges::all_of(name, welcome))
    return refuse(illegalName, "The str cannot contain illegal characters.!");
  if (name.size() > 20) return refuse(tooLong, "Character length is too long!");
  if (name.size() < 3) return refuse(tooShort, "Character length is too short!");
  return validName;
}
