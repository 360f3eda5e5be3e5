#include "services/LiveDatabase.h"

#include <algorithm>
#include <array>
#include <optional>
#include <set>

#include "engine/core/Clock.h"
#include "engine/data/Log.h"
#include "engine/data/Records.h"
#include "services/DataValues.h"
#include "services/DataVersion.h"
#include "services/Network.h"
#include "services/SignIn.h"
#include "services/UniqueId.h"
#include "services/WebAddress.h"

namespace {

constexpr double longestRead = 15;
constexpr double connectPause = 1;
constexpr int newsPerFrame = 300;  // thousands would hold the picture up
using Shared = std::shared_ptr<const DataVersion>;

std::string EncodePath(const std::string& path) {
  std::string encoded;
  for (size_t start = 0; start <= path.size();) {
    const size_t end = std::min(path.find('/', start), path.size());
    encoded += (start ? "/" : "") + EncodeAddressPart(std::string_view(path).substr(start, end - start));
    start = end + 1;
  }
  return encoded;
}

std::string TidyPath(const std::string& path) {
  std::string tidy;
  for (const char c : path) {
    if (c != '/' || (!tidy.empty() && tidy.back() != '/')) tidy += c;
  }
  if (tidy.ends_with('/')) tidy.pop_back();
  return tidy;
}

std::string LastKey(const std::string& path) { return path.substr(path.rfind('/') + 1); }

}  // namespace

struct LiveDatabase::Listening {
  DataListenerId id;
  DataEvent event;
  Ref<const Referable> owner;
  bool owned;
  DataReference::Listener listener;
  Shared told;  // null: nothing yet
  bool removed = false;
  bool Gone() const { return removed || (owned && !owner); }
};

// A place that is followed.
struct LiveDatabase::Watch {
  std::string path;
  bool synced = false;
  std::vector<std::shared_ptr<Listening>> listenings;

  std::string listener;  // its name on the connection; empty while the operator doesn't know it
  Shared server;         // null while it isn't known
  Shared view;           // what the operator sent, and own writes on top; null while it isn't known
  std::string error;
  std::string writer;              // of the change that is being told
  std::set<std::string> shown;     // writes that `server` holds already
  std::set<std::string> included;  // writes that the first value will hold
};

struct LiveDatabase::Write {
  std::string id;
  std::vector<std::pair<std::string, Json>> changes;
  int64_t time;
  bool kept = false;

  bool Touches(const Watch& watch) const {
    return std::ranges::any_of(changes, [&](const auto& change) {
      return DataValues::Below(watch.path, change.first) || DataValues::Below(change.first, watch.path);
    });
  }
};

LiveDatabase::LiveDatabase(Network& network, SignIn& signIn, const Clock& clock)
    : network(network), signIn(signIn), clock(clock), requests(network, signIn, clock) {
  signIn.changed.Add([this] { AccountChanged(); });
  AccountChanged();  // somebody may still be signed in from the last start
}

LiveDatabase::~LiveDatabase() = default;

// --- Connection ---

void LiveDatabase::Poll() {
  DropUnused();
  KeepConnected();
  if (line) {
    for (Json& event : line->Take()) Take(event);
  }
  requests.Poll();
  DropShownWrites();
  for (size_t i = 0; i < watches.size(); ++i) Tell(*watches[i]);
  TellNews();
}

void LiveDatabase::KeepConnected() {
  if (line && line->Ended()) LoseConnection();
  if (!line) {
    if ((watches.empty() && lastWrites.empty()) || clock.time < nextConnect) return;
    nextConnect = clock.time + connectPause;
    line = network.OpenLine();
  }
  if (connection.empty() && !line->Name().empty()) {
    connection = line->Name();
    for (const auto& [path, value] : lastWrites) SendLastWrite(path);
  }
  if (connection.empty()) return;
  for (const WatchPtr& watch : watches) {
    if (watch->listener.empty() && watch->error.empty()) Listen(watch);
  }
}

void LiveDatabase::LoseConnection() {
  line.reset();
  connection.clear();
  for (const WatchPtr& watch : watches) watch->listener.clear();
}

void LiveDatabase::AccountChanged() {
  const std::string present = signIn.Account() ? signIn.Account()->uid : "";
  if (present == user) return;
  const bool wasSomebody = !user.empty();
  user = present;
  // What was refused before may be allowed now.
  for (const WatchPtr& watch : watches) {
    if (!std::exchange(watch->error, {}).empty()) watch->listener.clear();
  }
  if (!wasSomebody) return;
  LoseConnection();
  lastWrites.clear();
}

