#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

/// Where something stands in a file, as an editor opens it.
struct Place {
  std::string file;
  int line = 1, column = 1;
};

Place placeOf(const std::string& table, int key, std::string_view column);

/// What was found, and the pictures, figures and sounds there are.
class Findings {
public:
  Findings();
  void fault(const Place&, const std::string& what);
  /// `name` is one of `known`; otherwise a fault, which names what may have been meant. `what` tells what the known
  /// are.
  void mustBe(const Place&, const std::string& name, const std::set<std::string>& known, const std::string& what);
  /// A frame, a file, an armature, or one of its movements: "armature^movement". What is missing is listed by room.
  void needsArt(const std::string& room, const std::string& name);

  std::vector<std::string> faults;
  std::map<std::string, std::set<std::string>> missing;

private:
  std::set<std::string> _art;  // frames, armatures, their movements
};

void checkTables(Findings&);
void checkLayouts(Findings&);  // and the widgets and files that the code names, where its source lies beside it
Findings inspectData();
/// Prints what `inspectData` finds. False on a fault; missing art is one only when `art`.
bool checkData(bool art);
