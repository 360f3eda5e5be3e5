#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/data/Json.h"
#include "operator/database/DataPath.h"

class Store;

// One JSON tree in the store. A row holds a single value or a list; objects are the rows below them, so a
// change to one value of a large tree touches one row. Nulls and empty objects and lists are not kept. Each
// row knows whose it is, so that what a writer has stored is known at any time.
class DataTree {
 public:
  explicit DataTree(Store& store);

  // The value as JSON text, "null" when there is none. Members come in the order of their keys.
  std::string ReadText(const DataPath& path);
  Json Read(const DataPath& path) { return ParseJson(ReadText(path)); }
  // The keys below a place, each with true; a single value as it is.
  Json ReadShallow(const DataPath& path);

  // Replaces what is there; null removes it. In the value, {".sv": "timestamp"} stands for `now` and
  // {".sv": {"increment": 2}} for the present number and 2 more.
  void Write(const DataPath& path, const Json& value, int64_t now) { Write({{path, value}}, now); }
  // Several places at once, none of which may lie within another.
  using Changes = std::vector<std::pair<DataPath, Json>>;
  struct Terms {
    std::string writer;  // empty: the operator, which isn't counted
    int64_t lifetime;    // milliseconds, kept in one row; 0: for good
  };
  // Returns for each place whether that changed anything: removing what isn't there doesn't.
  std::vector<bool> Write(const Changes& changes, int64_t now, const Terms& terms = {});
  void Count(const DataPath& path);     // one more, quickly: for a place that is nothing but a number
  void CountAll(const DataPath& path);  // the same for all such places below it
  int64_t BytesOf(const std::string& writer);
  // Removes what has outlived its time.
  void Expire(int64_t now);

 private:
  Store& store;

  struct Holder {
    DataPath path;
    Json value;
  };
  using Holders = std::map<std::string, Holder>;  // by store key
  // The single value or list that a place lies within, if any.
  std::optional<Holder> HolderOf(const DataPath& path);
  // The same, read once for all the changes within it.
  Holder* HolderOf(const DataPath& path, Holders& changing);
  std::string ReadRows(const std::string& key);
  Json Resolve(const DataPath& path, const Json& value, int64_t now, const Holder* holder);
  void Insert(const std::string& key, const Json& value, const std::string& writer, int64_t ends);
  void Remove(const std::string& key);
};
