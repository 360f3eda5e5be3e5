#pragma once
#include <array>

#include "engine/core/Object.h"

class Countdown;
class EmptyStateHelper;
class ListView;
class Localised;
class RewardTrack;
class TarvoRawImage;
class Text;

// The season: its free rewards at the left, those of premium players at the right, and the road of points
// between them. Between two seasons it counts down to the next one.
class BattlePassViewController : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;

 private:
  struct Visit {  // the next one
    float position = 0;
  };
  Ref<TarvoRawImage> backgroundImage, headerImage;
  Ref<Text> titleLabel, nextSeasonLabel;
  Ref<Countdown> endDateLabel, timerLabel;
  Ref<RewardTrack> track;
  Ref<ListView> scroller;
  Ref<EmptyStateHelper> emptyState;
  Ref<Object> header, season, timerContainer, nextSeason, infoButton, premiumLock, loadingSpinner;
  Ref<Localised> premiumLabel, leagueHint, nextSeasonHint;

  std::vector<std::array<std::string, 2>> codes;  // of the rewards, by step
  std::string claimable;                          // one of them, if any

  void Load();
  void ShowSeason();
  void TellOfUnclaimed();
  void ShowRewards();
  bool CanUnlockPremium() const;
  void PremiumPressed();
  void InfoPressed();
  void ClaimReward(int step, int reward);
  void ShowPause();
};
