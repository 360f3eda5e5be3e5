#include "battle/engine/debug/DebugEndGameScreen.h"

#include "battle/engine/match/GameMaster.h"

void DebugEndGameScreen::SetToTurnThree() {
  if (!gameMaster.isMultiplayerGame && gameMaster.turnNumber < gameMaster.numberOfTurns)
    gameMaster.turnNumber = gameMaster.numberOfTurns;
}

void DebugEndGameScreen::SetToRoundThree() {
  if (!gameMaster.isMultiplayerGame && gameMaster.roundNumber < gameMaster.numberOfRounds)
    gameMaster.roundNumber = gameMaster.numberOfRounds - 1;
}

void DebugEndGameScreen::EndRoundNow(bool win) {
  if (gameMaster.isMultiplayerGame) return;
  SetToTurnThree();
  gameMaster.myPlayerValues.roundScore = win ? 3000 : 1000;
  gameMaster.opponentPlayerValues.roundScore = win ? 1000 : 3000;
}

void DebugEndGameScreen::EndEntireGameNow(bool win) {
  if (gameMaster.isMultiplayerGame) return;
  PlayerValues& winner = win ? gameMaster.myPlayerValues : gameMaster.opponentPlayerValues;
  winner.roundsWon = gameMaster.numberOfRounds / 2;
  SetToRoundThree();
  EndRoundNow(win);
}

void DebugEndGameScreen::ChangeTurnDuration(int seconds) {
  if (!gameMaster.isMultiplayerGame) gameMaster.turnDuration = seconds;
}

void DebugEndGameScreen::ToggleBotAFK() {
  bool& isIdle = gameMaster.aiOpponent.handAnalyzer.isDebugAFKBotMode;
  isIdle = !isIdle;
}
