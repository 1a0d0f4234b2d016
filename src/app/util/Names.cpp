#include "src/app/util/Names.h"

#include "src/app/util/Toast.h"

utils::NameCheck utils::checkStr(const std::string& name) {
  auto found = judgeName(name);
  if (found == illegalName) toast("The str cannot contain illegal characters.!");
  if (found == tooLong) toast("Character length is too long!");
  if (found == tooShort) toast("Character length is too short!");
  return found;
}
