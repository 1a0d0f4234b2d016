#pragma once
#include <filesystem>
#include <regex>

#include "tools/crawl/Faults.h"
#include "tools/crawl/Hand.h"

/// Writes down what is wrong: once, though the other players' walks find the same.
class Report {
public:
  Report(const std::filesystem::path& out, const std::filesystem::path& accepted, const std::string& player);
  /// `opened`: the way to the screen, if it is known. `script`: all that was done in this walk.
  void add(const Finding&, Game&, const Way* opened, const Way& sinceHome, const std::filesystem::path& script) const;

private:
  int number(std::string id) const;  // 0 when it is known already
  const std::filesystem::path _out;
  const std::string _player;
  std::vector<std::regex> _accepted;
};

std::string listed(const Way&);  // its last lines
