/*
 * Compares versions with the client's own and formats them for display.
 */
#include "src/app/data/Version.h"

#include "src/app/GlobalVar.h"

bool utils::compareVersion(std::string_view version) {
  auto mine = parseVersion(GlobalVar->Version), other = parseVersion(version);
  // If either version cannot be read, the answer is no.
  return mine && other && *mine >= *other;
}

std::string utils::convertToVersionStr(const std::string& version) {
  // Splits at the last dot; text without one stays as it is.
  auto dot = version.rfind('.');
  return dot == version.npos ? version : version.substr(0, dot) + "(" + version.substr(dot + 1) + ")";
}
