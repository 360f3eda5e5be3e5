#pragma once
#include "engine/ui/Text.h"
#include "matches/MatchmakingManager.h"
#include "matches/VersusSide.h"
#include "ui/navigation/BackHandler.h"

// The screen between home and a battle that counts: finds another player or, after a while, a bot, shows
// both face to face, and goes to the battle. One routine does it all, so there is never a second opponent.
class LoadingScreenControllerV2 : public BackHandler {
 public:
  LoadingScreenControllerV2() : BackHandler(Rank::Screen) {}

  void Bind(Binder& bind) override;
  void Opened() override;
  void BackPressed() override;  // ends the search, until there is an opponent

 private:
  Routine Search();
  Routine FindLiveOpponent();
  Routine EnterRoom();
  Routine Meet(int64_t searchEnd);
  Routine StartBattle();
  Routine WaitForOpponent(std::function<bool(const RoomPlayer&)> isReady, bool& isThere);
  Routine GoToGame();
  static const RoomPlayer* Opponent();
  void ShowSearching(bool searching);

  Ref<MatchmakingManager> manager;
  Ref<VersusSide> playerSide, opponentSide;
  Ref<Object> searchingView, backButton, vsText;
  Ref<Text> statusLabel;
  bool found = false;
  bool joinFailed = false;
};
