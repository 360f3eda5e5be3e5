#pragma once
#include "battle/engine/records/LeagueRules.h"
#include "battle/engine/records/MultiplayerConfig.h"
#include "battle/engine/records/PlayerData.h"

struct GameConfig;
struct GameOutcome;

// The one way into a match and out of it: the screens before a battle fill this, the battle writes its
// outcome here, the end screen reads it.
struct GameStaticData {
  enum class GameType : int {
    NONE = 0,
    CASUAL = 1,
    LEAGUE = 2,
    FRIEND = 3,
    TUTORIAL = 4,
    BEGINNER = 5,
    PRACTICE = 6,
    EVENT = 7,
    CASUALLOW = 8,
    CASUALHIGH = 9,
  };

  enum class GameEndState : int {
    DEFAULT = 0,
    CONCEDED = 1,
    OPPONENT_CONCEDED = 2,
    DISCONNECTED = 3,
    OPPONENT_DISCONNECTED = 4,
    STARTED_ANOTHER_GAME = 7,
  };

  static inline std::shared_ptr<GameConfig> gameConfig;
  static inline std::shared_ptr<GameOutcome> gameOutcome;
  static inline std::shared_ptr<PlayerData> opponentData;
  static inline std::shared_ptr<PlayerData> playerData;
  static inline MultiplayerConfig multiplayerConfig;

  // Forgets the match; the multiplayer configuration stays.
  static void ClearData();
  static bool InBattle();  // also in a teaching game, and on the way to the table
  // The curve of a search: "elo", "level", "deck", "bot" or "practice"; null for any other, and for the
  // practice offer of an event.
  static const MatchmakingThresholds* GetThreshold(GameType gameType, std::string_view type);
  static bool IsCasual(GameType gameType);
  static std::string_view NameOf(GameType gameType);  // "casuallow"
};

// What a mode screen says about its matches.
struct GameModeConfig {
  GameStaticData::GameType gameType = GameStaticData::GameType::NONE;
  int startingEnergy = 7;
  int minimumEnergy = 0;
  int maximumEnergy = -1;
  int energyPerTurn = 7;
  int maxPowerPerTurn = LeagueRules::noCap;
};

struct GameConfig {
  std::string gameID;
  bool host = false;
  bool isBotGame = false;
  bool usingGhostDeck = false;
  int noobThreshold = 0;
  int firstSearchTolerance = 0;
  int secondSearchTolerance = 0;
  std::vector<int> deckUsed;  // card model ids of the player's deck, as shuffled for this match
  GameStaticData::GameType gameType = GameStaticData::GameType::NONE;
  GameStaticData::GameEndState gameEndState = GameStaticData::GameEndState::DEFAULT;
  bool isPracticeGame = false;
  bool mayHaveBegun = false;  // the backend may know of it: whoever leaves the search now may lose
  LeagueRules gameRules;
  bool acceptedGameNotification = false;

  explicit GameConfig(int deckSize = 18) : deckUsed(std::max(deckSize, 0)) {}
  void SetConfig(const GameModeConfig& config);
};

struct GameOutcome {
  enum class WinCondition : int {
    STANDARD = 0,
    CONCEDE = 1,
    TIMEOUT = 2,
    ROUND_DESYNC = 4,
    ROOM_CLOSED = 6,
    STARTED_ANOTHER_GAME = 7,
  };

  bool gameWon = false;
  WinCondition winCondition = WinCondition::STANDARD;
  OrderedMap<std::string, int> rounds;             // by round: how far the player was ahead
  OrderedMap<std::string, int> roundPlayerScores;  // by round
  OrderedMap<std::string, int> turnPlayerScores;   // by "round-turn"
};
