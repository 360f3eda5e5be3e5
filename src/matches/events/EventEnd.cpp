#include "matches/events/EventEnd.h"

#include "engine/core/World.h"
#include "matches/events/EventRequests.h"
#include "ui/overlay/CanvasOverlay.h"

namespace {

// What finds no answer is asked again here.
struct EventCheckRequest : GetEventDetailsRequest {
  EventCheckRequest() { isQuiet = true; }
  bool StillWanted() const override { return false; }
};

Routine Watch(Ref<Component> screen, std::function<void()> tell) {
  constexpr int64_t pause = 5;  // in seconds
  int64_t end = 0;              // of the event that the player has chosen
  while (screen) {
    const auto check = co_await Send<EventCheckRequest>();
    const auto& event = check->eventResponse;
    const bool isLive = event && event->rules && !event->unclaimedReward;
    if (isLive && end == 0) end = event->endDate;
    // A device that has slept may wake in the next event, whose rules are others.
    if (check->succeeded && (!isLive || event->endDate != end)) break;
    const auto now = [] { return World::Current().clock.UtcSeconds(); };
    const int64_t next = isLive && event->endDate > now() ? event->endDate : now() + pause;
    co_await Until([=] { return !screen || now() > next; });
  }
  if (screen) tell();
}

}  // namespace

void WhenEventIsOver(Component& screen, std::function<void()> tell) {
  CanvasOverlay::Instance()->StartRoutine(Watch(screen, std::move(tell)));  // also while the screen is hidden
}
