#include "account/TestGame.h"
#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "cards/decks/DeckFirebaseManager.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "links/DynamicLinkHandler.h"
#include "links/ReferralRequests.h"
#include "matches/PracticeBattle.h"
#include "matches/leagues/LeagueRequests.h"
#include "progression/LevelNotice.h"
#include "progression/tasks/TasksManager.h"
#include "services/Services.h"
#include "settings/SettingsScreenController.h"
#include "store/packs/OpenPackData.h"
#include "store/products/IAPManager.h"
#include "store/rewards/RewardChannels.h"
#include "store/rewards/RewardsPopup.h"
#include "ui/images/TarvoRawImage.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/popups/Popup.h"

namespace {

struct HomeTest : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{host, folder.path / "game"};

  static void SetUpTestSuite() { InstallPlatform(); }
  HomeTest() {
    game.SignInAsGuest();
    Templates::InstallScenes(game.world);
  }

  Object& ComeHome() {
    game.world.scenes.Load("HomeScreen");
    game.Until([&] { return game.world.scenes.IsLoaded("HomeScreen"); });
    game.Until([] { return false; }, 3);
    return *game.world.scenes.Root("HomeScreen");
  }
  bool IsPopup(const std::string& name) {
    const Object* popup = AppStaticData::Get().activePopup;
    return popup && popup->name == name;
  }
};

TEST_F(HomeTest, ButtonsLeadOnAndSayWhatWaits) {
  Object& home = ComeHome();
  Object* packs = home.Find("unopenedPacksButton");
  EXPECT_TRUE(packs->ActiveSelf()) << "the welcome pack";
  EXPECT_EQ(packs->Find("badge")->GetInChildren<Text>()->GetText(), "1");
  EXPECT_FALSE(home.Find("craftingButton")->Find("badge")->ActiveSelf());

  home.Find("menuButton")->Get<Button>()->Click();
  game.Until([] { return false; }, 1);
  EXPECT_TRUE(IsPopup("HomeMenu"));
  game.world.Find("leaderboardsButton")->Get<Button>()->Click();
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "LeaderboardsScene"; }, 5));
}

// An accepted challenge comes at any time.
TEST_F(HomeTest, WhatIsOpenAtHomeDoesNotLieOverTheNextScreen) {
  for (const char* button : {"menuButton", "rewardsButton"}) {
    ComeHome().Find(button)->Get<Button>()->Click();
    game.Until([] { return false; }, 1);
    ASSERT_TRUE(AppStaticData::Get().activePopup) << button;
    game.world.scenes.Load("QuestsAndAchievementsScene", SceneMode::Add);
    game.Until([&] { return game.world.scenes.Count() > 1; });
    EXPECT_FALSE(AppStaticData::Get().activePopup) << button;
  }
}

TEST_F(HomeTest, WhatWasLeftForAPackIsThereAgainAfterIt) {
  const auto press = [&](const Object& within, const char* button) {
    ASSERT_TRUE(game.Until([&] { return within.Find(button); }, 9)) << button;
    game.Until([] { return false; }, 0.5);
    within.Find(button)->Get<Button>()->Click();
  };
  const auto comeBack = [&] {
    ASSERT_TRUE(game.Until([&] { return game.world.scenes.Active() == "OpenPack"; }, 20));
    OpenPackData::Close();
    game.Until([] { return false; }, 2);
  };
  ComeHome();
  SettingsScreenController::Open();
  press(*AppStaticData::Get().activePopup, "redeemButton");
  game.world.Find("codeField")->Get<TextField>()->SetText("CURIO");
  press(*AppStaticData::Get().activePopup, "redeemButton");
  press(game.world.Root(), "doneButton");
  comeBack();
  EXPECT_TRUE(IsPopup("SettingsScreenController"));

  ComeHome();
  EXPECT_FALSE(IsPopup("SettingsScreenController")) << "once";
  RewardsPopup::Open(RewardsPopup::Daily);
  press(*AppStaticData::Get().activePopup, "claimButton");
  comeBack();
  EXPECT_TRUE(IsPopup("RewardsPopup"));
}

