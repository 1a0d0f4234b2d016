#pragma once
#include <string>
#include <vector>

/// What the log says while somebody walks, and what the server is asked.
struct Heard {
  Heard();  // begins to listen, until the process ends
  struct Line {
    bool warning;
    std::string text;
  };
  struct Asked {
    std::string request, what;
    int refusal;
    bool changed;  // the player's state
    int credits;   // that it took
  };
  std::vector<Line> log;
  std::vector<Asked> asked;
  static inline bool refuses = false;  // the server, whatever it is asked
};
