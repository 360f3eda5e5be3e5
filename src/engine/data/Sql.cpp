/*
 * Runs SQL on an SQLite file and moves values between statements and records. A query borrows a
 * prepared statement, binds its values, steps through the rows and has the record's own member
 * function fill each one through a visitor. Storing a record goes the other way: SqlFor builds the
 * table's SQL from the visited members, and a second visitor binds them in that same order. The
 * borrowed statement holds the database's recursive mutex until it goes back to the store, so a
 * setter may query again on the same thread while other threads wait.
 */
#include "engine/data/Sql.h"

#include <fmt/format.h>
#include <sqlite3.h>
#include <strings.h>

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Unicode.h"

// Owns the handle even when opening fails, since SQLite then still hands one out that must be
// closed. Database declares its statements after the connection, so they are finalized first.
struct Database::Connection {
  sqlite3* handle = nullptr;
  ~Connection() { sqlite3_close_v2(handle); }
};

struct Database::Statement {
  sqlite3_stmt* handle = nullptr;
  ~Statement() { sqlite3_finalize(handle); }
};

namespace {

// Counts idle statements; those in use are out of the store. When it is full, the whole store is
// dropped.
constexpr size_t mostStatements = 200;

// "IN ?" takes a list, which is bound as one JSON text.
std::string ExpandLists(std::string sql) {
  // A list of any length keeps one place: "id IN ?" becomes "id IN (SELECT value FROM
  // json_each(?))", bound to a text such as [3,5]. The SQL thus stays the same and its prepared
  // statement can be reused.
  ReplaceAll(sql, "IN ?", "IN (SELECT value FROM json_each(?))");
  return sql;
}

std::string Quoted(std::string_view name) { return fmt::format("\"{}\"", name); }

void BindJson(sqlite3_stmt* statement, int place, const Json& json) {
  switch (json.type()) {
    case Json::value_t::null:
      sqlite3_bind_null(statement, place);
      break;
    case Json::value_t::boolean:
      sqlite3_bind_int(statement, place, json.get<bool>());
      break;
    case Json::value_t::number_float:
      sqlite3_bind_double(statement, place, json.get<double>());
      break;
    case Json::value_t::number_integer:
    case Json::value_t::number_unsigned:
      sqlite3_bind_int64(statement, place, json.get<int64_t>());
      break;
    default: {
      const std::string text = json.is_string() ? json.get<std::string>() : JsonText(json);
      // SQLite must copy this text, because the local string is gone before the statement runs.
      sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    }
  }
}

// SQLite keeps a pointer to the text instead of a copy, so the string must stay alive and
// unchanged until the bindings are cleared.
void BindText(sqlite3_stmt* statement, int place, const std::string& text) {
  sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
}

// Both types hold a std::string, so their values can skip the detour through Json. An optional
// text isn't among them and goes through its read and write functions.
bool IsPlainText(const ValueType* type) { return type == &valueType<std::string> || type == &rawTextType; }

std::string_view ColumnText(sqlite3_stmt* statement, int column) {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
  // The length is asked for after the text: sqlite3_column_text may convert the value to UTF-8,
  // and the length must be that of the result. The view lasts until the statement moves on.
  return text ? std::string_view(text, static_cast<size_t>(sqlite3_column_bytes(statement, column))) : "";
}

// Returns false and leaves the value alone for NULL.
bool ReadColumn(sqlite3_stmt* statement, int column, void* value, const ValueType* type) {
  // Asked before the value is fetched, since fetching may convert it and the type is undefined
  // after that.
  const int stored = sqlite3_column_type(statement, column);
  if (stored == SQLITE_NULL) return false;
  if (IsPlainText(type)) {
    *static_cast<std::string*>(value) = ColumnText(statement, column);
  } else if (type->column == ValueType::Document) {
    type->read(value, ParseJson(ColumnText(statement, column)), ReadMode::Merge);
  } else if (stored == SQLITE_INTEGER) {
    type->read(value, Json(static_cast<int64_t>(sqlite3_column_int64(statement, column))), ReadMode::Merge);
  } else if (stored == SQLITE_FLOAT) {
    type->read(value, Json(sqlite3_column_double(statement, column)), ReadMode::Merge);
  } else {
    // The member's type does the converting, so a stored text "12" still fills an int with 12.
    type->read(value, Json(ColumnText(statement, column)), ReadMode::Merge);
  }
  return true;
}

// Keeps JsonOnly members from the visitors below, so that reading, binding and listing agree on
// which members are columns.
class ColumnVisitor : public MemberVisitor {
 protected:
  using MemberVisitor::MemberVisitor;
  virtual bool VisitColumn(const Member& member) = 0;

