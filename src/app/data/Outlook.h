#pragma once
#include <string>
#include <vector>

/// What is new to the player and comes next, a line each: first what comes by itself, then what he can bring nearer.
std::vector<std::string> outlook();
