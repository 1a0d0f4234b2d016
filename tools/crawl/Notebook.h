#pragma once
#include <filesystem>
#include <fstream>
#include <map>
#include <set>

#include "tools/crawl/Hand.h"

/// What the walks of one player have found, tried, and still want to try. It lies in a file, as each of them is a
/// process of its own.
class Notebook {
public:
  explicit Notebook(const std::filesystem::path& file);

  struct Todo {
    std::string key, line;
    Way way, full;  // the second when the first, shorter one does not lead there
    int failed = 0;
    bool anew() const { return !line.starts_with("tap") && !line.starts_with("drag"); }  // in another way
    std::string at() const { return anew() ? key.substr(0, key.rfind(' ')) : key; }
  };
  void plan(Todo);
  void failed(const std::string& key);  // the way there. After the second time it is given up
  void forget(std::string key);
  std::vector<Todo> todo;

  /// A screen that was seen again after another one.
  struct Uncovered {
    std::string key, name;
    Way way;
    std::string cover;  // the line that opened the other one
  };
  void uncovered(const Uncovered&, const std::string& by);
  void tried(const std::string& key);
  std::vector<Uncovered> toCompare;
  /// By screen: what opened over it, and by which line.
  std::map<std::string, std::map<std::string, std::string>> covers;

  void changed(const Way&);                          // the player's state
  std::map<std::string, std::vector<Way>> changes;   // by screen: what has done so from there
  bool sees(const std::string& screen, const Way&);  // for the first time
  std::map<std::string, Way> ways;                   // to screens, as far as earlier walks have found them
  void later(const std::string& line);               // leads to nothing yet

private:
  void read(const std::string& line);
  void noteChange(Way);
  void write(const std::string& what, const std::vector<std::string>& pieces);
  std::ofstream _file;
  std::set<std::string> _tried, _screens;
};
