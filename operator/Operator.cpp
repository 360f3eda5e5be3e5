#include "operator/Operator.h"

#include <spdlog/spdlog.h>

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/data/Records.h"
#include "operator/Limits.h"
#include "operator/endpoints/Endpoints.h"

namespace {

constexpr int64_t answersKept = 24 * 3600 * 1000;

std::string HeaderOf(const Request& request, const std::string& name) {
  const auto found = request.headers.find(name);
  return found == request.headers.end() ? "" : found->second;
}

// Roughly: what came, and what is kept for whoever asks again. Many rows at once are others' that had to go.
double BytesWritten(const Request& request, const Response& response, uint32_t rows) {
  constexpr uint32_t mostRows = 20, ofRow = 100;
  const size_t requestId = HeaderOf(request, "requestId").size(),
               kept = requestId > 0 ? response.body.size() : 0;
  return rows == 0 ? 0
                   : std::min(rows, mostRows) * ofRow + request.path.size() + request.body.size() +
                         requestId + kept;
}

}  // namespace

Operator::Operator(Options given)
    : options(std::move(given)),
      store(options.data.empty() ? options.data : options.data / "operator.db"),
      texts(options.files / "texts"),
      tokens(store),
      database(store),
      rooms(database.connections),
      identity(store, texts, tokens, options.data.empty() ? options.data : options.data / "outbox",
               options.passwordCost),
      customers(store, database),
      catalogue(Catalogue::Shared(options.files / "content")),
      publication(store, catalogue),
      ownership(store, customers, catalogue),
      packs(store, database, ownership, customers, catalogue),
      alerts(store, database, customers),
      seasons(options.files / "competition/seasons.json", texts, options.seasonLength),
      robots(store, database, catalogue),
      standings(store, seasons, robots, packs, texts, options.isShared),
      matches(store, customers, standings, seasons, ownership, *catalogue, rooms, options.matches),
      deeds(store, customers, standings, options.matches.shortestTurn),
      quests(store, customers, seasons, texts, options.files / "progression/quests.json"),
      favourites(store),
      achievements(store, customers, deeds, packs, alerts, favourites, texts,
                   options.files / "progression/achievements.json"),
      seasonPass(store, customers, packs, seasons, options.files / "progression/seasonpass.json"),
      board(store, database, ownership),
      trades(store, database, identity, ownership, customers, alerts, texts, catalogue),
      traders(store, database, customers, ownership, robots, alerts, board, trades, catalogue,
              options.isShared),
      forgottenGuests(store, customers) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS answer (
      uid TEXT, request TEXT, address TEXT NOT NULL, status INTEGER NOT NULL, body TEXT NOT NULL,
      given INTEGER NOT NULL, PRIMARY KEY (uid, request)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS answerByTime ON answer (given);
    CREATE TABLE IF NOT EXISTS published (file TEXT PRIMARY KEY, text TEXT NOT NULL))");
  AddEndpoints(*this);
  quests.has = [this](const std::string& customer, const std::string& need) {
    return need == "trading" ? trades.IsOpenTo(customer) : customers.HasFriend(customer);
  };
  customers.rankChanged = [this](const std::string& customer) { deeds.Saw(customer, "rankChange"); };
  Change([this] {
    PublishNodes();
    TellOfFormulas();
    database.Write(DataPath("dc/search/loadingTips"), ToJson(catalogue->Tips()), Now());
    // Games that have older ones ask for them.
    database.Write(DataPath("multiplayer_config/loadingTipsTimestamp"), catalogue->Written() / 1000, Now());
    robots.Enter(Now());
    database.EndAll(Now());  // connections of an operator that was killed
  });
}

// The operator's own nodes are files. One that was edited replaces what the database holds.
void Operator::PublishNodes() {
  for (const char* name : {"nodes", "content/nodes"}) {
    const std::filesystem::path folder = options.files / name;
    std::error_code missing;
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing)) {
      if (entry.path().extension() == ".json") files.push_back(entry.path().lexically_relative(folder));
    }
    std::sort(files.begin(), files.end());
    for (const auto& file : files) {
      const std::string text = ReadFile(folder / file), name = file.string();
      if (store.Has("SELECT 1 FROM published WHERE file = ? AND text = ?", name, text)) continue;
      database.Write(DataPath(std::filesystem::path(file).replace_extension().string()), ParseJson(text),
                     Now());
      store.Run("INSERT OR REPLACE INTO published VALUES (?, ?)", name, text);
    }
  }
}

void Operator::TellOfFormulas() {
  const std::string file = "content/formulas.json", text = ReadFile(options.files / file);
  if (store.Has("SELECT 1 FROM published WHERE file = ? AND text = ?", file, text)) return;
  ownership.TellOfFusions(Now());
  store.Run("INSERT OR REPLACE INTO published VALUES (?, ?)", file, text);
}

