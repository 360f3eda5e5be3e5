#include "services/RemoteSettings.h"

#include "engine/core/Clock.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Records.h"
#include "services/Network.h"

RemoteSettings::RemoteSettings(Network& network, const Clock& clock, std::filesystem::path file)
    : network(network), clock(clock), file(std::move(file)) {
  if (!std::filesystem::exists(this->file)) return;
  try {
    const Json kept = ParseJson(ReadFile(this->file));
    if (const Json* known = FindMember(kept, "values"); known && known->is_object()) {
      values = *known;
      fetched = ValueOr(kept, "fetched", int64_t{0});
    }
  } catch (const std::exception& error) {
    LogWarning("The remote settings kept can't be read: {}", error.what());
    SetAside(this->file);
  }
}

void RemoteSettings::Fetch(int64_t longestAge, std::function<void(bool)> done) {
  const int64_t age = clock.UtcNow() - fetched;
  if (age >= 0 && age < longestAge) {
    done(true);
    return;
  }
  network.Send({.url = network.Address() + "configuration", .timeout = 10},
               [this, done = std::move(done)](const HttpResponse& response) {
                 auto answer = response.Ok() ? TryParseJson(response.body) : std::nullopt;
                 if (!answer || !answer->is_object()) {
                   LogWarning("No remote settings: status {} {}", response.status, response.error);
                   done(false);
                   return;
                 }
                 values = std::move(*answer);
                 fetched = clock.UtcNow();
                 try {
                   WriteFile(file, JsonText({{"fetched", fetched}, {"values", values}}));
                 } catch (const std::exception& error) {
                   LogWarning("The remote settings can't be kept: {}", error.what());
                 }
                 done(true);
               });
}
