#include "account/AccountChangePopup.h"
#include "account/AccountRequests.h"
#include "account/CreateAccountPopup.h"
#include "account/PrefsHelper.h"
#include "account/TestGame.h"
#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "battle/engine/records/GameStaticData.h"
#include "cards/ownership/CardSummaryManager.h"
#include "cards/ownership/OwnershipRequests.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"
#include "engine/ui/TextField.h"
#include "links/DynamicLinkHandler.h"
#include "matches/modes/UnlockLeaguePopupController.h"
#include "social/referrals/ReferralRewardRequests.h"
#include "ui/overlay/ErrorView.h"
#include "ui/popups/BasicPopupController.h"

namespace {

using testing::ElementsAre;

struct SignInTest : testing::Test {
  TestHost host;
  TemporaryFolder phone, tablet;
};

TEST_F(SignInTest, AGuestLinksAnAddressAndIsFoundAgainEverywhere) {
  std::string customer;
  {
    TestGame game(host, phone.path);
    EXPECT_EQ(game.EnterGame(), SignInState::ERROR_FIREBASE_NO_USER);
    EXPECT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
    EXPECT_THAT(game.states, ElementsAre(SignInState::AUTHENTICATED, SignInState::COMPLETED));
    customer = game.Player().custId;
    EXPECT_EQ(game.Player().nickname(), "Guest");
    EXPECT_EQ(game.Player().coinCount, 1000);
    EXPECT_EQ(game.Player().tradeTokensMax, 10);
    EXPECT_EQ(game.Player().custProfile.level, 1);
    EXPECT_FALSE(game.Player().custProfile.rank.empty());

    const auto named = Send<SetCustomerNicknameRequest>("DeepDiver");
    EXPECT_TRUE(game.Until([&] { return named.Ready(); }));
    PrefsHelper::SetOnboardingStep(3);
    game.services.database.Reference("favourites/" + customer + "/1101").Set(true);
    const auto link = [&](SignIn::Done done) {
      game.services.signIn.LinkEmail("diver@example.com", "coral-reef-7", std::move(done));
    };
    EXPECT_EQ(game.Wait(link), "");
    game.world.Quit();
  }
  {
    TestGame game(host, phone.path);
    EXPECT_EQ(game.EnterGame(), SignInState::COMPLETED);
    EXPECT_EQ(game.Player().custId, customer);
  }
  TestGame game(host, tablet.path);
  const auto signIn = [&](const char* password) {
    return game.Wait([&](SignIn::Done done) {
      game.services.signIn.WithEmail("diver@example.com", password, std::move(done));
    });
  };
  EXPECT_NE(signIn("wrong"), "");
  EXPECT_EQ(signIn("coral-reef-7"), "");
  EXPECT_EQ(game.EnterGame(), SignInState::COMPLETED);
  EXPECT_EQ(game.Player().custId, customer);
  EXPECT_EQ(game.Player().nickname(), "DeepDiver");
  EXPECT_TRUE(PrefsHelper::CheckTutorial("Nickname"));
  EXPECT_EQ(game.Player().prefs.onboardingStep, 3);
  EXPECT_THAT(game.Player().favouriteCmids, ElementsAre(1101));
  host.host.Change(
      [&] { host.host.database.Write(DataPath("favourites/" + customer + "/1102"), true, host.now); });
  EXPECT_TRUE(game.Until([&] { return game.Player().favouriteCmids.size() == 2; })) << "given on the phone";
}

TEST_F(SignInTest, SigningOutLeavesNothingForTheNextPlayer) {
  TestGame game(host, phone.path);
  game.services.notifications.Ask();
  game.SignInAsGuest();
  const std::string first = game.Player().custId;
  EXPECT_EQ(game.services.notifications.Tags().at("cid"), first);
  GameStaticData::playerData = std::make_shared<PlayerData>();
  game.Player().SetNickname("Somebody");
  PrefsHelper::SetGetStartedTaskComplete("buy_pack");
  game.manager.SetGameActive("match-7");
  AppStaticData::Get().promoCode = "WELCOME";
  AppStaticData::Get().sceneTab = 2;
  game.services.preferences.SetText("referee", "ada");
  const std::string environment = AppStaticData::Get().environment;
  // Also while something is still under way for the player.
  const auto balances = Send<CurrencyRequest>();
  game.manager.ClearForLogout();

  EXPECT_EQ(Customer::Instance(), nullptr);
  EXPECT_EQ(game.manager.CurrentSession(), nullptr);
  EXPECT_EQ(game.manager.firebaseUser(), nullptr);
  EXPECT_FALSE(game.services.preferences.Has("player_logged_in"));
  EXPECT_FALSE(game.services.preferences.Has("referee"));
  EXPECT_EQ(AppStaticData::Get().promoCode, "");
  EXPECT_EQ(GameStaticData::playerData, nullptr);
  EXPECT_TRUE(game.services.notifications.Tags().empty());
  EXPECT_EQ(AppStaticData::Get().sceneTab, -1);
  EXPECT_EQ(AppStaticData::Get().environment, environment);
  EXPECT_FALSE(game.services.analytics.Sent("log_out").empty());
  EXPECT_TRUE(game.Until([&] { return balances.Ready() && game.world.scenes.Active() == "AppLaunchScene"; }));
  const Json profile = host.Read("cust_profiles/" + first);
  EXPECT_EQ(profile.at("onlineV2"), 0);
  EXPECT_FALSE(profile.contains("activeGame"));

  const auto signInAsEve = [&](SignIn::Done done) {
    game.services.signIn.WithProvider("google", "Eve", std::move(done));
  };
  EXPECT_EQ(game.Wait(signInAsEve), "");
  EXPECT_EQ(game.EnterGame(), SignInState::COMPLETED);
  EXPECT_NE(game.Player().custId, first);
  EXPECT_NE(game.Player().nickname(), "Somebody");
  EXPECT_FALSE(PrefsHelper::CheckTutorial("buy_pack"));
}

TEST_F(SignInTest, WhoHasAnAccountAlreadyStillWantsTheFriendThatInvitedThem) {
  TestGame game(host, phone.path);
  game.SignInAsGuest();
  DynamicLinkHandler::Get().referred("WAL7Q4X");
  game.services.preferences.SetText("referee", "ada");
  game.manager.SwitchAccount();
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "AppLaunchScene"; }));
  const auto signInAsEve = [&](SignIn::Done done) {
    game.services.signIn.WithProvider("google", "Eve", std::move(done));
  };
  EXPECT_EQ(game.Wait(signInAsEve), "");
  EXPECT_EQ(game.EnterGame(), SignInState::COMPLETED);
  EXPECT_EQ(game.manager.GetReferrersCode(), "WAL7Q4X");
  EXPECT_EQ(game.services.preferences.GetText("referee"), "ada");
}

