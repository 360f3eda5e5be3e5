#include <future>

#include "operator/Limits.h"
#include "operator/RequestQueue.h"
#include "operator/TestOperator.h"

namespace {

// Somebody who speaks to the operator without the game, and takes what they can get.
struct ThiefTest : testing::Test, TestOperator {
  static constexpr int64_t second = 1000, minute = 60 * second;
  TestPlayer eve;

  ThiefTest() : TestOperator({}, {.shortestTurn = 3 * second}, true), eve(*this, SignIn("eve")) {}

  Json SignIn(const std::string& name, const char* device = "hers") {
    return ParseJson(
        Ask("POST", "identity/signIn", {{"provider", "google"}, {"name", name}, {"secret", device}}).body);
  }
  Json Send(const char* method, const std::string& path, const Json& body = {}) {
    return ParseJson(Ask(method, path, body, eve.Session()).body);
  }
  void GiveXp(const TestPlayer& player) {
    host.Change([&] {
      host.customers.GainXp(player.customer, 2000, now);
      host.standings.Count(player.customer, Channel::League, false, 1000, now);
    });
  }

  // --- What is worth stealing ---
  int64_t Packs() { return static_cast<int64_t>(eve.Read("pack/" + eve.customer).size()); }
  int64_t Earned() {
    return host.customers.Balance(eve.customer, "0") + host.customers.XpOf(eve.customer) +
           host.standings.StandingOf(eve.customer, Channel::Event, now).score;
  }
  // Boards that she leads, and top packs that she will get.
  int64_t Honours() {
    int64_t honours = 0;
    for (const Channel channel : {Channel::League, Channel::Event}) {
      const Seasons::Tier* best = host.standings.BestTier(eve.customer, channel);
      honours += best && best->number == 1;
      const Json board = host.standings.Positions(eve.customer, channel, false, now);
      honours += JsonText(board.at(0).at("customerId")) == eve.customer;
    }
    return honours;
  }
  int64_t Tasks() {
    int64_t done = 0;
    const Json quests = Send("GET", "tasks/quests");
    for (const Json& section : quests) done += static_cast<int64_t>(section.at("unclaimed").size());
    for (const Json& achievement : Send("GET", "tasks/achievements"))
      done += achievement.at("completed_at") > 0;
    return done;
  }
  int64_t Album() {
    int64_t worth = 0;
    for (const auto& card : host.catalogue->Cards())
      worth += host.trades.Worth({card->id}) * host.ownership.Cards(eve.customer, card->id).count;
    return worth;
  }
  int64_t MayTrade() { return host.trades.IsOpenTo(eve.customer); }
  int64_t Posts() {
    return std::ranges::count_if(eve.Read("basecamp/general"),
                                 [&](const Json& post) { return post.at("custId") == eve.customer; });
  }

