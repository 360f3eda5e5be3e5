#include "services/Services.h"

#include <cassert>

#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "services/HttpNetwork.h"
#include "services/LocalNetwork.h"
#include "services/OperatorMatchRooms.h"

namespace {

struct Slot {
  std::unique_ptr<Services> services;
};

std::unique_ptr<Network> MakeNetwork(Clock& clock, const Services::Options& options) {
  if (options.address.empty()) return std::make_unique<LocalNetwork>(clock, options.host);
  return std::make_unique<HttpNetwork>(clock, options.address);
}

std::filesystem::path Made(const std::filesystem::path& folder) {
  MakeFolder(folder);
  return folder;
}

}  // namespace

Services& Services::Open(World& world, Options options) {
  auto& slot = world.Get<Slot>();
  assert(!slot.services && "services are opened once a world");
  slot.services = std::make_unique<Services>(world, options);
  return *slot.services;
}

Services& Services::Current() {
  const auto& services = World::Current().Get<Slot>().services;
  assert(services && "Services::Open comes first");
  return *services;
}

std::filesystem::path Services::FolderOf(const std::filesystem::path& data, std::string address) {
  if (address.ends_with('/')) address.pop_back();
  const std::filesystem::path first = data / "first-operator.txt";
  try {
    MakeFolder(data);
    // Older games have left no note; where an operator has run, they have played with that.
    if (!std::filesystem::exists(first))
      WriteFile(first, std::filesystem::exists(data / "operator") ? "" : address);
    return ReadFile(first) == address ? data : data / EncodeFileName(address.empty() ? "own" : address);
  } catch (const DataError& error) {
    LogWarning("{}", error.what());
    return data;
  }
}

void Services::Join(Operator& host) { static_cast<LocalNetwork&>(*network).host = &host; }

bool Services::Opened() { return World::Exists() && World::Current().Get<Slot>().services; }

Services::Services(World& world, const Options& options)
    : data(Made(options.data)),
      preferences(data / "preferences.json"),
      device(Device::Load(data / "device.json", options.locale)),
      network(MakeNetwork(world.clock, options)),
      signIn(*network, world.clock, data / "account.json"),
      database(*network, signIn, world.clock),
      rooms(std::make_unique<OperatorMatchRooms>(*network, signIn, world.clock)),
      remoteSettings(*network, world.clock, data / "remote-settings.json"),
      analytics(world.clock, data / "events.jsonl"),
      notifications(world.clock, data / "notifications.json"),
      links(*network, signIn, data),
      shareSheet(data / "shared"),
      errors([this](LogLevel level, const std::string& text) {
        if (level == LogLevel::Error) analytics.ReportError(text);
      }) {
  world.frameSystems.Add([this] { Poll(); });
  // The game may be killed at any moment.
  world.frameSystems.Add([this, &clock = world.clock, next = 0.0]() mutable {
    if (clock.time < next) return;
    next = clock.time + 1;
    preferences.Save();
  });
  world.paused.Add([this](bool paused) {
    if (paused) preferences.Save();
  });
}

Services::~Services() {
  database.Reset();
  analytics.Poll();
}

void Services::Poll() {
  network->Poll();
  database.Poll();
  rooms->Poll();
  notifications.Poll();
  links.Poll();
  analytics.Poll();
}
