#pragma once
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/data/Files.h"
#include "operator/Alerts.h"
#include "operator/Customers.h"
#include "operator/Favourites.h"
#include "operator/ForgottenGuests.h"
#include "operator/Identity.h"
#include "operator/Message.h"
#include "operator/Packs.h"
#include "operator/Router.h"
#include "operator/Shares.h"
#include "operator/Store.h"
#include "operator/Texts.h"
#include "operator/Tokens.h"
#include "operator/catalogue/Ownership.h"
#include "operator/catalogue/Publication.h"
#include "operator/competition/MatchBook.h"
#include "operator/database/RealtimeDatabase.h"
#include "operator/progression/Achievements.h"
#include "operator/progression/Deeds.h"
#include "operator/progression/Quests.h"
#include "operator/progression/SeasonPass.h"
#include "operator/rooms/MatchRoomDesk.h"
#include "operator/trading/Traders.h"
#include "operator/trading/Trades.h"
#include "operator/trading/TradingBoard.h"

// Everything the game asks of the outside, over one store on disk:
//
//   Operator host({.data = "save/operator", .now = EpochMilliseconds});
//   Response answer = host.Handle({"POST", "identity/anonymous"});      // {"idToken": ...}
//   host.Handle({"POST", "authorisation/session", R"({"token": "<idToken>"})"});   // {"token": ...}
//   host.Handle({"GET", "customers/100001/summary", "", {{"sessionToken", "<token>"}}});
//   host.Handle({"PUT", "database/cust_profiles/<id>/onlineV2", "1", {{"Authorization", "Bearer <token>"}}});
//
// What is pushed comes over a connection, in order, whenever the game takes it:
//
//   std::string line = host.Connect();
//   host.Handle({"PUT", "connections/" + line + "/listeners/7", R"({"path": "public"})"});
//   for (const Json& event : host.TakeEvents(line)) ...
//   // {"listener": "7", "type": "put", "path": "", "data": {...}}
//   host.Disconnect(line);  // carries out the writes left for that moment
//
// A request with a header "requestId" is carried out once: repeated, it gets the first answer. With a header
// "takenBack" it gets that, too, or isn't carried out any more. All functions may be called from any thread.
// New endpoints: see endpoints/Endpoints.h.
class Operator {
 public:
  struct Options {
    std::filesystem::path data;    // folder of the store and the outbox; empty keeps all in memory
    std::function<int64_t()> now;  // epoch milliseconds
    PasswordCost passwordCost = PasswordCost::Sound;
    std::filesystem::path files = ProjectRoot() / "operator";  // texts, nodes, content
    int64_t seasonLength = 7LL * 24 * 3600 * 1000;             // milliseconds of a league; events follow suit
    MatchBook::Rules matches = {};
    bool cheats = false;    // scripts may ask for levels, packs and cards
    bool isShared = false;  // with strangers: each gets a share of it, and nobody leads by beating robots
  };
  explicit Operator(Options options);

  Response Handle(const Request& request);

  // For a server, which has many requests at hand: they share one write to the disk. When afterwards
  // `slow.Run()` did something, the request is to be answered again.
  struct Exchange {
    Request request;
    bool onlyHead = false;  // may this caller send a long body?
    Response response = {};
    bool hasChanged = false;  // what is stored; some that only ask settle a match that is over
    SlowWork slow = {};
    std::string account = {};  // of the caller, once it is known
    bool isMove = false;
    // Whoever has taken much of the operator's time lately lets others go first: the request comes back
    // without an answer, and is to be brought again when nobody else waits.
    bool canWait = false, waits = false;
  };
  void Answer(const std::vector<Exchange*>& exchanges);
  // The moves of a match, which need neither the store nor a wait for others. Empty for anything else, and
  // when somebody else goes first: that is to be answered as all the rest.
  std::optional<Response> PassOn(const Request& request);
  // Several times a second, for what goes on without requests.
  void Tick();

  std::string Connect(std::function<void()> wake = {});
  void Disconnect(const std::string& connection);
  std::vector<Json> TakeEvents(const std::string& connection);

  // Runs a change by the operator itself, whole or not at all, and tells the listeners.
  void Change(const std::function<void()>& change);

  int64_t Now() const { return options.now(); }
  bool OffersCheats() const { return options.cheats; }

 private:
  const Options options;
  std::mutex mutex;

 public:
  // For endpoints, within a request, and for `Change`.
  Store store;
  Texts texts;
  Tokens tokens;
  RealtimeDatabase database;
  MatchRoomDesk rooms;
  Identity identity;
  Shares shares;
  Customers customers;
  const std::shared_ptr<const Catalogue> catalogue;
  Publication publication;
  Ownership ownership;
  Packs packs;
  Alerts alerts;
  const Seasons seasons;
  Robots robots;
  Standings standings;
  MatchBook matches;
  Deeds deeds;
  Quests quests;
  Favourites favourites;
  Achievements achievements;
  SeasonPass seasonPass;
  TradingBoard board;
  Trades trades;
  Traders traders;
  Router router;
  const std::filesystem::path& Files() const { return options.files; }

 private:
  ForgottenGuests forgottenGuests;
  std::atomic<int64_t> nextRound = 0;  // of what goes on without requests
  void PublishNodes();
  void TellOfFormulas();
  void Recognise(Call& call, Caller caller);
  void Serve(Exchange& exchange, int64_t now);
  Response Attempt(Exchange& exchange, int64_t now);
  // To the player and to their address, each of which has only so much.
  void Charge(const std::string& account, const std::string& line, double seconds, double bytes);
  bool HasTime(const std::string& account, const std::string& line) const;
  void CheckDisk(const Call& call) const;
  Response CarryOutOnce(Call& call, const Router::Endpoint& endpoint);
  std::optional<Response> FindKept(const Call& call, const std::string& requestId);
  void Keep(const Call& call, const std::string& requestId, const Response& response);
  Response Failure() const;
};