void LiveDatabase::Listen(const WatchPtr& watch) {
  const std::string name = watch->listener = std::to_string(++lastId);
  requests.Add({.method = "PUT",
                .path = AddressPath("connections/{}/listeners/{}", connection, name),
                .body = JsonText({{"path", watch->path}}),
                .stillWanted = [watch, name] { return watch->listener == name; },
                .started =
                    [this, watch] {
                      watch->included.clear();
                      for (const WritePtr& write : writes) {
                        if (write->kept) watch->included.insert(write->id);
                      }
                    },
                .done =
                    [this, watch, name](const HttpResponse& response) {
                      if (response.Ok() || watch->listener != name) return;
                      if (response.status == 404) return LoseConnection();
                      watch->error = "refused with status " + std::to_string(response.status);
                      LogWarning("Listening to {} was {}", watch->path, watch->error);
                      Tell(*watch);
                    },
                .listens = true});
}

void LiveDatabase::Reset() {
  requests.Flush();
  network.Settle();  // the writes left for the end of the connection come last
  LoseConnection();
  lastWrites.clear();
  for (const WatchPtr& watch : watches) {
    for (const auto& listening : watch->listenings) listening->removed = true;
  }
  watches.clear();
  writes.clear();
  news.clear();
}

void LiveDatabase::SendLastWrite(const std::string& path) {
  const auto found = lastWrites.find(path);
  if (connection.empty()) return;  // sent when there is one
  const std::string address = AddressPath("connections/{}/onDisconnect/", connection) + EncodePath(path);
  const auto current = [this, name = connection] { return connection == name; };
  if (found == lastWrites.end()) {
    requests.Add({.method = "DELETE", .path = address, .stillWanted = current});
  } else {
    requests.Add({.method = "PUT", .path = address, .body = JsonText(found->second), .stillWanted = current});
  }
}

void LiveDatabase::Take(Json& event) {
  const std::string listener = ValueOr(event, "listener", ""), writer = ValueOr(event, "writer", "");
  const auto found = std::find_if(watches.begin(), watches.end(),
                                  [&](const WatchPtr& watch) { return watch->listener == listener; });
  if (listener.empty() || found == watches.end()) return;
  Watch& watch = **found;
  const std::string path = ValueOr(event, "path", "");
  if (!watch.included.empty()) watch.shown.merge(std::exchange(watch.included, {}));
  Json data = std::move(event["data"]);  // null when missing
  DataVersion server = watch.server ? *watch.server : DataVersion();
  if (ValueOr(event, "type", "") == "patch") {
    if (data.is_object())
      for (const auto& [child, value] : data.items()) server.Set(path + "/" + child, value);
  } else {
    server.Set(path, std::move(data));
  }
  watch.server = std::make_shared<const DataVersion>(std::move(server));
  if (!writer.empty()) watch.shown.insert(writer);
  watch.writer = writer;
  Refresh(watch);
  watch.writer.clear();
}

// --- Reading ---

LiveDatabase::Watch& LiveDatabase::WatchAt(const std::string& path) {
  for (const WatchPtr& watch : watches) {
    if (watch->path == path) return *watch;
  }
  watches.push_back(std::make_shared<Watch>());
  watches.back()->path = path;
  Refresh(*watches.back());
  return *watches.back();
}

void LiveDatabase::DropUnused() {
  std::erase_if(watches, [this](const WatchPtr& watch) {
    std::erase_if(watch->listenings, [](const auto& listening) { return listening->Gone(); });
    if (watch->synced || !watch->listenings.empty()) return false;
    if (!connection.empty() && !watch->listener.empty()) {
      requests.Add({.method = "DELETE",
                    .path = AddressPath("connections/{}/listeners/{}", connection, watch->listener),
                    .stillWanted = [this, name = connection] { return connection == name; },
                    .listens = true});
    }
    watch->listener.clear();
    return true;
  });
}

const LiveDatabase::Watch* LiveDatabase::Covering(const std::string& path) const {
  for (const WatchPtr& watch : watches) {
    if (watch->view && DataValues::Below(watch->path, path)) return watch.get();
  }
  return nullptr;
}

