#include "engine/ui/Assets.h"

#include <gtest/gtest.h>

#include "cards/db/DatabaseManager.h"
#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Templates.h"
#include "services/TestWorld.h"

namespace {

// The net under every screen: each layout of the game loads, starts and draws, on a phone and on a tablet.
struct EveryLayout : testing::TestWithParam<Vec2> {};

TEST_P(EveryLayout, LoadsAndDraws) {
  InstallPlatform();
  TemporaryFolder folder;
  Operator host({.now = [] { return testStart; }, .passwordCost = PasswordCost::Least});
  for (const char* kind : {"scenes", "templates"}) {
    for (const std::string& name : Assets::List(kind)) {
      SCOPED_TRACE(fmt::format("{}/{}", kind, name));
      World world;
      world.Get<Screen>().SetPixels(GetParam());
      Templates::InstallScenes(world);
      Services::Open(world, {.data = folder.path, .host = &host});
      DatabaseManager::CreateDBManager();
      const int errors = LoggedErrors();
      try {
        if (kind == std::string("scenes")) {
          Object& root = world.Root().AddSleepingChild(name);
          Templates::BuildScene(name, root);
          root.Wake();
        } else {
          Templates::Create(name, world.Root());
        }
        world.Step(0.02);
        world.Step(0.02);
        DisplayList list;
        world.Get<Screen>().Record(list);
      } catch (const std::exception& error) {
        ADD_FAILURE() << error.what();
      }
      EXPECT_EQ(LoggedErrors(), errors);
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Sizes, EveryLayout, testing::Values(Vec2{1080, 1920}, Vec2{1536, 2048}),
                         [](auto& size) { return size.index == 0 ? "Phone" : "Tablet"; });

}  // namespace
