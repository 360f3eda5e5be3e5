#include "matches/MatchmakingManager.h"

#include "account/TestGame.h"
#include "cards/db/DatabaseManager.h"
#include "collection/decks/RWDeck.h"

namespace {

TEST(MatchmakingManager, StrengthKeepsPlayersApartByTheCurve) {
  auto& config = GameStaticData::multiplayerConfig;
  const MultiplayerConfig before = config;
  config = {};
  EXPECT_TRUE(MatchmakingManager::MyEloIsWithinRange(1, 9999)) << "no curve keeps nobody apart";

  config.league_notification_multiplier = 1;
  config.matchmaking_thresholds.league.elo_matchmaking_thresholds = {1000, 2000, 100, 300};
  struct Case {
    int opponent, me;
    bool meet;
  };
  for (const auto& [opponent, me, meet] :
       {Case{1400, 1500, true}, Case{1400, 1200, false}, Case{5000, 2000, true}, Case{1699, 2000, false},
        Case{1700, 2000, true}, Case{900, 800, true}, Case{901, 800, false}})
    EXPECT_EQ(MatchmakingManager::MyEloIsWithinRange(opponent, me), meet) << opponent << " and " << me;
  config = before;
}

TEST(MatchmakingManager, OpponentsAreTakenOnlyWithADeckThatCanBePlayed) {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path};
  game.SignInAsGuest();
  std::vector<std::string> deck;
  for (const CardModel& card : DatabaseManager::GetAllCards())
    if (static_cast<int>(deck.size()) < RWDeck::DeckSize()) deck.push_back(card->code);
  ASSERT_EQ(static_cast<int>(deck.size()), RWDeck::DeckSize());

  RoomPlayer player{.userId = "7", .properties = {{"custId", "8"}, {"isBot", true}, {"deck", deck}}};
  PlayerData opponent;
  EXPECT_TRUE(MatchmakingManager::ReadOpponent(player, opponent));
  EXPECT_EQ(opponent.custId, "7") << "as the operator knows the player";
  EXPECT_FALSE(opponent.isBot);

  deck[0] = deck[1];
  for (const Json& bad : {Json(deck), Json({"no card"}), Json(3)}) {
    player.properties["deck"] = bad;
    EXPECT_FALSE(MatchmakingManager::ReadOpponent(player, opponent)) << bad.dump();
  }
}

}  // namespace