TEST_F(SignInTest, TroubleEndsInAClearStateAndCanBeTriedAgain) {
  TestGame game(host, phone.path);
  NetworkFaults& faults = game.services.network->faults;
  faults = {.answer = "<html>", .only = "authorisation/"};
  EXPECT_EQ(game.SignInAsGuest(), SignInState::ERROR_BACKEND);
  EXPECT_THAT(game.states, ElementsAre(SignInState::ERROR_BACKEND));

  // What can't be loaded is left out; the player gets in all the same.
  for (const char* part : {"database/", "customers/"}) {
    faults = {.answer = "[1, {", .only = part};
    EXPECT_EQ(game.EnterGame(), SignInState::COMPLETED) << part;
  }
  // But nobody starts with less than they have because the server went away in between.
  for (const char* part : {"/currency", "database/prefs"}) {
    faults = {.lostAnswers = 1000, .only = part};
    EXPECT_EQ(game.EnterGame(), SignInState::ERROR_BACKEND) << part;
  }
  faults = {};
  EXPECT_EQ(game.EnterGame(), SignInState::COMPLETED);
  EXPECT_EQ(game.Player().coinCount, 1000);
}

TEST_F(SignInTest, AnAccountDeletedElsewhereIsSignedOut) {
  const auto byEmail = [](TestGame& game, auto ask) {
    return game.Wait([&](SignIn::Done done) {
      (game.services.signIn.*ask)("diver@example.com", "coral-reef-7", std::move(done));
    });
  };
  {
    TestGame game(host, phone.path);
    EXPECT_EQ(byEmail(game, &SignIn::SignUp), "");
    EXPECT_EQ(game.EnterGame(), SignInState::COMPLETED);
  }
  {
    TestGame game(host, tablet.path);
    EXPECT_EQ(byEmail(game, &SignIn::WithEmail), "");
    EXPECT_EQ(game.EnterGame(), SignInState::COMPLETED);
    EXPECT_EQ(game.Wait([&](SignIn::Done done) { game.services.signIn.DeleteAccount(std::move(done)); }), "");
    EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "AppLaunchScene"; }));
    EXPECT_EQ(Customer::Instance(), nullptr);
  }
  TestGame game(host, phone.path);
  EXPECT_EQ(game.EnterGame(), SignInState::ERROR_FIREBASE_NO_USER);
}

