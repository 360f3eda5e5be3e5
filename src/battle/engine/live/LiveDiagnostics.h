#pragma once
#include "battle/engine/match/MatchServices.h"
#include "battle/engine/records/PlayerData.h"

// Records by which the operator sees why live matches end as they do.
class LiveDiagnostics {
 public:
  LiveDiagnostics(MatchServices& services, std::string gameID, const std::string& version);

  void Transcript(const PlayerData& player, const PlayerData& opponent);
  void Discrepancy(const std::string& turnKey, const std::string& reason);
  // `side` is "player" or "opponent". Only the first of each is written: a flood says no more.
  void ParsingError(const std::string& side, const std::string& message);
  void Disconnect(bool me, const std::string& reason);
  void ServiceError(std::string_view cause, bool ofThisMatch);

 private:
  std::string ErrorPath(std::string_view what) const;

  MatchServices& services;
  const std::string gameID;
  std::string version;
  std::vector<std::string> reportedSides;
};
