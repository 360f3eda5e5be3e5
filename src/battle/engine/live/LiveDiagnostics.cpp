#include "battle/engine/live/LiveDiagnostics.h"

#include "engine/data/Log.h"

LiveDiagnostics::LiveDiagnostics(MatchServices& services, std::string gameID, const std::string& version)
    : services(services), gameID(std::move(gameID)), version(version) {
  std::ranges::replace(this->version, '.', '-');
}

std::string LiveDiagnostics::ErrorPath(std::string_view what) const {
  return fmt::format("gameLog/error/{}/{}/{}/{}", version, gameID, services.CustomerId(), what);
}

void LiveDiagnostics::Transcript(const PlayerData& player, const PlayerData& opponent) {
  const std::string path = "gameLog/transcript/" + gameID;
  services.WriteDiagnostics(path + "/" + services.CustomerId(),
                            {{player.custId, ToJson(player)}, {opponent.custId, ToJson(opponent)}});
  services.WriteDiagnostics(path + "/timestamp", {{".sv", "timestamp"}});
}

void LiveDiagnostics::Discrepancy(const std::string& turnKey, const std::string& reason) {
  LogWarning("The devices disagree on turn {}: {}", turnKey, reason);
  services.WriteDiagnostics(ErrorPath(turnKey), reason);
}

void LiveDiagnostics::ParsingError(const std::string& side, const std::string& message) {
  if (std::ranges::find(reportedSides, side) != reportedSides.end()) return;
  reportedSides.push_back(side);
  LogWarning("Properties of the {} don't fit: {}", side, message);
  services.WriteDiagnostics(ErrorPath(side), {{"message", message.substr(0, 500)}});
}

void LiveDiagnostics::Disconnect(bool me, const std::string& reason) {
  services.WriteDiagnostics(fmt::format("gameLog/disconnect/{}/{}/{}/photon/{}", version, gameID,
                                        services.CustomerId(), me ? "me" : "opponent"),
                            reason);
}

void LiveDiagnostics::ServiceError(std::string_view cause, bool ofThisMatch) {
  services.CountDiagnostics(ofThisMatch ? ErrorPath(fmt::format("photon/{}", cause))
                                        : fmt::format("photon_errors/{}/{}", version, cause));
}
