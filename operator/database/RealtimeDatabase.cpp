#include "operator/database/RealtimeDatabase.h"

#include <algorithm>
#include <map>

#include "operator/Limits.h"
#include "operator/Message.h"
#include "operator/Store.h"

namespace {
constexpr size_t mostLastWrites = 50;  // of a connection
constexpr int64_t day = 24LL * 3600 * 1000;

// How many bytes of a player are kept. What only counts for a while counts apart, so that a long evening of
// matches doesn't keep the player from saving a deck, and nobody fills the board that all look at.
struct Shelf {
  const char *node, *name;
  int64_t most, lifetime;
};
constexpr Shelf diagnostics{"gameLog", "/diagnostics", limits::diagnosticsOfOne, 21 * day};
constexpr Shelf shelves[] = {
    diagnostics, {"basecamp", "/posts", limits::postsOfOne, 14 * day}, {"", "", limits::belongingsOfOne, 0}};

const Shelf& ShelfFor(const std::vector<DataPath>& paths) {
  return *std::ranges::find_if(shelves, [&](const Shelf& shelf) {
    return std::ranges::all_of(paths,
                               [&](const DataPath& path) { return DataPath(shelf.node).Contains(path); });
  });
}

Refusal Denied(const DataPath& path) { return {403, "No right to \"" + path.Text() + "\"", {}, 403}; }

std::string EventText(const std::string& listener, const char* type, const std::string& path,
                      const std::string& data, const std::string& writer) {
  return R"({"listener":)" + JsonText(listener) + R"(,"type":")" + type + R"(","path":)" + JsonText(path) +
         R"(,"data":)" + data + (writer.empty() ? "" : R"(,"writer":)" + JsonText(writer)) + "}";
}
}  // namespace

RealtimeDatabase::RealtimeDatabase(Store& store) : store(store), tree(store) {
  store.Define(R"(CREATE TABLE IF NOT EXISTS lastWill (
    connection TEXT, path TEXT, value TEXT NOT NULL, uid TEXT NOT NULL, customer TEXT NOT NULL,
    PRIMARY KEY (connection, path)))");
}

void RealtimeDatabase::Write(const DataPath& path, const Json& value, int64_t now) {
  tree.Write(path, value, now);
  changed.push_back({path});
}

void RealtimeDatabase::Count(const DataPath& path) {
  if (!counted.insert(path).second) return;
  tree.Count(path);
  changed.push_back({path});
}

void RealtimeDatabase::CheckRead(const Visitor& visitor, const DataPath& path) const {
  if (!MayRead(visitor, path)) throw Denied(path);
}

std::string RealtimeDatabase::ReadText(const Visitor& visitor, const DataPath& path) {
  CheckRead(visitor, path);
  return tree.ReadText(path);
}

Json RealtimeDatabase::ReadShallow(const Visitor& visitor, const DataPath& path) {
  CheckRead(visitor, path);
  return tree.ReadShallow(path);
}

void RealtimeDatabase::Write(const Visitor& visitor, const DataPath& path, const Json& value, int64_t now) {
  Change(visitor, {{path, value}}, now);
}

void RealtimeDatabase::Update(const Visitor& visitor, const DataPath& path, const Json& values, int64_t now) {
  if (!values.is_object()) throw BadRequest("An update takes an object");
  DataTree::Changes changes;
  for (const auto& [child, value] : values.items()) changes.emplace_back(path.Child(child), value);
  std::ranges::sort(changes, {}, &DataTree::Changes::value_type::first);
  for (size_t i = 1; i < changes.size(); ++i) {
    if (changes[i - 1].first.Contains(changes[i].first)) throw BadRequest("An update names a place twice");
  }
  if (!changes.empty()) Change(visitor, changes, now);
}

bool RealtimeDatabase::Allows(const Visitor& visitor, const std::vector<DataPath>& paths,
                              const std::function<void()>& change) {
  std::map<DataPath, Json> records;  // thousands of the places may lie within one
  // Only for who has a chance to write there: it may be the whole tree.
  const auto readAndChange = [&] {
    for (const DataPath& path : paths) {
      if (DataPath(diagnostics.node).Contains(path)) continue;  // long, and read by nobody
      const auto [record, isNew] = records.try_emplace(path.First(std::min<size_t>(path.Size(), 3)));
      if (isNew) record->second = tree.Read(record->first);
    }
    change();
  };
  if (!MayWrite(visitor, paths, tree, readAndChange)) return false;
  return !receive || std::ranges::all_of(records, [&](const auto& entry) {
    const auto& [record, before] = entry;
    return receive(visitor.customerId, record, before, tree.Read(record));
  });
}