 private:
  bool Visit(const Member& member) final { return member.use != MemberUse::JsonOnly && VisitColumn(member); }
};

class RowReader : public ColumnVisitor {
 public:
  explicit RowReader(sqlite3_stmt* statement) : ColumnVisitor(true), statement(statement) {}
  void NextRow() { next = 0; }

 private:
  sqlite3_stmt* const statement;
  // Relies on Members naming the same members in the same order for each row. For members id and
  // name and "SELECT name, id" it holds 1, 0; a member without a column holds -1.
  std::vector<int> columns;  // of the members, in their order; found once for all rows
  size_t next = 0;

  bool VisitColumn(const Member& member) override {
    if (next == columns.size()) columns.push_back(FindColumn(member.name));
    const int column = columns[next++];
    if (column < 0) return false;
    try {
      return ReadColumn(statement, column, member.value, member.type);
    } catch (DataError& error) {
      error.Within(std::string(".") + member.name);
      throw;
    }
  }
  int FindColumn(const char* name) const {
    for (int i = 0; i < sqlite3_column_count(statement); ++i) {
      // Where a join yields two columns of the same name, the first one counts.
      if (strcasecmp(sqlite3_column_name(statement, i), name) == 0) return i;
    }
    return -1;
  }
};

class RowBinder : public ColumnVisitor {
 public:
  RowBinder(sqlite3_stmt* statement, const char* onlyMember)
      : ColumnVisitor(false), statement(statement), onlyMember(onlyMember) {}

 private:
  sqlite3_stmt* const statement;
  const char* const onlyMember;
  int place = 0;

  bool VisitColumn(const Member& member) override {
    // Skipped members don't use up a place, so a lone key is bound to place 1, the single "?" of
    // the DELETE.
    if (onlyMember && std::string_view(onlyMember) != member.name) return false;
    ++place;
    if (IsPlainText(member.type)) {
      BindText(statement, place, *static_cast<const std::string*>(member.value));
    } else {
      // An empty optional or pointer is written as a null Json and so bound as NULL.
      BindJson(statement, place, member.type->write(member.value));
    }
    return false;
  }
};

class ColumnLister : public ColumnVisitor {
 public:
  ColumnLister() : ColumnVisitor(false) {}
  std::vector<std::pair<std::string, ValueType::Column>> columns;

 private:
  bool VisitColumn(const Member& member) override {
    columns.emplace_back(member.name, member.type->column);
    return false;
  }
};

}  // namespace

// A prepared statement, out of the store while it is in use: a record's setter may run the same query.
class Database::Borrowed {
 public:
  Borrowed(Database& database, const std::string& sql) : database(database), sql(sql), lock(database.mutex) {
    // Taking the statement out means that a nested run of the same SQL finds none here and
    // prepares its own, instead of resetting the one being stepped.
    if (auto found = database.statements.extract(sql)) {
      statement = std::move(found.mapped());
      return;
    }
    statement = std::make_unique<Statement>();
    const std::string expanded = ExpandLists(sql);
    const char* rest = nullptr;
    if (sqlite3_prepare_v3(database.connection->handle, expanded.c_str(),
                           static_cast<int>(expanded.size()) + 1, SQLITE_PREPARE_PERSISTENT,
                           &statement->handle, &rest) != SQLITE_OK) {
      database.Fail(sql);
    }
    // SQLite prepares just the first statement and points rest behind it. "SELECT 1;" passes,
    // "SELECT 1; SELECT 2" throws, and so does a text without a statement, which leaves the handle
    // null.
    if (!statement->handle || std::string_view(rest).find_first_not_of(" \n\t;") != std::string_view::npos) {
      throw DataError(fmt::format("expected one statement in: {}", sql), database.name);
    }
  }
  ~Borrowed() {
    sqlite3_reset(statement->handle);
    // Drops the pointers that BindText left, before their strings go away; it also makes unbound
    // places NULL for the next use.
    sqlite3_clear_bindings(statement->handle);
    if (database.statements.size() >= mostStatements) database.statements.clear();
    // Does nothing if a nested run has already put back a statement for this SQL; the spare one is
    // then finalized.
    database.statements.emplace(sql, std::move(statement));
  }
  Statement& operator*() { return *statement; }
  sqlite3_stmt* Handle() { return statement->handle; }
  // Whether there is a row.
  bool Step() {
    const int result = sqlite3_step(statement->handle);
    if (result != SQLITE_ROW && result != SQLITE_DONE) database.Fail(sql);
    return result == SQLITE_ROW;
  }

