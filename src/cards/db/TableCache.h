#pragma once
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/data/Sql.h"

// Records that many may hold and nobody changes.
template <class T>
using Shared = std::shared_ptr<const T>;
template <class T>
using SharedList = std::vector<Shared<T>>;

// A whole table in memory, so that a lookup needs no query. It is read when it is first needed, and again
// after a change. Any thread may ask.
template <class T>
class TableCache {
 public:
  struct Rows {
    SharedList<T> all;  // in the table's order
    std::unordered_map<int, Shared<T>> byId;
    std::unordered_map<std::string, Shared<T>> byCode;
  };

  std::shared_ptr<const Rows> Get(Database& database) {
    std::unique_lock lock(mutex);
    if (rows) return rows;
    const int readAt = changes;
    lock.unlock();
    auto read = Read(database);
    lock.lock();
    // What a transaction has written so far may never be kept, and isn't for other threads to see.
    if (readAt == changes && !database.InTransaction()) rows = read;
    return read;
  }
  void Forget() {
    const std::lock_guard lock(mutex);
    rows = nullptr;
    ++changes;
  }
  int Changes() {
    const std::lock_guard lock(mutex);
    return changes;
  }

 private:
  std::mutex mutex;
  std::shared_ptr<const Rows> rows;
  int changes = 0;

  static std::shared_ptr<const Rows> Read(Database& database) {
    auto read = std::make_shared<Rows>();
    for (T& record : database.Query<T>("SELECT * FROM " + std::string(tableType<T>.name))) {
      auto row = std::make_shared<const T>(std::move(record));
      read->byId.emplace(row->id, row);
      if constexpr (requires { row->code; }) {
        read->byCode.emplace(row->code, row);
      } else {
        read->byCode.emplace(row->key, row);
      }
      read->all.push_back(std::move(row));
    }
    return read;
  }
};
