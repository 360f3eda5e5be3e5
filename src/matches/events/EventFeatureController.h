#pragma once
#include "engine/core/Object.h"
#include "matches/leagues/LeagueRecords.h"

class Button;
class Countdown;
class EventRewardView;
class GameModePages;
class Localised;
class TarvoRawImage;
class Text;

// An event from its announcement to its reward: how long it is until it starts; then its rules and the way
// into its matches; at last the reward to claim.
class EventFeatureController : public Component {
 public:
  void Initialise(const LeagueStatusDetail& event);

  void Bind(Binder& bind) override;
  void Awake() override;

 private:
  LeagueStatusDetail eventDetails;
  Ref<Object> liveView, nextEventView;
  Ref<EventRewardView> eventRewardView;
  Ref<TarvoRawImage> banner;
  Ref<Text> titleLabel, scoreLabel, nextEventTitleLabel;
  Ref<Countdown> timeLabel, nextEventStartLabel;
  Ref<Localised> nextEventHint;
  Ref<GameModePages> pages;
  Ref<Button> selectDeckButton;

  void SetupView();
  void ShowInfoOnce() const;
  void SelectDeckButtonPressed();
};
