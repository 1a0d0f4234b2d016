#pragma once
#include <string>
#include <vector>

#include "engine/scene/Node.h"

/// A countdown: "01:02:05", from a day on "1d 01:01:01". What is over shows 0.
std::string GetTime(double seconds);
/// The pieces between the separators, each character of which cuts. Never an empty piece.
std::vector<std::string> split(std::string_view text, std::string_view separators);
/// Runs `f` on the node again and again, for the first time after one interval, until the node's actions end.
inline void schedule(Node& node, std::function<void()> f, float interval) { node.every(interval, std::move(f)); }
