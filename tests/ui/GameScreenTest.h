#pragma once
#include "account/CustomerManager.h"
#include "collection/PlayerWorld.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"

// A signed-in player before any screen of the game, with the real operator:
//
//   TEST_F(GameScreenTest, ...) {
//     Open("FriendsScene");
//     Press("addButton");
//     ASSERT_TRUE(Appears("AddFriendPopup"));
struct GameScreenTest : testing::Test, PlayerWorld {
  GameScreenTest() {
    Templates::InstallScenes(*world);
    CustomerManager::Instance();
    Backend::Current().sessions = &sessions;  // not that manager's: it knows nobody
  }

  void Open(const char* scene) {
    world->scenes.Load(scene);
    WaitUntil([&] { return world->scenes.Active() == scene; });
    Wait(1);
  }
  // Waits for a part that can be seen.
  bool Appears(const char* part, double longest = 60) {
    for (const double end = world->clock.time + longest; !world->Find(part); world->Step(0.1))
      if (world->clock.time > end) return false;
    return true;
  }
  void Press(const char* button) {
    ASSERT_TRUE(Appears(button)) << button;
    world->Find(button)->Get<Button>()->Click();
    Wait(0.5);
  }
};
