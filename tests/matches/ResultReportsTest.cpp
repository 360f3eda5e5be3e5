#include "matches/ResultReports.h"

#include "account/AccountRequests.h"
#include "account/TestGame.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/platform/Platform.h"
#include "ui/overlay/ErrorView.h"

namespace {

struct ResultReportsTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  std::optional<TestGame> game{std::in_place, host, folder.path};

  static void SetUpTestSuite() { InstallPlatform(); }
  ResultReportsTest() { game->SignInAsGuest(); }

  // A match against a bot, which the backend may count already.
  std::string StartMatch(const std::string& id, std::optional<bool> isCountedAs = {}) {
    const auto bot = Send<BattleBotRequest>(int64_t{1000}, int64_t{200}, 3000, 0);
    game->Until([&] { return bot.Ready(); });
    host.host.Change([&] {
      MatchBook& matches = host.host.matches;
      const std::string player = game->Player().custId;
      matches.Start(player, id,
                    {{"ai_opponent", true}, {"ratingEloOpponentId", bot.Value()->answer.customerId}}, "en_GB",
                    host.now);
      SlowWork none;
      if (isCountedAs) matches.End(player, id, {{"won", *isCountedAs}}, none, host.now);
    });
    return id;
  }
  ResultReports::Told Report(const std::string& id, bool won, bool conceded = false) {
    const auto told = game->Player().Get<ResultReports>().Send(
        id, BattleEndRequest::BodyOf({.gameID = id, .conceded = conceded, .host = true, .won = won},
                                     GameOutcome()));
    EXPECT_TRUE(game->Until([&] { return told.Ready(); }));
    return told.Value();
  }
  int64_t Coins() {
    const auto sent = Send<CurrencyRequest>();
    game->Until([&] { return sent.Ready(); });
    return game->Player().coinCount;
  }
};

TEST_F(ResultReportsTest, TheBackendKnowsBetterWhoHasWon) {
  for (const bool won : {true, false}) {
    // Also whoever gave up may have won: the other one was faster.
    const auto told = Report(StartMatch(won ? "first" : "second", !won), won, !won);
    EXPECT_TRUE(told.HasAnswer() && told.end->succeeded);
    EXPECT_EQ(told.won, !won);
  }
}

TEST_F(ResultReportsTest, AResultOutlivesTheConnectionAndTheGameAndIsPaidOnce) {
  const int64_t before = Coins();
  const std::string id = StartMatch("match");
  game->services.network->faults.offline = true;
  EXPECT_FALSE(Report(id, true).HasAnswer());

  game.reset();
  game.emplace(host, folder.path);  // killed, and started again
  game->EnterGame();
  EXPECT_EQ(Coins(), before);
  EXPECT_EQ(game->Player().gamesPlayed, 0);
  for (int visit = 0; visit < 2; visit++) {
    game->Player().Get<ResultReports>().SendKept();
    game->Until([] { return false; }, 5);
    EXPECT_EQ(Coins(), before + 40);
    EXPECT_EQ(game->Player().gamesPlayed, 1);
  }
}

TEST_F(ResultReportsTest, NobodyReportsTheMatchesOfWhoeverSignedOut) {
  const std::string id = StartMatch("match"), player = game->Player().custId;
  game->services.network->faults.delay = 1;
  game->Player().Get<ResultReports>().Send(id, {{"won", true}});
  game->Until([] { return false; }, 0.5);
  game->manager.ClearForLogout(false);
  game->services.network->faults.delay = 0;
  game->Wait([&](SignIn::Done done) {
    game->services.signIn.SignUp("diver@example.com", "correct horse 1", std::move(done));
  });
  game->EnterGame();
  ASSERT_NE(game->Player().custId, player);
  game->Until([] { return false; }, 20);
  EXPECT_EQ(game->world.Find<ErrorView>(), nullptr);
}

}  // namespace