TEST_F(SignInTest, AnAddressConfirmedOnAnotherDeviceIsKnownAtOnce) {
  TestGame game(host, phone.path);
  const auto signUp = [&](SignIn::Done done) {
    game.services.signIn.SignUp("diver@example.com", "coral-reef-7", std::move(done));
  };
  EXPECT_EQ(game.Wait(signUp), "");
  EXPECT_EQ(game.EnterGame(), SignInState::COMPLETED);
  const auto openLastMail = [&] {
    game.Until([] { return false; }, 1);
    const std::string mail = *host.host.store.Value<std::string>("SELECT text FROM mail ORDER BY id DESC");
    game.services.network->Send(
        {.url = game.services.network->Address() + mail.substr(mail.find("identity/"))});
  };
  game.services.signIn.SendVerification({});
  EXPECT_FALSE(game.manager.firebaseUser()->emailVerified);
  openLastMail();
  EXPECT_TRUE(game.Until([&] { return game.manager.firebaseUser()->emailVerified; }, 5));
  game.services.signIn.ChangeEmail("pearl@example.com", {});
  openLastMail();
  EXPECT_TRUE(game.Until([&] { return game.manager.firebaseUser()->email == "pearl@example.com"; }, 5));
}

TEST_F(SignInTest, AMailThatStartsTheGameOpensItsFormOnTheFirstScreenThatStays) {
  InstallPlatform();
  TestGame game(host, phone.path);
  Templates::InstallScenes(game.world);
  game.SignInAsGuest();
  game.world.scenes.Load("AppLaunchScene");
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "HomeScreen"; }));
  const auto link = [&](SignIn::Done done) {
    game.services.signIn.LinkEmail("diver@example.com", "coral-reef-7", std::move(done));
  };
  EXPECT_EQ(game.Wait(link), "");
  game.services.preferences.SetInt(LocalisationManager::tellsLanguage, 1);  // home opens a popup, too
  game.services.signIn.SendPasswordReset("diver@example.com", {});
  game.Until([] { return false; }, 1);
  const std::string mail = *host.host.store.Value<std::string>("SELECT text FROM mail ORDER BY id DESC");
  const auto startWithMail = [&] {
    game.world.scenes.Load("AppLaunchScene");
    game.Until([] { return false; }, 0.2);
    game.services.links.Activate(game.services.network->Address() + mail.substr(mail.find("identity/")));
    game.Until([] { return false; }, 20);
    const Object* popup = AppStaticData::Get().activePopup;
    EXPECT_TRUE(popup && popup->Get<AccountChangePopup>());
    return game.world.scenes.Active();
  };
  ASSERT_EQ(startWithMail(), "HomeScreen");
  game.world.Find("newPasswordField")->Get<TextField>()->SetText("kelp-forest-8");
  game.world.Find("saveButton")->Get<Button>()->Click();
  EXPECT_TRUE(game.Until([&] { return !game.manager.firebaseUser(); }, 20)) << "it ends all sessions";
  game.Until([] { return false; }, 5);
  EXPECT_TRUE(game.world.Find<BasicPopupController>()) << "tells that the password is changed";
  EXPECT_FALSE(game.world.Find<ErrorView>());
  EXPECT_EQ(startWithMail(), "AppLaunchScene");

  const auto signIn = [&](SignIn::Done done) {
    game.services.signIn.WithEmail("diver@example.com", "kelp-forest-8", std::move(done));
  };
  EXPECT_EQ(game.Wait(signIn), "");
  host.host.store.Run("DELETE FROM token");
  EXPECT_EQ(startWithMail(), "AppLaunchScene") << "another one was chosen elsewhere";
}

TEST_F(SignInTest, WhoSetsTheClockBackPlaysOnWhenTheSessionEnds) {
  TestGame game(host, phone.path);
  game.SignInAsGuest();
  // By the game's clock they would still hold.
  host.host.store.Run("DELETE FROM token WHERE kind <> ?", static_cast<int>(TokenKind::Refresh));
  const auto balance = Send<CurrencyRequest>();
  EXPECT_TRUE(game.Until([&] { return balance.Ready(); }, 3));
  EXPECT_TRUE(balance.Value()->succeeded);
}

TEST_F(SignInTest, WhoGetsNoAnswerGoesBackAndTriesAgain) {
  InstallPlatform();
  TestGame game(host, phone.path);
  game.SignInAsGuest();
  const auto press = [&](const char* button) {
    ASSERT_TRUE(game.Until([&] { return game.world.Find(button); }, 12)) << button;
    game.world.Find(button)->Get<Button>()->Click();
  };
  CreateAccountPopup::Open();
  press("emailButton");
  game.world.Find("emailField")->Get<TextField>()->SetText("diver@example.com");
  game.world.Find("passwordField")->Get<TextField>()->SetText("coral-reef-7");
  game.services.network->faults = {.delay = 60, .only = "identity/link"};
  press("linkButton");
  press("leaveButton");
  EXPECT_TRUE(game.Until([&] { return game.world.Find("message"); }, 1));
  EXPECT_TRUE(game.manager.IsGuest());
  game.services.network->faults = {};
  press("linkButton");
  EXPECT_TRUE(game.Until([&] { return !game.manager.IsGuest(); }, 5));
}

