#include "battle/requests/BattleRequests.h"

#include "account/TestGame.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/data/TemporaryFolder.h"

namespace {

// Two players on one device, one after the other.
struct BattleRequestsTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path};

  BattleRequestsTest() { game.SignInAsGuest(); }
  template <class Endpoint, class... Arguments>
  std::shared_ptr<const Endpoint> Ask(const Arguments&... arguments) {
    const auto sent = Send<Endpoint>(arguments...);
    EXPECT_TRUE(game.Until([&] { return sent.Ready(); }));
    return sent.Value();
  }
};

TEST_F(BattleRequestsTest, AMatchAgainstABotFromStartToEnd) {
  const auto bot = Ask<BattleBotRequest>(int64_t{1200}, int64_t{300}, 3500, 400);
  ASSERT_TRUE(bot->succeeded);
  ASSERT_TRUE(bot->answer.ghost);
  EXPECT_EQ(bot->answer.deck, bot->answer.ghost->deck);

  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameStaticData::gameConfig->usingGhostDeck = true;
  const auto start = Ask<BattleStartRequest>(BattleStartRequest::Match{.gameID = "a match/1",
                                                                       .host = true,
                                                                       .ai = true,
                                                                       .oppCustId = bot->answer.customerId,
                                                                       .deckUsed = {1101},
                                                                       .botResponseData = bot->answer});
  ASSERT_TRUE(start->succeeded);
  EXPECT_EQ(start->answer.game_id, "a match/1");
  EXPECT_EQ(start->answer.score.win, 1);
  EXPECT_EQ(start->answer.ratingChanges.win.DeltaPlayerRating(), 1);

  GameOutcome outcome;
  outcome.rounds["1"] = 12;
  BattleEndRequest::Report report{.gameID = "a match/1", .host = true, .won = true};
  const auto end = Ask<BattleEndRequest>(report, outcome);
  ASSERT_TRUE(end->succeeded);
  EXPECT_GT(end->answer.rewards->currency.at("0"), 0);
  EXPECT_EQ(end->answer.score->newValue, 1);
  EXPECT_EQ(end->answer.limit->xp->current, end->answer.xp);
  EXPECT_FALSE(end->answer.cap);
  EXPECT_TRUE(Ask<BattleStatusRequest>("a match/1")->answer.hostWon);
  EXPECT_EQ(Ask<MultiplayerSummaryRequest>(RatingChannel::League)->answer.player.wins, 1);
  EXPECT_EQ(Ask<BattleAbortRequest>("a match/1")->error.code, 335);
}

TEST_F(BattleRequestsTest, TellsARefusalFromSilence) {
  const BattleEndRequest::Report report{.gameID = "never started", .won = true};
  const auto refused = Ask<BattleEndRequest>(report, GameOutcome());
  EXPECT_FALSE(refused->succeeded);
  EXPECT_TRUE(refused->HasAnswer());
}

}  // namespace
