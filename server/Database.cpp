#include "server/Database.h"

#include <sqlite3.h>

#include "engine/core/Core.h"

namespace server {

bool Database::open() {
  if (isOpen()) return true;
  std::error_code error;
  std::filesystem::create_directories(_path.parent_path(), error);  // sqlite says what is wrong with it
  _taken = false;
  if (!prepare()) putAside(), prepare();
  if (!isOpen()) close();
  return isOpen();
}

bool Database::prepare() {
  // One program at a time: each keeps the world in memory. The log is written before a transaction counts, so that a
  // killed program loses none. It is synced now and then only: a power cut may cost the last seconds, never the file.
  bool good = sqlite3_open(_path.c_str(), &_file) == SQLITE_OK && run("PRAGMA locking_mode=EXCLUSIVE") &&
              run("PRAGMA journal_mode=WAL") && run("PRAGMA synchronous=NORMAL") &&
              run("CREATE TABLE IF NOT EXISTS texts(owner INTEGER, name TEXT, text TEXT, PRIMARY KEY(owner, name)) "
                  "WITHOUT ROWID");
  std::string found;
  auto read = [](void* found, int, char** words, char**) {
    *static_cast<std::string*>(found) = words[0] ? words[0] : "";
    return 1;  // the first line says enough
  };
  if (good) sqlite3_exec(_file, "PRAGMA quick_check(1)", read, &found, nullptr);
  if (good && found != "ok") return warn("server", "the world's file is damaged: " + found), false;
  if (good &&
      sqlite3_prepare_v2(_file, "INSERT OR REPLACE INTO texts VALUES(?, ?, ?)", -1, &_write, nullptr) == SQLITE_OK)
    return true;
  int code = sqlite3_errcode(_file);
  _taken = code == SQLITE_BUSY;
  if (_taken) warn("server", "another program plays the world in " + _path.string());
  else if (code == SQLITE_CANTOPEN) warn("server", "cannot open " + _path.string());
  return code != SQLITE_NOTADB && code != SQLITE_CORRUPT;
}

void Database::close() {
  sqlite3_finalize(std::exchange(_write, nullptr));
  sqlite3_close(std::exchange(_file, nullptr));
}

void Database::putAside() {
  close();
  auto aside = _path.string() + ".damaged";
  std::error_code error;
  for (auto* log : {"", "-wal", "-shm"}) {
    std::filesystem::remove(aside + log, error);
    std::filesystem::rename(_path.string() + log, aside + log, error);
  }
  info("server", "a new world: the damaged one lies in " + aside);
}

bool Database::run(const char* sql) {
  bool good = sqlite3_exec(_file, sql, nullptr, nullptr, nullptr) == SQLITE_OK;
  if (!good) warn("server", std::string(sql) + ": " + sqlite3_errmsg(_file));
  return good;
}

bool Database::each(const std::function<void(Text)>& take) {
  sqlite3_stmt* rows = nullptr;
  if (sqlite3_prepare_v2(_file, "SELECT owner, name, text FROM texts", -1, &rows, nullptr) != SQLITE_OK) return false;
  auto text = [&](int column) {
    auto* bytes = reinterpret_cast<const char*>(sqlite3_column_text(rows, column));
    return std::string(bytes ? bytes : "", size_t(sqlite3_column_bytes(rows, column)));
  };
  while (sqlite3_step(rows) == SQLITE_ROW) take({sqlite3_column_int(rows, 0), text(1), text(2)});
  return sqlite3_finalize(rows) == SQLITE_OK;  // it tells what the last step met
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
  if (good && run("COMMIT")) return true;
  if (!sqlite3_get_autocommit(_file)) run("ROLLBACK");  // some faults have done so already
  return false;
}

}  // namespace server