TEST_F(SignInTest, WhoSharesTheGameGivesTheirReferralCode) {
  TestGame game(host, phone.path);
  game.SignInAsGuest();
  std::string link;
  DynamicLinkHandler::ShareDynamicLink(DynamicLinkHandler::Referral,
                                       [&](const std::string& made) { link = made; });
  EXPECT_TRUE(game.Until([&] { return !link.empty(); }));
  const std::string code = game.Player().referralCode;
  EXPECT_EQ(code.size(), 7u);
  DynamicLinkHandler::ParseDynamicLink(link);
  EXPECT_TRUE(game.Until([&] { return game.Player().referrersCode == code; }));

  EXPECT_EQ(game.manager.GetReferrersCode(), "") << "nobody is their own friend";
  game.Player().referralCode.clear();  // as after a restart
  EXPECT_EQ(game.manager.GetReferrersCode(), code);
  const auto refused = Send<ReferralTierRegisterRequest>(code);
  EXPECT_TRUE(game.Until([&] { return refused.Ready(); }));
  EXPECT_EQ(game.manager.GetReferrersCode(), "");
}

TEST_F(SignInTest, WhatOthersGiveOrTakeIsKnownAtOnce) {
  constexpr int card = 1101;
  TestGame game(host, phone.path);
  int changes = 0;
  std::function<void()> meanwhile = [] {};
  game.manager.signInCallback = [&](SignInState state) {
    game.states.push_back(state);
    if (game.states.size() > 1) return;
    game.Player().possessionsChanged.Add([&] { ++changes; });
    meanwhile();
  };
  game.SignInAsGuest();
  const auto owned = CardSummaryManager::Instance();
  const int copies = owned->CardsOwnedForCardModel(card);
  const auto own = Send<ProtectAllCardRequest>(card);
  game.Until([] { return false; }, 2);
  ASSERT_TRUE(own.Ready() && own.Value()->succeeded);
  EXPECT_EQ(changes, 0) << "who asked for it knows";

  const auto change = [&] {
    host.host.Change([&] {
      host.host.customers.Pay(game.Player().custId, Customers::coins, 7);
      host.host.ownership.ChangeCards(game.Player().custId, card, {.count = 1}, host.now);
    });
  };
  const auto knows = [&](int times) {
    return game.Player().coinCount == 1000 + 7 * times &&
           owned->CardsOwnedForCardModel(card) == copies + times;
  };
  change();
  EXPECT_TRUE(game.Until([&] { return knows(1); }, 5));
  EXPECT_EQ(changes, 1);
  game.services.network->faults = {.lostAnswers = 12, .only = "/c"};  // more than are tried for who waits
  change();
  EXPECT_TRUE(game.Until([&] { return knows(2); }, 200));
  EXPECT_FALSE(game.world.Find<ErrorView>()) << "the player has asked for nothing";

  meanwhile = change;  // the session is older than that
  game.EnterGame();
  EXPECT_EQ(changes, 3);
}

TEST_F(SignInTest, TheFirstMatchOnAnotherDeviceOpensTheLeaguesHere) {
  TestGame game(host, phone.path);
  game.SignInAsGuest();
  ASSERT_FALSE(UnlockLeaguePopupController::IsOpen(game.Player()));
  host.host.Change([&] {
    host.host.standings.Count(game.Player().custId, Channel::Casual, true, 1000, host.now);
    host.host.customers.Pay(game.Player().custId, Customers::coins, 40);
  });
  EXPECT_TRUE(game.Until([&] { return UnlockLeaguePopupController::IsOpen(game.Player()); }, 5));
}

TEST_F(SignInTest, ANameChosenOnAnotherDeviceIsKnownAtOnce) {
  TestGame game(host, phone.path);
  game.SignInAsGuest();
  game.services.network->Send(
      {.url = game.services.network->Address() + "customers/" + game.Player().custId + "/nickname",
       .method = "POST",
       .headers = {{"sessionToken", game.Player().session->token}},
       .body = R"({"nickname": "SeaDiver"})"});
  EXPECT_TRUE(game.Until([&] { return game.Player().nickname() == "SeaDiver"; }, 5));
}

TEST_F(SignInTest, TheSessionIsRenewedWhenItHasEnded) {
  TestGame game(host, phone.path);
  game.SignInAsGuest();
  const std::string before = game.manager.CurrentSession()->token;
  game.world.clock.Advance(3 * 3600);
  game.Player().coinCount = 0;
  game.manager.UpdateCustomerCurrency();
  EXPECT_TRUE(game.Until([&] { return game.Player().coinCount == 1000; }));
  EXPECT_NE(game.manager.CurrentSession()->token, before);
}

}  // namespace
