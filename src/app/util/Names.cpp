/*
 * Prepares names for checking and display. checkStr hands the verdict of judgeName to tellRefusal
 * and also returns it, so the caller acts on the same result that the player was told.
 */
#include "src/app/util/Names.h"

#include "common/Texts.h"
#include "gen/ProtocolConst.h"
#include "gen/texts/common.h"
#include "src/app/util/Toast.h"

std::string utils::trimmed(const std::string& text) {
  auto first = text.find_first_not_of(' ');
  // " abc " runs from 1 to 3, which makes 3 characters. Blanks alone give an empty text.
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

void utils::tellRefusal(NameCheck found) {
  // Any other verdict passes without a toast.
  if (found == illegalName) toast(texts::common::noSuchCharacters());
  if (found == tooLong) toast(texts::common::tooLong());
  if (found == tooShort) toast(texts::common::tooShort());
}

utils::NameCheck utils::checkStr(const std::string& name) {
  auto found = judgeName(name);
  tellRefusal(found);
  return found;
}

std::string utils::postName(int post) {
  return post >= 1 && post <= GANG_CAREERMAX ? getText("unionCareerName" + std::to_string(post)) : "";
}

std::string utils::withTag(const std::string& tag, const std::string& name) {
  return tag.empty() ? name : "[" + tag + "]" + name;
}
