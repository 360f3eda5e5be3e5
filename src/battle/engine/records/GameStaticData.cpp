#include "battle/engine/records/GameStaticData.h"

#include "engine/core/World.h"

void GameStaticData::ClearData() {
  gameConfig = nullptr;
  gameOutcome = nullptr;
  opponentData = nullptr;
  playerData = nullptr;
}

bool GameStaticData::InBattle() {
  const Scenes& scenes = World::Current().scenes;
  const bool isBeginning = gameConfig && gameConfig->mayHaveBegun && scenes.IsLoaded("GameSearchScene");
  return isBeginning || scenes.Active().starts_with("OnboardingGame") || scenes.IsLoaded("GameScene") ||
         scenes.IsLoaded(multiplayerConfig.gameSceneName);
}

const MatchmakingThresholds* GameStaticData::GetThreshold(GameType gameType, std::string_view type) {
  const auto& thresholds = multiplayerConfig.matchmaking_thresholds;
  const bool isEvent = gameType == GameType::EVENT;
  const Thresholds& curves = isEvent ? thresholds.events : thresholds.league;
  if (type == "elo") return &curves.elo_matchmaking_thresholds;
  if (type == "level") return &curves.level_matchmaking_thresholds;
  if (type == "deck") return &curves.deck_thresholds;
  if (type == "bot") return &curves.bot_fallback_thresholds;
  if (type == "practice" && !isEvent) return &curves.practice_popup_thresholds;
  return nullptr;
}

bool GameStaticData::IsCasual(GameType gameType) {
  using enum GameType;
  return IsOneOf(gameType, CASUAL, CASUALLOW, CASUALHIGH, BEGINNER);
}

std::string_view GameStaticData::NameOf(GameType gameType) {
  constexpr std::array names = {"none",     "casual",   "league", "friend",    "tutorial",
                                "beginner", "practice", "event",  "casuallow", "casualhigh"};
  const auto index = static_cast<size_t>(gameType);
  return index < names.size() ? names[index] : "none";
}

void GameConfig::SetConfig(const GameModeConfig& config) {
  gameType = config.gameType;
  gameRules.startingEnergy = config.startingEnergy;
  gameRules.energyPerTurn = config.energyPerTurn;
  gameRules.energyCap = config.maximumEnergy;
  gameRules.minimumEnergy = config.minimumEnergy;
  gameRules.maxPowerPerTurn = config.maxPowerPerTurn;
}
