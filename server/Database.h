#pragma once
#include <filesystem>
#include <functional>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

namespace server {

/// The one file that holds the world: named texts, each with the player it belongs to (0: the world's own).
/// What stands between begin and commit is written whole or not at all, also when the program is killed.
class Database {
public:
  explicit Database(const std::filesystem::path& file);
  ~Database();
  Database(const Database&) = delete;

  bool good() const { return _good; }
  void each(const std::function<void(int owner, const std::string& name, std::string text)>& take);
  void begin();
  void write(int owner, const std::string& name, const std::string& text);
  bool commit();  // false when it could not be written, which is logged

private:
  bool open(const std::filesystem::path& file);
  void close();
  bool run(const char* sql);
  sqlite3* _file = nullptr;
  sqlite3_stmt* _write = nullptr;
  bool _good = false;
};

}  // namespace server
