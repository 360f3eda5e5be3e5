#include "matches/MatchmakingManager.h"

#include "cards/db/DatabaseManager.h"
#include "matches/OtherPlayer.h"
#include "matches/PracticeBattle.h"
#include "matches/leagues/LeagueRequests.h"

namespace {

using GameType = GameStaticData::GameType;

TEST(MatchmakingManager, StrengthKeepsPlayersApartByTheCurve) {
  auto& config = GameStaticData::multiplayerConfig;
  const MultiplayerConfig before = config;
  config = {};
  EXPECT_TRUE(MatchmakingManager::MyEloIsWithinRange(1, 9999, false)) << "no curve keeps nobody apart";

  config.league_notification_multiplier = 1;
  config.matchmaking_thresholds.league.elo_matchmaking_thresholds = {1000, 2000, 100, 300};
  struct Case {
    int opponent, me;
    bool meet;
  };
  for (const auto& [opponent, me, meet] :
       {Case{1400, 1500, true}, Case{1400, 1200, false}, Case{5000, 2000, true}, Case{1699, 2000, false},
        Case{1700, 2000, true}, Case{900, 800, true}, Case{901, 800, false}})
    EXPECT_EQ(MatchmakingManager::MyEloIsWithinRange(opponent, me, false), meet) << opponent << " and " << me;
  config = before;
}

TEST(MatchmakingManager, TheRoomsVersionCountsHoweverLateItIsKnown) {
  TestHost host;
  const TemporaryFolder folder;
  const DataPath node("multiplayer_config");
  const Json config = host.host.database.Read(node);
  const auto tell = [&](const Json& value) {
    host.host.Change([&] { host.host.database.Write(node, value, host.now); });
  };
  for (const char* before : {"1", "1.0"}) {
    TestGame game(host, folder.path);
    tell(nullptr);
    if (game.EnterGame() != SignInState::COMPLETED) game.SignInAsGuest();
    ASSERT_TRUE(game.Until([&] { return game.services.rooms->InLobby(); }, 5));
    EXPECT_EQ(game.services.rooms->Me().version, before);
    tell(config);
    game.Until([] { return false; }, 2);
    EXPECT_TRUE(game.services.rooms->InLobby());
    EXPECT_EQ(game.services.rooms->Me().version, "1.0");
    EXPECT_EQ(game.Player().custProfile.photonVersion, "1.0") << "friends compare it";
    game.world.Quit();
  }
}

// The game of one player, and the rooms as another one sees them.
struct MatchmakingTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path / "game"};
  MatchmakingManager& manager = *MatchmakingManager::Instance();
  std::unique_ptr<Services> other;

  MatchmakingTest() {
    game.SignInAsGuest();
    PracticeBattle::ChooseDeck(game.Player());
    game.Until([&] { return game.services.rooms->InLobby(); });
    other = OtherPlayer(host, game, folder.path / "other");
  }
  std::string Wait(const Answer<std::string>& answer) {
    EXPECT_TRUE(game.Until([&] { return answer.Ready(); }));
    return answer.Value();
  }
};

TEST_F(MatchmakingTest, OpponentsAreTakenOnlyWithADeckThatCanBePlayed) {
  std::vector<std::string> deck = game.Player().deck->DeckCodes();
  RoomPlayer player{.userId = "7",
                    .properties = {{"custId", "8"}, {"isBot", true}, {"deck", deck}, {"cardBack", "../x"}}};
  PlayerData opponent;
  EXPECT_TRUE(MatchmakingManager::ReadOpponent(player, opponent));
  EXPECT_EQ(opponent.custId, "7") << "as the operator knows the player";
  EXPECT_FALSE(opponent.isBot);
  EXPECT_EQ(opponent.cardBack, "");

  deck[0] = deck[1];
  for (const Json& bad : {Json(deck), Json({"no card"}), Json(3)}) {
    player.properties["deck"] = bad;
    EXPECT_FALSE(MatchmakingManager::ReadOpponent(player, opponent)) << bad.dump();
  }
}