 private:
  Database& database;
  const std::string& sql;
  const std::lock_guard<std::recursive_mutex> lock;
  std::unique_ptr<Statement> statement;
};

Database::Database(const std::filesystem::path& file)
    : name(file.filename().string()), connection(std::make_unique<Connection>()) {
  const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX;
  // Fail can still read the message from the handle, which SQLite sets even when opening fails.
  if (sqlite3_open_v2(file.c_str(), &connection->handle, flags, nullptr) != SQLITE_OK) Fail("open");
  // A misspelt column in double quotes is an error, not a text.
  sqlite3_db_config(connection->handle, SQLITE_DBCONFIG_DQS_DML, 0, nullptr);
  sqlite3_busy_timeout(connection->handle, 2000);
  // Yields "ok" or a description of the first problem found.
  const auto damage = Scalar<std::string>("PRAGMA quick_check(1)");
  if (damage != "ok") throw DataError(damage, name);
  // The answer isn't checked, as a ":memory:" database can't use WAL and keeps its own mode.
  Scalar<std::string>("PRAGMA journal_mode = WAL");
  Execute("PRAGMA synchronous = NORMAL");
}

// Defined here because Connection and Statement are incomplete types in the header.
Database::~Database() = default;

std::unique_ptr<Database> Database::OpenShipped(const std::filesystem::path& shipped,
                                                const std::filesystem::path& dataFolder) {
  const auto copy = dataFolder / shipped.filename();
  const auto copyAnew = [&] {
    // A log left by the old copy must not be applied to the new file.
    for (const char* ending : {"-wal", "-shm", "-journal"}) std::filesystem::remove(copy.string() + ending);
    WriteFile(copy, ReadFile(shipped));
    return std::make_unique<Database>(copy);
  };
  std::error_code missing;
  const auto copied = std::filesystem::last_write_time(copy, missing);
  if (missing) return copyAnew();
  std::error_code unshipped;
  const auto made = std::filesystem::last_write_time(shipped, unshipped);
  // Without a readable shipped file, or with equal times, the existing copy stays in use.
  if (!unshipped && made > copied) return copyAnew();
  try {
    auto database = std::make_unique<Database>(copy);
    // SQLite opens a file of zero length as a valid, empty database, so a copy without any tables
    // counts as damaged too. Leaving the try block closes the database before the handler touches
    // the file.
    if (database->Scalar<int>("SELECT count(*) FROM sqlite_master") == 0)
      throw DataError("empty", copy.filename().string());
    return database;
  } catch (const DataError& error) {
    if (!HasRoom(dataFolder)) throw;  // it can't be opened now, and is whole
    // SetAside runs as an argument of the log call, so removing the log line would also remove
    // that step.
    LogError("Damaged database set aside as {}: {}", SetAside(copy).string(), error.what());
  }
  return copyAnew();
}

// The message is that of the connection's latest call, so nothing else may use the connection
// between the failure and this.
void Database::Fail(const std::string& sql) {
  throw DataError(fmt::format("{} (in: {})", sqlite3_errmsg(connection->handle), sql), name);
}

void Database::Bind(Statement& statement, const SqlValues& values) {
  if (sqlite3_bind_parameter_count(statement.handle) != static_cast<int>(values.size())) {
    throw DataError(
        fmt::format("{} values for {} places in: {}", values.size(),
                    sqlite3_bind_parameter_count(statement.handle), sqlite3_sql(statement.handle)),
        name);
  }
  for (size_t i = 0; i < values.size(); ++i) {
    const int place = static_cast<int>(i) + 1;
    if (const auto* text = std::get_if<std::string>(&values[i].value))
      BindText(statement.handle, place, *text);
    if (const auto* whole = std::get_if<int64_t>(&values[i].value)) {
      sqlite3_bind_int64(statement.handle, place, *whole);
    }
    // A null value matches none of the three types and stays unbound, which SQLite treats as NULL.
    if (const auto* number = std::get_if<double>(&values[i].value)) {
      sqlite3_bind_double(statement.handle, place, *number);
    }
  }
}