TEST_F(HomeTest, ANotificationOfATradeOpensIt) {
  ComeHome();
  auto& notifications = game.services.notifications;
  notifications.Push({.title = "T", .text = "T", .data = {{"action", 8}, {"lid", "7"}}});
  game.Until([&] { return !notifications.Shown().empty(); });
  notifications.Open(notifications.Shown()[0].id);
  EXPECT_TRUE(game.Until([&] { return game.world.Find("TradeSummaryView"); }, 10));
}

TEST_F(HomeTest, ALinkToLockedTradesTellsWhatIsMissing) {
  ComeHome();
  DynamicLinkHandler::ParseDynamicLink("https://cards.example/?pnAction=1&pnData=Trades");
  EXPECT_TRUE(game.Until([&] { return IsPopup("UnlockTradesPanel"); }, 10));
  EXPECT_EQ(game.world.scenes.Active(), "HomeScreen");
}

TEST_F(HomeTest, TheFirstDeckIsAPresentTheLastOneGoesForGood) {
  ComeHome();
  std::optional<RWDeck>& deck = game.Player().deck;
  ASSERT_TRUE(game.Until([&] { return deck && !deck->key.empty(); }));
  DeckFirebaseManager::DeleteFirebaseDeck(deck->key);
  deck.reset();
  game.Player().casualGamesPlayed = 2;
  ComeHome();
  EXPECT_FALSE(deck);
}

TEST_F(HomeTest, TheDeckHasTheNameThatAnotherDeviceGaveIt) {
  ComeHome();
  const std::optional<RWDeck>& deck = game.Player().deck;
  ASSERT_TRUE(game.Until([&] { return deck && !deck->key.empty(); }));
  const DataPath name(DeckFirebaseManager::Node().Child(deck->key).Path() + "/name");
  host.host.Change([&] { host.host.database.Write(name, "Reef", host.now); });
  game.Until([] { return false; }, 1);
  EXPECT_EQ(ComeHome().Find("deckLabel")->Get<Text>()->GetText(), "Reef");
}

TEST_F(HomeTest, WhatAnotherDeviceHasClaimedIsOfferedNoMore) {
  const Object& daily = *ComeHome().Find("shopButton")->Find("badge");
  ASSERT_TRUE(daily.ActiveSelf());
  game.services.network->Send(
      {.url = game.services.network->Address() + "rewards/period/claim/30",
       .headers = {{"sessionToken", game.Player().session->token}, {"requestId", "tablet"}}});
  game.Until([] { return false; }, 1);
  host.host.Change([&] { host.host.customers.Pay(game.Player().custId, Customers::coins, 7); });  // from it
  EXPECT_TRUE(game.Until([&] { return !daily.ActiveSelf(); }, 5));
}

