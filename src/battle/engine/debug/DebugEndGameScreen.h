#pragma once

class GameMaster;

// Shortcuts to the end of a match against the bot, for testing. A live match knows none.
class DebugEndGameScreen {
 public:
  explicit DebugEndGameScreen(GameMaster& gameMaster) : gameMaster(gameMaster) {}

  // The next scoring ends the round; the next round is the last one.
  void SetToTurnThree();
  void SetToRoundThree();
  // The lead is so large that the running turn can't change it.
  void WinRoundNow() { EndRoundNow(true); }
  void LoseRoundNow() { EndRoundNow(false); }
  void WinEntireGameNow() { EndEntireGameNow(true); }
  void LoseEntireGameNow() { EndEntireGameNow(false); }
  void ChangeTurnDuration(int seconds);
  void ToggleBotAFK();

 private:
  void EndRoundNow(bool win);
  void EndEntireGameNow(bool win);

  GameMaster& gameMaster;
};