void Database::Select(const std::string& sql, const SqlValues& values, const Rows& rows) {
  Borrowed statement(*this, sql);
  Bind(*statement, values);
  RowReader reader(statement.Handle());
  while (statement.Step()) {
    // The row is added blank and then filled in place. The pointer is good until the next add,
    // which may move a vector's elements.
    void* row = rows.add(rows.target);
    try {
      if (rows.members) {
        reader.NextRow();
        rows.members(row, reader);
      } else {
        // NULL leaves the blank value, so "SELECT max(id)" on an empty table gives 0 for an int.
        ReadColumn(statement.Handle(), 0, row, rows.type);
      }
    } catch (DataError& error) {
      error.Within(fmt::format("{}: {}", name, rows.typeName));
      throw;
    }
    if (rows.onlyFirst) break;
  }
}

int Database::Change(const std::string& sql, const SqlValues& values) {
  Borrowed statement(*this, sql);
  Bind(*statement, values);
  while (statement.Step()) {
  }
  // Read while the statement still holds the lock, or another thread's change could be counted
  // instead.
  return sqlite3_changes(connection->handle);
}

int Database::Store(const TableType& table, const std::string& sql, const void* record, bool onlyKey) {
  Borrowed statement(*this, sql);
  RowBinder binder(statement.Handle(), onlyKey ? table.primaryKey : nullptr);
  // Members isn't const, but the binder only reads the record.
  table.members(const_cast<void*>(record), binder);
  statement.Step();
  return sqlite3_changes(connection->handle);
}

// Builds the texts once for each TableType, told apart by address. The reference outlives the lock
// because an unordered_map doesn't move its entries.
const Database::TableSql& Database::SqlFor(const TableType& table) {
  const std::lock_guard lock(mutex);
  const auto [found, isNew] = tables.try_emplace(&table);
  TableSql& sql = found->second;
  if (!isNew) return sql;

  ColumnLister lister;
  table.listMembers(lister);
  const std::string quotedTable = Quoted(table.name);
  std::string definitions, names, places, changes, key;
  for (size_t i = 0; i < lister.columns.size(); ++i) {
    const auto& [column, type] = lister.columns[i];
    const char* comma = i == 0 ? "" : ", ";
    const std::string quoted = Quoted(column);
    // Numbered places let one bound value serve several spots. For id and name the update reads
    // SET "id" = ?1, "name" = ?2 WHERE "id" = ?1, with two values bound.
    const std::string place = fmt::format("?{}", i + 1);
    const bool isKey = table.primaryKey && column == table.primaryKey;
    // Indexed by ValueType::Column, so the order must match that enum; documents are stored as
    // TEXT.
    constexpr const char* typeNames[] = {"INTEGER", "REAL", "TEXT", "TEXT"};
    definitions += fmt::format("{}{} {}{}", comma, quoted, typeNames[type], isKey ? " PRIMARY KEY" : "");
    names += comma + quoted;
    places += comma + place;
    changes += fmt::format("{}{} = {}", comma, quoted, place);
    if (isKey) key = fmt::format("{} = {}", quoted, place);
  }
  sql.create = fmt::format("CREATE TABLE IF NOT EXISTS {} ({})", quotedTable, definitions);
  sql.insert = fmt::format("INSERT INTO {} ({}) VALUES ({})", quotedTable, names, places);
  if (!table.primaryKey) return sql;
  if (key.empty()) throw DataError(fmt::format("{} has no column {}", table.name, table.primaryKey), name);
  const std::string quotedKey = Quoted(table.primaryKey);
  sql.upsert = fmt::format("{} ON CONFLICT ({}) DO UPDATE SET {}", sql.insert, quotedKey, changes);
  sql.update = fmt::format("UPDATE {} SET {} WHERE {}", quotedTable, changes, key);
  sql.remove = fmt::format("DELETE FROM {} WHERE {} = ?", quotedTable, quotedKey);
  return sql;
}

Database::OpenTransaction::OpenTransaction(Database& database) : database(database), lock(database.mutex) {
  // Savepoints nest where BEGIN doesn't, and a repeated name means the innermost one. If this
  // throws, the destructor doesn't run and the count stays right.
  database.Execute("SAVEPOINT work");
  ++database.transactions;
}

Database::OpenTransaction::~OpenTransaction() {
  --database.transactions;
  if (committed) return;
  // SQLite has rolled back by itself after a full disk, and then there is nothing left to undo.
  sqlite3_exec(database.connection->handle, "ROLLBACK TO work; RELEASE work", nullptr, nullptr, nullptr);
}

// Releasing the outermost savepoint commits; an inner one merely joins the outer. If it throws,
// committed stays false and the destructor rolls back.
void Database::OpenTransaction::Commit() {
  database.Execute("RELEASE work");
  committed = true;
}