TEST_F(HomeTest, OneThingAtATimeComesUp) {
  game.Player().prefs.get_started["Nickname"] = true;  // the first steps are over, but there is no name
  AppStaticData::Get().promoCode = "CORALREEF";
  ComeHome();
  EXPECT_TRUE(IsPopup("RedeemCodeView")) << "what a link brings goes first";
  AppStaticData::Get().activePopup->Get<Popup>()->Close();
  ComeHome();
  EXPECT_FALSE(IsPopup("ProfileNicknamePopup")) << "not so soon again";
  game.world.clock.DriveByHand(game.world.clock.UtcNow() + 61'000);
  ComeHome();
  EXPECT_TRUE(IsPopup("ProfileNicknamePopup"));
}

// The news are still on their way then.
TEST_F(HomeTest, WhatHomeAsksOfThePlayerDoesNotFollowThem) {
  game.Player().prefs.getStartedComplete = true;
  game.Player().prefs.reviewedApp.thresholdForPrompt = 0;
  game.services.network->faults = {.delay = 3, .only = "customers/communication"};
  ComeHome();
  game.world.scenes.Load("QuestsAndAchievementsScene", SceneMode::Add);
  game.Until([] { return AppStaticData::Get().activePopup; }, 7);
  EXPECT_FALSE(AppStaticData::Get().activePopup);
}

TEST_F(HomeTest, ANewPlayerHearsOneThingAfterTheOther) {
  Services::Current().preferences.SetInt(LocalisationManager::tellsLanguage, 1);
  AppStaticData::Get().promoCode = "CORALREEF";
  const Object& home = ComeHome();
  for (const char* popup : {"LanguageMessagePopup", "RedeemCodeView"}) {
    EXPECT_TRUE(game.Until([&] { return IsPopup(popup); }, 5)) << popup;
    game.Until([] { return false; }, 2);
    EXPECT_FALSE(home.Find("WelcomeQuestsBubble"));
    AppStaticData::Get().activePopup->Get<Popup>()->Close();
  }
  EXPECT_TRUE(game.Until([&] { return home.Find("WelcomeQuestsBubble"); }, 5));
  game.Until([] { return false; }, 1);
  game.world.Get<Screen>().pressed({});
  EXPECT_TRUE(game.Until([&] { return !home.Find("WelcomeQuestsBubble"); }, 1));
  EXPECT_FALSE(ComeHome().Find("WelcomeQuestsBubble")) << "nor ever again";
}

TEST_F(HomeTest, ANewPlayerWhoIsLedAwayIsWelcomedOnTheWayBack) {
  AppStaticData::Get().promoCode = "CORALREEF";
  ComeHome();
  AppStaticData::Get().activePopup->Get<Popup>()->Close();
  EXPECT_TRUE(ComeHome().Find("WelcomeQuestsBubble"));
}

TEST_F(HomeTest, WhoHasPlayedOnAnotherDeviceIsNotNew) {
  game.Player().casualGamesPlayed = 2;
  const Object& home = ComeHome();
  EXPECT_FALSE(game.Until([&] { return home.Find("WelcomeQuestsBubble"); }, 5));
}

TEST_F(HomeTest, FinishedFirstStepsShineUntilTheyAreClaimed) {
  const Object& quests = *ComeHome().Find("questsButton");
  auto& tasks = game.Player().Get<TasksManager>();
  ASSERT_TRUE(tasks.quests);
  tasks.quests->unclaimedQuests.emplace_back().code = FirstSteps::finishAll;
  game.Until([] { return false; }, 1.5);
  EXPECT_TRUE(quests.Find("claimTag")->ActiveSelf());
  EXPECT_FALSE(quests.Find("badge")->ActiveSelf()) << "one sign is enough";
  tasks.quests->unclaimedQuests.clear();
  game.Until([] { return false; }, 1.5);
  EXPECT_FALSE(quests.Find("claimTag")->ActiveSelf());
}

TEST_F(HomeTest, WhoWasInvitedAsksForTheFriendship) {
  const auto friendsName =
      host.host.store.Value<std::string>("SELECT nickname FROM customer WHERE nickname IS NOT NULL");
  Services::Current().preferences.SetText("referee", *friendsName);
  game.Player().SetNickname("eve");
  ComeHome();
  EXPECT_TRUE(host.host.store.Has(
      "SELECT 1 FROM follow JOIN customer ON id = followed WHERE follower = ? AND nickname = ?",
      game.Player().custId, *friendsName));
  EXPECT_FALSE(Services::Current().preferences.Has("referee"));
}

TEST_F(HomeTest, NobodyIsAskedWhetherTheyHaveInvitedThemselves) {
  game.Player().prefs.getStartedComplete = true;
  const auto status = Send<ReferralTierStatusRequest>();
  game.Until([&] { return status.Ready(); });
  const std::string own = status.Value()->answer.referralCode;
  for (const std::string& code : {own, std::string("WAL7Q4X")}) {
    game.Player().referralCode.clear();  // as after a restart
    DynamicLinkHandler::Get().referred(code);
    AppStaticData::Get().wasInvited = true;
    ComeHome();
    EXPECT_EQ(IsPopup("BasicPopupController"), code != own) << "the days for it are over";
  }
}

TEST_F(HomeTest, WhoHasPractisedWithAnyCardsFindsTheirOwnDeckAgain) {
  Customer& player = game.Player();
  player.casualGamesPlayed = 2;
  RWDeck own{.name = "Unfinished", .cards = {1101}};
  DeckFirebaseManager::WriteDeckToFirebase(own, {});
  player.deck = own;
  PracticeBattle::ChooseDeck(player);
  ASSERT_NE(player.deck->cards, own.cards);
  ComeHome();
  EXPECT_EQ(player.deck->key, own.key);
}

TEST_F(HomeTest, AHandShowsWhereTheFirstSpinIs) {
  EXPECT_FALSE(ComeHome().Find("rewardsHandPointer")->ActiveSelf())
      << "the first visit is for looking around";
  EXPECT_TRUE(ComeHome().Find("rewardsHandPointer")->ActiveSelf());
  game.Player().prefs.get_started["reward_claimed"] = true;
  EXPECT_FALSE(ComeHome().Find("rewardsHandPointer")->ActiveSelf());
}

TEST_F(HomeTest, WhoWasSignedOutElsewhereIsLedToTheSignIn) {
  ComeHome();
  game.services.network->faults = {.lostAnswers = 1000, .only = "channels"};
  game.Player().Get<RewardChannels>().hourly.reset();
  ComeHome();  // a hand waits until the wheel can be turned
  game.services.signIn.SignOut();
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "AppLaunchScene"; }, 5));
}