std::optional<Response> Operator::PassOn(const Request& request) {
  std::string_view path = request.path;
  constexpr std::string_view start = "connections/", end = "/rooms";
  if (request.method != "POST" || !path.starts_with(start) || !path.ends_with(end)) return {};
  path.remove_prefix(start.size());
  path.remove_suffix(std::min(end.size(), path.size()));
  const std::string connection(path), account = database.connections.AccountOf(connection);
  if (!HasTime(account, request.line)) return {};
  const double began = SecondsWorked();
  auto response = rooms.TakeAtOnce(connection, request.body, Now());
  Charge(account, request.line, SecondsWorked() - began, 0);
  return response;
}

Response Operator::Handle(const Request& request) {
  if (auto response = PassOn(request)) return std::move(*response);
  Exchange exchange{request};
  do {
    Answer({&exchange});
  } while (exchange.slow.Run());
  return std::move(exchange.response);
}

void Operator::Answer(const std::vector<Exchange*>& exchanges) {
  std::unique_lock lock(mutex);
  try {
    Store::Change changes(store);
    const int64_t now = Now();  // of them all: none comes after a turn of the season that it has missed
    seasonPass.Turn(now);
    database.Publish({});
    for (Exchange* exchange : exchanges) {
      Serve(*exchange, now);
      if (store.LostChanges()) throw DataError("the disk is full");
    }
    changes.Keep();
    database.connections.Deliver();
    Guarded("Sending mails", [this] { identity.SendMails(); });
    return;
  } catch (const std::exception& error) {
    database.Forget();
    database.connections.ForgetAll();
    if (exchanges.size() == 1) {
      spdlog::error("Nothing can be kept: {}", error.what());
      exchanges[0]->response = Failure();
      return;
    }
  }
  // One may have spoilt it for the others.
  lock.unlock();
  for (Exchange* exchange : exchanges) Answer({exchange});
}

// While one request is answered all others wait, and what it writes stays. So both are measured here, for
// whatever endpoint there will be.
void Operator::Serve(Exchange& exchange, int64_t now) {
  const double began = SecondsWorked();
  const uint32_t rowsBefore = store.RowsChanged();
  exchange.account.clear();
  exchange.waits = false;
  exchange.response = Attempt(exchange, now);
  const uint32_t rows = store.RowsChanged() - rowsBefore;
  exchange.hasChanged = rows > 0;
  Charge(exchange.account, exchange.request.line, SecondsWorked() - began,
         BytesWritten(exchange.request, exchange.response, rows));
}

void Operator::Charge(const std::string& account, const std::string& line, double seconds, double bytes) {
  if (!options.isShared) return;
  const auto take = [&](const std::string& whose, const Limit& time, const Limit& writing) {
    if (whose.empty()) return;
    shares.Take(time, whose, Now(), seconds);
    shares.Take(writing, whose, Now(), bytes);
  };
  take(account, limits::timeOfOne, limits::writingOfOne);
  take(line, limits::timeAtOne, limits::writingAtOne);
}

bool Operator::HasTime(const std::string& account, const std::string& line) const {
  return !shares.IsUsedUp(limits::timeOfOne, account, Now()) &&
         !shares.IsUsedUp(limits::timeAtOne, line, Now());
}

// An army of new players at one address shares what the address has. Whoever may trade isn't one of them, and
// their neighbours, who have written little, have more left.
void Operator::CheckDisk(const Call& call) const {
  const bool onlyAsks = call.request.method == "GET" && !call.request.headers.contains("requestId");
  if (onlyAsks || call.uid.empty()) return;  // or nobody there could sign in
  const double own = shares.Taken(limits::writingOfOne, call.uid, call.now);
  const bool isLittle = own + static_cast<double>(call.request.body.size()) < limits::little;
  const Limit& atOne = isLittle ? limits::littleWritingAtOne : limits::writingAtOne;
  if (own >= limits::writingOfOne.most ||
      (shares.IsUsedUp(atOne, call.request.line, call.now) && !trades.IsOpenTo(call.customerId)))
    throw AskLater();
}

Response Operator::Attempt(Exchange& exchange, int64_t now) {
  const Request& request = exchange.request;
  try {
    Call call{*this, request, exchange.slow, now};
    const Router::Endpoint& endpoint = router.Find(call);
    Recognise(call, endpoint.caller);
    exchange.account = call.uid;
    exchange.isMove = endpoint.caller == Caller::Line;
    exchange.waits = !HasTime(call.uid, request.line) && std::exchange(exchange.canWait, false);
    if (exchange.waits) return {};
    call.locale = texts.Choose(call.Query("locale", HeaderOf(request, "Accept-Language")));
    if (!exchange.isMove) CheckDisk(call);  // those are kept nowhere
    if (exchange.onlyHead) {
      if (call.uid.empty()) throw Refusal(413, "The request is too long", {}, 413);
      return {};
    }
    Store::Change change(store);
    Response response = CarryOutOnce(call, endpoint);
    change.Keep();
    database.Publish(HeaderOf(request, "requestId"));
    return response;
  } catch (const SlowWork::Wanted&) {
    database.Forget();
    return {};
  } catch (const Refusal& refusal) {
    database.Forget();
    return refusal.Answer();
  } catch (const DataError& error) {
    database.Forget();
    return BadRequest(error.what()).Answer();
  } catch (const std::exception& error) {
    database.Forget();
    // The rest of an address may hold what only the player should know.
    const size_t second = request.path.find('/', request.path.find('/') + 1);
    spdlog::error("{} {}: {}", request.method,
                  request.path.substr(0, std::min(second, request.path.find('?'))), error.what());
    return Failure();
  }
}

