#pragma once
#include "cards/CardWorld.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Screen.h"
#include "ui/overlay/CanvasOverlay.h"

// The card world with somebody signed in, and an overlay for popups.
struct PlayerWorld : CardWorld {
  PlayerWorld() {
    InstallPlatform();
    CanvasOverlay::Instance();
    SignIn();
  }
  void Own(int card, int copies = 1, int kept = 0) {
    RWCardSummary& summary = CardSummaryManager::Instance()->cardSummary[card];
    summary.cmid = card;
    summary.count = copies;
    summary.count_protected = kept;
  }
  // The screen hears it, and may not take it.
  void Touch(InputEvent::Type type, Vec2 place) {
    Screen& screen = world->Get<Screen>();
    screen.Handle({.type = type, .position = screen.ToPixels(place)});
  }
  void Tap(Vec2 place) {
    Touch(InputEvent::Type::PointerDown, place);
    Touch(InputEvent::Type::PointerUp, place);
  }
};