TEST_F(HomeTest, WhoWasSignedOutElsewhereMayScrollOn) {
  AppStaticData::Get().sceneTab = 2;  // achievements
  game.world.scenes.Load("QuestsAndAchievementsScene");
  ASSERT_TRUE(game.Until([&] { return game.world.Find("AchievementsRow"); }, 9));
  game.Until([] { return false; }, 1);
  Vec2 finger{540, 1700};
  const auto touch = [&](InputEvent::Type type) {
    game.world.Get<Screen>().Handle({.type = type, .position = finger});
  };
  touch(InputEvent::Type::PointerDown);
  game.services.signIn.SignOut();
  EXPECT_TRUE(game.Until(
      [&] {
        finger.y -= 500;
        touch(InputEvent::Type::PointerMove);
        return game.world.scenes.Active() == "AppLaunchScene";
      },
      1));
}

TEST_F(HomeTest, NewLevelsAreToldAndTheirRewardsCounted) {
  game.Player().Get<LevelNotice>();
  Object& home = ComeHome();
  const Object& mark = *home.Find("activatedButtonImage");
  EXPECT_FALSE(mark.ActiveSelf());
  host.host.Change([&] { host.host.customers.GainXp(game.Player().custId, 500, host.now); });
  EXPECT_TRUE(game.Until([&] { return game.world.Find("LevelNotification"); }, 5));
  const int rewards = game.Player().custProfile.level - 1;
  EXPECT_GT(rewards, 1);
  EXPECT_TRUE(game.Until([&] { return mark.ActiveSelf(); }, 5));
  EXPECT_EQ(mark.Find("rewardLabel")->Get<Text>()->GetText(), std::to_string(rewards));
}

TEST_F(HomeTest, ALevelThatIsReachedWhileTheRoadIsOpenHasItsRewardThere) {
  game.Player().Get<LevelNotice>();
  game.world.scenes.Load("LevelsScene");
  ASSERT_TRUE(game.Until([&] { return game.world.Find("TrackRow"); }, 9));
  EXPECT_FALSE(game.world.Find("claimButton"));
  host.host.Change([&] { host.host.customers.GainXp(game.Player().custId, 500, host.now); });
  EXPECT_TRUE(game.Until([&] { return game.world.Find("claimButton"); }, 5));
}