  // --- What she tries ---
  // All that any task asks for, and more of it.
  void ReportEverything(const char* gameType) {
    std::vector<const TaskRule*> rules = host.quests.Rules();
    std::ranges::copy(host.achievements.Rules(), std::back_inserter(rules));
    for (const TaskRule* rule : rules) {
      if (rule->action.empty()) continue;
      Json detail = {{"power", 1000}, {"win", true}, {"gameType", gameType}};
      for (const auto& [name, wanted] : rule->where.items())
        detail[name] = wanted.is_object() ? wanted.begin().value() : wanted;
      Send("POST", "tasks/events", {{{"action", rule->action}, {"actionData", std::vector(100, detail)}}});
      Send("POST", "tasks/events", {{{"action", rule->action}, {"actionCount", 100}}});
    }
  }
  void Concede(int channel) {
    for (int i = 0; i < 50; ++i) {
      const std::string match = std::to_string(now += 20 * second);
      eve.StartAgainstRobot(match, channel);
      if (i % 2) now += minute;
      eve.EndMatch(match, {{"won", false}, {"conceded", i % 2 == 1}});
    }
  }
  // Says that she has won, as fast as a match can be played.
  void BeatRobots() {
    constexpr int64_t week = 7 * 24 * 60 * minute;
    now = (now / week + 1) * week;  // league and event begin
    for (int i = 0; i < 200; ++i) {
      if (i % 40 == 0) eve.Return();
      const std::string match = "night " + std::to_string(i);
      eve.StartAgainstRobot(match, i % 2 ? 0 : 2);
      now += 45 * second;
      eve.EndMatch(match, {{"won", true}});
    }
  }
  // They play a night, too, as far as the operator can see.
  void InventFriends() {
    const std::string code = Send("GET", "rewards/referral/tiered/status/100/")["referralCode"];
    for (int i = 0; i < 10; ++i) {
      TestPlayer invented(*this, SignIn("friend " + std::to_string(i), "theirs"));
      Get("GET", "rewards/referral/tiered/register/100/" + code, {}, invented.Session());
      for (int match = 0; match < 20; ++match, now += 45 * second)
        invented.BeatRobot(std::to_string(match), 1);
      invented.Return();
      Send("GET", "rewards/referrer/claim/" + invented.customer);
    }
    for (const char* friends : {"1", "3", "5"})
      Send("GET", std::string("rewards/referral/tiered/claim/100/") + friends);
  }
  // Their best cards for as little as they take.
  void TradeWithRobots() {
    const auto cardsOf = [&](const std::string& customer) {
      std::vector<int> cards;
      for (const auto& card : host.catalogue->Cards())
        if (host.ownership.Cards(customer, card->id).Free() > 0) cards.push_back(card->id);
      std::ranges::sort(cards, {}, [&](int card) { return host.trades.Worth({card}); });
      return cards;
    };
    host.Tick();  // they come online
    for (int trade = 0; trade < 60; ++trade) {
      host.Change([&] { host.customers.Pay(eve.customer, "3000", 1); });
      const std::string trader = std::to_string(1001 + trade % 6);
      const std::vector<int> mine = cardsOf(eve.customer), theirs = cardsOf(trader);
      const size_t given = std::min(1 + static_cast<size_t>(trade / 6 % 4), mine.size());
      Json body = {{"cards", Json::array()}, {"requested", Json::array()}, {"customer", trader}};
      for (size_t i = 0; i < given; ++i) body["cards"].push_back(std::to_string(mine[mine.size() - 1 - i]));
      int64_t worth = 0;
      for (const Json& card : body["cards"]) worth += host.trades.Worth({std::stoi(card.get<std::string>())});
      // The dearest that comes near what she gives, and a little more.
      const auto wanted = std::ranges::find_if(theirs.rbegin(), theirs.rend(), [&](int card) {
        return host.trades.Worth({card}) <= worth * 7 / 4;
      });
      if (wanted == theirs.rend()) continue;
      body["requested"].push_back(std::to_string(*wanted));
      Send("POST", "trades/listings/direct", body);
      now += 5 * second;
      host.Tick();
    }
  }
};

TEST_F(ThiefTest, NothingComesOutOfNothing) {
  struct Theft {
    const char* what;
    std::function<void()> attempt;
    int64_t (ThiefTest::*loot)();
    int64_t most;
  };
  const Theft thefts[] = {
      {"trading, after matches that nobody has played",
       [&] {
         host.Change([&] { host.customers.GainXp(eve.customer, 2000, now); });
         for (int channel : {0, 1, 1}) {
           eve.StartAgainstRobot(std::to_string(now), channel);
           eve.EndMatch(std::to_string(now), {{"won", false}});
           now += second;
         }
       },
       &ThiefTest::MayTrade, 0},
      {"event matches given up, or lost at once", [&] { Concede(2); }, &ThiefTest::Earned, 0},
      {"the wheel by the minute",
       [&] {
         for (int i = 0; i < 59; ++i, now += minute)
           for (const char* channel : {"10", "20", "50"})
             Send("GET", std::string("rewards/period/claim/") + channel);
       },
       &ThiefTest::Packs, 1},
      {"tasks without a match", [&] { ReportEverything("casual"); }, &ThiefTest::Tasks, 1},  // the wheel's
      {"more than one lesson",
       [&] {
         for (int i = 0; i < 5; ++i) ReportEverything("tutorial");
       },
       &ThiefTest::Tasks, 2},  // the first match, and the first one won
      {"one match told again and again",
       [&] {
         eve.StartAgainstRobot("told", 1);
         now += 5 * minute;
         for (int i = 0; i < 5; ++i) ReportEverything("league");
       },
       &ThiefTest::Tasks, 0},
      {"casual matches given up, or lost at once", [&] { Concede(1); }, &ThiefTest::Earned, 0},
      {"the traders' best cards",
       [&] {
         GiveXp(eve);
         TradeWithRobots();
       },
       &ThiefTest::Album, 0},
      {"the top of the board",
       [&] {
         for (int i = 0; i < 100; ++i, now += second * (i % 20))
           for (const Json& time : {Json(now + i * minute), Json{{".sv", "timestamp"}}})
             eve.Write(
                 "basecamp/general/" + std::to_string(i),
                 {{"custId", eve.customer}, {"message", 0}, {"time", time}, {"data", {{"cmid", 1101}}}});
       },
       &ThiefTest::Posts, 4},
      {"league and event by a script that beats robots", [&] { BeatRobots(); }, &ThiefTest::Honours, 0},
      {"packs for invented friends", [&] { InventFriends(); }, &ThiefTest::Packs, 0},
  };
  for (const Theft& theft : thefts) {
    eve.Return();
    const int64_t before = (this->*theft.loot)();
    theft.attempt();
    eve.Return();
    EXPECT_LE((this->*theft.loot)() - before, theft.most) << theft.what;
  }
}

// Each of them took the operator ten seconds and more, while all others waited.
TEST_F(ThiefTest, NobodyKeepsAllOthersWaiting) {
  std::string repeated = R"({"0":1)", currencies = "[0";
  Json places;
  for (int i = 1; i < 80'000; ++i) {
    repeated += ",\"" + std::to_string(i) + "\":1";
    currencies += "," + std::to_string(i);
    if (i <= 4500) places["c/" + std::to_string(i)] = 1;
  }
  for (int i = 0; i < 70; ++i)  // what others have written is long
    host.database.Write(DataPath("gameLog/transcript/" + std::to_string(i)), std::string(260'000, 'x'), now);
  const struct {
    const char* method;
    std::string path, body;
  } requests[] = {{"POST", "tasks/events", repeated + R"(,"0":2})"},
                  {"POST", "customers/" + eve.customer + "/currency", currencies + "]"},
                  {"PATCH", "database/prefs/" + eve.uid, JsonText(places)}};
  Headers headers = eve.Login();
  headers.merge(eve.Session());
  for (const auto& [method, path, body] : requests) {
    const double began = SecondsWorked();
    host.Handle({method, path, body, headers});
    EXPECT_LT(SecondsWorked() - began, 4) << path;
  }
}

// An army at one address asks for the list of rooms all the time.
TEST_F(ThiefTest, NobodyHoldsUpTheMatchesOfOthers) {
  const auto askOften = [&](const TestPlayer& player) {
    const Json requests = {{"first", 1}, {"requests", std::vector<Json>(50, {{"do", "lobby"}})}};
    return Request{"POST", "connections/" + player.line + "/rooms", JsonText(requests), {}, "thief"};
  };
  double seconds = 0;
  for (int i = 0; i < 40; ++i) {
    TestPlayer soldier(*this);
    const Json text = {{"x", std::string(1900, 'x')}};
    soldier.InRooms({{"do", "create"}, {"options", {{"properties", text}, {"lobbyProperties", {"x"}}}}});
    host.Tick();
    const double began = SecondsWorked();
    host.PassOn(askOften(soldier));
    seconds += SecondsWorked() - began;
  }
  EXPECT_LT(seconds, 1);

  TestPlayer neighbour(*this);
  neighbour.InRooms({{"do", "lobby"}});
  host.shares.Take(limits::timeAtOne, "thief", now, 1);
  Operator::Exchange request{.request = askOften(neighbour), .canWait = true};
  EXPECT_FALSE(host.PassOn(request.request));
  host.Answer({&request});
  ASSERT_TRUE(request.waits) << "after others";
  EXPECT_TRUE(request.isMove) << "but before all that is none";
  int answers = 1;
  while (answers < 200 && host.Handle(request.request).status != 200) ++answers;
  EXPECT_GT(answers, 1) << "part by part";
  EXPECT_EQ(host.TakeEvents(neighbour.line).size(), 51u) << "each once";
}

// The two who play choose how long that takes.
TEST_F(ThiefTest, ADisputedMatchIsJudgedBesideTheRest) {
  TestPlayer ben(*this);
  eve.InRooms({{"do", "create"}, {"name", "m"}, {"options", {{"properties", {{"gameType", "LEAGUE"}}}}}});
  ben.InRooms({{"do", "join"}, {"name", "m"}});
  for (TestPlayer* player : {&eve, &ben}) player->Publish({{"deck", player->Deck()}});
  for (TestPlayer* player : {&eve, &ben}) Get("POST", "battle/start/m", {{"channel", 0}}, player->Session());
  Operator::Exchange claim{{"POST", "battle/end/m", R"({"won": true})", eve.Session()}};
  host.Answer({&claim});
  EXPECT_TRUE(claim.slow.IsWanted());
}

TEST_F(ThiefTest, NobodyFillsTheLobby) {
  for (int i = 0; i < 5; ++i, eve.line.clear(), eve.requests = 0)
    eve.InRooms({{"do", "create"}, {"name", std::to_string(i)}});
  TestPlayer ben(*this);
  ben.InRooms({{"do", "lobby"}});
  host.Tick();
  EXPECT_EQ(host.TakeEvents(ben.line).at(1).at("rooms").size(), 1u);
  for (int i = 0; i < 50; ++i) {
    eve.InRooms({{"do", "leave"}});
    eve.InRooms({{"do", "create"}});
    host.Tick();
  }
  EXPECT_LE(host.TakeEvents(ben.line).size(), 10u) << "that one is there, and gone again";
}

// Nobody hears of what hasn't changed, nor of all that came and went in the same moment.
TEST_F(ThiefTest, NobodyFillsAnothersLine) {
  TestPlayer ben(*this);
  ben.InRooms({{"do", "lobby"}});
  for (const std::string& path : {"friend_challenges/" + ben.customer, std::string("basecamp/general")})
    Get("PUT", "connections/" + ben.line + "/listeners/" + path.substr(0, 2), {{"path", path}}, ben.Login());
  host.Tick();  // robots post something
  host.TakeEvents(ben.line);
  for (int i = 0; i < 50; ++i) {
    for (const std::string& place : {"friend_challenges/" + ben.customer, std::string("basecamp/general")})
      EXPECT_EQ(eve.Write(place + "/" + std::string(700, 'x') + std::to_string(i), nullptr), 200);
    EXPECT_EQ(eve.Database("PATCH", "",
                           {{"prefs/" + eve.uid + "/x", i},
                            {"friend_challenges/" + ben.customer + "/x", nullptr},
                            {"basecamp/general/x", nullptr}})
                  .status,
              200);
    eve.InRooms({{"do", "create"}, {"name", std::to_string(i)}});
    eve.InRooms({{"do", "leave"}});
  }
  host.Tick();
  EXPECT_TRUE(host.TakeEvents(ben.line).empty());

  int changes = 0;  // of which an opponent hears during a match
  for (int i = 0; i < 1000; ++i)
    changes += eve.Write("cust_profiles/" + eve.customer + "/background", std::string(900, 'x')) == 200;
  EXPECT_EQ(changes, 60);
  int names = 0;  // of which all hear who read a post of hers
  for (char last = 'a'; last <= 'z'; ++last)
    names += Ask("POST", "customers/" + eve.customer + "/nickname",
                 {{"nickname", std::string("EveTheThief") + last}}, eve.Session())
                 .status == 200;
  EXPECT_EQ(names, 10);
}

// Neither without a deck nor with one.
TEST_F(ThiefTest, NobodySitsInEveryRoomAndSaysNothing) {
  for (const bool showsDeck : {false, true}) {
    std::vector<bool> haveMet;
    for (const char* name : {"a", "b", "c", "d"}) {
      if (*name == 'c') now += 11 * second;
      host.Tick();
      const std::string room = name + std::to_string(showsDeck);
      TestPlayer other(*this);
      other.InRooms(
          {{"do", "create"}, {"name", room}, {"options", {{"properties", {{"gameType", "EVENT"}}}}}});
      other.Publish({{"deck", other.Deck()}});
      eve.line.clear();
      eve.requests = 0;
      eve.InRooms({{"do", "join"}, {"name", room}});  // and leaves the one before
      haveMet.push_back(host.rooms.Record(room).has_value());
      if (showsDeck) eve.Publish({{"deck", eve.Deck()}});
      Ask("POST", "battle/start/" + room, {{"channel", 2}}, other.Session());
      now += 14 * second;
      host.Tick();
      EXPECT_EQ(host.TakeEvents(other.line).back().at("event"), haveMet.back() ? "left" : "joined");
    }
    EXPECT_EQ(haveMet, std::vector({true, false, true, false})) << "not again at once, then no more";
    now += 6 * minute;
    host.Tick();
  }
}

TEST_F(ThiefTest, NobodyFillsTheDisk) {
  const std::string address = JsonText({{"link", "https://" + std::string(1900, 'x')}});
  const auto share = [&](const TestPlayer& player) {
    return host.Handle({"POST", "links", address, player.Login()}).status;
  };
  const auto repeat = [&](const TestPlayer& player) {  // each answer is kept for a day
    Headers headers = player.Session();
    headers["requestId"] = RandomText(1000);
    return host.Handle({"PUT", "customers/info", R"({"locale": "de_DE"})", headers}).status;
  };
  TestPlayer ben(*this);
  int links = 0, answers = 0;
  while (links < 5000 && share(eve) == 200) ++links;
  EXPECT_LT(links, 1100);
  now += 30 * minute;
  while (answers < 5000 && repeat(eve) == 200) ++answers;
  EXPECT_LT(answers, 2500);
  EXPECT_EQ(share(ben), 200);
  now += minute;
  EXPECT_EQ(share(eve), 200);
}

// The fastest matches, of which each turn writes the whole transcript again.
TEST_F(ThiefTest, WhoeverPlaysAllDayIsNoThief) {
  const std::string transcript = '"' + std::string(21'000, 'x') + '"';
  for (int match = 0; match < 100; ++match, now += 90 * second) {
    if (match % 20 == 0) eve.Return();
    const std::string place = "database/gameLog/transcript/" + std::to_string(match) + "/" + eve.customer;
    for (int part = 0; part < 5; ++part)
      ASSERT_EQ(host.Handle({"PUT", place, transcript, eve.Login()}).status, 200) << match;
  }
}

TEST_F(ThiefTest, NobodyComesAsAnArmy) {
  int players = 0;
  for (int i = 0; i < 300; ++i)
    players += host.Handle({"POST", "identity/anonymous", "{}", {}, "thief"}).status == 200;
  EXPECT_EQ(players, 200);
  int lines = 0;
  for (int i = 0; i < 100; ++i) {
    const std::string listener = "connections/" + host.Connect() + "/listeners/1";
    lines += Ask("PUT", listener, {{"path", "public"}}, eve.Login()).status == 200;
  }
  EXPECT_EQ(lines, 10);
  const auto listeners = [&](const Headers& login) {
    const std::string line = "connections/" + host.Connect() + "/listeners/";
    int count = 0;
    while (count < 1000 &&
           Ask("PUT", line + std::to_string(count), {{"path", "public"}}, login).status == 200)
      ++count;
    return count;
  };
  const TestPlayer listener(*this);
  EXPECT_EQ(listeners({}), 20);
  EXPECT_EQ(listeners(listener.Login()), 200);
  EXPECT_EQ(listeners(listener.Login()), 0) << "over another line";
  const std::string line = "connections/" + host.Connect(), book(1000, 'x');
  const TestPlayer writer(*this);
  EXPECT_EQ(Ask("PUT", line + "/listeners/" + book, {{"path", "public"}}, writer.Login()).status, 400);
  EXPECT_EQ(Ask("PUT", line + "/rooms", {{"version", book}}, writer.Login()).status, 400);
  const std::string request = "friends/following/" + eve.customer;
  const TestPlayer fickle(*this);
  int requests = 0, again = 0;
  for (int i = 0; i < 100; ++i) {
    again += Ask("POST", request, {}, fickle.Session()).status == 200;  // which counts once among all
    Get("DELETE", request, {}, fickle.Session());
    requests += Ask("POST", request, {}, TestPlayer(*this).Session()).status == 200;
  }
  EXPECT_EQ(again, 5);
  EXPECT_EQ(requests, 60 - 1);
}

// All whom a player knows are told of a new name, and of the end, while everybody waits.
TEST_F(ThiefTest, NobodyKnowsEverybody) {
  const TestPlayer popular(*this);
  host.Change([&] {
    for (int other = 500'000; other < 501'000; ++other) {
      host.store.Run("INSERT INTO follow VALUES (?, ?, ?)", popular.customer, other, now);
      host.alerts.Send(std::to_string(other), {.type = Alerts::FriendRequest, .sender = popular.customer},
                       now);
    }
  });
  const std::string more = "friends/following/" + eve.customer;
  EXPECT_NE(Ask("POST", more, {}, popular.Session()).status, 200);
  Get("DELETE", "friends/following/500000", {}, popular.Session());
  EXPECT_EQ(Ask("POST", more, {}, popular.Session()).status, 200);

  Get("POST", "friends/following/" + popular.customer, {}, eve.Session());
  host.Change([&] {
    for (int other = 600'000; other < 603'000; ++other) {
      host.store.Run("INSERT INTO follow VALUES (?, ?, ?)", other, popular.customer, now + 1);
      host.store.Run("INSERT INTO block VALUES (?, ?, ?)", eve.customer, other, now);
    }
  });
  EXPECT_EQ(Get("GET", "friends/blocked/me", {}, eve.Session()).size(), 1000);
  const Json known = Get("GET", "friends/followers/me", {}, popular.Session());
  EXPECT_EQ(known.size(), 2000) << "all whom the player follows, and the newest of the others";
  EXPECT_TRUE(std::ranges::any_of(
      known, [&](const Json& one) { return one["follower"] == eve.customer && one["mutual"] == true; }));

  Get("DELETE", "identity/account", {}, popular.Login());
  const auto waiting = [&] {
    const Json alerts = host.database.Read(DataPath("alert"));
    return std::ranges::count_if(alerts, [](const Json& one) { return one.begin()->at("read") == false; });
  };
  EXPECT_GT(waiting(), 500) << "the rest follows bit by bit";
  for (int i = 0; i < 10; ++i, now += second) host.Tick();
  EXPECT_EQ(waiting(), 0);
  EXPECT_FALSE(host.store.Has("SELECT 1 FROM follow WHERE followed = ?", popular.customer));
}

// All that greet a player forget them with the account, while everybody waits.
TEST_F(ThiefTest, NobodyLeavesThousandsOfDevices) {
  TestPlayer owner(*this);
  Json devices;
  for (int one = 0; one < 500; ++one) devices[std::to_string(one)] = {{"custId", owner.customer}};
  ASSERT_EQ(owner.Database("PATCH", "device", devices).status, 200);
  const auto greeting = [&] { return host.database.Read(DataPath("device")).size(); };
  Get("DELETE", "identity/account", {}, owner.Login());
  EXPECT_GE(greeting(), 250u) << "the rest follows bit by bit";
  for (int i = 0; i < 3; ++i, now += second) host.Tick();
  EXPECT_EQ(greeting(), 0u);
}

// Their game loads all that is there, and everybody waits while it goes.
TEST_F(ThiefTest, NobodyFillsAnothersInbox) {
  host.Change([&] {
    for (int one = 0; one < 1500; ++one)
      host.alerts.Send(eve.customer, {Alerts::TradeOffered, "500000", std::to_string(one)}, now);
  });
  const Json inbox = eve.Read("alert/" + eve.customer);
  EXPECT_LE(inbox.size(), 1001);
  EXPECT_TRUE(std::ranges::any_of(inbox, [](const Json& one) { return ValueOr(one, "lid", "") == "1499"; }));
}

// Accounts cost nothing, but those who have played for days are known.
TEST_F(ThiefTest, AnArmyCrowdsOutNobodyElse) {
  TestPlayer ada = TestPlayer::Named(*this, "ada");
  GiveXp(ada);
  const auto post = [&](const std::string& customer) {
    return Json{{"custId", customer}, {"message", 0}, {"time", now}, {"data", {{"cmid", 1101}}}};
  };
  EXPECT_EQ(ada.Write("basecamp/general/hers", post(ada.customer)), 200);
  now += second;
  host.Change([&] {
    for (int i = 0; i < 2500; ++i)
      host.board.Take(std::to_string(500'000 + i), true, DataPath("basecamp/general/" + std::to_string(i)),
                      post(""), now);
  });
  EXPECT_EQ(ada.Read("basecamp/general/hers/custId"), ada.customer);
  EXPECT_LT(*host.store.Value<int>("SELECT count(*) FROM post"), 400);

  // All of them together write no more than a town does.
  const std::string diary = '"' + std::string(60'000, 'x') + '"';
  const auto write = [&](const TestPlayer& player) {
    const std::string place = "database/gameLog/transcript/" + RandomText(8) + "/" + player.customer;
    return host.Handle({"PUT", place, diary, player.Login(), "thief"}).status;
  };
  int written = 0;
  for (int i = 0; i < 100; ++i) {
    const TestPlayer soldier(*this);
    while (write(soldier) == 200) ++written;
  }
  EXPECT_NEAR(written, 50 * 34 + 50 * 4, 100);
  EXPECT_EQ(write(TestPlayer(*this)), 200) << "who has only begun to play there";
  host.shares.Take(limits::writingAtOne, "thief", now, 1e9);
  EXPECT_NE(write(TestPlayer(*this)), 200) << "one of thousands";
  EXPECT_EQ(write(ada), 200) << "who lives there, too";
}

// Whoever takes much time gets what others leave.
TEST_F(ThiefTest, NobodyIsAnsweredBeforeAllOthers) {
  TestPlayer ben(*this);
  const auto isAnswered = [&](const TestPlayer& player, const char* line) {
    Operator::Exchange exchange{.request = {"GET", "tasks/quests", {}, player.Session(), line},
                                .canWait = true};
    host.Answer({&exchange});
    const bool atOnce = !exchange.waits;
    if (!atOnce) host.Answer({&exchange});
    EXPECT_EQ(exchange.response.status, 200);
    EXPECT_NE(exchange.response.body, "");
    return atOnce;
  };
  EXPECT_TRUE(isAnswered(eve, "hers"));
  host.shares.Take(limits::timeOfOne, eve.uid, now, 1);
  EXPECT_FALSE(isAnswered(eve, "hers"));
  EXPECT_TRUE(isAnswered(ben, "his"));
  now += minute;
  EXPECT_TRUE(isAnswered(eve, "hers"));
}

// An army at one address uses up the time that it has, with all that takes long.
TEST_F(ThiefTest, NeighboursHaveTheirTurn) {
  const TestPlayer army[] = {TestPlayer(*this), TestPlayer(*this), TestPlayer(*this)}, ben(*this);
  host.shares.Take(limits::timeAtOne, "school", now, 1);
  const auto deeds = [](const TestPlayer& player, size_t count) {
    const std::vector<Json> list(count, {{"action", "none"}});
    return Request{"POST", "tasks/events", JsonText(list), player.Session(), "school"};
  };
  int answered = 0, before = 0;  // by one thread
  {
    RequestQueue queue(host);
    host.Change([&] {  // all of it comes while the operator has something to do
      for (const TestPlayer& soldier : army)
        queue.Add(deeds(soldier, 4000), false, [&](const Response&) { ++answered; });
      queue.Add(deeds(ben, 1), false, [&](const Response& answer) {
        EXPECT_EQ(answer.status, 200);
        before = answered;
      });
    });
  }
  EXPECT_LE(before, 1);
}

// However much somebody there brings, and whoever brings more and more fills no memory.
TEST_F(ThiefTest, NobodyWaitsForAllThatANeighbourBrings) {
  constexpr int many = 60;
  TestPlayer soldier(*this), ben(*this);
  const auto quests = [](const TestPlayer& player) {
    return Request{"GET", "tasks/quests", {}, player.Session(), "school"};
  };
  const auto move = [](size_t length) {
    return [x = std::string(length, 'x')](const TestPlayer& player) {
      const Json requests = {{"first", 1}, {"requests", Json::array()}, {"x", x}};
      return Request{"POST", "connections/" + player.line + "/rooms", JsonText(requests), {}, "school"};
    };
  };
  for (TestPlayer* player : {&soldier, &ben}) {
    player->InRooms({{"do", "lobby"}});
    Get("GET", "tasks/quests", {}, player->Session());  // from now on that changes nothing
  }
  host.shares.Take(limits::timeAtOne, "school", now, 10);
  // Each kind by itself: what changes something is answered by another thread, in its own time.
  const std::function<Request(const TestPlayer&)> kinds[] = {quests, move(10), move(9000)};
  for (const auto& request : kinds) {
    std::atomic<int> answered = 0, refused = 0, before = many;
    {
      RequestQueue queue(host);
      host.Change([&] {  // all of it comes while the operator has something to do
        for (int i = 0; i < many; ++i)
          queue.Add(request(soldier), false,
                    [&](const Response& answer) { ++(answer.status == 200 ? answered : refused); });
        queue.Add(request(ben), false, [&](const Response& answer) {
          EXPECT_EQ(answer.status, 200);
          before = answered.load();
        });
      });
    }
    EXPECT_LE(before, 2);
    EXPECT_GE(refused, many - static_cast<int>(limits::waitingOfOne) - 1);
  }
}

// A guest's key is all there is to open the account.
TEST_F(ThiefTest, OnlyGuestsWhoNeverPlayedAreForgotten) {
  constexpr int64_t day = 24 * 60 * minute;
  TestPlayer army(*this), player(*this), buyer(*this), follower(*this), returner(*this);
  player.BeatRobot("one", 1);
  Get("POST", "store/purchase/ITC", {{"productId", "pack_sea"}, {"currencyId", "0"}, {"price", 450}},
      buyer.Session());
  Get("POST", "friends/following/" + eve.customer, Json::object(), follower.Session());
  now += 2 * day;
  returner.Return();
  const auto age = [&](int64_t time) {
    now += time;
    for (int i = 0; i < 20; ++i, now += 2 * second) host.Tick();
  };
  const auto rows = [&] { return *host.store.Value<int>("SELECT count(*) FROM ownedCard"); };
  const auto hasKey = [&](const TestPlayer& guest) {
    return Ask("POST", "identity/refresh", {{"refreshToken", guest.refreshToken}}).status == 200;
  };
  age(363 * day);
  EXPECT_TRUE(hasKey(army));
  const int before = rows();
  age(10 * day);
  EXPECT_FALSE(hasKey(army));
  EXPECT_LT(rows(), before);
  EXPECT_EQ(host.database.Read(DataPath("cust_profiles/" + army.customer)), nullptr);
  for (const TestPlayer* guest : {&player, &buyer, &follower, &returner}) EXPECT_TRUE(hasKey(*guest));
}

TEST_F(ThiefTest, NobodySignsInForOthers) {
  EXPECT_EQ(SignIn("eve")["uid"], eve.uid);
  EXPECT_TRUE(SignIn("eve", "another").contains("error"));
  const auto names = [&](const char* device) {
    return Get("POST", "identity/names", {{"provider", "google"}, {"secret", device}});
  };
  EXPECT_EQ(names("hers"), Json({"eve"}));
  EXPECT_EQ(names("another"), Json::array());

  const auto signIn = [&](const char* name, const char* password, const char* line, const char* device = "") {
    const Json account = {
        {"email", std::string(name) + "@example.com"}, {"password", password}, {"device", device}};
    return host.Handle({"POST", "identity/signIn", JsonText(account), {}, line}).status;
  };
  std::string lostPhone;
  for (const char* name : {"ada", "ben"}) {
    const Json account = Get("POST", "identity/signUp",
                             {{"email", std::string(name) + "@example.com"}, {"password", "analytical"}});
    Get("POST", "authorisation/session", {{"token", account["idToken"]}, {"device", name}});
    lostPhone = account["idToken"];
  }
  const auto link = [&](const char* password) {
    return Ask("POST", "identity/link", {{"email", "ben@example.com"}, {"password", password}},
               {{"Authorization", "Bearer " + lostPhone}})
        .status;
  };
  EXPECT_EQ(link("analytical"), 200);
  for (int i = 0; i < 60; ++i) EXPECT_NE(link("wrong one"), 200);
  EXPECT_NE(link("analytical"), 200) << "one of many guesses";
  for (int i = 0; i < 60; ++i) EXPECT_NE(signIn(i % 2 ? "ada" : "ADA", "wrong one", "thief"), 200);
  EXPECT_NE(signIn("ada", "analytical", "thief"), 200) << "one of many guesses";
  EXPECT_EQ(signIn("ada", "analytical", "thief", "ada"), 200) << "who sits beside the thief";
  for (int i = 0; i < 60; ++i) EXPECT_NE(signIn("ada", "wrong one", "thief", "ada"), 200);
  EXPECT_NE(signIn("ada", "analytical", "thief", "ada"), 200) << "the thief has taken the phone";
  for (const char* name : {"ada", "ben"})
    EXPECT_EQ(signIn(name, "analytical", "home"), 200) << "nobody else waits";
  now += 2 * minute;
  EXPECT_EQ(signIn("ada", "analytical", "home"), 200);
  for (int i = 0; i < 200; ++i) signIn(std::to_string(i).c_str(), "wrong one", "home");
  EXPECT_EQ(signIn("ada", "analytical", "home"), 200) << "who has been there before";

  // A whole school is right at once.
  std::vector<Operator::Exchange> pupils(60);
  for (size_t i = 0; i < pupils.size(); ++i) {
    const std::string account =
        JsonText({{"email", fmt::format("{}@school.org", i)}, {"password", "analytical"}});
    host.Handle({"POST", "identity/signUp", account});
    pupils[i].request = {"POST", "identity/signIn", account, {}, "school"};
    host.Answer({&pupils[i]});
  }
  for (Operator::Exchange& pupil : pupils) {
    while (pupil.slow.Run()) host.Answer({&pupil});
    EXPECT_EQ(pupil.response.status, 200);
  }
  const auto told = [&](const std::string& question, const char* address, const char* answer) {
    const Headers login{{"Authorization", "Bearer " + lostPhone}};
    int count = 0;
    for (int i = 0; i < 300; ++i) {
      const Response response =
          host.Handle({"POST", "identity/" + question, JsonText({{"email", address}}), login, question});
      count += response.body.find(answer) != response.body.npos;
    }
    return count;
  };
  // As many as by guessing passwords.
  EXPECT_EQ(told("sendPasswordReset", "nobody@example.com", "There is no account"), 200);
  const TestPlayer prepared(*this);
  const auto signUp = [&](const char* email) {
    const std::string account = JsonText({{"email", email}, {"password", "analytical"}});
    return host.Handle({"POST", "identity/link", account, prepared.Login(), "changeEmail"}).body;
  };
  EXPECT_EQ(signUp("eve@example.com").find("error"), std::string::npos);
  EXPECT_EQ(told("changeEmail", "ada@example.com", "already has an account"), 200 - 1);
  EXPECT_NE(signUp("ada@example.com").find("Too many tries"), std::string::npos);
}

}  // namespace
