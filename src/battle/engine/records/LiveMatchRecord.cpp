#include "battle/engine/records/LiveMatchRecord.h"

LiveMatchRecord LiveMatchRecord::Of(const GameConfig& config, const PlayerData& player,
                                    const PlayerData& opponent) {
  return {.gameID = config.gameID,
          .host = config.host,
          .gameType = config.gameType,
          .playerData = player,
          .opponentData = opponent};
}

void LiveMatchRecord::Restore() const {
  GameStaticData::ClearData();
  GameStaticData::gameConfig = std::make_shared<GameConfig>();
  GameStaticData::gameConfig->gameID = gameID;
  GameStaticData::gameConfig->host = host;
  GameStaticData::gameConfig->gameType = gameType;
  GameStaticData::playerData = std::make_shared<PlayerData>(playerData);
  GameStaticData::opponentData = std::make_shared<PlayerData>(opponentData);
}