// Whose own device it is can make room on it.
Response Operator::Failure() const {
  const bool isFull = !options.isShared && !HasRoom(options.data);
  return isFull ? Refusal(507, "This device has no room left.", {}, 507).Answer()
                : Refusal(500, "The operator failed", {}, 500).Answer();
}

Response Operator::CarryOutOnce(Call& call, const Router::Endpoint& endpoint) {
  const std::string requestId = call.uid.empty() ? "" : HeaderOf(call.request, "requestId");
  if (requestId.empty()) return endpoint.handler(call);
  if (auto first = FindKept(call, requestId)) return std::move(*first);
  if (!HeaderOf(call.request, "takenBack").empty()) {
    const Response never = Refusal(410, "Taken back in time", {}, 410).Answer();
    Keep(call, requestId, never);
    return never;
  }
  const uint32_t before = store.RowsChanged();
  Response response = endpoint.handler(call);
  // Who only reads may do so again, and fills no disk.
  const bool isReading = store.RowsChanged() == before;
  if (response.status == 200 && !response.confidential && !isReading) Keep(call, requestId, response);
  return response;
}

void Operator::Recognise(Call& call, Caller caller) {
  if (caller == Caller::Line) {
    call.uid = database.connections.AccountOf(call.Part("connection"));
    return;
  }
  const bool bySession = caller == Caller::Session;
  std::string text = HeaderOf(call.request, bySession ? "sessionToken" : "Authorization");
  if (!bySession && text.starts_with("Bearer ")) text.erase(0, 7);
  if (text.empty() && caller == Caller::Anyone) return;
  const auto token = tokens.Find(bySession ? TokenKind::Session : TokenKind::Id, text, call.now);
  if (!token) throw Refusal(401, "Not signed in, or no longer", {}, 401);
  call.uid = token->uid;
  call.authenticated = token->authenticated;
  call.login = token->login;
  call.customerId = customers.IdOf(token->uid);
}

std::optional<Response> Operator::FindKept(const Call& call, const std::string& requestId) {
  std::optional<Response> answer;
  // The player may have chosen another language since.
  const auto withoutQuery = [](const std::string& address) { return address.substr(0, address.find('?')); };
  store.Each(
      [&](SQLite::Statement& row) {
        if (withoutQuery(row.getColumn(0)) != withoutQuery(call.request.method + " " + call.request.path))
          throw BadRequest("This requestId was used for another request");
        answer.emplace();
        answer->status = row.getColumn(1);
        answer->body = row.getColumn(2).getString();
      },
      "SELECT address, status, body FROM answer WHERE uid = ? AND request = ?", call.uid, requestId);
  return answer;
}

void Operator::Keep(const Call& call, const std::string& requestId, const Response& response) {
  const int64_t oldest = call.now - answersKept;
  // Answers from the future, or all of them old: the clock has jumped, or it was quiet for long. Nobody knows
  // their age then, and somebody may still ask again.
  store.Run("UPDATE answer SET given = ?1 WHERE given > ?1", call.now);
  store.Run("UPDATE answer SET given = ? WHERE (SELECT max(given) FROM answer) < ?", call.now, oldest);
  store.Run("DELETE FROM answer WHERE given < ?", oldest);
  store.Run("INSERT INTO answer VALUES (?, ?, ?, ?, ?, ?)", call.uid, requestId,
            call.request.method + " " + call.request.path, response.status, response.body, call.now);
}

void Operator::Tick() {
  constexpr int64_t pause = 1000;
  const int64_t now = Now();
  rooms.Expire(now);
  if (now < nextRound && nextRound <= now + pause) return;  // unless the clock was set back
  nextRound = now + pause;
  try {
    Change([&] {
      trades.Expire(now);
      traders.Act(now);
      customers.FinishLeaving(now);
      if (options.isShared) forgottenGuests.Remove(now);
    });
  } catch (const std::exception& error) {
    spdlog::error("Trades and guests have to wait: {}", error.what());
  }
}

void Operator::Change(const std::function<void()>& change) {
  const std::lock_guard lock(mutex);
  try {
    Store::Change kept(store);
    change();
    database.Publish({});
    kept.Keep();
  } catch (...) {
    database.Forget();
    database.connections.ForgetAll();
    throw;
  }
  database.connections.Deliver();
}

std::string Operator::Connect(std::function<void()> wake) {
  return database.connections.Open(std::move(wake));
}

void Operator::Disconnect(const std::string& connection) { Handle({"DELETE", "connections/" + connection}); }

std::vector<Json> Operator::TakeEvents(const std::string& connection) {
  std::vector<Json> events;
  for (const std::string& event : database.connections.Take(connection)) events.push_back(ParseJson(event));
  return events;
}
