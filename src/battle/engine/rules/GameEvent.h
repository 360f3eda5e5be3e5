#pragma once
#include "battle/engine/rules/GameCard.h"

// One entry of the match history.
struct GameEvent {
  enum class EventType : int { GAME_TURN = 0, END_OF_ROUND = 1, IN_PROGRESS = 2 };
  using Snapshots = std::vector<std::shared_ptr<GameCard>>;

  EventType eventType = EventType::GAME_TURN;
  int round = 0;
  int turn = 0;
  int playerPower = 0, opponentPower = 0;
  int playerPowerPerTurn = 0, opponentPowerPerTurn = 0;
  int playerEnergy = 0, opponentEnergy = 0;
  int playerEnergyPerTurn = 0, opponentEnergyPerTurn = 0;
  Snapshots playerCardSnapshots, opponentCardSnapshots;  // copies of the cards as they were scored

  const Snapshots& SnapshotsOf(bool opponents) const {
    return opponents ? opponentCardSnapshots : playerCardSnapshots;
  }
};
