#include "operator/TestOperator.h"

namespace {

// Somebody who speaks to the operator without the game, and takes what they can get.
struct ThiefTest : testing::Test, TestOperator {
  static constexpr int64_t second = 1000, minute = 60 * second;
  TestPlayer eve;

  ThiefTest() : TestOperator({}, {.shortestTurn = 3 * second}), eve(*this, SignIn("eve")) {}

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
  int64_t LeaguePoints() { return host.standings.StandingOf(eve.customer, Channel::League, now).score; }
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
  // Their best cards for as little as they take.
  void TradeWithRobots() {
    const auto cardsOf = [&](const std::string& customer) {
      std::vector<int> cards;
      for (const auto& card : host.catalogue->Cards())
        if (host.ownership.Cards(customer, card->id).Free() > 0) cards.push_back(card->id);
      std::ranges::sort(cards, {}, [&](int card) { return host.trades.Worth({card}); });
      return cards;
    };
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
      {"the league by a script that beats robots",
       [&] {
         constexpr int64_t day = 24 * 60 * minute;
         now = (now / day + 1) * day;
         for (int i = 0; i < 60; ++i) {
           eve.Return();
           eve.StartAgainstRobot("night " + std::to_string(i), 0);
           now += minute;
           eve.EndMatch("night " + std::to_string(i), {{"won", true}});
         }
       },
       &ThiefTest::LeaguePoints, 40},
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
  const struct {
    const char* method;
    std::string path, body;
  } requests[] = {{"POST", "tasks/events", repeated + R"(,"0":2})"},
                  {"POST", "customers/" + eve.customer + "/currency", currencies + "]"},
                  {"PATCH", "database/prefs/" + eve.uid, JsonText(places)}};
  Headers headers = eve.Login();
  headers.merge(eve.Session());
  for (const auto& [method, path, body] : requests) {
    const auto start = std::chrono::steady_clock::now();
    host.Handle({method, path, body, headers});
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4)) << path;
  }
}

TEST(Thief, NobodyFillsTheDisk) {
  TestOperator test({}, {}, true);
  TestPlayer eve(test), ben(test);
  const auto share = [&](const TestPlayer& player) {
    return test.Ask("POST", "links", {{"link", "https://" + std::string(1900, 'x')}}, player.Login()).status;
  };
  int links = 0;
  while (links < 5000 && share(eve) == 200) ++links;
  EXPECT_LT(links, 1100);
  EXPECT_EQ(share(ben), 200);
  test.now += 60'000;
  EXPECT_EQ(share(eve), 200);
}

TEST_F(ThiefTest, NobodyComesAsAnArmy) {
  int players = 0;
  for (int i = 0; i < 100; ++i) {
    const Json guest = Get("POST", "identity/anonymous");
    const std::string body = JsonText({{"token", guest["idToken"]}});
    players += host.Handle({"POST", "authorisation/session", body, {}, "thief"}).status == 200;
  }
  EXPECT_EQ(players, 60);
  int lines = 0;
  for (int i = 0; i < 100; ++i) {
    const std::string listener = "connections/" + host.Connect() + "/listeners/1";
    lines += Ask("PUT", listener, {{"path", "public"}}, eve.Login()).status == 200;
  }
  EXPECT_EQ(lines, 10);
}

TEST_F(ThiefTest, NobodySignsInForOthers) {
  EXPECT_EQ(SignIn("eve")["uid"], eve.uid);
  EXPECT_TRUE(SignIn("eve", "another").contains("error"));
  const auto names = [&](const char* device) {
    return Get("POST", "identity/names", {{"provider", "google"}, {"secret", device}});
  };
  EXPECT_EQ(names("hers"), Json({"eve"}));
  EXPECT_EQ(names("another"), Json::array());

  const auto signIn = [&](const char* name, const char* password, const char* line) {
    return host
        .Handle({"POST",
                 "identity/signIn",
                 JsonText({{"email", std::string(name) + "@example.com"}, {"password", password}}),
                 {},
                 line})
        .status;
  };
  for (const char* name : {"ada", "ben"})
    Get("POST", "identity/signUp",
        {{"email", std::string(name) + "@example.com"}, {"password", "analytical"}});
  for (int i = 0; i < 60; ++i) EXPECT_NE(signIn(i % 2 ? "ada" : "ADA", "wrong one", "thief"), 200);
  EXPECT_NE(signIn("ada", "analytical", "thief"), 200) << "one of many guesses";
  for (const char* name : {"ada", "ben"})
    EXPECT_EQ(signIn(name, "analytical", "home"), 200) << "nobody else waits";
  now += 2 * minute;
  EXPECT_EQ(signIn("ada", "analytical", "home"), 200);
  for (const char* address : {"ada@example.com", "nobody@example.com"})
    EXPECT_EQ(Ask("POST", "identity/sendPasswordReset", {{"email", address}}).body, "{}") << address;
}

}  // namespace
