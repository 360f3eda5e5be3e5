#include "services/Device.h"

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Random.h"

Device Device::Load(const std::filesystem::path& file) {
  Device device;
  if (std::filesystem::exists(file)) {
    try {
      device = FromJson<Device>(ParseJson(ReadFile(file)));
    } catch (const std::exception& error) {
      LogWarning("The device's settings can't be read: {}", error.what());
      SetAside(file);
      device = {};
    }
  }
  if (!device.id.empty()) return device;
  Random random;
  device.id = fmt::format("{:016x}{:016x}", random.Index(SIZE_MAX), random.Index(SIZE_MAX));
  try {
    WriteFile(file, ToJson(device).dump(2));
  } catch (const std::exception& error) {
    LogWarning("The device's settings can't be kept: {}", error.what());
  }
  return device;
}
