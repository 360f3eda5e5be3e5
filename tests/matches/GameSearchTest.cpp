#include "account/TestGame.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"
#include "matches/MatchmakingManager.h"

namespace {

using GameType = GameStaticData::GameType;

// The search screen of one player, and another one who comes and goes.
struct GameSearchTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path / "game"};
  std::unique_ptr<Services> other;
  MatchRooms* theirs = nullptr;

  static void SetUpTestSuite() { InstallPlatform(); }
  GameSearchTest() {
    game.SignInAsGuest();
    game.Player().casualGamesPlayed = game.Player().leagueGamesPlayed = 3;
    Templates::InstallScenes(game.world);
    other = std::make_unique<Services>(game.world,
                                       Services::Options{.data = folder.path / "other", .host = &host.host});
    other->signIn.AsGuest({});
    game.Until([&] { return other->signIn.Account() != nullptr; });
    std::string customer;
    host.host.Change(
        [&] { customer = host.host.customers.Enter(other->signIn.Account()->uid, host.host.Now()); });
    theirs = other->rooms.get();
    theirs->Connect({.userId = customer, .version = game.services.rooms->Me().version});
    game.Until([&] { return theirs->IsConnected(); });
  }
  ~GameSearchTest() override {
    other.reset();
    GameStaticData::ClearData();
  }

  void Search(GameType gameType) {
    GameStaticData::ClearData();
    GameStaticData::gameConfig = std::make_shared<GameConfig>();
    GameStaticData::gameConfig->gameType = gameType;
    game.world.scenes.Load("GameSearchScene");
  }
  // The other player joins the room that the searching one has opened.
  bool Join() {
    std::string open;
    theirs->roomListChanged.Add([&](const std::vector<RoomInfo>& rooms) {
      for (const RoomInfo& room : rooms) open = room.removed ? "" : room.name;
    });
    theirs->JoinLobby();
    const bool isOpen = game.Until([&] { return !open.empty(); }, 8);
    theirs->roomListChanged.Clear();
    theirs->JoinRoom(open);
    return isOpen && game.Until([&] { return theirs->Room() != nullptr; }, 5);
  }
  bool IsInBattle(double seconds) {
    return game.Until([&] { return game.world.scenes.IsLoaded("GameScene"); }, seconds);
  }
};

TEST_F(GameSearchTest, TwoPlayersOfAnEventMeet) {
  Search(GameType::EVENT);
  ASSERT_TRUE(Join());
  theirs->SetProperties({{"deck", game.Player().deck->DeckCodes()}, {"nickname", "Ada"}});
  // The host begins first.
  const auto hasBegun = [&] {
    const auto& players = theirs->Room()->players;
    return players.front().properties.contains("gameState");
  };
  ASSERT_TRUE(game.Until(hasBegun, 10));
  theirs->SetProperties({{"gameState", {{"battleStartSuccess", true}}}});
  ASSERT_TRUE(IsInBattle(10));
  EXPECT_EQ(GameStaticData::opponentData->nickname, "Ada");
  EXPECT_EQ(GameStaticData::gameConfig->gameID, theirs->Room()->name);
  EXPECT_FALSE(GameStaticData::gameConfig->isBotGame);
  EXPECT_FALSE(MatchmakingManager::CheckCachedOpponentData(theirs->Me().userId, GameType::EVENT));
}

TEST_F(GameSearchTest, WhoLeavesAgainIsReplacedByABot) {
  Search(GameType::CASUAL);
  ASSERT_TRUE(Join());
  theirs->LeaveRoom();
  ASSERT_TRUE(IsInBattle(40));
  EXPECT_TRUE(GameStaticData::gameConfig->isBotGame);
  EXPECT_EQ(GameStaticData::opponentData->deck.size(), 18u);
}

TEST_F(GameSearchTest, GoingBackLeavesNoRoomBehind) {
  Search(GameType::CASUAL);
  game.Until([&] { return game.world.Find("backButton") != nullptr; });
  const auto goBack = [&] { game.world.Find("backButton")->Get<Button>()->Click(); };
  for (const double seconds : {0.0, 0.3, 1.0, 3.0}) {  // also while the room is being made
    game.Until([] { return false; }, seconds);
    goBack();
    ASSERT_TRUE(game.Until([&] { return game.world.scenes.Active() == "HomeScreen"; }));
    EXPECT_FALSE(Join()) << seconds;
    theirs->LeaveRoom();
    Search(GameType::CASUAL);
    game.Until([&] { return game.world.scenes.Active() == "GameSearchScene"; });
  }
}

TEST_F(GameSearchTest, ALostConnectionOnlyDelaysTheMatch) {
  Search(GameType::CASUAL);
  game.Until([&] { return game.services.rooms->Room() != nullptr; });
  game.services.network->faults.offline = true;
  EXPECT_FALSE(IsInBattle(60));
  game.services.network->faults.offline = false;
  EXPECT_TRUE(IsInBattle(40));
}

}  // namespace
