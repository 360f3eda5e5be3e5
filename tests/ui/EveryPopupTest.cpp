#include "account/TestGame.h"
#include "app/AppStaticData.h"
#include "app/LocalisationManager.h"
#include "battle/engine/records/GameStaticData.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Assets.h"
#include "engine/ui/Button.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScreenAudit.h"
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

// Each popup that the game has, one after another.
struct EveryPopup : testing::Test {
  TestHost host;
  TemporaryFolder folder;
  TestGame game{(InstallPlatform(), host), folder.path};
  const Ref<Object>& top = AppStaticData::Get().activePopup;

  void ForEach(const std::function<void(const Ref<Object>& popup)>& look) {
    game.world.Get<Screen>().SetPixels({1080, 1920});
    ASSERT_EQ(game.SignInAsGuest(), SignInState::COMPLETED);
    int popups = 0;
    for (const std::string& name : Assets::List("templates")) {
      if (name == "LoadingCover") continue;  // ends by itself
      SCOPED_TRACE(name);
      const Object* before = top;  // what went wrong stays to be read
      Object& place = game.world.Root().AddChild("place");
      place.rect.Stretch();
      Open(name, place);
      game.world.Step(0.02);
      if (top && top != before) {
        ++popups;
        look(top);
      }
      place.Destroy();
      CanvasOverlay::Instance()->ForgetPlayer();
      GameStaticData::ClearData();
      game.world.Step(0.05);
    }
    EXPECT_GT(popups, 50);
  }
};

// Nobody is stuck: the back key does what the popup's way out does.
TEST_F(EveryPopup, IsLeftByTheBackKey) {
  ForEach([this](Ref<Object> popup) {
    constexpr int mostPages = 3;
    for (int page = 0; page < mostPages && popup && top == popup; ++page) {
      game.world.Run(0.6, 0.2);
      game.world.backPressed();
      game.world.Run(0.6, 0.2);
    }
    EXPECT_TRUE(!popup || top != popup);
  });
}

TEST_F(EveryPopup, HasRoomForItsTextsInEveryLanguage) {
  ForEach([this](const Ref<Object>&) {
    game.world.Run(0.6, 0.2);
    for (const Language& language : LocalisationManager::Get().Languages()) {
      LocalisationManager::Get().SetLanguage(language.key);
      game.world.Step(0.02);
      EXPECT_THAT(ScreenAudit::CutTexts(), testing::IsEmpty()) << language.key;
    }
  });
}

}  // namespace
