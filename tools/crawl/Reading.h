#pragma once
#include <cstdint>
#include <map>
#include <set>

#include "tools/crawl/Stage.h"

// What a person can read on a screen.

struct Said {
  std::string text, look;  // look: its colour, and whether it is greyed
  bool operator==(const Said&) const = default;
};
std::map<std::string, Said> says(const Node* screen);  // by path, without times
std::set<int64_t> numbers(const BasicLayer& screen);
