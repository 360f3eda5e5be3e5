#include "account/TestGame.h"
#include "app/AppStaticData.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Assets.h"
#include "engine/ui/Button.h"
#include "engine/ui/Templates.h"
#include "matches/challenges/FriendChallengePopup.h"
#include "matches/challenges/FriendChallengeRecievedPopup.h"
#include "ui/navigation/BluePrintSlideViewController.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

void Open(const std::string& name, Object& place) {
  if (name == "Game/FriendChallengePopup") {
    FriendChallengePopup::Open({.custId = "1002", .nickname = "Ada"}, TQFriendChallenge::Casual, {});
    return;
  }
  if (name == "Game/FriendChallengeRecievedPopup")
    return FriendChallengeRecievedPopup::Open(
        {.id = "x", .nickname = "Ada", .custId = "1002", .opponentCustId = Customer::Instance()->custId});
  Object& view = Templates::Create(name, place);
  if (auto* panel = view.Get<BluePrintSlideViewController>()) panel->SlideView();
  // Some wait until there was time to read, or something is chosen.
  Object* done = view.Find("doneButton");
  if (auto* button = done ? done->Get<Button>() : nullptr) button->SetInteractable(true);
}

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
    SCOPED_TRACE(name);
    Object& place = game.world.Root().AddChild("place");
    Open(name, place);
    game.world.Step(0.02);
    if (const Ref<Object> popup = top) {
      ++popups;
      constexpr int mostPages = 3;
      for (int page = 0; page < mostPages && popup && top == popup; ++page) {
        game.world.Run(0.6, 0.2);
        game.world.backPressed();
        game.world.Run(0.6, 0.2);
      }
      EXPECT_TRUE(!popup || top != popup);
    }
    place.Destroy();
    CanvasOverlay::Instance()->ForgetPlayer();
    GameStaticData::ClearData();
    game.world.Step(0.05);
  }
  EXPECT_GT(popups, 50);
}

}  // namespace
