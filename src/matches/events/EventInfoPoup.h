#pragma once
#include "matches/leagues/LeagueRecords.h"
#include "ui/popups/Popup.h"

class Text;

// Tells, once for each event, by which rule it is played.
class EventInfoPoup : public Popup {
 public:
  LeagueStatusDetail eventDetails;

  void Opened() override;
  void Bind(Binder& bind) override;

 private:
  Ref<Text> titleLabel, abilityLabel, informationLabel;
};
