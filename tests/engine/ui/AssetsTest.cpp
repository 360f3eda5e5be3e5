#include "engine/ui/Assets.h"

#include "account/TestGame.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/data/Log.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Templates.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

// The net under every screen: each layout of the game loads, starts and draws for a signed-in player, on a
// phone and on a tablet.
struct EveryLayout : testing::TestWithParam<Vec2> {};

TEST_P(EveryLayout, LoadsAndDraws) {
  InstallPlatform();
  TestHost host;
  TemporaryFolder folder;
  TestGame game(host, folder.path);
  game.world.Get<Screen>().SetPixels(GetParam());
  ASSERT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
  for (const char* kind : {"scenes", "templates"}) {
    for (const std::string& name : Assets::List(kind)) {
      SCOPED_TRACE(fmt::format("{}/{}", kind, name));
      const int errors = LoggedErrors();
      Object& root = game.world.Root().AddSleepingChild(name);
      try {
        if (kind == std::string("scenes")) {
          Templates::BuildScene(name, root);
        } else {
          Templates::Create(name, root);
        }
        root.Wake();
        game.world.Step(0.02);
        game.world.Step(0.02);
        DisplayList list;
        game.world.Get<Screen>().Record(list);
      } catch (const std::exception& error) {
        ADD_FAILURE() << error.what();
      }
      root.Destroy();
      CanvasOverlay::Instance()->ForgetPlayer();
      GameStaticData::ClearData();
      game.world.Step(0.02);
      EXPECT_EQ(LoggedErrors(), errors);
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Sizes, EveryLayout, testing::Values(Vec2{1080, 1920}, Vec2{1536, 2048}),
                         [](auto& size) { return size.index == 0 ? "Phone" : "Tablet"; });

}  // namespace
