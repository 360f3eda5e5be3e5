#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>

#include "engine/data/Json.h"

class Clock;
class Network;

// Settings that the operator changes without a new version of the game.
class RemoteSettings {
 public:
  RemoteSettings(Network& network, const Clock& clock, std::filesystem::path file);
  // Values younger than that are not asked for again. `done` hears whether there are values of that age.
  void Fetch(int64_t longestAgeMilliseconds, std::function<void(bool)> done);
  const Json& Values() const { return values; }

 private:
  Network& network;
  const Clock& clock;
  const std::filesystem::path file;
  Json values = Json::object();
  int64_t fetched = 0;
};