TEST_F(HomeTest, WhatTheSeasonsPassStillHeldWhenItClosedWaitsHere) {
  host.host.Change([&] { host.host.customers.Pay(game.Player().custId, Customers::seasonPoints, 50); });
  game.world.scenes.Load("BattlePassScene");
  ASSERT_TRUE(game.Until([&] { return game.world.Find("claimButton"); }, 9));
  game.world.clock.DriveByHand(host.now + host.host.seasonPass.TimeLeft(host.now) + 1000);
  EXPECT_TRUE(game.Until([&] { return game.world.Find("GenericNotification"); }, 15)) << "it says so";
  EXPECT_EQ(ComeHome().Find("unopenedPacksButton")->Find("badge")->GetInChildren<Text>()->GetText(), "2");
}

// Whoever presses something gets somewhere, whatever level they have.
TEST_F(HomeTest, NoButtonLeadsNowhere) {
  const auto press = [&](bool inMenu, size_t index, const std::string& who) {
    Object* within = &ComeHome();
    if (inMenu) {
      within->Find("menuButton")->Get<Button>()->Click();
      game.Until([] { return false; }, 1);
      within = game.world.Find("HomeMenu");
    }
    std::vector<Button*> buttons = within->GetAllInChildren<Button>(false);
    if (index >= buttons.size()) return false;
    const std::string name = buttons[index]->object().name;
    const auto whatIsOpen = [&] {
      return std::tuple(game.world.scenes.Active(), AppStaticData::Get().activePopup.Get(),
                        game.world.scenes.ActiveRoot()->Children().size());
    };
    const auto before = whatIsOpen();
    buttons[index]->Click();
    EXPECT_TRUE(game.Until([&] { return whatIsOpen() != before; }, 10)) << name << " of " << who;
    return true;
  };
  for (const auto& [who, level, games] : {std::tuple("a newcomer", 1, 0), {"a regular", 12, 9}}) {
    game.Player().custProfile.level = level;
    game.Player().gamesPlayed = game.Player().casualGamesPlayed = games;
    for (const bool inMenu : {false, true})
      for (size_t index = 0; press(inMenu, index, who); ++index) game.Until([] { return false; }, 1);
  }
}

TEST_F(HomeTest, ALockFallsOffOnceItsPlaceIsOpen) {
  EXPECT_TRUE(ComeHome().Find("leaguesButton")->Find("lock")->ActiveSelf());
  game.Player().gamesPlayed = 1;
  Object& lock = *ComeHome().Find("leaguesButton")->Find("lock");
  game.Until([] { return false; }, 3);
  EXPECT_FALSE(lock.ActiveSelf());
  EXPECT_FALSE(ComeHome().Find("leaguesButton")->Find("lock")->ActiveSelf());
}

TEST_F(HomeTest, AnEventThatEndsIsNoLongerLive) {
  const Season event = host.host.seasons.At(Channel::Event, host.now);
  ASSERT_TRUE(event.IsRunning(host.now));
  const Object& button = *ComeHome().Find("eventsButton")->Parent();
  EXPECT_TRUE(button.Find("liveTag")->ActiveSelf());
  game.world.clock.DriveByHand(event.end + 1000);
  game.Until([] { return false; }, 2);
  EXPECT_FALSE(button.Find("liveTag")->ActiveSelf());
  game.Until([] { return false; }, 6);
  EXPECT_TRUE(button.Find("timer")->ActiveSelf()) << "until the next one";
}

