#include "operator/database/RealtimeDatabase.h"

#include "operator/Message.h"
#include "operator/Store.h"

namespace {
Refusal Denied(const DataPath& path) { return {403, "No right to \"" + path.Text() + "\"", {}, 403}; }
}  // namespace

RealtimeDatabase::RealtimeDatabase(Store& store) : store(store), tree(store) {
  store.Define(R"(CREATE TABLE IF NOT EXISTS lastWill (
    connection TEXT, path TEXT, value TEXT NOT NULL, uid TEXT NOT NULL, customer TEXT NOT NULL,
    PRIMARY KEY (connection, path)))");
}

void RealtimeDatabase::Write(const DataPath& path, const Json& value, int64_t now) {
  tree.Write(path, value, now);
  changed.push_back(path);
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
  Store::Change change(store);
  const size_t known = changed.size();
  if (!MayWrite(visitor, path, tree, [&] { Write(path, value, now); })) {
    changed.resize(known);
    throw Denied(path);
  }
  change.Keep();
}

void RealtimeDatabase::Update(const Visitor& visitor, const DataPath& path, const Json& values, int64_t now) {
  if (!values.is_object()) throw BadRequest("An update takes an object");
  for (const auto& [child, value] : values.items()) Write(visitor, path.Child(child), value, now);
}

void RealtimeDatabase::Listen(const Visitor& visitor, const std::string& connection,
                              const std::string& listener, const DataPath& path) {
  CheckRead(visitor, path);
  connections.Listen(connection, visitor.uid, listener, path);
  connections.Send(connection,
                   {{"listener", listener}, {"type", "put"}, {"path", ""}, {"data", tree.Read(path)}});
}

void RealtimeDatabase::WriteOnDisconnect(const Visitor& visitor, const std::string& connection,
                                         const DataPath& path, const Json& value, int64_t now) {
  connections.Check(connection, visitor.uid);
  const size_t known = changed.size();
  {
    Store::Change rehearsal(store);  // refuses now what would fail then
    Write(visitor, path, value, now);
  }
  changed.resize(known);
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
  if (changed.empty()) return;
  const std::vector<DataPath> changes = std::exchange(changed, {});
  connections.EachListener(
      [&](const std::string& connection, const std::string& listener, const DataPath& path) {
        Json places = Json::object();  // what to send, by path below the listener's
        for (const DataPath& change : changes) {
          if (change.Contains(path)) {
            places = {{"", tree.Read(path)}};
            break;
          }
          if (path.Contains(change)) places[change.After(path.Size()).Text()] = tree.Read(change);
        }
        if (places.empty()) return;
        Json event = {{"listener", listener}};
        if (places.size() == 1) {
          event.update({{"type", "put"}, {"path", places.begin().key()}, {"data", *places.begin()}});
        } else {
          event.update({{"type", "patch"}, {"path", ""}, {"data", std::move(places)}});
        }
        if (!writer.empty()) event["writer"] = writer;
        connections.Send(connection, std::move(event));
      });
}