void RealtimeDatabase::Change(const Visitor& visitor, const DataTree::Changes& changes, int64_t now) {
  Store::Change change(store);
  std::vector<DataPath> paths;
  for (const auto& [path, value] : changes) paths.push_back(path);
  const Shelf& shelf = ShelfFor(paths);
  const DataTree::Terms terms{(visitor.uid.empty() ? "nobody" : visitor.uid) + shelf.name, shelf.lifetime};
  if (shelf.lifetime) tree.Expire(now);
  const int64_t before = tree.BytesOf(terms.writer);
  std::vector<bool> haveChanged;
  if (!Allows(visitor, paths, [&] { haveChanged = tree.Write(changes, now, terms); }))
    throw Denied(paths.front());
  const int64_t after = tree.BytesOf(terms.writer);
  if (after > before && after > shelf.most) throw Refusal(413, "No more can be stored", {}, 413);
  change.Keep();
  for (size_t i = 0; i < paths.size(); ++i)
    changed.push_back({paths[i], haveChanged[i] ? std::nullopt : std::optional(visitor.uid)});
}

void RealtimeDatabase::Listen(const Visitor& visitor, const std::string& connection,
                              const std::string& listener, const DataPath& path) {
  CheckRead(visitor, path);
  connections.Listen(connection, visitor.uid, listener, path);
  connections.Send(connection, EventText(listener, "put", "", tree.ReadText(path), ""));
}

void RealtimeDatabase::WriteOnDisconnect(const Visitor& visitor, const std::string& connection,
                                         const DataPath& path, const Json& value, int64_t now) {
  connections.Check(connection, visitor.uid);
  {
    Store::Change rehearsal(store);  // refuses now what would fail then
    if (!Allows(visitor, {path}, [&] { tree.Write(path, value, now); })) throw Denied(path);
  }
  if (store.Value<size_t>("SELECT count(*) FROM lastWill WHERE connection = ?", connection) >= mostLastWrites)
    throw BadRequest("Too many writes for the end");
  store.Run("INSERT OR REPLACE INTO lastWill VALUES (?, ?, ?, ?, ?)", connection, path.Text(),
            JsonText(value), visitor.uid, visitor.customerId);
}

void RealtimeDatabase::CancelOnDisconnect(const Visitor& visitor, const std::string& connection,
                                          const DataPath& path) {
  connections.Check(connection, visitor.uid);
  store.Run("DELETE FROM lastWill WHERE connection = ? AND path = ?", connection, path.Text());
}

void RealtimeDatabase::End(const std::string& connection, int64_t now) {
  connections.Close(connection);
  struct Will {
    Visitor visitor;
    std::string path, value;
  };
  std::vector<Will> wills;
  store.Each(
      [&](SQLite::Statement& row) {
        wills.push_back({{row.getColumn(0), row.getColumn(1)}, row.getColumn(2), row.getColumn(3)});
      },
      "SELECT uid, customer, path, value FROM lastWill WHERE connection = ? ORDER BY rowid", connection);
  for (const Will& will : wills) {
    try {
      Write(will.visitor, DataPath(will.path), ParseJson(will.value), now);
    } catch (const Refusal&) {
      // What the player may no longer do, such as removing a record that has changed hands, is left undone.
    }
  }
  store.Run("DELETE FROM lastWill WHERE connection = ?", connection);
}

void RealtimeDatabase::EndAll(int64_t now) {
  std::vector<std::string> left;
  store.Each([&](SQLite::Statement& row) { left.push_back(row.getColumn(0)); },
             "SELECT DISTINCT connection FROM lastWill");
  for (const std::string& connection : left) End(connection, now);
}

void RealtimeDatabase::Publish(const std::string& writer) {
  counted.clear();
  std::set<std::pair<std::string, std::optional<std::string>>> seen;
  std::map<Connections::Listener, std::vector<DataPath>> news;
  for (const auto& [change, onlyFor] : std::exchange(changed, {})) {
    if (!seen.emplace(change.StoreKey(), onlyFor).second) continue;
    for (const Connections::Listener& listener : connections.ListenersAt(change, onlyFor))
      news[listener].push_back(change);
  }
  std::map<std::string, std::string> texts;  // many may listen to the same place
  const auto textAt = [&](const DataPath& path) -> const std::string& {
    std::string& text = texts[path.StoreKey()];
    if (text.empty()) text = tree.ReadText(path);
    return text;
  };
  for (const auto& [listener, changes] : news) {
    if (!connections.IsOpen(listener.connection)) continue;  // closed by what it was sent just now
    const DataPath& path = listener.path;
    const auto send = [&](const char* type, const std::string& place, const std::string& data) {
      connections.Send(listener.connection, EventText(listener.name, type, place, data, writer));
    };
    if (std::ranges::any_of(changes, [&](const DataPath& change) { return change.Contains(path); })) {
      send("put", "", textAt(path));
    } else if (changes.size() == 1) {
      send("put", changes[0].After(path.Size()).Text(), textAt(changes[0]));
    } else {
      std::string data;
      for (const DataPath& change : changes)
        data +=
            (data.empty() ? "{" : ",") + JsonText(change.After(path.Size()).Text()) + ":" + textAt(change);
      send("patch", "", data + "}");
    }
  }
  connections.Keep();
}

void RealtimeDatabase::Forget() {
  changed.clear();
  counted.clear();
  connections.Forget();
}
