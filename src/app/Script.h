#pragma once
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Director.h"

/// Plays the client from a file, a command a line: see docs/scripts.md. Call step once a frame.
class Script {
public:
  using Save = std::function<bool(const std::filesystem::path&)>;  // writes the picture of the last frame
  Script(const std::filesystem::path& file, Save);

  enum State { running, done, failed };
  State step(float seconds);
  const std::string& failure() const { return _failure; }  // names the line and says why

private:
  struct Line {
    int number;
    std::string command, rest;
  };
  struct Word {
    std::string text, rest;
  };
  static Word word(const std::string& text);  // the first one, or what stands in quotes
  State fail(const std::string& why);
  bool finished(const Line&);  // false: not yet, or it has failed
  bool reached(const std::string& screen) const;
  bool tap(const std::string& target);
  bool drag(const std::string& rest);
  bool wheel(const std::string& rest);
  bool type(const std::string& text);
  bool expect(const std::string& rest);

  Save _save;
  std::vector<Line> _lines;
  size_t _at = 0;
  double _waited = 0;                // at this line
  double _nextTap = 0;               // while it waits
  std::optional<double> _dragStart;  // of a finger that is down
  bool _skipsStory = false;
  std::string _failure;
};
