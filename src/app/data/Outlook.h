#pragma once
#include <string>
#include <vector>

/// The next level of the Command Center above this one that makes room for something, and for what: "Gas Refinery,
/// Defense Turret". Empty when there is none.
struct Room {
  int level = 0;
  std::string what;
};
Room nextRoom(int baseLevel);

/// What is new to the player and comes next, a line each: first what comes by itself, then what he can bring nearer.
std::vector<std::string> outlook();
