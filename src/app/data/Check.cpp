/*
 * Checks the game's data and prints what is wrong with it. inspectData hands one Findings to the
 * table and layout checks, which can record faults with their place and missing art by room.
 * checkData prints both and turns them into a yes or no.
 */
#include "src/app/data/Check.h"

#include <algorithm>
#include <iostream>
#include <numeric>
#include <pugixml.hpp>
#include <utility>

#include "engine/core/Files.h"

/// How many letters must change, come or go to make one word of the other.
static size_t distance(const std::string& a, const std::string& b) {
  // One row of the edit distance table is enough: corner holds the value diagonally above, which
  // the exchange would otherwise lose. From "cat" to "cart" the result is 1.
  std::vector<size_t> row(b.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (size_t i = 1; i <= a.size(); ++i) {
    size_t corner = std::exchange(row[0], i);
    for (size_t j = 1; j <= b.size(); ++j)
      corner = std::exchange(row[j], std::min({row[j] + 1, row[j - 1] + 1, corner + (a[i - 1] != b[j - 1])}));
  }
  return row.back();
}

Findings::Findings() {
  for (auto& file : files().list("res", ".plist")) {
    pugi::xml_document sheet;
    sheet.load_string(files().read(file).value_or("").c_str());
    for (auto frame : sheet.child("Sheet").children("Frame")) _frames.insert(frame.attribute("name").value());
  }
}

void Findings::fault(const Place& at, const std::string& what) {
  faults.push_back(at.file + ":" + std::to_string(at.line) + ":" + std::to_string(at.column) + ": " + what);
}

void Findings::mustBe(const Place& at, const std::string& name, const std::set<std::string>& known, const std::string& what) {
  if (known.contains(name)) return;
  auto nearest = std::ranges::min_element(known, {}, [&](auto& other) { return distance(name, other); });
  // A suggestion may differ by one letter plus one for every four in the name, so by 3 for a name
  // of 8. With nothing known there is no nearest and no suggestion.
  bool near = nearest != known.end() && distance(name, *nearest) <= 1 + name.size() / 4;
  fault(at, name + " is no " + what + (near ? "; did you mean " + *nearest + "?" : ""));
}

void Findings::needsArt(const std::string& room, const std::string& name) {
  if (!hasArt(name)) missing[room].insert(name);
}

bool Findings::hasArt(const std::string& name) const {
  if (_frames.contains(name) || files().find(name)) return true;
  // A name "a^b" asks for the part b inside a.skel.xml; without the sign it is enough that the
  // figure's file exists.
  auto split = name.find('^');
  auto figure = files().read(name.substr(0, split) + ".skel.xml");
  return figure && (split == name.npos || figure->find("name=\"" + name.substr(split + 1) + "\"") != name.npos);
}

Findings inspectData() {
  Findings findings;
  checkTables(findings);
  checkLayouts(findings);
  return findings;
}

bool checkData(bool art) {
  auto findings = inspectData();
  for (auto& fault : findings.faults) std::cout << fault << "\n";
  for (auto& [room, names] : findings.missing) {
    std::cout << "art missing in " << room << ": " << names.size() << "\n";
    for (auto& name : names) std::cout << "  " << name << "\n";
  }
  std::cout << findings.faults.size() << " faults\n";
  // Missing art is printed in any case but fails the check only when art is true.
  return findings.faults.empty() && !(art && !findings.missing.empty());
}
