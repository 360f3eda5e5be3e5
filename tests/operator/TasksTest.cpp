#include "operator/TestOperator.h"
#include "operator/progression/TaskRule.h"

namespace {

const Json firstSteps = {
    {{"action", "playGame"}, {"actionData", {{{"gameType", "tutorial"}}}}},
    {{"action", "claimReward"}, {"actionData", {{{"rewardType", "daily"}}}}},
    {{"action", "spinWheel"}},
    {{"action", "deck"}},
    {{"action", "profile"}},
};
const Json finishedFive = {{{"action", "completeQuest"}, {"actionCount", 5}}};

struct TasksTest : testing::Test {
  static constexpr int64_t hour = 3600'000;
  TestOperator test;
  TestPlayer ada{test};

  Json Get(const std::string& path) { return test.Get("GET", "tasks/" + path, {}, ada.Session()); }
  Json Post(const std::string& path, const Json& body) {
    return test.Get("POST", "tasks/" + path, body, ada.Session());
  }
  int StatusOf(const std::string& path, const Json& body) {
    return test.Ask("POST", "tasks/" + path, body, ada.Session()).status;
  }
  Json Refresh(const std::string& code) {
    return ParseJson(test.host.Handle({"POST", "tasks/refresh/", code, ada.Session()}).body);
  }
  int64_t Balance(const char* currency) { return test.host.customers.Balance(ada.customer, currency); }
  void See(const std::string& deed) {
    test.host.Change([&] { test.host.deeds.Saw(ada.customer, deed.c_str()); });
  }
  // Answers with what the game is to show.
  Json DoFirstSteps() {
    for (const char* deed : {"claimReward", "spinWheel", "deck"}) See(deed);
    test.Get("POST", "customers/" + ada.customer + "/nickname", {{"nickname", "Lovelace"}}, ada.Session());
    Json updates = Post("events/", firstSteps);
    Post("events/", finishedFive);
    return updates;
  }
  // Does what the quest asks for until it is done.
  void Finish(const std::string& code) {
    const std::vector<const TaskRule*> rules = test.host.quests.Rules();
    const TaskRule& rule = **std::ranges::find(rules, code, &TaskRule::code);
    Json detail = {{"power", 1000}};
    for (const auto& [path, wanted] : rule.where.items())
      detail[path] = wanted.is_object() ? wanted.begin().value() : wanted;
    for (int64_t i = 0; i < rule.threshold; ++i) {
      See(rule.action);
      ada.StartAgainstRobot("match" + std::to_string(test.now += 1000),
                            ValueOr(detail, "gameType", "") == "league" ? 0 : 1);
      Post("events/", {{{"action", rule.action}, {"actionData", {detail}}}});
    }
  }
};

TEST(TaskRule, CountsWhatFits) {
  const Json cards = {
      {{"action", "playCard"},
       {"actionData",
        {{{"album", "SEA"}, {"power", 30}, {"abilities", {{{"type", "burn"}}, {{"type", "lock"}}}}},
         {{"album", "SEA"}, {"power", 45}},
         {{"album", "SPA"}, {"power", 50}}}}}};
  struct Case {
    Json rule, report;
    int64_t count;
  };
  const Case cases[] = {
      {{{"where", {{"album", "SEA"}}}}, cards, 2},
      {{{"where", {{"album", "SEA"}, {"power", {{"most", 30}}}}}}, cards, 1},
      {{{"where", {{"power", {{"least", 45}}}}}}, cards, 2},
      {{{"where", {{"abilities.type", "lock"}}}}, cards, 1},
      {{{"where", {{"album", "SEA"}}}, {"sum", "power"}}, cards, 75},
      {{{"action", "deck"}}, cards, 0},
      {Json::object(), {{{"action", "playCard"}, {"actionCount", 4}}}, 4},
      {Json::object(), {{{"action", "playCard"}, {"actionCount", -4}}}, 0},
      {Json::object(),
       {{{"action", "playCard"}, {"actionCount", INT64_MAX}}, {{"action", "playCard"}}},
       1000},
      {{{"where", {{"album", "SEA"}}}}, {{{"action", "playCard"}, {"actionCount", 4}}}, 0},
  };
  for (const Case& one : cases) {
    TaskRule rule{.action = "playCard"};
    Populate(rule, one.rule);
    EXPECT_EQ(rule.Count(one.report), one.count) << one.rule << one.report;
  }
}

TEST_F(TasksTest, TheFirstStepsComeFirst) {
  Json quests = Get("quests/");
  EXPECT_EQ(quests["beginner"]["active"].size(), 6);
  EXPECT_EQ(quests["special"]["active"].size(), 3);
  EXPECT_EQ(quests["daily"]["active"].size(), 0);

  const auto changes = [&] { return test.host.database.Read(DataPath("possessions/" + ada.customer)); };
  See("deck");
  const Json before = changes();
  Post("events/", {{{"action", "deck"}}});
  EXPECT_NE(changes(), before) << "her other device shows that there is something to claim";

  const Json updates = DoFirstSteps();
  EXPECT_EQ(updates[0]["type"], "beginner");
  EXPECT_EQ(updates[0]["numNewCompletions"], 1);
  quests = Get("quests/");
  EXPECT_EQ(quests["beginner"]["unclaimed"].size(), 6);
  EXPECT_EQ(quests["daily"]["active"].size(), 3);
  EXPECT_EQ(quests["weekly"]["active"].size(), 3);
  EXPECT_EQ(quests["seasonal_daily"]["active"].size(), 1);
  EXPECT_EQ(quests["seasonal_weekly"]["expiration"], quests["special"]["expiration"]) << "with the season";
  EXPECT_EQ(quests["daily"]["expiration"].get<int64_t>() % (24 * 3600), 0);
  EXPECT_EQ(StatusOf("events/", {{"no", "list"}}), 400);
}

// Of four rounds two are won. The season's arena comes in two matches of five.
Json MatchWith(const std::string& album, size_t cardsEachTurn, int number) {
  const Json card = {{"album", album}, {"power", 40}}, other = {{"album", "none"}, {"power", 40}};
  Json cards = Json::array(), rounds = Json::array(), turns = Json::array();
  for (int round = 0; round < 4; ++round) {
    const size_t count = cardsEachTurn > 0 ? cardsEachTurn * 3 : round % 2;
    const Json played(std::max<size_t>(count, 1), count > 0 ? card : other);
    const bool inArena = round == 1 && number % 5 < 2;
    rounds.push_back({{"win", round < 2}, {"album", inArena ? album : "none"}, {"cards", played}});
    turns.push_back({{"cards", played}});
    for (const Json& one : played) cards.push_back(one);
  }
  return {{{"action", "playCard"}, {"actionData", cards}},
          {{"action", "playRound"}, {"actionData", rounds}},
          {{"action", "playGame"}, {"actionData", {{{"win", true}, {"turn", turns}}}}}};
}

TEST_F(TasksTest, TheSpecialQuestsLastMostOfASeasonWithAnyDeck) {
  constexpr int anEvening = 8, aWeek = 21;
  size_t quests = 0;
  for (const TaskRule* rule : test.host.quests.Rules()) {
    if (!rule->code.starts_with("SQ_")) continue;
    ++quests;
    const std::string album = rule->code.substr(3, rule->code.rfind('_') - 3);
    int64_t withItsCardsOnly = 0, withFew = 0;
    for (int match = 0; match < anEvening; ++match)
      withItsCardsOnly += rule->Count(MatchWith(album, 3, match));
    for (int match = 0; match < aWeek; ++match) withFew += rule->Count(MatchWith(album, 0, match));
    EXPECT_LT(withItsCardsOnly, rule->threshold) << rule->code;
    EXPECT_GE(withFew, rule->threshold) << rule->code;
  }
  EXPECT_EQ(quests, 12);
}

TEST_F(TasksTest, AQuestPaysOnce) {
  const int64_t before = Balance("0");
  EXPECT_EQ(StatusOf("claim-rewards/", {"BG_001"}), 400) << "it isn't done yet";
  DoFirstSteps();
  const Json rewards = Post("claim-rewards/", {"BG_001"})[0];
  EXPECT_EQ(Balance("0"), before + rewards["currency"]["0"].get<int64_t>());
  EXPECT_EQ(test.host.customers.XpOf(ada.customer), rewards["xp"]);
  EXPECT_EQ(StatusOf("claim-rewards/", {"BG_001"}), 400);
  EXPECT_EQ(Get("quests/")["beginner"]["unclaimed"].size(), 5);
}

TEST_F(TasksTest, AReportSentAgainCountsOnce) {
  Headers headers = ada.Session();
  headers["requestId"] = "report";
  for (int i = 0; i < 4; ++i) See("deck");
  const Json events = {{{"action", "deck"}, {"actionCount", 2}}};
  const Json first = test.Get("POST", "tasks/events/", events, headers);
  EXPECT_EQ(test.Get("POST", "tasks/events/", events, headers), first);
  EXPECT_EQ(Get("achievements/")["DECKS_5"]["progress"], 2);
}

TEST_F(TasksTest, ANewDayBringsNewQuestsAndKeepsWhatWasEarned) {
  DoFirstSteps();
  const Json today = Get("quests/")["daily"];
  const std::string done = today["active"][0]["code"];
  Finish(done);
  EXPECT_TRUE(Refresh(done).contains("error")) << "its reward waits";

  test.now = today["expiration"].get<int64_t>() * 1000;
  ada.Return();
  EXPECT_EQ(Get("quests/")["seasonal_daily"]["active"].size(), 1);
  const Json tomorrow = Get("quests/")["daily"];
  ASSERT_EQ(tomorrow["active"].size(), 3);
  EXPECT_EQ(tomorrow["unclaimed"][0]["code"], done);
  for (const Json& quest : tomorrow["active"])
    for (const Json& old : today["active"]) EXPECT_NE(quest["code"], old["code"]);
  Post("claim-rewards/", {done});

  test.now += 365 * 24 * hour;
  ada.Return();
  EXPECT_EQ(Get("quests/")["daily"]["active"].size(), 3);
  EXPECT_EQ(Get("quests/")["daily"]["unclaimed"].size(), 0);
}

TEST_F(TasksTest, AnAlbumsNextSeasonBringsItsQuestsAgain) {
  DoFirstSteps();
  const Json before = Get("quests/");
  constexpr int albums = 4;
  test.now += albums * 7 * 24 * hour;
  ada.Return();
  for (const char* section : {"special", "seasonal_weekly", "seasonal_daily"}) {
    const Json now = Get("quests/")[section];
    EXPECT_EQ(now["active"].size(), before[section]["active"].size()) << section;
  }
}

TEST_F(TasksTest, QuestsAreExchangedAFewTimesADay) {
  DoFirstSteps();
  Json daily = Get("quests/")["daily"];
  for (int left = 1; left >= 0; --left) {
    const std::string old = daily["active"][0]["code"];
    const Json answer = Refresh(old);
    EXPECT_EQ(answer["refreshesRemaining"], left);
    EXPECT_NE(answer["replacementTask"]["code"], old);
    daily = Get("quests/")["daily"];
    EXPECT_EQ(daily["active"].size(), 3);
    EXPECT_EQ(daily["refreshesRemaining"], left);
  }
  EXPECT_TRUE(Refresh(daily["active"][0]["code"]).contains("error"));
  EXPECT_TRUE(Refresh("BG_001").contains("error"));
}

TEST_F(TasksTest, AchievementsBringPointsAndPointsBringPacks) {
  EXPECT_EQ(Get("achievements/").size(), 21);
  ada.BeatRobot("won", 1);
  See("craft");
  EXPECT_EQ(StatusOf("achievements/levels/claim-rewards/", 20), 400);
  EXPECT_GT(Get("achievements/")["FIRST_WIN"]["completed_at"], 0);
  EXPECT_EQ(Get("achievements/levels/")["points"], "10");

  Post("events/", {{{"action", "craft"}}});
  const Json level = Get("achievements/levels/")["levels"][0];
  EXPECT_TRUE(level["is_unclaimed"]);
  const int64_t before = test.host.customers.XpOf(ada.customer);
  const Json packs = Post("achievements/levels/claim-rewards/", 20)["pack"];
  EXPECT_EQ(StatusOf("achievements/levels/claim-rewards/", 20), 400);
  EXPECT_EQ(test.host.customers.XpOf(ada.customer), before) << "it comes with the cards";
  int64_t xp = level["rewards"]["xp"];
  test.host.Change([&] {
    for (const Json& row : test.host.packs.Open(ada.customer, packs.begin()->at(0), test.now))
      xp += row.value("xp", 0);
  });
  EXPECT_EQ(test.host.customers.XpOf(ada.customer), before + xp);

  Post("starred/", {{"FIRST_WIN", true}});
  EXPECT_EQ(Get("starred/"), Json::array({"FIRST_WIN"}));
  Post("starred/", {{"FIRST_WIN", false}});
  EXPECT_EQ(Get("starred/"), Json::array());
  EXPECT_EQ(StatusOf("starred/", {{"NO_SUCH", true}}), 400);
}

TEST_F(TasksTest, TheProfileTellsTheSameVictories) {
  const auto record = [&] {
    return test.Get("GET", "customers/" + ada.customer + "/profile", {}, ada.Session())["stats"];
  };
  Post("events/", {{{"action", "playGame"}, {"actionData", {{{"gameType", "tutorial"}, {"win", true}}}}}});
  EXPECT_GT(Get("achievements/")["FIRST_WIN"]["completed_at"], 0) << "the match that teaches the game counts";
  for (const char* match : {"one", "two"}) ada.BeatRobot(match, 1);
  ada.StartAgainstRobot("three", 0);
  ada.EndMatch("three", {{"won", false}});
  EXPECT_EQ(Get("achievements/")["WINS_25"]["progress"], 3);
  EXPECT_EQ(record()[0]["value"], "3");
  EXPECT_EQ(record()[1]["value"], "75%");
}

TEST_F(TasksTest, WhatTheOperatorSeesItselfComesAsAnAlert) {
  test.host.Change([&] { test.host.customers.GainXp(ada.customer, 4000, test.now); });
  const std::string pack = ada.Read("pack/" + ada.customer).begin().key();
  test.Get("PUT", "store/pack/" + pack, {}, ada.Session());
  const Json alerts = ada.Read("alert/" + ada.customer);
  ASSERT_EQ(alerts.size(), 1);
  EXPECT_EQ(alerts.front()["type"], 15);
  const Json tasks = ParseJson(alerts.front()["task_progress_update"].get<std::string>());
  EXPECT_EQ(tasks[0]["code"], "LEVEL_13");
  EXPECT_EQ(tasks[0]["type"], "achievement");
}

TEST_F(TasksTest, EachStepOfWhatThePlayerFollowsIsTold) {
  // To where no pack brings the next level.
  test.host.Change([&] { test.host.customers.GainXp(ada.customer, 2900, test.now); });
  Post("starred/", {{"PACKS_50", true}, {"LEVEL_13", true}});
  const std::string pack = ada.Read("pack/" + ada.customer).begin().key();
  test.Get("PUT", "store/pack/" + pack, {}, ada.Session());
  const Json alerts = ada.Read("alert/" + ada.customer);
  ASSERT_EQ(alerts.size(), 1);
  const Json tasks = ParseJson(alerts.front()["task_progress_update"].get<std::string>());
  ASSERT_EQ(tasks.size(), 1) << "the level is the same";
  EXPECT_EQ(tasks[0]["code"], "PACKS_50");
  EXPECT_EQ(tasks[0]["progress"], 1);
  EXPECT_EQ(tasks[0]["numNewCompletions"], 0);
}

// Whoever plays in another language shouldn't meet English.
TEST_F(TasksTest, AllHaveTheirTexts) {
  std::vector<const TaskRule*> rules = test.host.quests.Rules();
  std::ranges::copy(test.host.achievements.Rules(), std::back_inserter(rules));
  for (const TaskRule* rule : rules)
    for (const std::string& text : {rule->name, rule->description})
      EXPECT_NE(test.host.texts.Strings().find("LK_" + text + "|"), std::string::npos) << text;
}

// --- The season pass ---

struct SeasonPassTest : TasksTest {
  Json Status() { return test.Get("GET", "rewards/battlePass/status", {}, ada.Session()); }
  Response Claim(const Json& reward) {
    return test.Ask("GET", "rewards/battlePass/claim/" + reward["code"].get<std::string>(), {},
                    ada.Session());
  }
  void Earn(int64_t points) {
    test.host.Change([&] { test.host.customers.Pay(ada.customer, "4010", points); });
  }
  size_t Packs() { return ada.Read("pack/" + ada.customer).size(); }
};

TEST_F(SeasonPassTest, RewardsOpenByPointsAndAreClaimedOnce) {
  EXPECT_EQ(Status()["rewards"].size(), 20);
  EXPECT_EQ(Claim(Status()["rewards"][0]).status, 400);
  Earn(100);
  const Json status = Status();
  EXPECT_EQ(status["bp_tier_previous"], 90);
  EXPECT_EQ(status["bp_tier_progress"], 10);
  const Json free = status["rewards"][0], premium = status["rewards"][1];
  EXPECT_EQ(free["is_claimed"], 0);
  EXPECT_EQ(Claim(free).status, 200);
  EXPECT_EQ(Claim(free).status, 400);
  EXPECT_EQ(Status()["rewards"][0]["is_claimed"], 1);

  EXPECT_EQ(Claim(premium).status, 400);
  test.host.Change([&] { test.host.seasonPass.GivePremium(ada.customer, test.now); });
  EXPECT_EQ(Claim(premium).status, 200);
}

TEST_F(SeasonPassTest, AClosedPassFillsTheNextOneAndNothingEarnedIsLost) {
  Earn(100);
  const Json old = Status();
  EXPECT_EQ(Claim(old["rewards"][0]).status, 200);
  const size_t packs = Packs();
  test.now = old["end_date"];
  ada.Return();
  const Json pause = Status();
  EXPECT_EQ(pause["status"], "closed");
  EXPECT_TRUE(pause["rewards"].empty());
  EXPECT_NE(pause["attributes"]["name"], old["attributes"]["name"]);
  EXPECT_EQ(Balance("4010"), 0);
  EXPECT_EQ(Packs(), packs + 1) << "the second free reward";
  Earn(100);
  for (const int reward : {2, 4}) EXPECT_EQ(Claim(old["rewards"][reward]).status, 400);

  test.now = old["next_start_date"];
  ada.Return();
  const Json status = Status();
  EXPECT_EQ(status["code"], old["next_code"]);
  EXPECT_EQ(status["bp"], 100);
  EXPECT_EQ(status["rewards"][0]["is_claimed"], 0);

  // A clock that was weeks ahead and is put right: points open rewards of one season only.
  test.now -= 30LL * 24 * 3600'000;
  ada.Return();
  EXPECT_EQ(Status()["bp"], 0);
  EXPECT_EQ(Packs(), packs + 3);
}

// Requests that are answered together share the moment at which the season turns, however long they take.
TEST_F(SeasonPassTest, OldPointsOpenNothingOfTheNextSeason) {
  Earn(100);
  const Json old = Status();
  const int64_t end = old["end_date"];
  test.host.router.Get(
      "wait",
      [&](Call&) -> Response {
        test.now = end;
        return Json(true);
      },
      Caller::Anyone);
  test.now = end - 1;
  ada.Return();
  const std::string next = fmt::format("{}-{}-FREE", old["next_code"].get<std::string>(),
                                       old["rewards"][0]["threshold_bp"].get<int>());
  Operator::Exchange wait{{"GET", "wait"}},
      claim{{"GET", "rewards/battlePass/claim/" + next, "", ada.Session()}};
  test.host.Answer({&wait, &claim});
  EXPECT_EQ(wait.response.status, 200);
  EXPECT_EQ(claim.response.status, 400);
}

TEST_F(SeasonPassTest, GamesHearOfATurnThatFailedAtFirst) {
  Earn(100);
  test.now = Status()["end_date"];
  const DataPath news("possessions/" + ada.customer);
  const Json before = test.host.database.Read(news);
  test.host.store.Define(
      "CREATE TEMP TRIGGER full BEFORE INSERT ON seasonPass BEGIN SELECT RAISE(ABORT, 'full'); END");
  EXPECT_EQ(test.Ask("GET", "database/public").status, 500);
  test.host.store.Define("DROP TRIGGER full");
  EXPECT_EQ(test.Ask("GET", "database/public").status, 200);
  EXPECT_NE(test.host.database.Read(news), before);
}

TEST_F(SeasonPassTest, AStartWithAWrongClockTakesNothingForGood) {
  DoFirstSteps();
  Earn(100);
  Claim(Status()["rewards"][0]);
  Finish(Get("quests/")["weekly"]["active"][0]["code"]);
  const auto present = [&] {
    ada.Return();
    const Json pass = Status();
    return Json{pass["bp"], Get("quests/")};
  };
  const Json before = present();
  const int64_t now = test.now;
  constexpr int64_t year = 365 * 24 * hour;
  for (const int64_t wrong : {now + 10 * year, now - 10 * year, int64_t{0}, now + year}) {
    test.now = wrong;
    EXPECT_EQ(present()[0], 0);
    test.now = now;
    EXPECT_EQ(present(), before);
  }
  const size_t packs = Packs();
  test.now += 14 * 24 * hour;
  present();
  EXPECT_EQ(Packs(), packs) << "what was reached has been given";
}

}  // namespace
