#pragma once
#include <string>
#include <vector>

/// A countdown: "01:02:05", from a day on "1d 01:01:01". What is over shows 0.
std::string GetTime(double seconds);
/// The pieces between the separators, each character of which cuts. Never an empty piece.
std::vector<std::string> split(std::string_view text, std::string_view separators);
