#include "operator/Store.h"

namespace {
std::string FileFor(const std::filesystem::path& file) {
  if (file.empty()) return ":memory:";
  // Players' addresses and mail lie here.
  if (file.has_parent_path() && std::filesystem::create_directories(file.parent_path()))
    std::filesystem::permissions(file.parent_path(), std::filesystem::perms::owner_all);
  return file.string();
}
}  // namespace

Store::Store(const std::filesystem::path& file)
    : database(FileFor(file), SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE, 5000) {
  // What was answered must survive even a power cut, so every commit reaches the disk.
  database.exec("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON");
}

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
