#include "operator/Store.h"

#include <sqlite3.h>

#include <fstream>

#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace {

constexpr const char* memory = ":memory:";

// Players' addresses and mail stand in it. Its journal takes over who may read it.
void KeepToOwner(const std::filesystem::path& file) {
  std::ofstream(file, std::ios::app);
  for (const char* part : {"", "-wal", "-shm"}) {
    std::error_code missing;
    std::filesystem::permissions(file.string() + part,
                                 std::filesystem::perms::owner_read | std::filesystem::perms::owner_write,
                                 missing);
  }
}

SQLite::Database Open(const std::filesystem::path& file) {
  const std::string name = file.empty() ? memory : file.string();
  if (!file.empty()) KeepToOwner(file);
  try {
    SQLite::Database database(name, SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE, 5000);
    // Survives the end of the program at any moment. For power cuts a server waits until the journal is on
    // the disk before it answers (RequestQueue); a game that holds its own operator has no frames to spare
    // for that.
    database.exec("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON");
    // What a long change may have to take back would otherwise go to a file, page by page.
    database.exec("PRAGMA temp_store = MEMORY");
    return database;
  } catch (const SQLite::Exception& error) {
    throw DataError(error.what(), name);
  }
}

}  // namespace

std::filesystem::path Store::SetAsideIfDamaged(const std::filesystem::path& file) {
  if (!std::filesystem::exists(file)) return {};
  const FolderLock lock(file.parent_path());
  try {
    SQLite::Database database(file.string(), SQLite::OPEN_READWRITE);
    SQLite::Statement check(database, "PRAGMA quick_check(1)");
    if (check.executeStep() && check.getColumn(0).getString() == "ok") return {};
  } catch (const SQLite::Exception& error) {
    if (error.getErrorCode() != SQLITE_CORRUPT && error.getErrorCode() != SQLITE_NOTADB) return {};
  }
  const std::filesystem::path aside = SetAside(file);
  for (const char* journal : {"-wal", "-shm"}) {
    std::error_code missing;
    std::filesystem::rename(file.string() + journal, aside.string() + journal, missing);
  }
  return aside;
}

Store::Store(const std::filesystem::path& file) : lock(file.parent_path()), database(Open(file)) {}

void Store::DefineColumn(const std::string& table, const std::string& column, const std::string& type) {
  if (!Has("SELECT 1 FROM pragma_table_info(?) WHERE name = ?", table, column))
    database.exec("ALTER TABLE " + table + " ADD COLUMN " + column + " " + type);
}

bool Store::LostChanges() const { return changesOpen > 0 && sqlite3_get_autocommit(database.getHandle()); }

Store::Change::Change(Store& store) : store(store) {
  store.database.exec("SAVEPOINT change" + std::to_string(++store.changesOpen));
}

Store::Change::~Change() {
  if (!open) return;
  const std::string name = "change" + std::to_string(store.changesOpen--);
  // A full disk may have ended the transaction already; then there is nothing left to take back.
  store.database.tryExec("ROLLBACK TO " + name);
  store.database.tryExec("RELEASE " + name);
}

void Store::Change::Keep() {
  store.database.exec("RELEASE change" + std::to_string(store.changesOpen));
  --store.changesOpen;
  open = false;
}

Store::Borrowed::Borrowed(Store& store, const char* sql) : shelf(store.statements[sql]) {
  if (shelf.empty()) {
    statement = std::make_unique<SQLite::Statement>(store.database, sql);
  } else {
    statement = std::move(shelf.back());
    shelf.pop_back();
  }
}

Store::Borrowed::~Borrowed() {
  statement->tryReset();
  statement->clearBindings();
  shelf.push_back(std::move(statement));
}
