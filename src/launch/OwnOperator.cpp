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
  // The clock moves on to the beginning of the next season or event, or to the pause after this one.
  for (const auto& [name, channel, moment] : {std::tuple("next season", Channel::League, &Season::next),
                                              {"next event", Channel::Event, &Season::next},
                                              {"event over", Channel::Event, &Season::end}})
    Script::Offer(name, [&services, &host = *host, channel, moment] {
      Clock& clock = World::Current().clock;
      clock.DriveByHand(host.seasons.At(channel, host.Now()).*moment + 1000, clock.LocalOffset());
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
