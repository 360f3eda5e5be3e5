#include "account/TestGame.h"
#include "app/AppStaticData.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Assets.h"
#include "engine/ui/Templates.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

// Nobody is stuck: on each popup that the game has, the back key does what its way out does.
TEST(BackKey, LeavesEveryPopup) {
  InstallPlatform();
  TestHost host;
  TemporaryFolder folder;
  TestGame game(host, folder.path);
  ASSERT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
  const Ref<Object>& top = AppStaticData::Get().activePopup;
  int popups = 0;
  for (const std::string& name : Assets::List("templates")) {
    if (name == "LoadingView") continue;  // ends by itself
    Object& root = game.world.Root().AddChild("place");
    Templates::Create(name, root);
    game.world.Run(0.6, 0.05);
    if (const Ref<Object> popup = top; popup && popup->IsInside(root)) {
      ++popups;
      game.world.backPressed();
      game.world.Run(0.6, 0.05);
      EXPECT_NE(top, popup) << name;
    }
    root.Destroy();
    CanvasOverlay::Instance()->ForgetPlayer();
    GameStaticData::ClearData();
    game.world.Step(0.05);
  }
  EXPECT_GT(popups, 50);
}

}  // namespace
