#include "server/Database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include "engine/core/Core.h"
#include "engine/core/Files.h"

namespace server {

/// Sqlite takes a log up to its first fault, and says nothing. A power cut leaves one turn unfinished at most: when
/// more of them end behind a fault, turns are lost that were written.
static bool lacksTurns(const std::string& log) {
  constexpr size_t head = 32, frameHead = 24;
  constexpr uint32_t magic = 0x377f0682;
  if (log.size() <= head) return false;
  auto word = [&](size_t at, bool bigEndian = true) {
    uint32_t number = 0;
    for (size_t i = 0; i < 4; i++) number |= uint32_t(uint8_t(log[at + i])) << (bigEndian ? 3 - i : i) * 8;
    return number;
  };
  uint32_t first = 0, second = 0;  // the sum of all that came before
  auto adds = [&](size_t at, size_t length, size_t sum) {
    for (size_t end = at + length; at < end; at += 8) {
      first += word(at, word(0) & 1) + second;
      second += word(at + 4, word(0) & 1) + first;
    }
    return first == word(sum) && second == word(sum + 4);
  };
  if (!adds(0, 24, 24) || (word(0) & ~1u) != magic) return true;
  size_t page = word(8);
  int ends = 0;
  bool whole = true;
  for (size_t at = head; at + frameHead + page <= log.size(); at += frameHead + page) {
    bool isOurs = word(at + 8) == word(16) && word(at + 12) == word(20);  // else it is left from an earlier log
    if (whole && isOurs) adds(at, 8, at + 16), whole = adds(at + frameHead, page, at + 16);
    else whole = false;
    ends += !whole && isOurs && word(at + 4);
  }
  return ends > 1;
}

static std::filesystem::path freeName(const std::string& path) {
  auto name = path + ".damaged";
  std::error_code error;
  for (int number = 2; std::filesystem::exists(name, error); number++)
    name = path + ".damaged" + std::to_string(number);
  return name;
}

Database::State Database::open() {
  if (isOpen()) return Open;
  std::error_code error;
  std::filesystem::create_directories(_path.parent_path(), error);  // sqlite says what is wrong with it
  // Only its owner reads it: the players' tokens stand there. Sqlite gives its logs the same rights.
  if (int file = ::open(_path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600); file >= 0) ::close(file);
  for (auto* log : {"", "-wal", "-shm"})
    std::filesystem::permissions(_path.string() + log,
                                 std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, error);
  auto state = prepare();
  if (state != Open) close();
  return state;
}

Database::State Database::prepare() {
  // One program at a time: each keeps the world in memory. The log is written before a transaction counts, so that a
  // killed program loses none; `settle` syncs it.
  if (sqlite3_open(_path.c_str(), &_file) != SQLITE_OK || !run("PRAGMA locking_mode=EXCLUSIVE")) return fault();
  auto written = ask("PRAGMA user_version");
  if (written.empty()) return fault();
  if (std::atoi(written.c_str()) > version) {
    warn("server", "a newer version of the game has written " + _path.string());
    return Newer;
  }
  keepDamagedLog();
  if (!run("PRAGMA journal_mode=WAL") || !run("PRAGMA synchronous=NORMAL") ||
      !run("CREATE TABLE IF NOT EXISTS texts(owner INTEGER, name TEXT, text TEXT, PRIMARY KEY(owner, name)) "
           "WITHOUT ROWID"))
    return fault();
  if (auto found = ask("PRAGMA quick_check(1)"); found != "ok") {
    // It tells a page that could not be read in the same way as one that makes no sense.
    bool failed = found.empty() ? fault() == Unreadable
                                : found.find("error code=") != found.npos || found.find("failed to get") != found.npos;
    warn("server", (failed ? "the world's file cannot be read: " : "the world's file is damaged: ") + found);
    return failed ? Unreadable : Damaged;
  }
  run("PRAGMA wal_checkpoint(TRUNCATE)");
  run("PRAGMA wal_autocheckpoint=64");  // pages: some ten turns
  if (std::atoi(written.c_str()) < version && !run(("PRAGMA user_version=" + std::to_string(version)).c_str()))
    return fault();
  return sqlite3_prepare_v2(_file, "INSERT OR REPLACE INTO texts VALUES(?, ?, ?)", -1, &_write, nullptr) == SQLITE_OK
             ? Open
             : fault();
}

Database::State Database::fault() const {
  int code = sqlite3_errcode(_file);
  if (code == SQLITE_BUSY) warn("server", "another program plays the world in " + _path.string());
  if (code == SQLITE_CANTOPEN) warn("server", "cannot open " + _path.string());
  return code == SQLITE_BUSY                                  ? Taken
         : code == SQLITE_CANTOPEN || code == SQLITE_READONLY ? Barred
         : code == SQLITE_IOERR                               ? Unreadable
         : code == SQLITE_NOTADB || code == SQLITE_CORRUPT    ? Damaged
                                                              : Closed;
}

void Database::close() {
  sqlite3_finalize(std::exchange(_write, nullptr));
  sqlite3_close(std::exchange(_file, nullptr));
}

/// Only who has the file may look: the log of a running program is never finished.
void Database::keepDamagedLog() {
  auto log = _path.string() + "-wal";
  if (!lacksTurns(readFile(log).value_or(""))) return;
  std::error_code error;
  _lostLog = freeName(log);
  std::filesystem::copy_file(log, _lostLog, error);
  warn("server", "the world's log is damaged, and the last turns are lost: it is kept as " + _lostLog.string());
}

void Database::settle(double seconds) {
  constexpr double quiet = 1;  // nobody waits for the disk then
  if (std::exchange(_written, false)) {
    _logSince = seconds;
    sqlite3_file* log = nullptr;
    sqlite3_file_control(_file, "main", SQLITE_FCNTL_JOURNAL_POINTER, &log);
    if (log && log->pMethods) log->pMethods->xSync(log, SQLITE_SYNC_NORMAL);
  } else if (_logSince && seconds - _logSince > quiet) {
    _logSince = 0;
    run("PRAGMA wal_checkpoint(TRUNCATE)");
  }
}

std::filesystem::path Database::putAside() {
  close();
  auto aside = freeName(_path.string()).string();
  std::error_code error;
  for (auto* log : {"", "-wal", "-shm"}) std::filesystem::rename(_path.string() + log, aside + log, error);
  warn("server", "a new world begins: the damaged one lies in " + aside);
  return aside;
}

std::string Database::ask(const char* sql) {
  std::string found;
  auto read = [](void* found, int, char** words, char**) {
    *static_cast<std::string*>(found) = words[0] ? words[0] : "";
    return 0;
  };
  sqlite3_exec(_file, sql, read, &found, nullptr);
  return found;
}

bool Database::run(const char* sql) {
  bool good = sqlite3_exec(_file, sql, nullptr, nullptr, nullptr) == SQLITE_OK;
  if (!good) warn("server", std::string(sql) + ": " + sqlite3_errmsg(_file));
  return good;
}

Database::State Database::each(const std::function<void(Text)>& take) {
  sqlite3_stmt* rows = nullptr;
  if (sqlite3_prepare_v2(_file, "SELECT owner, name, text FROM texts", -1, &rows, nullptr) != SQLITE_OK) return fault();
  auto text = [&](int column) {
    auto* bytes = reinterpret_cast<const char*>(sqlite3_column_text(rows, column));
    return std::string(bytes ? bytes : "", size_t(sqlite3_column_bytes(rows, column)));
  };
  while (sqlite3_step(rows) == SQLITE_ROW) take({sqlite3_column_int(rows, 0), text(1), text(2)});
  return sqlite3_finalize(rows) == SQLITE_OK ? Open : fault();  // it tells what the last step met
}

bool Database::write(const std::vector<Text>& texts) {
  if (!run("BEGIN")) return false;
  bool good = true;
  for (auto& [owner, name, text] : texts) {
    sqlite3_bind_int(_write, 1, owner);
    sqlite3_bind_text(_write, 2, name.data(), int(name.size()), SQLITE_STATIC);
    sqlite3_bind_text(_write, 3, text.data(), int(text.size()), SQLITE_STATIC);
    good = good && sqlite3_step(_write) == SQLITE_DONE;
    if (!good) warn("server", "cannot write " + name + ": " + sqlite3_errmsg(_file));
    sqlite3_reset(_write);
    if (!good) break;
  }
  if (good && run("COMMIT")) return _written = true;
  if (!sqlite3_get_autocommit(_file)) run("ROLLBACK");  // some faults have done so already
  return false;
}

}  // namespace server
