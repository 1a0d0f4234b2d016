#include "server/Database.h"

#include <sqlite3.h>

#include "engine/core/Core.h"

namespace server {

Database::Database(const std::filesystem::path& file) {
  std::error_code error;
  std::filesystem::create_directories(file.parent_path(), error);  // sqlite says what is wrong with it
  _good = open(file);
  if (int code = sqlite3_errcode(_file); code != SQLITE_NOTADB && code != SQLITE_CORRUPT) return;
  close();
  auto aside = file.string() + ".damaged";
  std::filesystem::rename(file, aside, error);
  for (auto* log : {"-wal", "-shm"}) std::filesystem::remove(file.string() + log, error);
  info("server", "a new world: the damaged one lies in " + aside);
  _good = open(file);
}

Database::~Database() { close(); }

bool Database::open(const std::filesystem::path& file) {
  if (sqlite3_open(file.c_str(), &_file) != SQLITE_OK) {
    warn("server", "cannot open " + file.string() + ": " + sqlite3_errmsg(_file));
    return false;
  }
  // One program at a time: each keeps the world in memory. The log is written before a transaction counts, so that a
  // killed program loses none. It is synced now and then only: a power cut may cost the last seconds, never the file.
  return run("PRAGMA locking_mode=EXCLUSIVE") && run("PRAGMA journal_mode=WAL") && run("PRAGMA synchronous=NORMAL") &&
         run("CREATE TABLE IF NOT EXISTS texts(owner INTEGER, name TEXT, text TEXT, PRIMARY KEY(owner, name)) WITHOUT "
             "ROWID") &&
         sqlite3_prepare_v2(_file, "INSERT OR REPLACE INTO texts VALUES(?, ?, ?)", -1, &_write, nullptr) == SQLITE_OK;
}

void Database::close() {
  sqlite3_finalize(std::exchange(_write, nullptr));
  sqlite3_close(std::exchange(_file, nullptr));
}

bool Database::run(const char* sql) {
  bool good = sqlite3_exec(_file, sql, nullptr, nullptr, nullptr) == SQLITE_OK;
  if (!good) warn("server", std::string(sql) + ": " + sqlite3_errmsg(_file));
  return good;
}

void Database::each(const std::function<void(int, const std::string&, std::string)>& take) {
  sqlite3_stmt* rows = nullptr;
  if (!_good || sqlite3_prepare_v2(_file, "SELECT owner, name, text FROM texts", -1, &rows, nullptr) != SQLITE_OK)
    return;
  auto text = [&](int column) {
    auto* bytes = reinterpret_cast<const char*>(sqlite3_column_text(rows, column));
    return std::string(bytes ? bytes : "", sqlite3_column_bytes(rows, column));
  };
  while (sqlite3_step(rows) == SQLITE_ROW) take(sqlite3_column_int(rows, 0), text(1), text(2));
  sqlite3_finalize(rows);
}

void Database::begin() {
  if (_good) run("BEGIN");
}

void Database::write(int owner, const std::string& name, const std::string& text) {
  if (!_good) return;
  sqlite3_bind_int(_write, 1, owner);
  sqlite3_bind_text(_write, 2, name.data(), int(name.size()), SQLITE_STATIC);
  sqlite3_bind_text(_write, 3, text.data(), int(text.size()), SQLITE_STATIC);
  if (sqlite3_step(_write) != SQLITE_DONE) warn("server", "cannot write " + name + ": " + sqlite3_errmsg(_file));
  sqlite3_reset(_write);
}

bool Database::commit() { return _good && run("COMMIT"); }

}  // namespace server
