#include "operator/database/DataTree.h"

#include <algorithm>

#include "engine/data/Unicode.h"
#include "operator/Message.h"
#include "operator/Store.h"

namespace {

constexpr char separator = DataPath::separator;

std::string Below(const std::string& key) { return key.empty() ? key : key + separator; }
// The first text after all that lie below a key; nothing sorts after the root's.
std::string EndOfBelow(const std::string& key) {
  return key.empty() ? std::string("\xff") : key + static_cast<char>(separator + 1);
}

// Writes rows that come in key order as one nested JSON text.
class TextBuilder {
 public:
  void Add(std::string_view key, const std::string& value) {
    std::vector<std::string_view> keys;
    for (size_t end; (end = key.find(separator)) != key.npos; key.remove_prefix(end + 1))
      keys.push_back(key.substr(0, end));
    keys.push_back(key);

    size_t shared = 0;
    while (shared < open.size() && shared + 1 < keys.size() && open[shared] == keys[shared]) ++shared;
    text.append(open.size() - shared, '}');
    open.resize(shared);
    text += text.empty() ? "{" : ",";
    for (; shared + 1 < keys.size(); ++shared) {
      open.emplace_back(keys[shared]);
      text += JsonText(open.back()) + ":{";
    }
    text += JsonText(std::string(keys.back())) + ":" + value;
  }
  std::string Finish() { return text.empty() ? "null" : text + std::string(open.size() + 1, '}'); }

 private:
  std::string text;
  std::vector<std::string> open;  // the objects being written, outermost first
};

const Json* Descend(const Json& value, const DataPath& path) {
  const Json* found = &value;
  for (size_t i = 0; found && i < path.Size(); ++i) {
    if (found->is_array()) {
      const auto index = ToNumber<size_t>(path[i]);
      found = index && *index < found->size() ? &(*found)[*index] : nullptr;
    } else {
      found = FindMember(*found, path[i]);
    }
  }
  return found;
}

// Sets a value inside a list; a place that the list doesn't have makes an object of it.
void Place(Json& holder, const DataPath& path, size_t depth, const Json& value) {
  if (depth == path.Size()) {
    holder = value;
    return;
  }
  const std::string& key = path[depth];
  if (holder.is_array()) {
    const auto index = ToNumber<size_t>(key);
    if (index && *index < holder.size()) return Place(holder[*index], path, depth + 1, value);
    if (index && *index == holder.size()) return Place(holder.emplace_back(), path, depth + 1, value);
    Json object = Json::object();
    for (size_t i = 0; i < holder.size(); ++i) object[std::to_string(i)] = std::move(holder[i]);
    holder = std::move(object);
  } else if (!holder.is_object()) {
    holder = Json::object();
  }
  Place(holder[key], path, depth + 1, value);
}

}  // namespace

DataTree::DataTree(Store& store) : store(store) {
  const std::string columns =
      "(path TEXT PRIMARY KEY, value TEXT NOT NULL, writer TEXT NOT NULL DEFAULT '', ends INTEGER)";
  store.Define("CREATE TABLE IF NOT EXISTS node " + columns);
  store.DefineColumn("node", "writer", "TEXT NOT NULL DEFAULT ''");
  store.DefineColumn("node", "ends", "INTEGER");
  // An older file has no row ids: each look-up there reads the long values that it passes.
  if (store.Has("SELECT 1 FROM sqlite_schema WHERE name = 'node' AND sql LIKE '%WITHOUT ROWID'")) {
    Store::Change change(store);
    store.Define("CREATE TABLE newNode " + columns);
    store.Define(
        "INSERT INTO newNode SELECT * FROM node; DROP TABLE node; ALTER TABLE newNode RENAME TO node");
    change.Keep();
  }
  store.Define(R"(
    CREATE INDEX IF NOT EXISTS nodeByEnd ON node (ends) WHERE ends NOT NULL;
    CREATE TABLE IF NOT EXISTS stored (writer TEXT PRIMARY KEY, bytes INTEGER NOT NULL) WITHOUT ROWID;
    CREATE TRIGGER IF NOT EXISTS nodeAdded AFTER INSERT ON node WHEN new.writer <> '' BEGIN
      INSERT INTO stored VALUES (new.writer, length(CAST(new.path || new.value AS BLOB)))
        ON CONFLICT DO UPDATE SET bytes = bytes + excluded.bytes;
    END;
    CREATE TRIGGER IF NOT EXISTS nodeRemoved AFTER DELETE ON node WHEN old.writer <> '' BEGIN
      UPDATE stored SET bytes = bytes - length(CAST(old.path || old.value AS BLOB)) WHERE writer = old.writer;
    END)");
}

std::string DataTree::ReadText(const DataPath& path) {
  const std::string key = path.StoreKey();
  if (auto value = store.Value<std::string>("SELECT value FROM node WHERE path = ?", key)) return *value;
  std::string text = ReadRows(key);
  if (text != "null") return text;
  const auto holder = HolderOf(path);
  const Json* inside = holder ? Descend(holder->value, path.After(holder->path.Size())) : nullptr;
  return inside ? JsonText(*inside) : "null";
}

std::string DataTree::ReadRows(const std::string& key) {
  const std::string below = Below(key);
  TextBuilder text;
  store.Each(
      [&](SQLite::Statement& row) {
        text.Add(std::string_view(row.getColumn(0).getText()).substr(below.size()), row.getColumn(1));
      },
      "SELECT path, value FROM node WHERE path >= ? AND path < ? ORDER BY path", below, EndOfBelow(key));
  return text.Finish();
}

