#pragma once
#include "engine/core/Object.h"
#include "matches/leagues/LeagueRecords.h"

class TarvoRawImage;
class Text;

// The reward of an event that is over.
class EventRewardView : public Component {
 public:
  void Initialise(const LeagueStatusDetail& event);
  void ClaimReward();

  void Bind(Binder& bind) override;

 private:
  LeagueStatusDetail eventDetail;
  Ref<Text> rewardTitleLabel, pointsText;
  Ref<TarvoRawImage> image;
};
