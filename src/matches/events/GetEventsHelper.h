#pragma once
#include "engine/core/Object.h"
#include "matches/leagues/LeagueRecords.h"

class Countdown;

// The way to the special event, on the home screen: whether it runs, whether its reward waits, or how long it
// is until the next one.
class GetEventsHelper : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Object> liveTag, claimTag, timer;
  Ref<Countdown> timerText;

  void LoadEventData();
  void UpdateButtonIcon(const LeagueStatusDetail& event);
};
