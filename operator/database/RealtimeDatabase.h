#pragma once
#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "operator/database/AccessRules.h"
#include "operator/database/Connections.h"
#include "operator/database/DataTree.h"

class Store;

// The JSON tree that players share: reading and writing under the access rules, telling listeners, and
// writes that are carried out when a player's connection ends.
class RealtimeDatabase {
 public:
  explicit RealtimeDatabase(Store& store);

  // For the operator's own use: no rules apply.
  Json Read(const DataPath& path) { return tree.Read(path); }
  void Write(const DataPath& path, const Json& value, int64_t now);
  // For a place that only says that something else has changed: one more, but once a request.
  void Count(const DataPath& path);
  // All such places below it, before anybody listens.
  void CountAll(const DataPath& path) { tree.CountAll(path); }

  // For players. A place that the visitor has no right to is refused with status 403.
  std::string ReadText(const Visitor& visitor, const DataPath& path);
  Json ReadShallow(const Visitor& visitor, const DataPath& path);
  void Write(const Visitor& visitor, const DataPath& path, const Json& value, int64_t now);
  // Changes the named places below `path`, all or none.
  void Update(const Visitor& visitor, const DataPath& path, const Json& values, int64_t now);

  void Listen(const Visitor& visitor, const std::string& connection, const std::string& listener,
              const DataPath& path);
  void WriteOnDisconnect(const Visitor& visitor, const std::string& connection, const DataPath& path,
                         const Json& value, int64_t now);
  void CancelOnDisconnect(const Visitor& visitor, const std::string& connection, const DataPath& path);
  // Carries out what was left for this end. The connection may be one of an operator that was killed.
  void End(const std::string& connection, int64_t now);
  void EndAll(int64_t now);

  // A request has succeeded: its changes reach the listeners with the next `connections.Deliver`. `writer`
  // names the request.
  void Publish(const std::string& writer);
  void Forget();

  Connections connections;
  // What players write within the access rules is judged here, and counts against their limits, even if it is
  // only rehearsed. Whoever sets this knows what they own and whom they block. The values are those of the
  // record, at most three names deep.
  std::function<bool(const std::string& customer, const DataPath& record, const Json& before,
                     const Json& after)>
      receive;

 private:
  Store& store;
  DataTree tree;
  struct News {
    DataPath path;
    // A write that changed nothing is told to its writer's game alone, which waits for that.
    std::optional<std::string> onlyFor = {};
  };
  std::vector<News> changed;
  std::set<DataPath> counted;  // in this request

  void Change(const Visitor& visitor, const DataTree::Changes& changes, int64_t now);
  bool Allows(const Visitor& visitor, const std::vector<DataPath>& paths,
              const std::function<void()>& change);
  void CheckRead(const Visitor& visitor, const DataPath& path) const;
};