void LiveDatabase::Read(const std::string& path, std::function<void(const DataSnapshot&)> done) {
  if (const Watch* watch = Covering(path)) {
    DataSnapshot snapshot{LastKey(path), watch->view->At(DataValues::Below(watch->path, path)), {}};
    news.push_back([snapshot = std::move(snapshot), done = std::move(done)] { done(snapshot); });
    return;
  }
  requests.Add({.method = "GET",
                .path = "database/" + EncodePath(path),
                .longest = longestRead,
                .done = [path, done = std::move(done)](const HttpResponse& response) {
                  DataSnapshot snapshot{LastKey(path), {}, {}};
                  const auto value = response.Ok() ? TryParseJson(response.body) : std::nullopt;
                  if (value) {
                    snapshot.value = DataValues::Tidy(*value);
                  } else {
                    snapshot.error = response.Ok() ? "the answer makes no sense"
                                     : response.status
                                         ? "refused with status " + std::to_string(response.status)
                                         : response.error;
                    snapshot.unanswered = response.status == 0;
                    LogWarning("Reading {} failed: {}", path, snapshot.error);
                  }
                  done(snapshot);
                }});
}

// --- Writing ---

void LiveDatabase::Send(const std::string& path, const std::string& method,
                        std::vector<std::pair<std::string, Json>> changes, const Json& body, WriteDone done) {
  const auto write = std::make_shared<Write>(Write{UniqueId(), std::move(changes), clock.UtcNow()});
  writes.push_back(write);
  requests.Add({.method = method,
                .path = "database/" + EncodePath(path),
                .body = JsonText(body),
                .id = write->id,
                .done = [this, write, done = std::move(done)](const HttpResponse& response) {
                  Finish(write, response);
                  if (done) done(response.Ok());
                }});
  for (size_t i = 0; i < watches.size(); ++i) Refresh(*watches[i]);
  while (!telling && !news.empty()) TellNews();
}

void LiveDatabase::Finish(const WritePtr& write, const HttpResponse& response) {
  write->kept = response.Ok();
  if (write->kept) return;
  LogWarning("Writing {} was refused with status {}", write->changes.front().first, response.status);
  std::erase(writes, write);
  for (const WatchPtr& watch : watches) Refresh(*watch);
}

void LiveDatabase::DropShownWrites() {
  // In their order: an earlier one that stayed alone would be told as the newest.
  const auto unseen = std::ranges::find_if_not(writes, [this](const WritePtr& write) {
    return write->kept && std::ranges::all_of(watches, [&](const WatchPtr& watch) {
             return !write->Touches(*watch) || !watch->error.empty() || watch->shown.contains(write->id);
           });
  });
  writes.erase(writes.begin(), unseen);
  for (const WatchPtr& watch : watches) {
    std::erase_if(watch->shown, [this](const std::string& id) {
      return std::none_of(writes.begin(), writes.end(),
                          [&](const WritePtr& write) { return write->id == id; });
    });
  }
}

void LiveDatabase::Transact(const std::string& path, std::function<Json(const Json&)> change,
                            WriteDone done) {
  requests.Add(
      {.method = "GET", .path = "database/" + EncodePath(path), .done = [=, this](const HttpResponse& read) {
         const auto present = TryParseJson(read.body);
         if (!read.Ok() || !present) {
           if (done) done(false);
           return;
         }
         requests.Add({.method = "PUT",
                       .path = "database/" + EncodePath(path),
                       .body = JsonText(change(*present)),
                       .headers = {{"If-Match", read.Header("ETag")}},
                       .id = UniqueId(),
                       .done = [=, this](const HttpResponse& written) {
                         if (written.status == 412)
                           return Transact(path, change, done);  // somebody was faster
                         if (done) done(written.Ok());
                       }});
       }});
}

// --- Telling listeners ---

void LiveDatabase::Refresh(Watch& watch) {
  std::vector<WritePtr> unseen;
  std::ranges::copy_if(writes, std::back_inserter(unseen), [&](const WritePtr& write) {
    return !watch.shown.contains(write->id) && write->Touches(watch);
  });
  std::optional<DataVersion> view;
  if (watch.server && !unseen.empty()) view = *watch.server;
  for (const WritePtr& write : unseen) {
    for (const auto& [path, value] : write->changes) {
      if (const char* rest = DataValues::Below(path, watch.path)) {
        if (!view && FindMember(value, ".sv") && value.at(".sv").is_object()) continue;  // added to what?
        const Json present = view ? view->Whole() : Json();
        view = DataVersion(DataValues::Resolve(DataValues::At(value, rest), present, write->time));
      } else if (const char* below = DataValues::Below(watch.path, path); below && view) {
        view->Set(below, DataValues::Resolve(value, view->At(below), write->time));
      }
    }
  }
  const Shared now = view ? std::make_shared<const DataVersion>(std::move(*view)) : watch.server;
  if (!now || !watch.view || (now != watch.view && *now != *watch.view)) watch.view = now;
  Tell(watch);
}

