#pragma once
#include "engine/core/Object.h"
#include "matches/leagues/LeagueRecords.h"

class TarvoRawImage;
class Text;

// The end of a season: how far the player came, and the reward to claim.
class LeagueCompleteView : public Component {
 public:
  Event<> claimed;
  void Show(const LeagueStatusDetail& season);

  void Bind(Binder& bind) override;

 private:
  Ref<TarvoRawImage> leagueRankImage, leagueBackgroundImage;
  Ref<Text> leagueNameLabel, rankLabel, rankNameLabel, winsLabel, playedLabel;
  std::string channelId;

  void CollectRewardsButtonPressed();
};
