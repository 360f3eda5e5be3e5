// Every way in which a match can end.
#include "battle/engine/match/GameMaster.h"
#include "engine/data/Log.h"

namespace {

// Why a match counts for nobody, as a text key. Everything else is a disagreement between the two devices.
std::string ExplainEnd(GameOutcome::WinCondition condition, const std::string& reason) {
  using enum GameOutcome::WinCondition;
  if (condition == STARTED_ANOTHER_GAME) return "LK_VOID_ANOTHER_MATCH";
  if (condition == ROOM_CLOSED || reason == "unknownError") return "LK_VOID_CONNECTION";
  if (IsOneOf(reason, "unusableRules", "unusableRoundOrder", "unusableDeck")) return "LK_VOID_SETUP";
  if (reason == GameMaster::draw) return "LK_DRAW";
  return "LK_VOID_DISAGREEMENT";
}

}  // namespace

void GameMaster::GameOver(bool win, WinCondition winCondition) {
  LogInfo("GAME OVER MAN");
  if (gameOver) return;
  gameOver = true;
  EndReplay();
  routines.StopAll(nullptr);
  gameOutcome->gameWon = win;
  gameOutcome->winCondition = winCondition;
  if (tutorialController && tutorialController->finalGame && !win) return tutorialController->GameLost();

  if (multiplayerController) {
    multiplayerController->WriteLogDataToFirebase();
    if (winCondition == WinCondition::CONCEDE && !win) multiplayerController->SetGameConceded();
    if (winCondition == WinCondition::STANDARD) multiplayerController->SetGameComplete();
    multiplayerController->SwitchOff();
  }
  if (IsOneOf(winCondition, WinCondition::ROUND_DESYNC, WinCondition::ROOM_CLOSED,
              WinCondition::STARTED_ANOTHER_GAME))
    return view->ShowAbortGamePopup(ExplainEnd(winCondition, voidReason));

  if (tutorialController) {
    services.TutorialGameCompleted(win, static_cast<int>(winCondition));
    win ? tutorialController->GameWon() : tutorialController->GameLost();
    if (!tutorialController->finalGame) return;
  }
  CountGame(win, winCondition);
  if (!win && winCondition != WinCondition::STANDARD) return SetGameEndState(win, winCondition);
  gameDataTracker.GamePlayed(win, gameConfig->gameRules.usingCustomRules, playerData->deck);
  Start(UpdateTasks(win, winCondition));
}

void GameMaster::CountGame(bool win, WinCondition winCondition) {
  MatchServices::GameCounts& counts = services.Counts();
  const bool isLeague = gameConfig->gameType == GameStaticData::GameType::LEAGUE;
  const bool isCasual = GameStaticData::IsCasual(gameConfig->gameType);
  const bool isEvent = gameConfig->gameType == GameStaticData::GameType::EVENT;
  if (winCondition != WinCondition::CONCEDE) {
    counts.gamesPlayed++;
    counts.leagueGamesPlayed += isLeague && !gameConfig->isPracticeGame;
    counts.casualGamesPlayed += isCasual;
    counts.eventGamesPlayed += isEvent;
  }
  if (win) {
    counts.gameWins++;
    counts.leagueGameWins += isLeague;
    counts.casualGameWins += isCasual;
    counts.eventGameWins += isEvent;
  }
  services.CountsChanged();
  if (winCondition == WinCondition::STANDARD && !services.IsGameTutorialDone() &&
      counts.gamesPlayed >= services.GamesNeededForTutorial())
    services.SetGameTutorialDone();
}

Routine GameMaster::UpdateTasks(bool win, WinCondition winCondition) {
  if (!gameConfig->isPracticeGame) services.SendTaskUpdates(gameDataTracker.TaskEvents());
  co_await NextFrame();
  SetGameEndState(win, winCondition);
}

void GameMaster::SetGameEndState(bool win, WinCondition winCondition) {
  using EndState = GameStaticData::GameEndState;
  EndState& state = gameConfig->gameEndState;
  state = EndState::DEFAULT;
  if (winCondition == WinCondition::CONCEDE) state = win ? EndState::OPPONENT_CONCEDED : EndState::CONCEDED;
  if (winCondition == WinCondition::TIMEOUT)
    state = win ? EndState::OPPONENT_DISCONNECTED : EndState::DISCONNECTED;
  view->GameOver();
}

// Nobody plays for ever: whoever is ahead by rounds has won.
void GameMaster::EndUndecided() {
  const int lead = myPlayerValues.roundsWon - opponentPlayerValues.roundsWon;
  if (lead == 0) return DeclareGameVoid(draw);
  Start(multiplayerController->ValidateRound(roundNumber, true, lead > 0));
}

void GameMaster::DeclareGameVoid(const std::string& reason) {
  if (gameOver || !voidReason.empty()) return;  // the answer is still to come
  voidReason = reason;
  Start(AbortBattle(reason));
}

// Whoever ends a match that can go on has lost it, and without the last move it could.
Routine GameMaster::AbortBattle(std::string reason) {
  const auto isHeard = [this] { return !multiplayerController || multiplayerController->IsHeard(); };
  if (!isHeard()) co_await Until(isHeard);
  const std::string& opponent = opponentData->custId;
  const Json body = {{"reason", reason},
                     {"hostNickname", host ? services.Nickname() : opponent},
                     {"guestNickname", host ? opponent : services.Nickname()},
                     {"round", roundNumber},
                     {"turn", turnNumber},
                     {"gameID", gameConfig->gameID}};
  LogInfo("Win discrepancy!");
  services.AbortBattle(
      gameConfig->gameID, body, [this, alive = Ref<GameMaster>(this), reason](bool success, int errorCode) {
        if (!alive) return;
        constexpr int isDecided = 335;
        const WinCondition condition =
            reason == "gameRoomClosed" ? WinCondition::ROOM_CLOSED : WinCondition::ROUND_DESYNC;
        if (multiplayerController) {
          const bool isSeenByBoth = reason == draw;  // by one a little later
          if (success && !isSeenByBoth) multiplayerController->SetGameAborted();
          multiplayerController->WriteDisconnectDataToFirebase(true, "Abort " + reason);
        }
        if (success || errorCode != isDecided) return GameOver(false, condition);
        services.CheckBattleStatus(gameID, [this, alive](const BattleStatusResponse* answer) {
          if (alive) GameOver(answer && answer->WonBy(services.CustomerId()), WinCondition::TIMEOUT);
        });
      });
}

// The match claims the player's account. The profile shows the claim only later, so until then an empty one
// says nothing; one that is empty again has lost the claim with the connection.
void GameMaster::CheckForMultipleGames() {
  if (gameConfig->isPracticeGame) return;
  const std::string active = services.ActiveGame();
  if (active == gameConfig->gameID) {
    activeGameClaimed = false;
    return;
  }
  if (active.empty()) {
    if (!std::exchange(activeGameClaimed, true)) services.SetGameActive(gameConfig->gameID);
    return;
  }
  if (multiplayerController)
    multiplayerController->WriteDisconnectDataToFirebase(true, "Started Another Game");
  GameOver(false, WinCondition::STARTED_ANOTHER_GAME);
}

void GameMaster::LeaveGameButtonPressed() {
  if (!gameOver) GameOver(false, WinCondition::CONCEDE);
}
