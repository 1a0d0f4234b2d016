#pragma once
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace server {

/// The one file that holds the world: named texts, each with the player it belongs to (0: the world's own).
class Database {
public:
  struct Text {
    int owner;
    std::string name, text;
  };
  explicit Database(std::filesystem::path file) : _path(std::move(file)) {}
  ~Database() { close(); }
  Database(const Database&) = delete;

  /// False while it cannot be had, which is logged: another program has it, or the disk is full. A damaged one is put
  /// aside, and a new one begun.
  bool open();
  bool isOpen() const { return _write; }
  bool isTaken() const { return _taken; }            // another program had it when it was opened last
  bool each(const std::function<void(Text)>& take);  // false when it is damaged
  void putAside();
  /// All of it or nothing, also when the program is killed. False when it could not be written, which is logged.
  bool write(const std::vector<Text>&);

private:
  bool prepare();  // false when the file is damaged
  bool run(const char* sql);
  void close();
  const std::filesystem::path _path;
  sqlite3* _file = nullptr;
  sqlite3_stmt* _write = nullptr;
  bool _taken = false;
};

}  // namespace server
