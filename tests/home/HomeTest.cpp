#include "account/TestGame.h"
#include "app/AppStaticData.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"
#include "engine/ui/Text.h"
#include "ui/overlay/CanvasOverlay.h"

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
  home.Find("leaderboardsButton")->Get<Button>()->Click();
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "LeaderboardsScene"; }, 5));
}

TEST_F(HomeTest, OneThingAtATimeComesUp) {
  game.Player().prefs.get_started["Nickname"] = true;  // the first steps are over, but there is no name
  AppStaticData::Get().promoCode = "CORALREEF";
  ComeHome();
  EXPECT_TRUE(IsPopup("RedeemCodeView")) << "what a link brings goes first";
  ComeHome();
  EXPECT_FALSE(IsPopup("ProfileNicknamePopup")) << "not so soon again";
  game.world.clock.DriveByHand(game.world.clock.UtcNow() + 61'000);
  ComeHome();
  EXPECT_TRUE(IsPopup("ProfileNicknamePopup"));
}

TEST_F(HomeTest, LeavesForMaintenance) {
  ComeHome();
  host.host.database.Write(DataPath("public/maintenance"), true, host.now);
  ComeHome();
  EXPECT_EQ(game.world.scenes.Active(), "HomeScreen");
  game.world.clock.DriveByHand(game.world.clock.UtcNow() + 61'000);
  game.world.scenes.Load("HomeScreen");
  EXPECT_TRUE(game.Until([&] { return game.world.scenes.Active() == "AppLaunchScene"; }, 5));
}

}  // namespace
