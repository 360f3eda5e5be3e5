#pragma once
#include "battle/engine/bot/AIOpponent.h"
#include "battle/engine/match/ATF_DeckHolder.h"
#include "battle/engine/match/GameDataTracker.h"
#include "battle/engine/match/GameTutorialController.h"
#include "battle/engine/match/LiveMatchLink.h"
#include "battle/engine/match/MatchServices.h"
#include "battle/engine/records/GameStaticData.h"
#include "battle/engine/rules/MatchState.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"

// Drives one match, from the records in GameStaticData to its outcome there. Set the public members that a
// match needs, call SetupGame once and Update every frame.
class GameMaster : public MatchState, public Referable {
 public:
  using WinCondition = GameOutcome::WinCondition;

  LiveMatchLink* multiplayerController = nullptr;
  GameTutorialController* tutorialController = nullptr;
  ATF_DeckHolder automatedDeckProperties;
  AIOpponent aiOpponent{*this};
  GameDataTracker gameDataTracker;
  Random random;  // for what only this device decides

  // Where the turn stands.
  bool gameOver = false;
  bool takenTurn = false;  // the player ended the turn
  bool gameSetup = false;
  bool multiplayerGameStarted = false;
  bool playerIsReady = false;
  bool opponentDrawnCards = false;
  bool opponentReadyToStartTurn = false;  // or so late that the player's time runs
  bool opponentTurnComplete = false;
  bool isReplaying = false;  // catching up with a match that this device had lost
  bool dontDrawCards = false;
  bool allowPlay = true;
  int64_t turnDuration = 30;  // seconds to play in; 0 or less for no limit
  double turnTime = 60;       // shown until the time runs
  double turnTimer = 0;       // seconds left
  std::string boostedAlbum;   // of the round's arena
  std::vector<std::string> myDeckCodes;

  GameMaster(BattleView& view, const BattleCatalogue& catalogue, MatchServices& services, const Clock& clock,
             Random random = Random());

  void SetupGame();
  void SetUpMultiplayerGame();  // again when the room was reached late
  bool StartMultiplayerGame();
  MatchServices& Services() const { return services; }
  void Update();
  void NextTurnWithDelay(double delay);

  bool DragEnabled() const { return IsPlacingCards() && !takenTurn; }
  bool IsCardPlayable(const GameCard& card) const;
  // Places a card of the player, or moves it to another slot. Refused when the card can't be played, the slot
  // isn't free, or the move costs more than the player has, as it makes other cards dearer.
  bool PlaceCard(GameCard& card, CardInPlaySlot slot);
  // Two placed cards change places.
  bool SwapCards(GameCard& card, GameCard& other);
  void TakeBackCard(GameCard& card);
  void PlayCards();  // ends the player's turn
  void OpponentCardsUpdatedFromNetwork(const CardPositionCodes& newOpponentCards, bool turnComplete);

  void GameOver(bool win, WinCondition winCondition);
  // The match can't go on, and counts for nobody.
  void DeclareGameVoid(const std::string& reason);
  static constexpr const char* draw = "draw";  // the reason when all turns are over, and nobody is ahead
  void LeaveGameButtonPressed();

 private:
  void SetupPlayerData();
  bool SetupGameRules();
  void LoadPlayerDeck();
  bool HasWholeOpponentDeck() const;
  void BeginReplay();
  const TurnObject* PlayedTurn() const;
  void ReplayTurn();
  void PlaceCardsAgain();
  void EndReplay();
  void SetUpBotGame();
  Routine StartTutorialGame();
  void SetRounds(std::vector<RoundLozenge> rounds);
  Routine StartRound();
  void ApplyArenaBoost();

  void DrawCards();
  Routine StartTurn();
  Routine DrawOpponentCards();
  void AddStartOfTurnEnergy();
  void RespectEnergyFloor();
  void RespectEnergyCaps();
  Routine ResolveGameRulesAbilities(AbilityTrigger trigger);
  void StartInteractionForTurn();
  void CheckTurnTimer();
  void BeginPlayersTime(int64_t now);
  void PlayCardsUpdated();
  void TakeBackUnaffordableCards();
  bool IsPlaced(const GameCard& card) const;
  bool IsSlotFree(CardInPlaySlot slot) const;
  void UpdateCardOrder();
  void CreateOpponentCards(const CardPositionCodes& cards);
  CardPositionCodes AcceptablePlacement(const CardPositionCodes& cards);
  void UpdatePlayerGameCards(PlayerValues& side, const CardPositionCodes& newCards);
  Routine PlayBotTurn();
  Routine WaitForBot();
  void EndPlayPhase();

  Routine ResolveCardsInPlay();
  Routine RevealOpponentCards();
  Routine EndCompare();
  void ScoreTurn(PlayerValues& side);
  Routine ShowScores();
  void WriteTurnScores();
  GameEvent ScoredTurn() const;
  void DecideRound();
  Routine RecycleCardsInPlay();
  Routine EndRound();
  void RoundEnded();
  bool HasWonMatch(const PlayerValues& side) const { return side.roundsWon > numberOfRounds / 2; }
  void UpdateKnownAbilityOrigins(const GameCard& card);

  void EndUndecided();
  void CheckForMultipleGames();
  void CountGame(bool win, WinCondition winCondition);
  Routine AbortBattle(std::string reason);
  Routine UpdateTasks(bool win, WinCondition winCondition);
  void SetGameEndState(bool win, WinCondition winCondition);

  Routine Tutorial(void (GameTutorialController::*hook)(int, int));
  void Start(Routine routine) { routines.Start(std::move(routine)); }

  MatchServices& services;
  const Clock& clock;
  RoutineScheduler routines;
  // The records that GameStaticData held when the match began.
  std::shared_ptr<GameConfig> gameConfig;
  std::shared_ptr<GameOutcome> gameOutcome;
  std::shared_ptr<PlayerData> playerData;
  std::shared_ptr<PlayerData> opponentData;
  std::optional<double> nextTurn;                // when it begins
  std::optional<int64_t> currentRoundTimestamp;  // the turn's deadline, once both players are ready
  bool activeGameClaimed = false;
  std::string voidReason;
  OrderedMap<std::string, TurnObject> replayedTurns;  // as the player played them
  BattleView silentView;                              // during a replay,
  BattleView* shownView = nullptr;                    // in place of this one
};
