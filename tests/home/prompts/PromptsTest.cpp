#include "account/Customer.h"
#include "home/prompts/AppStoreReviewPopup.h"
#include "home/prompts/NotificationsPermissionPopup.h"
#include "services/Services.h"
#include "ui/GameScreenTest.h"

namespace {

struct PromptsTest : GameScreenTest {
  Customer& player = *Customer::Instance();
  void Pass(int64_t days) { world->clock.DriveByHand(world->clock.UtcNow() + days * 86'400'000 + 1000); }
};

TEST_F(PromptsTest, AsksForAReviewOnceSomeMatchesAreWon) {
  player.gameWins = 5;
  EXPECT_FALSE(AppStoreReviewPopup::IsDue(player)) << "still at the first steps";
  player.prefs.getStartedComplete = true;
  EXPECT_TRUE(AppStoreReviewPopup::IsDue(player));

  CanvasOverlay::Instance()->Open<AppStoreReviewPopup>("Prompts/AppStoreReviewPopup");
  Press("cancelButton");
  Press("doneButton");
  EXPECT_FALSE(AppStoreReviewPopup::IsDue(player));
  player.gameWins = 0;
  Pass(7);
  EXPECT_TRUE(AppStoreReviewPopup::IsDue(player)) << "a week later, whatever was won";

  CanvasOverlay::Instance()->Open<AppStoreReviewPopup>("Prompts/AppStoreReviewPopup");
  Press("neverButton");
  Pass(1000);
  EXPECT_FALSE(AppStoreReviewPopup::IsDue(player));
}

TEST_F(PromptsTest, WaitsLongerAfterEachSkippedPermission) {
  services->notifications.permission = Notifications::Permission::Denied;
  player.prefs.get_started["reward_claimed"] = true;
  EXPECT_FALSE(NotificationsPermissionPopup::IsDue()) << "the system asks nothing";
  services->device.operatingSystem = "Android OS 13 / API-33 (TP1A.220624)";
  EXPECT_TRUE(NotificationsPermissionPopup::IsDue());
  for (const int days : {3, 7, 7}) {
    CanvasOverlay::Instance()->Open<NotificationsPermissionPopup>("Prompts/NotificationsPermissionPopup");
    Press("cancelButton");
    Pass(days - 1);
    EXPECT_FALSE(NotificationsPermissionPopup::IsDue()) << days;
    Pass(1);
    EXPECT_TRUE(NotificationsPermissionPopup::IsDue()) << days;
  }
  services->notifications.answersYes = false;
  CanvasOverlay::Instance()->Open<NotificationsPermissionPopup>("Prompts/NotificationsPermissionPopup");
  Press("allowButton");
  Pass(1000);
  EXPECT_FALSE(NotificationsPermissionPopup::IsDue()) << "the player has said no to the system";
}

}  // namespace
