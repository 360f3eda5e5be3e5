#pragma once
#include <atomic>
#include <cstddef>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/data/Records.h"

// A value for a "?" of an SQL text. A list stands for "IN ?" and may be as long as a table.
class SqlValue {
 public:
  template <class T>
  SqlValue(const T& from) {  // NOLINT: converts on purpose
    if constexpr (std::is_convertible_v<const T&, std::string_view>) {
      value = std::string(std::string_view(from));
    } else if constexpr (std::is_floating_point_v<T>) {
      value = static_cast<double>(from);
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
      value = static_cast<int64_t>(from);
    } else if constexpr (records::Holder<T>) {
      if (from) *this = SqlValue(*from);
    } else if constexpr (!std::is_null_pointer_v<T>) {
      static_assert(records::List<T>, "a value must be a number, a text, an optional or a list of these");
      value = JsonText(ToJson(from));
    }
  }

 private:
  std::variant<std::nullptr_t, int64_t, double, std::string> value;
  friend class Database;
};
using SqlValues = std::vector<SqlValue>;

// A record's table: named after the record, or by its `static constexpr const char* table`; rows are found by
// the column that its `static constexpr const char* primaryKey` names.
struct TableType {
  std::string_view name;
  const char* primaryKey;
  records::MembersFunction members;
  void (*listMembers)(MemberVisitor& visitor);
};
template <class T>
constexpr TableType MakeTableType() {
  TableType type{records::TypeName<T>(), nullptr, &records::VisitMembers<T>, [](MemberVisitor& visitor) {
                   T blank{};
                   blank.Members(visitor);
                 }};
  if constexpr (requires { T::table; }) type.name = T::table;
  if constexpr (requires { T::primaryKey; }) type.primaryKey = T::primaryKey;
  return type;
}
template <class T>
inline constexpr TableType tableType = MakeTableType<T>();

// An SQLite file. Columns map to records by name (letter case aside); nested records and lists are JSON text.
//
//   auto cards = database.Query<RWCardModel>("SELECT * FROM RWCardModel WHERE id IN ?", ids);
//
//   database.Transaction([&] { for (auto& card : cards) database.Upsert(card); });
//
// Values are always bound, as many as there are "?", or as one SqlValues. Failures throw DataError with the
// file's name. Threads may share a database; one waits while another is in a transaction.
class Database {
 public:
  // Opens the file, or makes it; ":memory:" lasts as long as this object.
  explicit Database(const std::filesystem::path& file);
  ~Database();
  // Works on a copy of the shipped file in the data folder. The copy is made anew when the shipped file is
  // newer, or when the copy is damaged, which is then set aside.
  static std::unique_ptr<Database> OpenShipped(const std::filesystem::path& shipped,
                                               const std::filesystem::path& dataFolder);

  // A record for each row, or the first column's values for a plain type.
  template <class T, class... Values>
  std::vector<T> Query(const std::string& sql, const Values&... values) {
    std::vector<T> rows;
    Select(sql, Bound(values...), RowsOf<T>(&rows, [](void* list) -> void* {
             return &static_cast<std::vector<T>*>(list)->emplace_back();
           }));
    return rows;
  }
  // The first row.
  template <class T, class... Values>
  std::optional<T> Single(const std::string& sql, const Values&... values) {
    std::optional<T> row;
    Rows rows =
        RowsOf<T>(&row, [](void* slot) -> void* { return &static_cast<std::optional<T>*>(slot)->emplace(); });
    rows.onlyFirst = true;
    Select(sql, Bound(values...), rows);
    return row;
  }
  // The first row's first value: a count, a greatest value. Zero or empty when there is none.
  template <class T, class... Values>
  T Scalar(const std::string& sql, const Values&... values) {
    return Single<T>(sql, values...).value_or(T{});
  }
  // Returns how many rows it changed.
  template <class... Values>
  int Execute(const std::string& sql, const Values&... values) {
    return Change(sql, Bound(values...));
  }

  template <class T>
  void CreateTable() {
    Execute(SqlFor(tableType<T>).create);
  }
  template <class T>
  void Insert(const T& record) {
    Store(tableType<T>, SqlFor(tableType<T>).insert, &record);
  }
  // Replaces the columns of the row with the record's primary key, or inserts it.
  template <class T>
  void Upsert(const T& record) {
    static_assert(tableType<T>.primaryKey, "the record needs a primaryKey");
    Store(tableType<T>, SqlFor(tableType<T>).upsert, &record);
  }
  // These return whether there was a row with the record's primary key.
  template <class T>
  bool Update(const T& record) {
    static_assert(tableType<T>.primaryKey, "the record needs a primaryKey");
    return Store(tableType<T>, SqlFor(tableType<T>).update, &record) > 0;
  }
  template <class T>
  bool Delete(const T& record) {
    static_assert(tableType<T>.primaryKey, "the record needs a primaryKey");
    return Store(tableType<T>, SqlFor(tableType<T>).remove, &record, true) > 0;
  }

  // Keeps all that `work` changes, or none of it when an exception leaves it. May be nested.
  template <class F>
  auto Transaction(F&& work) {
    OpenTransaction transaction(*this);
    if constexpr (std::is_void_v<decltype(work())>) {
      work();
      transaction.Commit();
    } else {
      auto result = work();
      transaction.Commit();
      return result;
    }
  }
  bool InTransaction() const { return transactions > 0; }

 private:
  struct Connection;
  struct Statement;
  class Borrowed;
  class OpenTransaction {
   public:
    explicit OpenTransaction(Database& database);
    ~OpenTransaction();
    void Commit();

   private:
    Database& database;
    const std::unique_lock<std::recursive_mutex> lock;
    bool committed = false;
  };
  // Where the rows of a query go.
  struct Rows {
    void* target;
    void* (*add)(void* target);
    records::MembersFunction members;  // null for a plain value
    const ValueType* type;
    std::string_view typeName;
    bool onlyFirst = false;
  };
  struct TableSql {
    std::string create, insert, update, upsert, remove;
  };

  const std::string name;
  std::recursive_mutex mutex;
  std::unique_ptr<Connection> connection;
  std::unordered_map<std::string, std::unique_ptr<Statement>> statements;
  std::unordered_map<const TableType*, TableSql> tables;
  std::atomic<int> transactions = 0;

  template <class T>
  static Rows RowsOf(void* target, void* (*add)(void*)) {
    if constexpr (Record<T>) {
      return {target, add, &records::VisitMembers<T>, nullptr, records::TypeName<T>()};
    } else {
      return {target, add, nullptr, &valueType<T>, "value"};
    }
  }
  template <class... Values>
  static SqlValues Bound(const Values&... values) {
    return {SqlValue(values)...};
  }
  static const SqlValues& Bound(const SqlValues& values) { return values; }

  void Select(const std::string& sql, const SqlValues& values, const Rows& rows);
  int Change(const std::string& sql, const SqlValues& values);
  int Store(const TableType& table, const std::string& sql, const void* record, bool onlyKey = false);
  const TableSql& SqlFor(const TableType& table);
  void Bind(Statement& statement, const SqlValues& values);
  [[noreturn]] void Fail(const std::string& sql);
};
