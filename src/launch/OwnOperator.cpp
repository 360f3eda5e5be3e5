#include "launch/OwnOperator.h"

#include "app/Localised.h"
#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/platform/Script.h"
#include "launch/AppInitialiser.h"
#include "operator/Operator.h"
#include "services/Services.h"
#include "ui/popups/BasicPopupController.h"

OwnOperator::OwnOperator(std::filesystem::path data, int64_t seasonLength)
    : data(std::move(data)), seasonLength(seasonLength) {}
OwnOperator::~OwnOperator() = default;

void OwnOperator::Open(World& world) {
  damaged = Store::SetAsideIfDamaged(data / "operator.db");
  host = std::make_unique<Operator>(Operator::Options{.data = data,
                                                      .now = [&world] { return world.clock.UtcNow(); },
                                                      .seasonLength = seasonLength,
                                                      .cheats = true});
}

Operator* OwnOperator::TryOpen(World& world) {
  try {
    Open(world);
  } catch (const std::exception& error) {
    if (HasRoom(data.parent_path())) throw;
    LogWarning("The operator can't open: {}", error.what());
  }
  return host.get();
}

void OwnOperator::Serve() {
  AppInitialiser& start = *AppInitialiser::Instance();
  if (!host || !damaged.empty())
    start.Insert("apply_device_options", {"tell_of_damage", 0.2f, "", [this] { return TellOfDamage(); }});
  host ? Join()
       : start.Insert("set_environment", {"open_operator", 0.01f, "", [this] { return OpenLate(); }});
}

Routine OwnOperator::OpenLate() {
  if (host) co_return;
  Open(World::Current());
  Services::Current().Join(*host);
  Join();
}

void OwnOperator::Join() {
  Services& services = Services::Current();
  // Whose operator runs on the device reads the mail there, too.
  host->identity.mailed = [&services](const Mail& mail) {
    services.notifications.Push(
        {.title = mail.subject, .text = mail.recipient, .channel = "MAIL", .data = {{"link", mail.link}}});
  };
  // The clock moves on to the beginning of the next season or event, or to the pause before it.
  using Moment = int64_t (*)(const Operator&, int64_t now);
  const std::pair<const char*, Moment> moments[] = {
      {"next season", [](auto& host, int64_t now) { return host.seasons.At(Channel::League, now).next; }},
      {"next event", [](auto& host, int64_t now) { return host.seasons.At(Channel::Event, now).next; }},
      {"pass over", [](auto& host, int64_t now) { return now + host.seasonPass.TimeLeft(now); }},
      {"event over", [](auto& host, int64_t now) { return host.seasons.At(Channel::Event, now).end; }}};
  for (const auto& [name, moment] : moments)
    Script::Offer(name, [&services, &host = *host, moment] {
      Clock& clock = World::Current().clock;
      clock.DriveByHand(moment(host, host.Now()) + 1000, clock.LocalOffset());
      services.preferences.SetTime("lastReadTimestamp", clock.UtcNow());  // the news until then are read
    });
}

Routine OwnOperator::TellOfDamage() {
  if (damaged.empty()) co_return;
  const std::string file = std::exchange(damaged, {}).string();
  co_await BasicPopupController::Tell(
      Localised::Of("A new game begins"),
      Localised::Of("Your saved game can't be read any more. It is kept here: {0}", file));
}
