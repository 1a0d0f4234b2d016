/*
 * Gathers the names of all art under "res", lets the checks of tables and layouts compare against
 * them, and prints the outcome. Findings is filled on construction, before any check asks it, and
 * then collects faults and missing art separately.
 */
#include "src/app/check/Check.h"

#include <algorithm>
#include <iostream>
#include <numeric>
#include <pugixml.hpp>
#include <utility>

#include "engine/core/Files.h"

/// How many letters must change, come or go to make one word of the other.
static size_t distance(const std::string& a, const std::string& b) {
  // After round i, row[j] is the distance between the first i letters of a and the first j of b.
  // One row is enough, as `corner` keeps the value that was just overwritten: the one for both
  // words a letter shorter. "cat" and "cart" give 1.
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
  std::map<std::string, std::string> sheetOf;
  auto roots = [this](const std::string& ending, const char* element, auto visit) {
    for (auto& file : files().list("res", ending)) {
      pugi::xml_document content;
      auto text = files().read(file).value_or("");
      content.load_string(text.c_str());
      // A sheet's picture is known by its path without "res/": "res/ui/a.plist" adds "ui/a.png".
      if (content.child("Sheet"))
        _art.insert(
            std::filesystem::path(file.substr(4)).replace_extension(".png").string());  // a JPEG, too, is asked for so
      for (auto child : content.first_child().children(element)) {
        auto line = 1 + std::count(text.begin(), text.begin() + child.offset_debug(), '\n');
        visit(std::string(child.attribute("name").value()), child, Place{file, int(line), 1});
      }
    }
  };
  roots(".plist", "Frame", [&](auto name, auto&, const Place& at) {
    _art.insert(name);
    // The first sheet stays the known one, and each later one with the same name is a fault.
    if (auto [known, isNew] = sheetOf.try_emplace(name, at.file); !isNew)
      fault(at, name + " stands in " + known->second + " too, and one of them is never shown");
  });
  roots(".skel.xml", "Armature", [&](auto name, auto& armature, const Place&) {
    _art.insert(name);
    for (auto movement : armature.children("Movement")) _art.insert(name + "^" + movement.attribute("name").value());
  });
}

void Findings::fault(const Place& at, const std::string& what) {
  faults.push_back(at.file + ":" + std::to_string(at.line) + ":" + std::to_string(at.column) + ": " + what);
}

void Findings::mustBe(const Place& at, const std::string& name, const std::set<std::string>& known,
                      const std::string& what) {
  if (known.contains(name)) return;
  auto nearest = std::ranges::min_element(known, {}, [&](auto& other) { return distance(name, other); });
  // Longer names may differ more: with 3 letters 1 change is near, with 8 letters 3. If nothing is
  // known, there is nothing to suggest.
  bool near = nearest != known.end() && distance(name, *nearest) <= 1 + name.size() / 4;
  fault(at, name + " is no " + what + (near ? "; did you mean " + *nearest + "?" : ""));
}

void Findings::needsArt(const std::string& room, const std::string& name) {
  if (!_art.contains(name) && !files().find(name)) missing[room].insert(name);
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
  // Missing art is not in this number, so with `art` the answer can be false after "0 faults".
  std::cout << findings.faults.size() << " faults\n";
  return findings.faults.empty() && !(art && !findings.missing.empty());
}
