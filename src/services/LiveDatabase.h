#pragma once
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Answer.h"
#include "engine/core/Ref.h"
#include "engine/data/Json.h"
#include "services/DatabaseRequests.h"
#include "services/PushKeys.h"

class Clock;
class EventLine;
class LiveDatabase;
class Network;
class SignIn;

// What a place held at one moment.
struct DataSnapshot {
  std::string key;          // the last part of its path
  Json value;               // members in key order
  std::string error;        // why it couldn't be read; the value is null then
  bool unanswered = false;  // because nobody answered
  std::string writer;       // the request that has just changed it, if that is known
  bool Exists() const { return !value.is_null(); }
  std::string RawJson() const { return JsonText(value); }
};

enum class DataEvent { ChildAdded, ChildChanged, ChildRemoved, Value };
using DataListenerId = int;
using WriteDone = std::function<void(bool written)>;

// A place in the live database. Cheap to copy.
class DataReference {
 public:
  DataReference() = default;
  DataReference(LiveDatabase& database, std::string path);
  explicit operator bool() const { return database; }

  DataReference Child(const std::string& childPath) const;
  // A new child, whose key sorts after those made before.
  DataReference Push() const;
  const std::string& Path() const { return path; }
  std::string Key() const;

  Answer<DataSnapshot> Read() const;
  void Read(std::function<void(const DataSnapshot&)> done) const;
  // Follows the place without a listener, so that reading it needs no wait.
  void KeepSynced(bool synced) const;

  // Own writes reach own listeners before these return. `done` hears later whether the write was kept;
  // a refused one is taken back. {".sv": "timestamp"} stands for the operator's time.
  void Set(Json value, WriteDone done = {}) const;
  void Update(Json children, WriteDone done = {}) const;  // all or none; names may be paths
  void Remove(WriteDone done = {}) const { Set(nullptr, std::move(done)); }
  void Increment(int64_t amount = 1, WriteDone done = {}) const;
  // Calls `change` with the present value, again if somebody else was faster, and sets what it returns.
  void Transaction(std::function<Json(const Json&)> change, WriteDone done = {}) const;

  // Carried out by the operator when this game's connection ends, in whatever way.
  void SetOnDisconnect(Json value) const;
  void RemoveOnDisconnect() const { SetOnDisconnect(nullptr); }
  void CancelOnDisconnect() const;

  // A listener with an owner ends with it. Initial children come in key order, before the first value.
  using Listener = std::function<void(const DataSnapshot&)>;
  DataListenerId On(DataEvent event, const Referable* owner, Listener listener) const;
  void Off(DataListenerId id) const;  // also from within the listener

 private:
  LiveDatabase* database = nullptr;
  std::string path;
};

// {".sv": "timestamp"}
Json ServerTimestamp();

// The client of the operator's shared JSON tree. One connection brings the changes; when it breaks, a new one
// is opened and everything is listened to again.
class LiveDatabase {
 public:
  LiveDatabase(Network& network, SignIn& signIn, const Clock& clock);
  ~LiveDatabase();

  DataReference Reference(std::string path) { return {*this, std::move(path)}; }
  // Ends the connection, which carries out the writes left for that moment, and forgets those and all
  // listeners. For signing out and for the end of the game, while the account is still signed in.
  void Reset();

  // Once a frame.
  void Poll();

 private:
  friend class DataReference;
  struct Listening;
  struct Watch;
  struct Write;
  using WatchPtr = std::shared_ptr<Watch>;
  using WritePtr = std::shared_ptr<Write>;

  Network& network;
  SignIn& signIn;
  const Clock& clock;
  DatabaseRequests requests;
  PushKeys pushKeys;

  std::unique_ptr<EventLine> line;
  std::string connection;  // its name; empty while there is none
  std::string user;        // whose connection it is
  double nextConnect = 0;

  std::vector<WatchPtr> watches;
  std::vector<WritePtr> writes;  // those that the operator's events don't show yet
  std::map<std::string, Json> lastWrites;
  int lastId = 0;

  std::deque<std::function<void()>> news;
  bool telling = false;

  // --- Connection ---
  void KeepConnected();
  void LoseConnection();
  void AccountChanged();
  void Listen(const WatchPtr& watch);
  void SendLastWrite(const std::string& path);
  void Take(Json& event);

  // --- Reading ---
  Watch& WatchAt(const std::string& path);
  const Watch* Covering(const std::string& path) const;
  void Read(const std::string& path, std::function<void(const DataSnapshot&)> done);
  void DropUnused();

  // --- Writing ---
  void Send(const std::string& path, const std::string& method,
            std::vector<std::pair<std::string, Json>> changes, const Json& body, WriteDone done);
  void Transact(const std::string& path, std::function<Json(const Json&)> change, WriteDone done);
  void Finish(const WritePtr& write, const HttpResponse& response);
  void DropShownWrites();

  // --- Telling listeners ---
  void Refresh(Watch& watch);
  void Tell(Watch& watch);
  void Tell(Watch& watch, const std::shared_ptr<Listening>& listening);
  void TellNews();
};
