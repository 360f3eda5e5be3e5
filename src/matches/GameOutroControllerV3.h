#pragma once
#include "battle/engine/records/GameStaticData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "matches/BattleRequests.h"

class RewardRow;

// The end of a match: who won and why, then what it brought. It reports the result, once however often the
// connection fails, and clears the match's records when it goes.
class GameOutroControllerV3 : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;
  void OnDestroy() override;

 private:
  std::shared_ptr<GameConfig> gameConfig;
  std::shared_ptr<GameOutcome> gameOutcome;
  BattleEndResponse battleEndResponse;
  bool hasRewards = true, hasCounted = false, isTold = false;
  int resends = 0;

  Ref<Object> resultView, rewardsView, loadingSpinner, noInternetView, buttonsContainer, scoreRow;
  Ref<Text> resultLabel, problemText, matchTypeText, scoreLabel, capCountdownLabel, roundsLabel;
  Ref<RewardRow> xpRow, coinsRow;
  Ref<Button> nextButton;

  void ShowResult();
  void ReportResult();
  void CheckGameStatus();
  void CallBattleEnd();
  void BattleEnded(const BattleEndRequest& request);
  void BattleEndFailed(const BattleEndRequest& request);
  void CountOnce();
  void UpdateRatings() const;
  void UpdateUIWithData();
  void ShowCaps();
  Routine PlayRewards();

  void NextButtonPressed();
  void RetryButtonPressed();
  void HomeButtonPressed();
};
