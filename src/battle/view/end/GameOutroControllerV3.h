#pragma once
#include "battle/engine/records/GameStaticData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Clips.h"
#include "engine/ui/Text.h"
#include "matches/ResultReports.h"
#include "matches/leagues/LeagueRecords.h"

class AdvertRow;
class AvatarClashOutroController;
class EventScoreView;
class Localised;
class OpponentPanel;
class RewardRow;
class TauntBubble;
class TarvoRawImage;
class TrophiesGroup;

// The end of a match: who won and why, then what it brought. It reports the result, and clears the match's
// records when it goes.
class GameOutroControllerV3 : public Component {
 public:
  void Bind(Binder& bind) override;
  void Start() override;
  void Update() override;
  void OnDestroy() override;

 private:
  enum class View { Result, Rewards };

  std::shared_ptr<GameConfig> gameConfig;
  std::shared_ptr<GameOutcome> gameOutcome;
  BattleEndResponse battleEndResponse;
  LeagueStatusDetail leagueStatusDetail;
  View viewState = View::Result;
  bool hasRewards = true;     // the match can bring something
  bool hasUpdatedUI = false;  // who has won is settled, as far as can be known now
  bool hasCounted = false;
  bool isReporting = false;  // until the answer is there, nothing leads on
  double reportingSince = 0;
  RoutineHandle report;  // on its way
  std::optional<double> offlineSince;
  std::optional<bool> shownWin;     // what the result view says
  int64_t rewardAvailableDate = 0;  // of what is capped, in seconds since 1970

  // --- The report ---
  void Report();
  Routine StartEndpointCalls();
  Routine PrepareReport();
  void CountOnce();
  void TakeResult(const ResultReports::Told& told);
  void SetReporting(bool reporting);
  void SetOffline(bool offline);

  // --- Result ---
  Ref<Clips> outroAnimatorController;
  Ref<AvatarClashOutroController> avatarClash;
  Ref<OpponentPanel> dualButtonsContainer;
  Ref<TauntBubble> opponentTaunt;
  Ref<Object> loadingSpinner, noInternetView, buttonsContainer, homeButton, roundsRow, logBookButton,
      waitsAtHome, worlds;
  Ref<Text> resultLabel, gameEndProblemText, matchTypeText;
  Ref<Object> winnerPopup, loserPopup;
  Ref<Button> nextButton;
  Ref<Localised> nextButtonText;
  Routine BeginOutroAnimation();
  void ShowResult();
  void SetTitle();
  void ShowRounds();
  void SetErrorMessage();
  void ShowButtons();
  void ShowOpponentTaunt(const Json& tauntID);

  // --- Rewards ---
  Ref<Object> rewardsTitle, leagueInfoContainer;
  Ref<Text> tierText, rankText, capCountdownLabel;
  Ref<TarvoRawImage> leagueRankImage;
  Ref<TrophiesGroup> trophyGroup;
  Ref<EventScoreView> eventScoreContainer;
  Ref<RewardRow> xpRow, coinsRow, seasonRow;
  Ref<AdvertRow> advertRow;
  LeagueStatusTier uiCurrentTier;  // the one that the trophies fill
  void UpdateUIWithData();
  void ShowLeague();
  void ShowTier(const LeagueStatusTier& tier);
  Routine BeginRewardsAnimation();
  Routine OfferWayHome();
  Routine ChangeTrophies();
  void ShowCapCountdown();

  // --- Buttons ---
  void NextButtonPressed();
  void RetryButtonPressed();
  void HomeButtonPressed();
  void LogBookButtonPressed();
};
