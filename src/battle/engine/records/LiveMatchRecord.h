#pragma once
#include "battle/engine/records/GameStaticData.h"

// A live match as this device last knew it, kept once a turn: with it, a game that was killed takes the match
// up where it stood. Join the room again and call Restore, then begin the battle as always.
struct LiveMatchRecord {
  std::string gameID;
  bool host = false;
  GameStaticData::GameType gameType = GameStaticData::GameType::NONE;
  PlayerData playerData;
  PlayerData opponentData;

  static LiveMatchRecord Of(const GameConfig& config, const PlayerData& player, const PlayerData& opponent);
  void Restore() const;

  template <class V>
  void Members(V&& v) {
    v("gameID", gameID);
    v("host", host);
    v("gameType", gameType);
    v("playerData", playerData);
    v("opponentData", opponentData);
  }
};
