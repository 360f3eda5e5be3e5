#pragma once
#include "battle/engine/records/GameStaticData.h"
#include "matches/leagues/LeagueRecords.h"
#include "ui/navigation/TabBarController.h"

class Button;
class Countdown;
class GameModePages;
class GenericNavBarController;
class LeagueCompleteView;
class LeagueLeaderboardView;
class LeagueRanksView;
class Localised;
class TarvoRawImage;
class Text;

// Where the player chooses how to play, before the deck: casual matches with more or less energy, or the
// league with its season, its tiers and its standings. While the reward of the season before waits, that
// comes first.
class GameModeController : public Component, public TabBarDelegate {
 public:
  // LEAGUE, or any other for casual matches.
  static void Open(GameStaticData::GameType mode);
  // As the player chose last on this device.
  static GameStaticData::GameType LastMode();
  // In that mode. What is left of a new player's teaching games comes first.
  static void OpenLast();

  void TabBarButtonPressed(int tab) override;

  void Bind(Binder& bind) override;
  void Start() override;

 private:
  Ref<Object> matchView, loadingSpinner, emptyState, tryAgain, playAGameHint;
  Ref<GenericNavBarController> navBar;
  Ref<TabBarControllerV2> tabBar;
  Ref<Localised> otherModeLabel;
  Ref<LeagueRanksView> leagueRanksView;
  Ref<LeagueLeaderboardView> leaderboardView;
  Ref<LeagueCompleteView> leagueCompleteView;
  Ref<GameModePages> pages;
  Ref<TarvoRawImage> backgroundImage;
  Ref<Text> leagueNameLabel;
  Ref<Countdown> leagueTimer;
  Ref<Button> selectDeckButton;
  bool isCasualGame = false;
  LeagueStatusDetail leagueStatusDetail;  // casual matches have only rules
  int selectedTabIndex = 0;

  void SetUpCasual();
  void ShowCasual(int tab);
  void SetUpLeague();
  void LoadLeagueStatus();
  void ShowSeason();
  void ShowLeague(int tab);
  void OtherModePressed();
  void SelectDeckButtonPressed();
  void ShareDeckButtonPressed();
  void BackButtonPressed();
};
