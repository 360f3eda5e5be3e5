#include "account/CreateNickname.h"
#include "account/CurrencyRequestWithRetry.h"
#include "account/TestGame.h"
#include "app/AppStaticData.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"

namespace {

struct PlayerTest : testing::Test {
  TestHost host;
  TemporaryFolder phone;
  TestGame game{host, phone.path};
};

TEST_F(PlayerTest, NicknamesAreCheckedBeforeTheyAreSent) {
  InstallPlatform();
  auto& editor = Templates::Create<CreateNickname>("Profile/ProfileNicknamePopup", game.world.Root());
  const std::pair<const char*, bool> names[] = {
      {"", false},
      {"Diver", false},
      {"Diver7", true},
      {"Deep-Diver_2024", true},
      {"DeepDiver_20245", true},
      {"DeepDiver_202456", false},
      {"Deep Diver", false},
      {"T\u00e4ucher", false},
      {"GUESTly1", false},
      {"fuck-you", false},
  };
  for (const auto& [name, allowed] : names) EXPECT_EQ(editor.ValidateNickname(name), allowed) << name;
}

TEST_F(PlayerTest, TradingOpensForTrustedPlayersWhoHavePlayed) {
  game.SignInAsGuest();
  Customer& player = game.Player();
  player.custProfile.level = AppStaticData::Get().tradeUnlockLevel();
  player.casualGamesPlayed = 2;
  EXPECT_FALSE(player.HasUnlockedTrading());
  const auto link = [&](SignIn::Done done) {
    game.services.signIn.LinkProvider("google", "Ada", std::move(done));
  };
  EXPECT_EQ(game.Wait(link), "");
  EXPECT_TRUE(player.HasUnlockedTrading());
  player.custProfile.level = 1;  // once reached, the level is remembered
  EXPECT_TRUE(player.HasUnlockedTrading());
  player.casualGamesPlayed = 1;
  EXPECT_FALSE(player.HasUnlockedTrading());
}

// An account of Google or Apple opens them on its own device only.
TEST_F(PlayerTest, OnlyAnEmailAddressPromisesTheCardsOnEveryDevice) {
  InstallPlatform();
  game.SignInAsGuest();
  const Object& page = Templates::Create("Settings/AccountPage", game.world.Root());
  const auto expect = [&](const char* state, const char* shown, const char* hidden) {
    CustomerManager::Instance()->CustomerUpdatedDelegate();
    EXPECT_EQ(page.Find("stateLabel")->Get<Text>()->GetText(), state);
    EXPECT_TRUE(page.Find(shown)->ActiveSelf()) << state;
    EXPECT_FALSE(page.Find(hidden)->ActiveSelf()) << state;
  };
  SignIn& accounts = game.services.signIn;
  game.Wait([&](SignIn::Done done) { accounts.LinkProvider("google", "Ada", std::move(done)); });
  expect("With an e-mail address, your cards are with you on every device.", "addEmailButton",
         "confirmButton");
  game.Wait(
      [&](SignIn::Done done) { accounts.LinkEmail("ada@example.com", "analytical-7", std::move(done)); });
  expect("Your address isn't confirmed yet.", "confirmButton", "addEmailButton");
}

TEST_F(PlayerTest, TheLastTeachingGameCountsAfterEachStart) {
  game.SignInAsGuest();
  EXPECT_EQ(game.Player().gamesPlayed, 0);
  const DataPath position("prefs/" + game.Player().firebaseUID + "/firstRun/position");
  for (const auto& [reached, played] : {std::pair(6, 0), {7, 1}}) {
    host.host.Change([&] { host.host.database.Write(position, reached, host.now); });
    game.EnterGame();
    EXPECT_EQ(game.Player().gamesPlayed, played) << reached;
  }
}

TEST_F(PlayerTest, APaymentThatComesLateIsWaitedFor) {
  game.SignInAsGuest();
  const auto wait = [&](int64_t before) {
    std::optional<bool> changed;
    CurrencyRequestWithRetry::UpdateCurrencyWithRetry(game.manager, "3000", before,
                                                      [&](bool value) { changed = value; });
    for (int frame = 0; !changed && frame < 300; ++frame) {
      if (frame == 45) host.host.Change([&] { host.host.customers.Pay(game.Player().custId, "3000", 2); });
      game.world.Step(0.1);
    }
    return changed;
  };
  EXPECT_EQ(wait(game.Player().tradeTokens), true);
  EXPECT_EQ(game.Player().tradeTokens, 7);
  game.services.network->faults = {.answer = "{}", .only = "/currency"};
  EXPECT_EQ(wait(7), false);
}

}  // namespace