Json DataTree::ReadShallow(const DataPath& path) {
  const std::string key = path.StoreKey(), below = Below(key);
  Json children;
  std::string from = below;
  // Jumps from child to child without reading what lies below them.
  while (auto next = store.Value<std::string>(
             "SELECT path FROM node WHERE path >= ? AND path < ? ORDER BY path LIMIT 1", from,
             EndOfBelow(key))) {
    const std::string child = next->substr(below.size(), next->find(separator, below.size()) - below.size());
    if (children.is_null()) children = Json::object();
    AppendMember(children, child, true);
    from = EndOfBelow(below + child);
  }
  return children.is_null() ? Read(path) : children;
}

// Nothing else lies below a single value, so no row comes between it and the place.
std::optional<DataTree::Holder> DataTree::HolderOf(const DataPath& path) {
  const std::string key = path.StoreKey();
  const auto before = store.Value<std::string>("SELECT max(path) FROM node WHERE path < ?", key);
  if (!before || !key.starts_with(Below(*before))) return {};
  const auto depth = 1 + std::ranges::count(*before, separator);
  return Holder{path.First(static_cast<size_t>(depth)),
                ParseJson(*store.Value<std::string>("SELECT value FROM node WHERE path = ?", *before))};
}

DataTree::Holder* DataTree::HolderOf(const DataPath& path, Holders& changing) {
  const std::string key = path.StoreKey();
  if (auto known = changing.lower_bound(key);
      known != changing.begin() && key.starts_with(Below((--known)->first)))
    return &known->second;
  auto holder = HolderOf(path);
  if (!holder) return nullptr;
  const std::string above = holder->path.StoreKey();
  return &changing.emplace(above, std::move(*holder)).first->second;
}

int64_t DataTree::BytesOf(const std::string& writer) {
  return store.Value<int64_t>("SELECT bytes FROM stored WHERE writer = ?", writer).value_or(0);
}

void DataTree::Expire(int64_t now) { store.Run("DELETE FROM node WHERE ends <= ?", now); }

std::vector<bool> DataTree::Write(const Changes& changes, int64_t now, const Terms& terms) {
  const int64_t ends = terms.lifetime ? now + terms.lifetime : 0;
  std::vector<bool> haveChanged;
  Holders changing;
  for (const auto& [path, value] : changes) {
    if (path.IsRoot()) throw BadRequest("The whole database can't be replaced");
    Holder* holder = HolderOf(path, changing);
    const Json resolved = Resolve(path, value, now, holder);
    if (!holder) {
      const uint32_t rowsBefore = store.RowsChanged();
      Remove(path.StoreKey());
      Insert(path.StoreKey(), resolved, terms.writer, ends);
      haveChanged.push_back(store.RowsChanged() != rowsBefore);
      continue;
    }
    const DataPath inside = path.After(holder->path.Size());
    haveChanged.push_back(!resolved.is_null() || Descend(holder->value, inside));
    if (haveChanged.back()) Place(holder->value, inside, 0, resolved);
  }
  for (const auto& [key, holder] : changing) {
    Remove(key);
    Insert(key, holder.value, terms.writer, ends);
  }
  return haveChanged;
}

void DataTree::Count(const DataPath& path) {
  store.Run("INSERT INTO node VALUES (?, '1', '', NULL) ON CONFLICT DO UPDATE SET value = value + 1",
            path.StoreKey());
}

void DataTree::CountAll(const DataPath& path) {
  const std::string key = path.StoreKey();
  store.Run("UPDATE node SET value = value + 1 WHERE path >= ? AND path < ?", Below(key), EndOfBelow(key));
}

Json DataTree::Resolve(const DataPath& path, const Json& value, int64_t now, const Holder* holder) {
  if (value.is_array()) {
    Json list = Json::array();
    for (const Json& element : value)  // whose place counts, so that lists can't go too deep to be read
      list.push_back(Resolve(path.Child(std::to_string(list.size())), element, now, holder));
    return list;
  }
  if (!value.is_object()) return value;
  if (const Json* placeholder = FindMember(value, ".sv")) {
    if (*placeholder == "timestamp") return now;
    const Json* increment = FindMember(*placeholder, "increment");
    if (!increment || !increment->is_number()) throw BadRequest("Unknown placeholder");
    const Json* inside = holder ? Descend(holder->value, path.After(holder->path.Size())) : nullptr;
    const Json present = inside ? *inside : holder ? Json() : Read(path);
    if (!present.is_number()) return *increment;
    if (present.is_number_float() || increment->is_number_float())
      return present.get<double>() + increment->get<double>();
    int64_t sum = 0;
    if (__builtin_add_overflow(present.get<int64_t>(), increment->get<int64_t>(), &sum))
      throw BadRequest("The counter is full");
    return sum;
  }
  Json object = Json::object();
  for (const auto& [key, member] : value.items())
    AppendMember(object, key, Resolve(path.Child(key), member, now, holder));
  return object;
}

void DataTree::Insert(const std::string& key, const Json& value, const std::string& writer, int64_t ends) {
  const bool isWhole = ends && !value.empty();  // nobody will change a part of it
  if (value.is_object() && !isWhole) {
    for (const auto& [name, member] : value.items()) {
      DataPath::CheckKey(name);
      Insert(Below(key) + name, member, writer, ends);
    }
  } else if (!value.is_null() && !(value.is_array() && value.empty())) {
    store.Run("INSERT INTO node VALUES (?, ?, ?, nullif(?, 0))", key, JsonText(value), writer, ends);
  }
}

void DataTree::Remove(const std::string& key) {
  store.Run("DELETE FROM node WHERE path = ?", key);
  store.Run("DELETE FROM node WHERE path >= ? AND path < ?", Below(key), EndOfBelow(key));
}
