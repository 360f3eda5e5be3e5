#include "account/AccountRequests.h"
#include "account/Currency.h"
#include "account/CurrencyContainerController.h"
#include "account/TestGame.h"
#include "battle/engine/match/PlayerMatchServices.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"
#include "matches/modes/GameModeController.h"
#include "matches/modes/UnlockLeaguePopupController.h"
#include "onboarding/GameIntroController.h"
#include "operator/TestOperator.h"
#include "ui/effects/ItemDisplayerV2.h"

namespace {

struct FirstRunTest : testing::Test {
  TestHost host;
  TemporaryFolder phone;
  FirstRunTest() { AuthenticationRequest::offersFirstRun = true; }
  ~FirstRunTest() override { AuthenticationRequest::offersFirstRun = false; }

  // Where a start of the game leads.
  static std::string NextScene(TestGame& game) {
    GameIntroController::LoadNextScene();
    EXPECT_TRUE(game.Until([&] { return !game.world.scenes.Active().empty(); }));
    return game.world.scenes.Active();
  }
};

TEST_F(FirstRunTest, GoesOnAfterEachKillWhereItWas) {
  const struct {
    const char* scene;
    void (*done)();
  } road[] = {{"IntroScene", &GameIntroController::LoadTutorial},
              {"OnboardingGame1", [] { GameIntroController::GameWon(1); }},
              {"OnboardingGame2", [] { GameIntroController::GameWon(2); }},
              {"OnboardingGame3", [] { GameIntroController::GameWon(3); }},
              {"OnboardingGame4",
               [] {
                 GameIntroController::GameWon(4);
                 GameIntroController::GameWon(1);  // one that was still open somewhere else
               }},
              {"StarterPackChoice", &GameIntroController::StarterPackSeen},
              {"StarterPackChoice", [] { GameIntroController::GameWon(5); }},  // without cards no deck
              {"HomeScreen", [] {}}};
  for (const auto& [scene, done] : road) {
    TestGame game(host, phone.path);
    if (game.EnterGame() != SignInState::COMPLETED) ASSERT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
    EXPECT_EQ(NextScene(game), scene);
    done();
    game.world.Quit();
  }
}

TEST_F(FirstRunTest, ADeviceThatWakesLeadsNobodyBack) {
  TestGame game(host, phone.path);
  ASSERT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
  const DataPath position("prefs/" + game.Player().firebaseUID + "/firstRun/position");
  host.host.Change([&] { host.host.database.Write(position, 7, host.now); });  // home, on the other device
  game.Until([] { return false; }, 2);
  GameIntroController::LoadTutorial();
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "HomeScreen"; }, 5));
  EXPECT_EQ(host.host.database.Read(position), 7);
}

// Home comes earlier then, and the last game with the first match that the player wants.
TEST_F(FirstRunTest, TheShortRoadLeavesTheLastGameForLater) {
  host.host.Change([&] {
    host.host.database.Write(DataPath("public/remoteConfig/tutorial3StarterPack"), true, host.now);
  });
  for (const bool isPlayed : {false, true}) {
    TestGame game(host, phone.path);
    if (game.EnterGame() != SignInState::COMPLETED) ASSERT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
    GameIntroController::GameWon(3);
    GameIntroController::StarterPackSeen();
    EXPECT_EQ(NextScene(game), "HomeScreen");
    EXPECT_EQ(game.Player().gamesPlayed, int{isPlayed});
    GameModeController::OpenLast();
    const char* next = isPlayed ? "GameModeSceneCombined" : "StarterPackChoice";  // without cards no deck
    EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == next; }, 5)) << next;
    EXPECT_EQ(GameIntroController::TeachesFirst(), !isPlayed);
    GameIntroController::GameWon(5);
    EXPECT_FALSE(GameIntroController::TeachesFirst());
    game.world.Quit();
  }
}

