#include "account/Currency.h"
#include "account/CurrencyContainerController.h"
#include "account/TestGame.h"
#include "cards/db/DatabaseManager.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"
#include "progression/season/BattlePass.h"
#include "store/RewardRequests.h"
#include "store/packs/OpenPackCardTutorialController.h"
#include "store/packs/OpenPackData.h"
#include "store/packs/UnopenedPacks.h"
#include "ui/effects/ItemDisplayerV2.h"

TEST(CardTutorial, ExplainsWhatIsNewToThePlayer) {
  std::set<std::string> shown;
  const auto tutorialFor = [&](const RWCardModel& card, int copies = 1) {
    return OpenPackCardTutorialController::TutorialFor(
        card, copies, [&](const std::string& key) { return shown.contains(key); });
  };
  RWCardModel plain;
  RWCardModel legendary;
  legendary.rarity = 3;
  legendary.componentFormulaID = "7";
  RWCardModel locking;
  locking.SetAbilityString(R"([{"effect": 5, "trigger": 4}])");

  EXPECT_EQ(tutorialFor(legendary), "legendary");
  shown = {"legendary"};
  EXPECT_EQ(tutorialFor(legendary), "fusion");
  EXPECT_EQ(tutorialFor(plain), "");
  EXPECT_EQ(tutorialFor(locking), "");  // abilities wait for the first duplicate
  EXPECT_EQ(tutorialFor(locking, 2), "duplicate");
  shown.insert("duplicate");
  EXPECT_EQ(tutorialFor(locking), "lock");
  shown.insert("lock");
  EXPECT_EQ(tutorialFor(locking), "start");
}

struct PackScreenTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path};

  PackScreenTest() {
    InstallPlatform();
    Templates::InstallScenes(game.world);
    game.SignInAsGuest();
  }
  bool Appears(const char* name) {
    return game.Until([&] { return game.world.Find(name) != nullptr; });
  }
  void Press(const char* name) {
    ASSERT_TRUE(Appears(name)) << name;
    game.world.Run(0.5, 0.1);  // a card on its way heeds no tap
    game.world.Find(name)->Get<Button>()->Click();
    game.world.Run(0.5, 0.1);
  }
  size_t Sent(const char* event) { return game.services.analytics.Sent(event).size(); }
};

TEST_F(PackScreenTest, AStarterPackIsSeenWholeAndLeadsOn) {
  bool ledOn = false;
  const std::string card = std::to_string(DatabaseManager::GetAllCards().front()->id);
  OpenPackData::ShowStarterPack("1", {{.cmid = card, .xp = 14}, {.curid = "4000", .qty = "20"}}, 0,
                                [&] { ledOn = true; });
  Press("startButton");
  ASSERT_TRUE(Appears("banner"));
  EXPECT_FALSE(game.world.Find("skipButton"));
  Press("nextCardButton");
  Press("nextCardButton");  // turns the card
  EXPECT_FALSE(game.world.Find("shareButton"));
  Press("nextCardButton");
  EXPECT_EQ(Sent("onboarding_step"), 2u * 3);
  EXPECT_FALSE(ledOn);
  auto& counters = *game.world.Find<CurrencyContainerController>();
  EXPECT_TRUE(game.Until([&] { return counters.Counter(Currency::experience).Quantity() == 14; }, 5));
  game.Player().coinCount += 1000;
  game.Player().CurrencyUpdateInvoke();
  EXPECT_EQ(counters.Counter(Currency::coins).Quantity(), game.Player().coinCount) << "bought on the list";
  Press("continueButton");
  EXPECT_TRUE(ledOn);
  EXPECT_EQ(game.world.scenes.Active(), "OpenPack") << "the onboarding chooses the next screen";
  EXPECT_FALSE(OpenPackData::Get().starterPack);
}

TEST_F(PackScreenTest, WhoSignsOutLeavesNothingToTheNextPlayer) {
  OpenPackData::ShowStarterPack("1", {}, {}, [] { FAIL(); });
  ASSERT_TRUE(Appears("startButton"));
  game.manager.ClearForLogout();
  game.world.Run(0.5, 0.1);
  game.SignInAsGuest();
  EXPECT_FALSE(OpenPackData::Get().closed);
  EXPECT_FALSE(OpenPackData::Get().starterPack);
}

