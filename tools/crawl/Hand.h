#pragma once
#include <fstream>
#include <functional>
#include <set>

#include "tools/crawl/Game.h"
#include "tools/crawl/Stage.h"

using Way = std::vector<std::string>;  // lines of a script, from home

/// Does what the lines of a client's script say, and those of README.md, and writes them down as such a script.
class Hand {
public:
  Hand(Game&, const std::filesystem::path& script, unsigned seed);

  bool perform(const std::string& line);  // false: it can't be done now
  void wait(float seconds);
  float settle();  // until what the tap has begun is over. For how many seconds touches stayed closed
  void remark(const std::string& line) { _script << line << std::endl; }

  std::function<bool()> goHome;  // for the line that says so
  Way way;                       // since home
  std::set<std::string> usual;   // where there was something to touch when the walk began
  int acts = 0;
  struct Tap {
    std::string path, on, between;  // the screens: before it, and between the two of a double one
    std::set<int64_t> said;         // numbers that could be read then
    bool onMap = false;             // it lies on a map
    bool offered = false;           // and came with the tap before
  } last;

private:
  void note(const std::string& line, const std::string& exact = {});
  void moveFinger(Vec2 from, Vec2 to, float seconds);
  std::optional<Item> reach(const std::string& path);
  bool happens(const std::string& event, const std::string& thenTap);
  bool breaks(const std::string& how, int much);
  bool fight();
  bool drag(const std::string& line, const std::string& what);
  bool type(const std::string& text);
  bool tapAt(const std::string& line, Vec2);
  bool tap(const std::string& how, const std::string& path);

  Game& _game;
  std::ofstream _script;
  const unsigned _seed;
};
