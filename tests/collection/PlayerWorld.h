#pragma once
#include "cards/CardWorld.h"
#include "engine/platform/Platform.h"
#include "ui/overlay/CanvasOverlay.h"

// The card world with somebody signed in, and an overlay for popups.
struct PlayerWorld : CardWorld {
  PlayerWorld() {
    InstallPlatform();
    world->Root().AddChild("overlay").Add<CanvasOverlay>();
    SignIn();
  }
  void Own(int card, int copies = 1, int kept = 0) {
    RWCardSummary& summary = CardSummaryManager::Instance()->cardSummary[card];
    summary.cmid = card;
    summary.count = copies;
    summary.count_protected = kept;
  }
};
