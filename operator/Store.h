#pragma once
#include <SQLiteCpp/SQLiteCpp.h>

#include <filesystem>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "operator/FolderLock.h"

// The operator's one store on disk. Statements are compiled once and values are always bound:
//
//   store.Run("UPDATE customer SET nickname = ? WHERE id = ?", nickname, id);
//   auto name = store.Value<std::string>("SELECT nickname FROM customer WHERE id = ?", id);
//   store.Each([&](SQLite::Statement& row) { ... row.getColumn(0).getInt64() ... }, "SELECT ...", id);
class Store {
 public:
  // Where a damaged file was moved to, so that a new one can begin; empty when it is sound.
  static std::filesystem::path SetAsideIfDamaged(const std::filesystem::path& file);

  // An empty path keeps everything in memory.
  explicit Store(const std::filesystem::path& file);

  // Creates tables that aren't there yet.
  void Define(const std::string& schema) { database.exec(schema); }
  // Adds a column to a table that may be older than it.
  void DefineColumn(const std::string& table, const std::string& column, const std::string& type);

  // Returns the number of rows changed.
  template <class... Values>
  int Run(const char* sql, const Values&... values) {
    Borrowed statement(*this, sql);
    Bind(*statement, values...);
    return statement->exec();
  }
  template <class Visitor, class... Values>
  void Each(Visitor&& visit, const char* sql, const Values&... values) {
    Borrowed statement(*this, sql);
    Bind(*statement, values...);
    while (statement->executeStep()) visit(*statement);
  }
  // The first column of the first row; empty when there is no row, or a null.
  template <class T, class... Values>
  std::optional<T> Value(const char* sql, const Values&... values) {
    std::optional<T> result;
    Borrowed statement(*this, sql);
    Bind(*statement, values...);
    if (statement->executeStep() && !statement->isColumnNull(0)) result = Read<T>(statement->getColumn(0));
    return result;
  }
  template <class... Values>
  bool Has(const char* sql, const Values&... values) {
    Borrowed statement(*this, sql);
    Bind(*statement, values...);
    return statement->executeStep();
  }
  int64_t LastId() const { return database.getLastInsertRowid(); }
  // Ever; begins again at 0 when there are too many to count.
  uint32_t RowsChanged() const { return static_cast<uint32_t>(database.getTotalChanges()); }
  // A full disk ends the transaction by itself, with all the changes in it.
  bool LostChanges() const;

  // Takes back what was done since its creation, unless kept. They nest.
  class Change {
   public:
    explicit Change(Store& store);
    ~Change();
    Change(const Change&) = delete;
    Change& operator=(const Change&) = delete;
    void Keep();

   private:
    Store& store;
    bool open = true;
  };

 private:
  // A compiled statement in use; a nested use of the same text gets one of its own.
  class Borrowed {
   public:
    Borrowed(Store& store, const char* sql);
    ~Borrowed();
    Borrowed(const Borrowed&) = delete;
    Borrowed& operator=(const Borrowed&) = delete;
    SQLite::Statement& operator*() { return *statement; }
    SQLite::Statement* operator->() { return statement.get(); }

   private:
    std::vector<std::unique_ptr<SQLite::Statement>>& shelf;
    std::unique_ptr<SQLite::Statement> statement;
  };

  template <class... Values>
  static void Bind(SQLite::Statement& statement, const Values&... values) {
    int index = 0;
    (BindOne(statement, ++index, values), ...);
  }
  template <class T>
  static void BindOne(SQLite::Statement& statement, int index, const T& value) {
    if constexpr (std::is_integral_v<T>) {
      statement.bind(index, static_cast<int64_t>(value));
    } else {
      statement.bind(index, value);
    }
  }
  template <class T>
  static T Read(const SQLite::Column& column) {
    if constexpr (std::is_same_v<T, std::string>) {
      return column.getString();
    } else if constexpr (std::is_floating_point_v<T>) {
      return static_cast<T>(column.getDouble());
    } else {
      return static_cast<T>(column.getInt64());
    }
  }

  const FolderLock lock;
  SQLite::Database database;
  std::unordered_map<std::string, std::vector<std::unique_ptr<SQLite::Statement>>> statements;
  int changesOpen = 0;
};
