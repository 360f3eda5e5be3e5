#pragma once
#include "engine/core/Object.h"
#include "matches/leagues/LeagueRecords.h"
#include "ui/navigation/TabBarController.h"

class Button;
class LeagueCompleteView;
class LeagueLeaderboardView;
class LeagueRanksView;
class LeagueShields;
class TarvoRawImage;
class Text;

// The league: the season and the way into its matches, its tiers, its standings. While the reward of the
// season before waits, that comes first.
class GameModeController : public Component, public TabBarDelegate {
 public:
  void TabBarButtonPressed(int tab) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Object> matchView, loadingSpinner, emptyState, arenas;
  Ref<LeagueRanksView> leagueRanksView;
  Ref<LeagueLeaderboardView> leaderboardView;
  Ref<LeagueCompleteView> leagueCompleteView;
  Ref<LeagueShields> shieldsContainer;
  Ref<TarvoRawImage> backgroundImage, leagueRankImage;
  Ref<Text> leagueNameLabel, leagueTimerLabel, rankLabel, rankNameLabel, scoreLabel;
  Ref<Text> startingEnergyLabel, energyPerTurnLabel, maxEnergyLabel;
  Ref<Button> selectDeckButton;
  LeagueStatusDetail leagueStatusDetail;
  int tab = 0;
  RoutineHandle countdown;

  void LoadLeagueStatus();
  void ShowSeason();
  void ShowRules(const LeagueRules& rules);
  void ShowTiers(const std::vector<LeagueTierDetail>& tiers);
  Routine CountDown();
  void SelectDeckButtonPressed();
  void BackButtonPressed();
};
