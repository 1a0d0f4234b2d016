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

  /// Of what is kept, in the file itself. Raise it with every change that an older program would not carry on: it then
  /// leaves the world alone.
  static constexpr int version = 1;

  enum State { Open, Closed, Barred, Taken, Newer, Unreadable, Damaged };
  /// Open, or why it cannot be had, which is logged: another program has it, a newer one wrote it, the disk is full, or
  /// its folder belongs to somebody else (Barred). Unreadable is what another day may be read again.
  State open();
  bool isOpen() const { return _write; }
  State each(const std::function<void(Text)>& take);  // Open when that was all
  void close();
  std::filesystem::path putAside();  // where it lies then
  /// To be called between turns, by a steady clock. It sees that what is written also outlasts a power cut, and that
  /// little of it ever stands in the log alone.
  void settle(double seconds);
  /// Where a damaged log was put when the file was opened: turns are missing that were in it. Empty: none are.
  const std::filesystem::path& lostLog() const { return _lostLog; }
  /// All of it or nothing, also when the program is killed. False when it could not be written, which is logged.
  bool write(const std::vector<Text>&);

private:
  State prepare();
  void keepDamagedLog();
  State fault() const;  // what the last call has met
  bool run(const char* sql);
  std::string ask(const char* sql);  // the first line says enough
  const std::filesystem::path _path;
  sqlite3* _file = nullptr;
  sqlite3_stmt* _write = nullptr;
  std::filesystem::path _lostLog;
  bool _written = false;  // since the last `settle`
  double _logSince = 0;   // when the last one was written that stands in the log alone; 0: none does
};

}  // namespace server
