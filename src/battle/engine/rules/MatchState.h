#pragma once
#include "battle/engine/rules/BattleCatalogue.h"
#include "battle/engine/rules/BattleView.h"
#include "battle/engine/rules/GameEvent.h"
#include "battle/engine/rules/PlayerValues.h"
#include "battle/engine/rules/RoundLozenge.h"

// A pause in the course of a match; none when the view doesn't want them.
struct Pause : Wait {
  bool isOver;
  bool await_ready() const { return isOver; }
};

// The facts of a running match: all that its rules read.
struct MatchState {
  enum class GameState : int {
    GAME_START = 0,
    ROUND_TRANSITION = 1,
    DRAWING_CARDS = 2,
    ON_DRAW_ABILITIES = 3,
    PLAYING_CARDS = 5,
    RESOLVING_CARDS = 6,
    RECYCLING_CARDS = 7,
    GAME_START_ABILITIES = 8,
  };

  BattleView* view;
  const BattleCatalogue* catalogue;

  std::string gameID;
  std::string arenaKeys;  // of a live match: the operator drew them, whereas the host could choose the gameID
  GameState gameState = GameState::GAME_START;
  int turnNumber = 0;          // in the round
  int absoluteTurnNumber = 0;  // in the match
  int roundNumber = 0;
  int numberOfRounds = 5;
  int numberOfTurns = 3;
  int energyCap = 0;
  int minimumEnergy = 0;
  int maxPowerPerTurn = 0;
  int startingEnergy = 0;
  int baseEnergyPerTurn = 0;
  int numberOfPlayerHandSlots = 5;
  int numberOfOpponentHandSlots = 5;
  bool isMultiplayerGame = false;
  bool host = false;
  std::vector<GameEvent> gameHistory;
  std::vector<RoundLozenge> roundLozenges;  // by round

  PlayerValues myPlayerValues{*this};
  PlayerValues opponentPlayerValues{*this};

  MatchState(BattleView& view, const BattleCatalogue& catalogue) : view(&view), catalogue(&catalogue) {}
  MatchState(const MatchState&) = delete;

  // An even number of rounds may need one more than there are arenas.
  const RoundLozenge& CurrentArena() const { return roundLozenges[roundNumber % roundLozenges.size()]; }
  bool IsPlacingCards() const { return gameState == GameState::PLAYING_CARDS; }
  // Whoever created a live match goes first wherever the order can matter: so both devices agree on it.
  std::array<PlayerValues*, 2> SidesInOrder() {
    if (isMultiplayerGame && !host) return {&opponentPlayerValues, &myPlayerValues};
    return {&myPlayerValues, &opponentPlayerValues};
  }
  Pause Seconds(double seconds) const {
    return {{.kind = Wait::Kind::Time, .seconds = seconds}, seconds <= 0 || !view->HasPauses()};
  }
};
