#pragma once
#include "battle/engine/records/BattleStatusResponse.h"
#include "engine/data/Json.h"

// What a battle needs of the signed-in player and the backend. This base belongs to nobody and reports to
// nobody.
class MatchServices {
 public:
  struct GameCounts {
    int gamesPlayed = 0, casualGamesPlayed = 0, leagueGamesPlayed = 0, eventGamesPlayed = 0;
    int gameWins = 0, casualGameWins = 0, leagueGameWins = 0, eventGameWins = 0;
  };

  virtual ~MatchServices() = default;

  virtual std::string CustomerId() const { return "player"; }
  virtual std::string Nickname() const { return ""; }
  virtual GameCounts& Counts() { return counts; }
  virtual void CountsChanged() {}
  // How strongly the bot plays against this player, 0 to 1.
  virtual float BotDifficulty() const { return 0; }
  virtual int FixedBotDeckGames() const { return 0; }

  // The match that the player's profile shows; a battle claims it.
  virtual std::string ActiveGame() const { return ""; }
  virtual void SetGameActive(const std::string&) {}

  virtual void SendTaskUpdates(const Json&) {}
  // Answers with whether the backend accepted, and with its error code. Shows what went wrong itself, except
  // for code 335: the backend knows already who has won.
  virtual void AbortBattle(const std::string&, const Json&, std::function<void(bool, int)> done) {
    done(true, 0);
  }

  // Null when there was no answer to use.
  virtual void CheckBattleStatus(const std::string&, std::function<void(const BattleStatusResponse*)> done) {
    done(nullptr);
  }
  // The same while the match goes on: without patience, and without a word to the player.
  virtual void AskHowItStands(const std::string& gameID,
                              std::function<void(const BattleStatusResponse*)> done) {
    CheckBattleStatus(gameID, std::move(done));
  }

  // A LiveMatchRecord for the case that the game is killed; null once the match is over.
  virtual void KeepMatch(const Json&) {}

  // For the operator to see why live matches end: values and counters of the live database. Not while
  // offline.
  virtual void WriteDiagnostics(const std::string&, const Json&) {}
  virtual void CountDiagnostics(const std::string&) {}

  // The get-started step that a number of matches completes.
  virtual bool IsGameTutorialDone() const { return true; }
  virtual int GamesNeededForTutorial() const { return 0; }
  virtual void SetGameTutorialDone() {}
  virtual void TutorialGameCompleted(bool, int) {}  // whether won; the win condition

 private:
  GameCounts counts;
};
