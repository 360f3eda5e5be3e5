#pragma once
#include "account/Customer.h"
#include "cards/CardWorld.h"
#include "engine/platform/Platform.h"
#include "ui/overlay/CanvasOverlay.h"

// The card world with somebody signed in, and an overlay for popups.
struct PlayerWorld : CardWorld {
  std::unique_ptr<Customer> player;

  PlayerWorld() {
    InstallPlatform();
    world->Root().AddChild("overlay").Add<CanvasOverlay>();
    SignIn();
    player = std::make_unique<Customer>("uid-" + sessions.session->customerId);
    player->custId = sessions.session->customerId;
  }
  void Own(int card, int copies = 1, int kept = 0) {
    RWCardSummary& summary = CardSummaryManager::Instance()->cardSummary[card];
    summary.cmid = card;
    summary.count = copies;
    summary.count_protected = kept;
  }
};