TEST_F(PackScreenTest, OnceNoSpinIsLeftAnAdvertBringsAnother) {
  Customers& customers = host.host.customers;
  const std::string player = game.Player().custId;
  game.world.scenes.Load("Gallery");
  constexpr int hourly = 20;
  Send<ClaimTimedRewardRequest>(hourly);
  game.world.Run(0.5, 0.1);
  for (const bool hasSpin : {true, false}) {
    int64_t pack = 0;
    host.host.Change([&] {
      if (!hasSpin) customers.Charge(player, Customers::spins, customers.Balance(player, Customers::spins));
      pack = host.host.packs.Grant(player, 1, host.now);
    });
    OpenPackData::Get().openingRegularSpin = true;
    OpenPackData::Get().xpRewardInPack = 30;
    OpenPackData::Open({{.packModelID = "1", .id = std::to_string(pack)}});
    Press("startButton");
    ASSERT_TRUE(Appears("nextCardButton"));
    EXPECT_EQ(OpenPackData::Get().xpRewardInPack, 0);
    Press("skipButton");
    ASSERT_TRUE(Appears("continueButton"));
    game.world.Run(1, 0.1);
    EXPECT_EQ(game.world.Find("spinAgainButton") == nullptr, hasSpin);
    Press(hasSpin ? "continueButton" : "spinAgainButton");
    EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "Gallery"; }));
    EXPECT_FALSE(OpenPackData::Get().openingRegularSpin);
  }
  EXPECT_EQ(customers.Balance(player, Customers::spins), 1);
}

TEST_F(PackScreenTest, APackThatGiveUpLeadsBackAndIsNotLost) {
  const auto isIn = [&](const char* scene) {
    return game.Until([&] { return game.world.scenes.Active() == scene; }, 60);
  };
  game.world.scenes.Load("Gallery");
  ASSERT_TRUE(isIn("Gallery"));
  game.services.network->faults = {.delay = 2, .only = "store/pack/"};
  OpenPackData::Open({{.packModelID = "1", .id = "999999"}});  // there is none
  ASSERT_TRUE(isIn("OpenPack")) << "it comes before anybody knows what is in it";
  ASSERT_TRUE(isIn("Gallery"));

  int64_t pack = 0;
  host.host.Change([&] { pack = host.host.packs.Grant(game.Player().custId, 1, host.now); });
  const std::vector<OpenPackData::Pack> packs = {{.packModelID = "1", .id = std::to_string(pack)}};
  game.services.network->faults = {.delay = 1e6, .only = "store/pack/"};
  OpenPackData::Open(packs);
  Press("leavePackButton");
  ASSERT_TRUE(isIn("Gallery"));
  game.services.network->faults = {};
  OpenPackData::Open(packs);
  EXPECT_TRUE(Appears("startButton"));
}

TEST_F(PackScreenTest, ALinkInTheMomentInWhichAPackComesLeavesNobodyWaiting) {
  Scenes& scenes = game.world.scenes;
  scenes.opening.Add([&](const SceneLoad& load) {
    if (load.name == "OpenPack") scenes.Load("Gallery");
  });
  int64_t pack = 0;
  host.host.Change([&] { pack = host.host.packs.Grant(game.Player().custId, 1, host.now); });
  OpenPackData::Open({{.packModelID = "1", .id = std::to_string(pack)}});
  ASSERT_TRUE(game.Until([&] { return scenes.Active() == "Gallery"; }));
  game.world.Run(0.5, 0.1);
  EXPECT_FALSE(CanvasOverlay::Instance()->LoadingViewActive());
}

TEST_F(PackScreenTest, WhatTheOtherDeviceHasOpenedIsNotOpenedAgain) {
  const std::string player = game.Player().custId;
  std::vector<OpenPackData::Pack> packs;
  host.host.Change([&] {
    for (int i = 0; i < 2; ++i)
      packs.push_back({"1", std::to_string(host.host.packs.Grant(player, 1, host.now))});
  });
  game.Player().Get<UnopenedPacks>();  // as home does
  game.world.Run(0.5, 0.1);
  OpenPackData::Open(packs);
  Press("startButton");
  Press("skipButton");
  ASSERT_TRUE(Appears("openNextPackButton"));
  host.host.Change([&] { host.host.packs.Open(player, std::stoll(packs[1].id), host.now); });
  EXPECT_TRUE(Appears("continueButton"));
  EXPECT_FALSE(game.world.Find("openNextPackButton"));
}
