#include "ui/widgets/Countdown.h"

#include "app/TimerFormatting.h"
#include "engine/core/World.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<Countdown> registered;
}

void Countdown::Awake() { label = object().Get<Text>(); }

void Countdown::To(int64_t epochSeconds) {
  if (std::exchange(end, epochSeconds) != epochSeconds) wait = pause;
  ticking.Cancel();
  ticking = Every(1, [this] { Tick(); });
  Tick();
}

void Countdown::Stop() {
  ticking.Cancel();
  label->SetText("");
}

void Countdown::Tick() {
  const int64_t left = TimerFormatting::GetSecondsRemainingFromNowUntilDate(end);
  if (left > 0) return label->SetText(TimerFormatting::GetShortFormattedEndDateForSeconds(left));
  Stop();
  // Whoever slept through it is shown what comes next at once.
  const int64_t waited = wait == pause ? -left : 0;
  ticking = After(std::max(wait - static_cast<double>(waited), 0.0), [this] { askNext(); });
  wait = std::min(wait * 2, 60.0);
  over();
}
