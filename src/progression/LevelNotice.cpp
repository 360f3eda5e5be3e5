#include "progression/LevelNotice.h"

#include "account/CustomerManager.h"
#include "app/Localised.h"
#include "store/RewardRequests.h"
#include "ui/overlay/CanvasOverlay.h"
#include "ui/overlay/NotificationController.h"

LevelNotice::LevelNotice(Customer& player) : player(player), level(player.custProfile.level) {
  CustomerManager::Instance()->CustomerUpdatedDelegate.Add(this, &LevelNotice::Check);
  if (player.leveledUp) Send<GetClaimableLevelsRequest>();
}

void LevelNotice::Check() {
  if (std::exchange(level, player.custProfile.level) >= player.custProfile.level) return;
  Send<GetClaimableLevelsRequest>();
  auto& banner = CanvasOverlay::Instance()->Notify<NotificationController>("Notifications/LevelNotification");
  banner.SetText(Localised::Of("Level {0}", level), true);
}