TEST_F(MatchmakingTest, FriendsMeetInARoomThatNobodyElseFinds) {
  std::vector<RoomInfo> listed;
  other->rooms->roomListChanged.Add([&](const std::vector<RoomInfo>& rooms) { listed = rooms; });
  other->rooms->JoinLobby();
  LeagueRules rules;
  rules.numberOfRounds = 3;
  EXPECT_EQ(Wait(manager.CreateFriendRoom("challenge", rules)), "");
  EXPECT_TRUE(GameStaticData::gameConfig->host);
  EXPECT_EQ(GameStaticData::gameConfig->gameID, "challenge");
  other->rooms->JoinRoom("challenge");
  ASSERT_TRUE(game.Until([&] { return other->rooms->Room() != nullptr; }));
  EXPECT_TRUE(listed.empty());
  const Json theirs = other->rooms->Room()->players.front().properties;
  EXPECT_EQ(ParseJson(theirs.at("rules").get<std::string>()).at("numberOfRounds"), 3);
  other->rooms->LeaveRoom();
  EXPECT_TRUE(game.Until([] { return !GameStaticData::gameConfig; })) << "the match is off";

  other->rooms->CreateRoom("answer", {.isVisible = false, .playerTtl = 10'000});
  ASSERT_TRUE(game.Until([&] { return other->rooms->Room() != nullptr; }));
  other->rooms->SetProperties({{"rules", JsonText(ToJson(LeagueRules{}))}});
  const Answer<std::string> joined = manager.JoinFriendRoom("answer", rules);
  game.Until([&] {
    game.services.network->Poll();
    return host.host.rooms.Record("answer").has_value();
  });
  other->rooms->Disconnect();  // in the moment in which the game comes in
  EXPECT_EQ(Wait(joined), "");
  EXPECT_FALSE(GameStaticData::gameConfig->host);
  EXPECT_EQ(GameStaticData::gameConfig->gameRules.numberOfRounds, 3) << "as agreed";

  RoomPlayer challenger{.userId = "7", .properties = {{"deck", game.Player().deck->DeckCodes()}}};
  const auto isTaken = [&](const LeagueRules& hosts) {
    challenger.properties["rules"] = JsonText(ToJson(hosts));
    PlayerData opponent;
    return MatchmakingManager::ReadOpponent(challenger, opponent);
  };
  EXPECT_FALSE(isTaken({})) << "these aren't the rules of the invitation";
  rules.SetAbility(Json{{"0", {{"effect", 0}, {"value", 10}, {"target", 10}}}});
  GameStaticData::gameConfig->gameRules.SetAbility(Json::array({rules.ability->front()}));
  EXPECT_TRUE(isTaken(rules)) << "as they come out of the live database";
  EXPECT_NE(Wait(manager.JoinFriendRoom("gone", rules)), "");

  other->rooms->Connect(other->rooms->Me());
  game.Until([&] { return other->rooms->IsConnected(); });
  other->rooms->CreateRoom("trap", {.properties = {{"gameType", "CASUAL"}}});
  game.Until([&] { return other->rooms->Room() != nullptr; });
  EXPECT_NE(Wait(manager.JoinFriendRoom("trap", rules)), "") << "nobody chooses a deck there in peace";
  EXPECT_FALSE(game.services.rooms->Room());
}

TEST_F(MatchmakingTest, WhoeverAcceptsAsTheLineBreaksMeetsTheFriendAllTheSame) {
  other->rooms->CreateRoom("answer", {.isVisible = false, .playerTtl = 10'000});
  game.Until([&] { return other->rooms->Room() != nullptr; });
  const Answer<std::string> joined = manager.JoinFriendRoom("answer", {});
  game.Until([&] {
    game.services.network->Poll();
    return host.host.rooms.Record("answer").has_value();
  });
  game.services.network->faults.offline = true;  // before the game hears that it is inside
  game.Until([&] { return !game.services.rooms->IsConnected(); });
  game.services.network->faults.offline = false;
  EXPECT_EQ(Wait(joined), "");
  game.Until([] { return false; }, 2);
  EXPECT_TRUE(game.services.rooms->Room());
}

TEST_F(MatchmakingTest, TheLobbyIsFoundAgainHoweverLongTheNetworkWasAway) {
  game.services.network->faults.offline = true;
  game.Until([] { return false; }, 300);
  EXPECT_FALSE(game.services.rooms->InLobby());
  game.services.network->faults.offline = false;
  EXPECT_TRUE(game.Until([&] { return game.services.rooms->InLobby(); }, 30));
}

TEST_F(MatchmakingTest, ATeachingGameGoesOnHoweverLongTheNetworkIsAway) {
  PracticeBattle::Prepare();
  GameStaticData::gameConfig->isPracticeGame = false;
  GameStaticData::gameConfig->gameType = GameType::TUTORIAL;
  game.services.network->faults.offline = true;
  game.world.Run(60, 0.1);
  EXPECT_TRUE(GameStaticData::gameConfig);
}

TEST_F(MatchmakingTest, LeaguesKeepTiersApartAndTheSameTwoForAWhile) {
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameStaticData::gameConfig->gameType = GameType::LEAGUE;
  auto& config = GameStaticData::multiplayerConfig;
  config.rank_criteria = {.rankMinRank = 4, .rankMaxRank = 6};
  Customer& me = game.Player();
  const auto suits = [&](int tier, const char* mode = "LEAGUE") {
    const Json properties = {{"gameType", mode},           {"custId", "77"},
                             {"C0", me.leagueEloRating},   {"C1", me.deck->GetStrength()},
                             {"C2", me.custProfile.level}, {"C3", tier}};
    return MatchmakingManager::Suits({.name = "r", .properties = properties},
                                     GameStaticData::gameConfig->gameType);
  };
  auto& mine = me.Get<LeagueProgress>().currentTier;
  mine = LeagueStatusTier{.tier = 5};
  EXPECT_TRUE(suits(5));
  EXPECT_FALSE(suits(4));
  EXPECT_FALSE(suits(5, "EVENT"));
  mine->tier = 2;
  EXPECT_TRUE(suits(4)) << "in the top tiers there are too few players to be choosy";

  config.league_notification_clear_users_list_time = 600;
  MatchmakingManager::UpdateCachedOpponentData("77", GameType::LEAGUE);
  EXPECT_FALSE(suits(4));
  EXPECT_TRUE(MatchmakingManager::CheckCachedOpponentData("77", GameType::CASUAL));
  game.world.clock.Advance(601);
  EXPECT_TRUE(suits(4));
}

}  // namespace
