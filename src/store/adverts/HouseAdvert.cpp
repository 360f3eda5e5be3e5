#include "store/adverts/HouseAdvert.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"

namespace {
Registered<HouseAdvert> registered;
}

void HouseAdvert::Bind(Binder& bind) { bind("countdownLabel", countdownLabel); }

void HouseAdvert::Opened() { StartRoutine(CountDown()); }

Routine HouseAdvert::CountDown() {
  for (int left = seconds; left > 0; left--) {
    countdownLabel->SetText(std::to_string(left));
    co_await Seconds(1);
  }
  Close();
}
