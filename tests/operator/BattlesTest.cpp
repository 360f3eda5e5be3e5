#include "engine/data/Records.h"
#include "engine/data/TemporaryFolder.h"
#include "operator/TestOperator.h"

namespace {

struct BattlesTest : testing::Test {
  TestOperator test;
  TestPlayer ada{test}, ben{test};
  Replay moves = Replay::Impossible;  // what playing them again shows

  explicit BattlesTest(int64_t shortestTurn = 0)
      : test({}, {.referee = [this](const auto&, const auto&, const auto&) { return moves; },
                  .shortestTurn = shortestTurn}) {}

  static int CodeOf(const Response& response) {
    return response.status == 200 ? 0 : ParseJson(response.body)["error"]["code"].get<int>();
  }
  Response Start(TestPlayer& player, const std::string& id, const Json& more = Json::object()) {
    Json report = {{"channel", 0}, {"friend", false}, {"deck", Json::array()}};
    report.update(more);
    return test.Ask("POST", "battle/start/" + id, report, player.Session());
  }
  void Meet(const std::string& id, const Json& theirDeck, const char* gameType = "LEAGUE") {
    ada.InRooms({{"do", "create"}, {"name", id}, {"options", {{"properties", {{"gameType", gameType}}}}}});
    ada.Publish({{"deck", ada.Deck()}});
    ben.InRooms({{"do", "join"}, {"name", id}});
    ben.Publish({{"deck", theirDeck}});
  }
  // A match of the league in which both are on the table.
  void Begin(const std::string& id) {
    Meet(id, ben.Deck());
    for (TestPlayer* player : {&ada, &ben}) {
      const Response start = Start(*player, id);
      EXPECT_EQ(start.status, 200) << start.body;
      player->Publish({{"gameState", {{"battleStartSuccess", true}, {"ready", true}}}});
    }
  }
  void Leave() {
    for (TestPlayer* player : {&ada, &ben}) player->InRooms({{"do", "leave"}});
  }
  int64_t Coins(TestPlayer& player) { return test.host.customers.Balance(player.customer, "0"); }
};

TEST_F(BattlesTest, OneReportSettlesItForBoth) {
  Begin("g1");
  const int64_t adasCoins = Coins(ada), bensCoins = Coins(ben);
  moves = Replay::HostWon;
  const Response first = ada.EndMatch("g1", {{"won", true}});
  ASSERT_EQ(first.status, 200) << first.body;
  const Json won = ParseJson(first.body);
  EXPECT_EQ(won["ratingElo"], Json({{"old", 1000}, {"new", 1016}, {"diff", 16}}));
  EXPECT_EQ(won["score"]["new"], 1);
  EXPECT_EQ(Coins(ada), adasCoins + won["rewards"]["currency"]["0"].get<int64_t>());
  EXPECT_GT(Coins(ben), bensCoins) << "while his game is still off";

  const int64_t paid = Coins(ben);
  EXPECT_EQ(CodeOf(ben.EndMatch("g1", {{"won", true}})), 345);  // the game reports again, as a loss
  EXPECT_EQ(ParseJson(ben.EndMatch("g1", {{"won", false}}).body)["ratingElo"]["diff"], -16);
  EXPECT_EQ(Coins(ben), paid);
  EXPECT_EQ(ada.EndMatch("g1", {{"won", true}}).body, first.body);  // the first answer was lost
  EXPECT_EQ(test.Get("GET", "battle/status/g1", {}, ben.Session())["hostWon"], true);
  EXPECT_EQ(CodeOf(Start(ada, "g1")), 508);
  EXPECT_EQ(CodeOf(test.Ask("POST", "battle/abort/g1", Json::object(), ben.Session())), 335);
}

TEST_F(BattlesTest, WhoDeletesTheAccountDuringAMatchStandsOnNoBoard) {
  Begin("g1");
  test.now += 60'000;
  test.Get("DELETE", "identity/account", {}, ben.Login());
  test.now += 120'000;
  EXPECT_EQ(ada.EndMatch("g1", {{"won", true}}).status, 200);
  for (const char* board : {"leaderboard/rating/0", "leaderboard/current/0"})
    EXPECT_EQ(JsonText(test.Get("GET", board, {}, ada.Session())).find(ben.customer), std::string::npos);
}

TEST_F(BattlesTest, AMatchBeginsOnceBothHaveReportedIt) {
  const auto start = [&](TestPlayer& player) { return ParseJson(Start(player, "g1").body); };
  Meet("g1", ben.Deck());
  EXPECT_FALSE(start(ada).contains("deck")) << "she could still stay away";
  const Json his = start(ben), hers = start(ada);
  const auto isShuffled = [](const Json& drawn, const Json& deck) {
    return drawn != deck && std::is_permutation(drawn.begin(), drawn.end(), deck.begin(), deck.end());
  };
  EXPECT_TRUE(isShuffled(hers["deck"], ada.Deck()) && isShuffled(his["deck"], ben.Deck()));
  const Json late = {{"reason", "Loading Screen Error"}};  // he came just as her patience ended
  EXPECT_EQ(CodeOf(test.Ask("POST", "battle/abort/g1", late, ada.Session())), 335);
  EXPECT_EQ(test.Get("GET", "battle/status/g1", {}, ada.Session())["status"], "STARTED");
  test.now += 60'000;
  ada.Publish({{"gameState", {{"ready", true}}}});
  EXPECT_EQ(ParseJson(ada.EndMatch("g1", {{"won", true}}).body)["status"], "COMPLETED") << "he never came";
}

TEST_F(BattlesTest, WhatNoGameSendsCountsAsGivingUp) {
  const char* nonsense[] = {R"({"turnData": {"0-0": {"summary": []}}})",
                            R"({"turnData": {"0-0": {"cards": {"CLOWNFISH": 10}}}})",
                            R"({"turnData": {"5-0": {"complete": true}}})",
                            R"({"turnData": {"0-0": {"complete": true}}})",
                            R"({"turnData": {"0-0": {"cards": null}}})",
                            R"({"roundData": {"r0": []}})",
                            R"({"roundData": {"r9": {"hostWon": false}}})"};
  for (const char* text : nonsense) {
    const std::string id = std::to_string(test.now += 1000);
    Begin(id);
    ben.Publish({{"gameState", {{"gameConceded", 0}}}});  // which keeps nobody from giving up later
    ben.Publish(ParseJson(text));
    const Json end = ParseJson(ada.EndMatch(id, {{"won", true}}).body);
    EXPECT_EQ(end["status"], "COMPLETED") << text;
    Leave();
  }
}

// Or she would wait at the table for what he has said, and lose by it.
TEST_F(BattlesTest, WhoeverIsStillOnTheWayToTheTableMissesNothing) {
  Meet("g1", ben.Deck());
  Start(ada, "g1");
  Json cards = Json::object();
  const Json his = ParseJson(Start(ben, "g1").body);
  for (const Json& code : his["deck"]) cards[code.get<std::string>()] = 1;
  for (const char* flag : {"ready", "battleStartSuccess"}) ben.Publish({{"gameState", {{flag, true}}}});
  EXPECT_EQ(test.host.TakeEvents(ada.line).back()["properties"]["gameState"]["ready"], true);
  ben.Publish({{"turnData", {{"0-0", {{"cards", cards}}}}}});
  EXPECT_EQ(ParseJson(ada.EndMatch("g1", {{"won", true}}).body)["status"], "COMPLETED")
      << "no game does that";
}

TEST_F(BattlesTest, NobodyFloodsAnothersLine) {
  const auto isOpen = [&] { return test.host.database.connections.IsOpen(ada.line); };
  const std::string text(55'000, 'x');
  ada.InRooms({{"do", "lobby"}});
  ben.InRooms({{"do", "create"},
               {"name", "loud"},
               {"options", {{"properties", {{"x", text}}}, {"lobbyProperties", {"x"}}}}});
  for (int i = 0; i < 700; ++i) ben.InRooms({{"do", "options"}, {"options", {{"isVisible", i % 2 == 1}}}});
  EXPECT_TRUE(isOpen()) << "in the lobby";
  Leave();
  Begin("g1");
  ben.Publish({{"gameState", {{"x", text}}}});
  for (int i = 0; i < 330; ++i) ben.Publish({{"gameState", {{"x", 0}}}});
  EXPECT_TRUE(isOpen()) << "in a match";
  EXPECT_EQ(ParseJson(ada.EndMatch("g1", {{"won", true}}).body)["status"], "COMPLETED");

  Leave();
  Begin("g2");
  ben.Publish({{"x", text}});
  TestPlayer again = ben;  // over another line
  again.line.clear();
  again.requests = 0;
  for (int i = 0; i < 200; ++i) (i % 2 == 0 ? again : ben).InRooms({{"do", "rejoin"}, {"name", "g2"}});
  EXPECT_TRUE(isOpen()) << "by coming back all the time";

  Leave();
  Begin("g3");
  ben.Publish({{"gameState", {{"gameConceded", true}}}});
  for (int i = 0; i < 700; ++i) ben.Publish({{"x", i % 2 == 0 ? Json(text) : Json()}});
  EXPECT_TRUE(isOpen()) << "while she reads that she has won";
}

TEST_F(BattlesTest, ASlowLineBringsWhoWasAwayAllOfTheMatch) {
  Begin("g1");
  for (int i = 0; i < 30; ++i) ben.Publish({{"gameState", {{std::to_string(i), std::string(20'000, 'x')}}}});
  test.host.Disconnect(std::exchange(ada.line, {}));
  ada.requests = 0;
  ada.InRooms({{"do", "rejoin"}, {"name", "g1"}});
  const Json joined = test.host.TakeEvents(ada.line).back();
  EXPECT_EQ(joined["event"], "joined");
  EXPECT_LT(JsonText(joined).size(), 200'000);
}

TEST_F(BattlesTest, NobodyWasSilentWhileTheOperatorStoodStill) {
  Begin("g1");
  const auto status = [&] { return test.Get("GET", "battle/status/g1", {}, ada.Session())["status"]; };
  test.now += 20'000;
  test.host.rooms.Forgive(20'000, test.now);
  ada.Publish({{"heartbeat", true}});
  EXPECT_EQ(status(), "STARTED");
  test.now -= 60'000;
  test.host.rooms.Forgive(-60'000, test.now);
  ada.Publish({{"heartbeat", true}});
  EXPECT_EQ(status(), "STARTED") << "only its clock was set";
  test.now += 16'000;
  EXPECT_EQ(status(), "VOID");
}

TEST_F(BattlesTest, NobodyTakesTheNameOfOthersMatch) {
  TestPlayer eve(test), mallory(test);
  eve.StartAgainstRobot("g1", 0);
  Begin("g1");
  for (const std::string match : {"g1", "g2"}) {  // named as hers against a robot would be
    eve.InRooms({{"do", "create"}, {"name", match + " " + ada.customer}});
    mallory.InRooms({{"do", "join"}, {"name", match + " " + ada.customer}});
    for (TestPlayer* player : {&eve, &mallory}) player->Publish({{"deck", player->Deck()}});
    Start(eve, match + "%20" + ada.customer);
    for (TestPlayer* player : {&eve, &mallory}) player->InRooms({{"do", "leave"}});
  }
  EXPECT_EQ(ParseJson(ada.EndMatch("g1", {{"won", false}}).body)["status"], "COMPLETED");
  EXPECT_EQ(ada.BeatRobot("g2", 0)["status"], "COMPLETED");
  Leave();
  Begin("g2");  // after a match of hers that ben has heard of
  EXPECT_EQ(test.Get("GET", "battle/status/g2", {}, ada.Session())["status"], "STARTED");
}

TEST_F(BattlesTest, TwoWhoMetInVainAreKeptApart) {
  const auto meet = [&](const std::string& id) {
    Meet(id, Json::array());
    const bool haveMet = test.host.rooms.Record(id).has_value();
    Leave();
    return haveMet;
  };
  EXPECT_TRUE(meet("g1"));
  EXPECT_TRUE(meet("g2")) << "one may have gone just as the other one came";
  EXPECT_FALSE(meet("g3"));
  test.now += 600'000;
  test.host.rooms.Expire(test.now);
  EXPECT_TRUE(meet("g4"));
}

// Or one of them could hold the other one up again and again.
TEST_F(BattlesTest, AMeetingIsRememberedWhoeverEndsItsMatchBeforeItBegins) {
  Meet("g1", ben.Deck());
  Start(ada, "g1");
  test.Get("POST", "battle/abort/g1", {{"reason", "x"}}, ben.Session());
  ben.EndMatch("g1", {{"won", false}});
  EXPECT_TRUE(test.host.rooms.Record("g1").has_value());
}

TEST_F(BattlesTest, WhoeverWasCutOffMayHaveWonAllTheSame) {
  Begin("g1");
  moves = Replay::GuestWon;
  EXPECT_EQ(CodeOf(ben.EndMatch("g1", {{"won", false}})), 346);
  Leave();
  Begin("g2");
  moves = Replay::Impossible;
  EXPECT_EQ(ParseJson(ben.EndMatch("g2", {{"won", false}}).body)["status"], "COMPLETED");
}

TEST_F(BattlesTest, BothMayGiveUpAtOnce) {
  Begin("g1");
  EXPECT_EQ(ben.EndMatch("g1", {{"won", false}, {"conceded", true}}).status, 200);
  EXPECT_EQ(CodeOf(ada.EndMatch("g1", {{"won", false}, {"conceded", true}})), 346);
  EXPECT_EQ(ParseJson(ada.EndMatch("g1", {{"won", true}}).body)["score"]["new"], 1);
  Leave();
  Begin("g2");
  ben.Publish({{"gameState", {{"gameConceded", true}}}});
  EXPECT_EQ(CodeOf(ada.EndMatch("g2", {{"won", false}, {"conceded", true}})), 346) << "he was first";
}

TEST_F(BattlesTest, AskingHowAMatchStandsCostsNothing) {
  moves = Replay::Unfinished;
  Begin("g1");
  const auto status = [&](int64_t later) {
    test.now += later;
    ada.Publish({{"heartbeat", true}});
    return test.Get("GET", "battle/status/g1", {}, ada.Session());
  };
  for (int i = 0; i < 2; i++) {
    EXPECT_EQ(status(14'000)["status"], "STARTED");
    ben.Publish({{"heartbeat", true}});
  }
  EXPECT_EQ(status(14'000)["status"], "STARTED");
  test.now += 1000;
  ada.Publish({{"heartbeat", true}});
  Operator::Exchange question{{"GET", "battle/status/g1", "", ada.Session()}};
  do {
    test.host.Answer({&question});
  } while (question.slow.Run());
  EXPECT_EQ(ParseJson(question.response.body)["hostWon"], true) << "silent for too long";
  EXPECT_TRUE(question.hasChanged) << "told only once it is on the disk";
}

TEST_F(BattlesTest, WhatOneSaysTheOtherCanReadAfterABreak) {
  Begin("g1");
  Json nested;
  for (int levels = 0; levels < 490; levels++) nested = Json::array({nested});
  ben.Publish({{"taunt", nested}});
  test.host.Disconnect(std::exchange(ada.line, {}));
  ada.requests = 0;
  ada.InRooms({{"do", "rejoin"}, {"name", "g1"}});
  EXPECT_EQ(test.host.TakeEvents(ada.line).back()["event"], "joined");
}

TEST_F(BattlesTest, WhoeverEndsAMatchWithoutReasonHasLostIt) {
  moves = Replay::Unfinished;
  Begin("g1");
  EXPECT_EQ(CodeOf(ben.EndMatch("g1", {{"won", true}, {"opponentDisconnected", true}})), 345);
  EXPECT_EQ(ada.EndMatch("g1", {{"won", true}}).status, 200);
  Leave();
  Begin("g2");
  EXPECT_EQ(CodeOf(test.Ask("POST", "battle/abort/g2", Json::object(), ben.Session())), 335);
  EXPECT_EQ(test.Get("GET", "battle/status/g2", {}, ada.Session())["hostWon"], true);
}

TEST_F(BattlesTest, AMatchThatNobodyCanJudgeIsVoid) {
  Begin("g1");
  const int64_t before = Coins(ada);
  test.Get("POST", "battle/abort/g1", {{"reason", "minusEnergy"}}, ada.Session());
  EXPECT_EQ(test.Get("GET", "battle/status/g1", {}, ben.Session())["status"], "VOID");
  EXPECT_EQ(ParseJson(ada.EndMatch("g1", {{"won", true}}).body)["status"], "VOID");
  EXPECT_EQ(Coins(ada), before);

  Leave();
  Begin("g2");
  moves = Replay::GuestWon;
  test.host.rooms.ForgetRecord("g2");  // as when the operator is started again
  EXPECT_EQ(ParseJson(ben.EndMatch("g2", {{"won", true}}).body)["status"], "VOID");

  TestPlayer stranger(test);
  EXPECT_EQ(test.Ask("GET", "battle/status/g1", {}, stranger.Session()).status, 404);
  EXPECT_EQ(test.Ask("POST", "battle/abort/g1", Json::object(), stranger.Session()).status, 404);
  EXPECT_EQ(stranger.EndMatch("g1", {{"won", true}}).status, 404);
}

TEST_F(BattlesTest, OnlyMatchesThatWerePairedCanBegin) {
  EXPECT_NE(Start(ada, "g1", {{"ratingEloOpponentId", ben.customer}}).status, 200) << "never met";
  EXPECT_NE(Start(ada, "g1", {{"ai_opponent", true}, {"ratingEloOpponentId", 1001}}).status, 200)
      << "a robot of her own choice";
  const Json robot = test.Get("GET", "battle/multiplayer/bot/rating/200/1000/3000/0", {}, ada.Session());
  const std::string unknown = JsonText(robot["customerId"]) + " or so";  // with a better rating
  EXPECT_NE(Start(ada, "g1", {{"ai_opponent", true}, {"ratingEloOpponentId", unknown}}).status, 200);
  Json deck = ben.Deck();
  const auto isOwned = [&](const Catalogue::Card& card) {
    return test.host.ownership.Cards(ben.customer, card.id).count > 0;
  };
  for (int id = 1101; isOwned(*test.host.catalogue->FindCard(id)); id++)
    deck[0] = test.host.catalogue->FindCard(id + 1)->code;
  Meet("g1", deck);
  ben.Publish({{"deck", ben.Deck()}});  // too late: she has seen the other one
  EXPECT_NE(Start(ada, "g1").status, 200) << "with a card that isn't his";

  Leave();
  Meet("g2", ben.Deck());
  EXPECT_EQ(Start(ada, "g2").status, 200);
  for (const Json& meant : {Json{{"friend", true}}, Json{{"channel", 1}}})
    EXPECT_NE(Start(ben, "g2", meant).status, 200) << "he didn't come for a match of the league: " << meant;
}

// His game goes on to look for others, and would lose a match that begins in this moment.
TEST_F(BattlesTest, WhoeverIsRefusedHasReportedNoStart) {
  Meet("g1", ben.Deck());
  EXPECT_EQ(Start(ada, "g1").status, 200);
  const int card = test.host.catalogue->FindCard(ada.Deck().back().get<std::string>())->id;
  const int copies = test.host.ownership.Cards(ada.customer, card).count;
  test.host.ownership.ChangeCards(ada.customer, card, {.count = -copies}, test.now);
  EXPECT_NE(Start(ben, "g1").status, 200) << "she gives a card of her deck away";
  test.host.ownership.ChangeCards(ada.customer, card, {.count = copies}, test.now);
  EXPECT_FALSE(ParseJson(Start(ada, "g1").body).contains("deck")) << "and takes it back";
  EXPECT_TRUE(ParseJson(Start(ben, "g1").body).contains("deck"));
}

TEST_F(BattlesTest, NobodyElseReportsTheStartOfAMatch) {
  TestPlayer eve(test);
  eve.StartAgainstRobot("g1", 1);
  Meet("g1", ben.Deck());
  for (TestPlayer* player : {&ada, &eve, &ada}) Start(*player, "g1");
  EXPECT_FALSE(test.host.rooms.Record("g1")->begun) << "he would have lost by going now";
  EXPECT_TRUE(ParseJson(Start(ben, "g1").body).contains("deck"));
  const std::string beside = "g1 " + eve.customer;  // under which the match against the robot is kept
  EXPECT_EQ(CodeOf(Start(eve, beside)), CodeOf(Start(eve, std::string(200, 'x'))));
}

// It would count for the season in which they missed each other, and go by its rules.
TEST_F(BattlesTest, AStartThatCameToNothingBeginsNoLaterMatch) {
  Meet("g1", ben.Deck());
  EXPECT_EQ(Start(ada, "g1").status, 200);
  Leave();
  test.now = test.host.seasons.At(Channel::League, test.now).next + 1;
  for (TestPlayer* player : {&ada, &ben}) player->Return();
  Meet("g1", ben.Deck());
  EXPECT_EQ(Start(ben, "g1").status, 200);
  EXPECT_FALSE(test.host.rooms.Record("g1")->begun) << "only he has come for this one";
  EXPECT_EQ(Start(ada, "g1").status, 200);
  EXPECT_EQ(test.host.matches.Find(ada.customer, "g1").started, test.now);
}

// Or her game would show the result of the earlier one.
TEST_F(BattlesTest, NoMatchBeginsUnderTheNameOfOneThatIsOver) {
  moves = Replay::HostWon;
  Begin("g1");
  ada.EndMatch("g1", {{"won", true}});
  ben.EndMatch("g1", {{"won", false}});
  Leave();
  test.now += 1000;
  Meet("g1", ben.Deck());
  EXPECT_EQ(CodeOf(Start(ada, "g1")), CodeOf(Start(ada, std::string(200, 'x')))) << "they search on";
}

TEST_F(BattlesTest, TheOperatorGivesTheRules) {
  Meet("g1", ben.Deck(), "CASUALLOW");
  ada.Publish({{"rules", R"({"startingEnergy":200})"}});
  EXPECT_EQ(ParseJson(Start(ben, "g1", {{"channel", 1}}).body)["rules"]["startingEnergy"], 4);
  const Season season = test.host.seasons.At(Channel::League, test.now);
  test.now = season.next + 1;  // while she chose a deck
  ada.Return();
  EXPECT_EQ(ada.StartAgainstRobot("g2", 0)["rules"],
            test.host.seasons.Rules(Channel::League, season.number + 1, "en_GB"));
}

TEST(Battles, ARobotIsBeatenInTimeAndOneAtATime) {
  TestOperator test{{}, {.shortestTurn = 5000}};
  TestPlayer ada(test);
  const auto win = [&](const char* match) {
    return ParseJson(ada.EndMatch(match, {{"won", true}}).body)["rewards"]["currency"]["0"];
  };
  for (const char* match : {"a", "b", "c", "d"}) {
    ada.StartAgainstRobot(match, 1);
    if (*match != 'a') test.now += 1000;
  }
  test.now += 42'000;
  EXPECT_EQ(win("d"), 0) << "three rounds of three turns take longer";
  test.now += 60'000;
  for (const char* match : {"a", "b"}) EXPECT_EQ(win(match), 0) << "begun at the same moment";
  EXPECT_EQ(win("c"), 0) << "the next one had begun";
  ada.StartAgainstRobot("e", 1);
  test.now += 45'000;
  EXPECT_EQ(win("e"), 40);
}

struct TimedBattlesTest : BattlesTest {
  TimedBattlesTest() : BattlesTest(5000) {}
  // Ada wins it within a minute, while one of the two also plays against a robot.
  void PlayBesideRobot(TestPlayer& busy) {
    Begin("g1");
    test.now += 1000;
    busy.StartAgainstRobot("beside", 1);
    test.now += 60'000;
    moves = Replay::HostWon;
  }
};

TEST_F(TimedBattlesTest, AccountsCantFeedEachOtherFasterThanByPlaying) {
  const auto adasPay = [&] {
    const std::string id = std::to_string(test.now += 1000);
    Begin(id);
    ben.EndMatch(id, {{"won", false}, {"conceded", true}});
    Leave();
    return ParseJson(ada.EndMatch(id, {{"won", true}}).body)["rewards"]["currency"]["0"].get<int>();
  };
  for (int i = 0; i < 3; i++) EXPECT_EQ(adasPay(), 40) << "some opponents just give up";
  EXPECT_EQ(test.host.standings.RatingOf(ada.customer, Channel::League).Played(), 0);
  EXPECT_EQ(adasPay(), 0);
  test.now += 45'000;
  EXPECT_EQ(adasPay(), 40);
  EXPECT_EQ(adasPay(), 0);

  test.now += 1000;
  Begin("long");
  test.now += 60'000;
  ben.EndMatch("long", {{"won", false}, {"conceded", true}});
  for (TestPlayer* player : {&ada, &ben})
    EXPECT_EQ(test.host.standings.RatingOf(player->customer, Channel::League).Played(), player == &ada)
        << "only he has given up";
}

TEST_F(TimedBattlesTest, ALosersPayDependsOnNothingThatTheWinnerDoesBeside) {
  PlayBesideRobot(ada);
  const auto bensPay = [&](const char* id) {
    return ParseJson(ben.EndMatch(id, {{"won", false}}).body)["rewards"]["currency"]["0"];
  };
  EXPECT_EQ(bensPay("g1"), 15);

  Leave();
  Begin("g2");
  test.now += 60'000;
  ada.Publish({{"gameState", {{"timeoutWin", true}}}});
  ada.EndMatch("g2", {{"won", true}, {"conceded", true}});
  EXPECT_EQ(bensPay("g2"), 15) << "whoever has won gives nothing up";

  Leave();
  Meet("vain", ben.Deck());
  Leave();
  Begin("g3");
  test.now += 1000;
  Start(ada, "vain");
  ada.EndMatch("vain", {{"won", true}});
  test.now += 60'000;
  EXPECT_EQ(bensPay("g3"), 15) << "he never began the other one";
}

TEST_F(TimedBattlesTest, NobodyGivesUpByWhatTheOtherOneDoesBeside) {
  PlayBesideRobot(ben);
  test.Ask("POST", "battle/abort/g1", {{"reason", "x"}}, ada.Session());
  EXPECT_EQ(test.host.matches.Find(ben.customer, "g1").status, "COMPLETED");
  EXPECT_FALSE(test.host.store.Has("SELECT 1 FROM battle WHERE id = 'g1' AND reason IS NOT NULL"))
      << "as if it had been given up";
}

TEST_F(BattlesTest, WalkingOutOnARobotLosesTheMatch) {
  const auto begin = [&](const std::string& id, int channel) {
    test.now += 1000;
    ada.StartAgainstRobot(id, channel);
  };
  const auto abort = [&](const std::string& id, const char* reason) {
    return CodeOf(test.Ask("POST", "battle/abort/" + id, {{"reason", reason}}, ada.Session()));
  };
  const auto played = [&](int channel) {
    return test.host.standings.RatingOf(ada.customer, static_cast<Channel>(channel)).total;
  };
  for (const int channel : {0, 2}) {
    const std::string name = std::to_string(channel);
    begin("left" + name, channel);
    EXPECT_EQ(abort("left" + name, "bored"), 335);
    EXPECT_EQ(abort("left" + name, "bored"), 335);
    EXPECT_EQ(played(channel), 1);
    begin("failed" + name, channel);
    EXPECT_EQ(abort("failed" + name, "minusEnergy"), 0);
    EXPECT_EQ(played(channel), 1) << "the game's own fault";

    begin("silent" + name, channel);
    begin("next" + name, 1);
    EXPECT_EQ(played(channel), 2);
    begin("another" + name, 1);
    EXPECT_EQ(played(channel), 2) << "lost once";
    EXPECT_EQ(CodeOf(ada.EndMatch("silent" + name, {{"won", true}})), 345) << "too late";
    EXPECT_EQ(ada.EndMatch("silent" + name, {{"won", false}}).status, 200);
    EXPECT_EQ(played(channel), 2);
  }
  EXPECT_EQ(abort("next0", "bored"), 0);
  EXPECT_EQ(played(1), 0) << "casual matches cost nothing";

  begin("first", 0);
  begin("second", 1);
  const int before = played(0);
  begin("running", 0);
  Start(ada, "second");  // comes twice, and late
  EXPECT_EQ(played(0), before);
}

TEST(Battles, AMatchThatTheOperatorInterruptedIsNotLost) {
  TemporaryFolder folder;
  Json account;
  {
    TestOperator test(folder.path);
    account = test.Get("POST", "identity/anonymous");
    TestPlayer ada(test, account);
    for (const char* match : {"aborted", "silent"}) ada.StartAgainstRobot(match, 0);
  }
  TestOperator test(folder.path);
  test.now += 60'000;
  TestPlayer ada(test, account);
  test.Get("POST", "battle/abort/aborted", {{"reason", "bored"}}, ada.Session());
  ada.StartAgainstRobot("next", 0);
  EXPECT_EQ(test.Get("GET", "battle/multiplayer/summary/me/0", {}, ada.Session())["player"]["total"], 0);
  EXPECT_EQ(ada.EndMatch("silent", {{"won", true}}).status, 200) << "the report still counts";
}

TEST_F(BattlesTest, ADayBringsOnlySoMuch) {
  const int64_t before = Coins(ada);
  Json last;
  for (int i = 0; i < 30; ++i) last = ada.BeatRobot("bot" + std::to_string(i), 1);
  EXPECT_EQ(Coins(ada), before + 600);
  EXPECT_EQ(last["rewards"]["currency"]["0"], 0);
  EXPECT_EQ(last["cap"]["xp"], 500);
  EXPECT_EQ(last["streak"], 30);
  EXPECT_EQ(last["xp_total"], 500);
  EXPECT_EQ(ada.Read("cust_profiles/" + ada.customer + "/rank"), "Scout");
  test.now = last["cap"]["periodEndEpoch"].get<int64_t>() * 1000;
  ada.Return();
  EXPECT_EQ(ada.BeatRobot("tomorrow", 1)["xp"], 25);
}

// Two players at the table, with one card each. Ada is the host.
struct SmallMatch : MatchRecord {
  static constexpr int64_t start = 1'000'000;

  SmallMatch() : MatchRecord{.host = {.customer = "ada"}, .guest = {.customer = "ben"}} {
    const std::string rules = R"({"turnsPerRound": 1})";
    Begin({.rules = rules, .decks = {{"ada", {"CLOWNFISH"}}, {"ben", {"CLOWNFISH"}}}}, start);
    for (Side* side : {&host, &guest}) Say(*side, "ready", 0);
  }
  void Say(Side& side, const char* flag, int64_t seconds) {
    Publish(side, {{"gameState", {{flag, true}}}}, start + seconds * 1000);
  }
  void Play(Side& side, const char* turn, int64_t seconds, bool complete, int place = 10) {
    const Json played = {{"cards", {{"CLOWNFISH", place}}}, {"complete", complete}};
    Publish(side, {{"turnData", {{turn, played}}}}, start + seconds * 1000);
  }
  void PlayBoth(const char* turn, int64_t seconds) {
    for (const bool complete : {false, true})
      for (Side* side : {&host, &guest}) Play(*side, turn, seconds, complete);
  }
};

// What both did in their room, in seconds since the match began, and who has won when ada says so.
TEST(MatchJudge, NobodysWordCountsForThemselves) {
  constexpr int64_t start = SmallMatch::start;
  struct Case {
    const char* what;
    Replay moves;
    std::function<void(SmallMatch&)> happened;
    std::optional<bool> hostHasWon;
  };
  const Case cases[] = {
      {"the moves tell it", Replay::GuestWon, [](auto&) {}, false},
      {"the operator has failed", Replay::Impossible, [](auto&) {}, {}},
      {"the match is still on", Replay::Unfinished, [](auto&) {}, false},
      {"ben gave up", Replay::Unfinished, [](auto& match) { match.Say(match.guest, "gameConceded", 100); },
       true},
      {"ben left", Replay::Unfinished, [](auto& match) { match.guest.Leave(start + 99'000); }, true},
      {"ben left after his victory", Replay::GuestWon, [](auto& m) { m.guest.Leave(start + 99'000); }, false},
      {"ben was cut off just now", Replay::Unfinished, [](auto& m) { m.guest.lost = start + 95'000; }, false},
      {"ben was cut off for long", Replay::Unfinished,
       [](auto& match) { match.guest.heard = match.guest.lost = start + 85'000; }, true},
      {"ben was cut off again and again", Replay::Unfinished,
       [](auto& match) {
         match.guest.heard = match.guest.lost = start + 74'000;
         match.guest.Return(start + 88'000);
         match.guest.lost = start + 90'000;
       },
       false},
      {"both were cut off",
       Replay::Unfinished,
       [](auto& match) {
         match.host.heard = match.host.lost = start + 80'000;
         match.guest.heard = match.guest.lost = start + 81'000;
       },
       {}},
      {"ben has fallen silent", Replay::Unfinished, [](auto& m) { m.guest.heard = start + 80'000; }, true},
      {"ben doesn't move, and she has taken her time", Replay::Unfinished,
       [](auto& match) {
         match.Play(match.host, "0-0", 9, false);
         match.Play(match.guest, "0-0", 10, false);
         match.Play(match.host, "0-0", 60, true);
         match.host.heard = match.guest.heard = start + 100'000;
       },
       true},
      {"ada doesn't move herself", Replay::Unfinished,
       [](auto& match) {
         match.Play(match.host, "0-0", 10, false);
         match.Play(match.guest, "0-0", 10, true);
         match.host.heard = match.guest.heard = start + 100'000;
       },
       false},
      {"ben doesn't begin the turn", Replay::Unfinished,
       [](auto& match) {
         match.PlayBoth("0-0", 55);
         match.Play(match.host, "0-1", 90, false);
         match.guest.heard = start + 100'000;
       },
       true},
      {"ben says that she has left", Replay::Unfinished,
       [](auto& match) { match.Say(match.guest, "timeoutWin", 100); }, true},
      {"ben fills her line", Replay::Unfinished,
       [](auto& match) {
         for (int i = 0; i < 3; ++i)
           match.Publish(match.guest, {{"x", std::string(40'000, 'x')}}, start + 100'000);
       },
       true},
      {"ben fills her line with little words", Replay::Unfinished,
       [](auto& match) {
         for (int i = 0; i < 700; ++i) match.Publish(match.guest, {{"taunt", "a"}}, start + 100'000);
       },
       true},
  };
  for (const Case& each : cases) {
    SmallMatch match;
    for (MatchRecord::Side* side : {&match.host, &match.guest}) side->heard = start + 100'000;
    match.moved = start + 100'000;
    each.happened(match);
    EXPECT_EQ(MatchJudge(match, start + 100'000).HostHasWon("ada", true, [&] { return each.moves; }),
              each.hostHasWon)
        << each.what;
  }
}

TEST(MatchJudge, NobodyWaitsForWhoGoesOnWithAnotherTurn) {
  SmallMatch match;
  match.PlayBoth("0-0", 10);
  match.Play(match.guest, "0-1", 15, false);  // but the round was decided
  EXPECT_FALSE(MatchJudge(match, SmallMatch::start + 20'000).IsOver());
  match.Play(match.host, "1-0", 20, false);
  EXPECT_TRUE(MatchJudge(match, SmallMatch::start + 20'000).IsOver());
}

TEST(MatchRecord, PlacedCardsStayOnceATurnIsOver) {
  SmallMatch match;
  const auto place = [&](const char* turn, int where, bool complete) {
    match.Play(match.guest, turn, 0, false);
    match.Play(match.host, turn, 0, complete, where);
    return match.host.said.turnData.at(turn).cards.at("CLOWNFISH");
  };
  EXPECT_EQ(place("0-0", 2, false), 2);
  EXPECT_EQ(place("0-0", 10, true), 10);
  EXPECT_EQ(place("0-0", 11, true), 10);
  EXPECT_FALSE(match.ended);
}

TEST_F(BattlesTest, ARobotBringsADeckOfTheStrengthAsked) {
  for (const int strength : {250, 400, 700}) {
    const Json robot =
        test.Get("GET", "battle/multiplayer/bot/rating/300/1200/" + std::to_string(strength * 10) + "/300",
                 {}, ada.Session());
    const auto deck = FromJson<std::vector<std::string>>(robot["deck"]);
    EXPECT_EQ(std::set(deck.begin(), deck.end()).size(), 18u);
    EXPECT_NEAR(static_cast<double>(test.host.robots.StrengthOf(deck)), strength, 10);
    EXPECT_TRUE(robot.contains("ghost"));  // events take nobody else
    EXPECT_EQ(test.Get("GET", "customers/" + JsonText(robot["customerId"]) + "/summary", {},
                       ada.Session())["nickname"],
              robot["nickname"]);
  }
}

TEST_F(BattlesTest, AHiddenDeckIsNobodysOpponent) {
  Json deck = Json::array();
  for (const Json& code : ben.Deck())
    deck.push_back(test.host.catalogue->FindCard(code.get<std::string>())->id);
  Meet("g1", ben.Deck());
  Start(ada, "g1");
  Start(ben, "g1", {{"deck", deck}});
  ben.EndMatch("g1", {{"won", false}, {"conceded", true}});
  const auto match = [&] {
    return test.Get("GET", "battle/multiplayer/bot/rating/300/1000/3000/99999999", {},
                    ada.Session())["ghost"]["battle_id"];
  };
  const auto showDeck = [&](bool show) { test.Get("PUT", "customers/deckVisibility", show, ben.Session()); };
  EXPECT_EQ(match(), "g1");
  showDeck(false);
  EXPECT_EQ(match(), "");
  showDeck(true);
  test.Get("POST", "friends/blocked/" + ada.customer, {}, ben.Session());
  EXPECT_EQ(match(), "");
}

TEST_F(BattlesTest, UnratedMatchesFindOpponentsNearThePlayersRatingWhoArentBlocked) {
  std::set<std::string> blocked;
  for (int i = 0; i < 5; ++i) {
    const Json robot = test.Get("GET", "battle/multiplayer/bot/rating/200/0/3000/0", {}, ada.Session());
    EXPECT_NEAR(robot["ratingElo"].get<int>(), 1000, 100);
    const std::string id = JsonText(robot["customerId"]);
    EXPECT_TRUE(blocked.insert(id).second);
    test.Get("POST", "friends/blocked/" + id, {}, ada.Session());
  }
}

TEST_F(BattlesTest, AdvertsPayAFewTimesADay) {
  const auto ask = [&](const char* what) {
    return test.Ask("POST", fmt::format("pavixChannel/{}", what), {}, ada.Session()).status;
  };
  const auto watch = [&] {
    if (ask("show/10") != 200) return false;
    EXPECT_EQ(ask("watched/10"), 400) << "at once";
    test.now += 3000;
    EXPECT_EQ(ask("watched/40"), 400) << "another one";
    EXPECT_EQ(ask("watched/10"), 200);
    return ask("watched/10") == 400;  // once only
  };
  const int64_t before = test.host.customers.Balance(ada.customer, "4000");
  for (int i = 0; i < 5; ++i) EXPECT_TRUE(watch());
  EXPECT_FALSE(watch());
  EXPECT_EQ(test.host.customers.Balance(ada.customer, "4000"), before + 25);
  EXPECT_EQ(
      test.Get("GET", "pavixChannel/status/10", {}, ada.Session())["limit"]["currency"]["4000"]["current"],
      25);
  EXPECT_EQ(ask("show/11"), 400) << "no such channel";
}

}  // namespace