void LiveDatabase::Tell(Watch& watch) {
  // A change reaches the children's listeners before those of the whole value.
  constexpr std::array order = {DataEvent::ChildRemoved, DataEvent::ChildAdded, DataEvent::ChildChanged,
                                DataEvent::Value};
  if (!watch.view && watch.error.empty()) return;
  for (const DataEvent event : order) {
    for (const auto& listening : watch.listenings) {
      if (listening->event == event && !listening->Gone()) Tell(watch, listening);
    }
  }
}

void LiveDatabase::Tell(Watch& watch, const std::shared_ptr<Listening>& listening) {
  if (!watch.view) {
    if (listening->told) return;
    listening->told = std::make_shared<const DataVersion>();
    if (listening->event == DataEvent::Value)
      news.push_back([listening, key = LastKey(watch.path), error = watch.error] {
        if (!listening->Gone()) listening->listener({key, {}, error});
      });
    return;
  }
  if (listening->told == watch.view) return;
  const Shared before = std::exchange(listening->told, watch.view);
  if (listening->event == DataEvent::Value) {
    news.push_back([listening, key = LastKey(watch.path), now = watch.view, writer = watch.writer] {
      if (!listening->Gone()) listening->listener({.key = key, .value = now->Whole(), .writer = writer});
    });
    return;
  }
  if (!before && listening->event != DataEvent::ChildAdded) return;
  DataVersion::Compare(before ? *before : DataVersion(), *watch.view, [&](const auto& old, const auto& now) {
    const DataEvent event = !now   ? DataEvent::ChildRemoved
                            : !old ? DataEvent::ChildAdded
                                   : DataEvent::ChildChanged;
    if (event != listening->event) return;
    news.push_back([listening, child = now ? now : old] {
      if (!listening->Gone()) listening->listener({child->key, child->value, {}});
    });
  });
}

// A portion of them.
void LiveDatabase::TellNews() {
  if (telling) return;  // what a listener causes is told after what it is hearing
  telling = true;
  for (int told = 0; !news.empty() && told < newsPerFrame; ++told) {
    const auto next = std::move(news.front());
    news.pop_front();
    try {
      next();
    } catch (const std::exception& error) {
      LogError("A database listener failed: {}", error.what());
    }
  }
  telling = false;
}

// --- References ---

Json ServerTimestamp() { return {{".sv", "timestamp"}}; }

DataReference::DataReference(LiveDatabase& database, std::string path)
    : database(&database), path(TidyPath(path)) {}

DataReference DataReference::Child(const std::string& childPath) const {
  return {*database, path + "/" + childPath};
}
DataReference DataReference::Push() const { return Child(database->pushKeys.Next(database->clock.UtcNow())); }
std::string DataReference::Key() const { return LastKey(path); }

Answer<DataSnapshot> DataReference::Read() const {
  const Answer<DataSnapshot> read;
  Read(read);
  return read;
}
void DataReference::Read(std::function<void(const DataSnapshot&)> done) const {
  database->Read(path, std::move(done));
}
void DataReference::KeepSynced(bool synced) const { database->WatchAt(path).synced = synced; }

void DataReference::Set(Json value, WriteDone done) const {
  database->Send(path, "PUT", {{path, value}}, value, std::move(done));
}
void DataReference::Update(Json children, WriteDone done) const {
  std::vector<std::pair<std::string, Json>> changes;
  for (const auto& [child, value] : children.items()) changes.emplace_back(Child(child).path, value);
  if (!changes.empty()) database->Send(path, "PATCH", std::move(changes), children, std::move(done));
}
void DataReference::Increment(int64_t amount, WriteDone done) const {
  Set({{".sv", {{"increment", amount}}}}, std::move(done));
}
void DataReference::Transaction(std::function<Json(const Json&)> change, WriteDone done) const {
  database->Transact(path, std::move(change), std::move(done));
}

void DataReference::SetOnDisconnect(Json value) const {
  database->lastWrites[path] = std::move(value);
  database->SendLastWrite(path);
}
void DataReference::CancelOnDisconnect() const {
  if (database->lastWrites.erase(path)) database->SendLastWrite(path);
}

DataListenerId DataReference::On(DataEvent event, const Referable* owner, Listener listener) const {
  const DataListenerId id = ++database->lastId;
  database->WatchAt(path).listenings.push_back(
      std::make_shared<LiveDatabase::Listening>(LiveDatabase::Listening{.id = id,
                                                                        .event = event,
                                                                        .owner = owner,
                                                                        .owned = owner != nullptr,
                                                                        .listener = std::move(listener)}));
  return id;
}
void DataReference::Off(DataListenerId id) const {
  for (const auto& watch : database->watches) {
    for (const auto& listening : watch->listenings) {
      if (listening->id == id) listening->removed = true;
    }
  }
}