TEST_F(HomeTest, WhoLaidThePhoneAsideSeesWhatHasChanged) {
  ComeHome();
  const int64_t gems = game.Player().gemCount;
  host.host.customers.Pay(game.Player().custId, Customers::gems, 500);
  auto& shop = game.Player().Get<IAPManager>();
  for (RWProduct& product : shop.products) product.offerEnd = 1;
  auto& quests = game.Player().Get<TasksManager>().quests;
  quests.reset();  // as if they hadn't come before
  game.world.paused(true);
  game.world.paused(false);
  EXPECT_TRUE(game.Until([&] { return game.Player().gemCount == gems + 500; }, 5));
  EXPECT_TRUE(game.Until([&] { return quests.has_value(); }, 5));
  EXPECT_TRUE(game.Until([&] { return std::ranges::none_of(shop.products, &RWProduct::HasEnded); }, 15));
}

TEST_F(HomeTest, APlaceOpensWhenThePlayerSeesIt) {
  Object& button = *ComeHome().Find("leaguesButton");
  const Object& lock = *button.Find("lock");
  ASSERT_TRUE(lock.ActiveSelf());
  button.SetActive(false);
  game.Player().leagueGamesPlayed = 1;
  game.Until([] { return false; }, 3);
  button.SetActive(true);
  EXPECT_TRUE(game.Until([&] { return !lock.ActiveSelf(); }, 5));
}

TEST_F(HomeTest, WhoIsThereWhenASeasonEndsHearsOfTheNextOne) {
  Preferences& device = game.services.preferences;
  const std::string end = game.Player().custId + "_leagueEndDate",
                    soon = std::to_string(game.world.clock.UtcSeconds() + 20);
  device.SetText(end, soon);
  ComeHome();
  EXPECT_EQ(device.GetText(end), soon);
  EXPECT_TRUE(game.Until([&] { return device.GetText(end) != soon; }, 30));

  game.Player().Get<LeagueProgress>().currentTier.reset();
  const auto& badge = *ComeHome().Find("leagueBadge")->Get<TarvoRawImage>();
  EXPECT_FALSE(badge.ShownTexture());
  Send<LeagueStatusRequest>();  // whoever asks
  EXPECT_TRUE(game.Until([&] { return badge.ShownTexture() != nullptr; }, 5));
}

// What waited for the question to close has its turn in the same frame.
TEST_F(HomeTest, TheGameCanBeLeftAtOnce) {
  game.world.scenes.Load("HomeScreen");
  ASSERT_TRUE(game.Until([&] { return game.world.scenes.IsLoaded("HomeScreen"); }, 5));
  game.Until([] { return false; }, 0.5);
  game.world.backPressed();
  ASSERT_TRUE(game.Until([&] { return game.world.Find("doneButton"); }, 5));
  game.world.Find("doneButton")->Get<Button>()->Click();
  game.world.Step(0.02);
  EXPECT_TRUE(game.world.HasQuit());
}

TEST_F(HomeTest, LeavesForMaintenanceAndComesBack) {
  ComeHome();
  host.host.database.Write(DataPath("public/maintenance"), true, host.now);
  ComeHome();
  EXPECT_EQ(game.world.scenes.Active(), "HomeScreen");
  game.world.clock.DriveByHand(game.world.clock.UtcNow() + 61'000);
  game.world.scenes.Load("HomeScreen");
  ASSERT_TRUE(game.Until([&] { return game.world.Find("retryButton"); }, 5));
  game.services.links.Activate("https://cards.example/?pnAction=1&pnData=Friends");
  EXPECT_FALSE(game.Until([&] { return game.world.scenes.Active() != "AppLaunchScene"; }, 2));
  EXPECT_EQ(host.Read("cust_profiles/" + game.Player().custId).at("onlineV2"), 0);

  host.host.database.Write(DataPath("public/maintenance"), false, host.now);
  game.world.Find("retryButton")->Get<Button>()->Click();
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "FriendsScene"; }));
  const DataPath challenge("friend_challenges/" + game.Player().custId + "/new");
  host.host.Change([&] { host.host.database.Write(challenge, {{"custId", "7"}}, host.now); });
  game.Until([] { return false; }, 5);
  EXPECT_FALSE(host.host.database.Read(challenge).is_null()) << "it was declined";
}

}  // namespace