TEST_F(FirstRunTest, WhoHasPractisedIsntTaughtAfterTheNextStart) {
  for (const auto play : {&GameModeController::OpenLast, &UnlockLeaguePopupController::OpenLeagues}) {
    TestGame game(host, phone.path);
    if (game.EnterGame() != SignInState::COMPLETED) {
      ASSERT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
      PlayerMatchServices().SetGameTutorialDone();
      ASSERT_EQ(game.EnterGame(), SignInState::COMPLETED);
    }
    play();
    EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "GameModeSceneCombined"; }, 5));
    game.world.Quit();
  }
}

TEST_F(FirstRunTest, AStarterPackThatWasBrokenOffCountsFromTheSameFiguresAgain) {
  InstallPlatform();
  std::vector<std::pair<int64_t, int64_t>> before;
  for (int start = 0; start < 2; ++start) {
    TestGame game(host, phone.path);
    if (game.EnterGame() != SignInState::COMPLETED) ASSERT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
    Templates::InstallScenes(game.world);
    game.world.scenes.Load("StarterPackChoice");
    if (start == 0) {
      ASSERT_TRUE(game.Until([&] { return game.world.Find("frame") != nullptr; }));
      game.world.Find("claimButton")->Get<Button>()->Click();
    }
    ASSERT_TRUE(game.Until([&] { return game.world.scenes.Active() == "OpenPack"; }));
    auto& counters = *game.world.Find<CurrencyContainerController>();
    const int64_t coins = counters.Counter(Currency::coins).Quantity();
    EXPECT_LT(coins, host.host.customers.Balance(game.Player().custId, Currency::coins));
    before.emplace_back(coins, counters.Counter(Currency::seasonPoints).Quantity());
    game.world.Quit();
  }
  EXPECT_EQ(before[0], before[1]);
}

TEST_F(FirstRunTest, WhoHasPlayedBeforeGoesHome) {
  {
    AuthenticationRequest::offersFirstRun = false;
    TestGame game(host, phone.path);
    game.EnterGame();
    ASSERT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
    game.world.Quit();
  }
  AuthenticationRequest::offersFirstRun = true;
  TestGame game(host, phone.path);
  ASSERT_EQ(game.EnterGame(), SignInState::COMPLETED);
  EXPECT_EQ(NextScene(game), "HomeScreen");
}

TEST(StarterPackTest, IsAWholeDeckAndGivenOnce) {
  TestOperator test;
  for (const Json& option : TestPlayer(test).Read("starter_packs/packs")) {
    const Json newcomer = test.Get("POST", "identity/anonymous");
    test.Get("POST", "authorisation/session", {{"token", newcomer.at("idToken")}, {"firstRun", true}});
    TestPlayer player(test, newcomer);
    const auto claim = [&](int64_t task) {
      return test.Get("GET", "rewards/task/claim/" + std::to_string(task) + "/0", {}, player.Session())
          .at("pack");
    };
    const Json pack = claim(option.at("task"));
    const std::string id = JsonText(pack.begin()->front());
    const Json rows = test.Get("PUT", "store/pack/" + id, {}, player.Session());
    std::set<std::string> deck;
    for (size_t i = 0; i < 18; ++i) deck.insert(rows.at(i).at("cmid"));
    EXPECT_EQ(deck.size(), 18) << "no card twice";
    EXPECT_EQ(claim(1000), pack) << "whatever is chosen later";
    EXPECT_EQ(claim(1060), pack);
  }
}

TEST(StarterPackTest, WhoBeganWithCardsHasNoOtherPack) {
  TestOperator test;
  TestPlayer player(test);
  const Json packs = player.Read("pack/" + player.customer);
  EXPECT_EQ(player.Write("prefs/" + player.uid + "/firstRun/position", 0), 200);
  test.Get("GET", "rewards/task/claim/1000/0", {}, player.Session());
  EXPECT_EQ(player.Read("pack/" + player.customer), packs);
}

}  // namespace
