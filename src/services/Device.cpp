#include "services/Device.h"

#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "services/UniqueId.h"

Device Device::Load(const std::filesystem::path& file, const std::string& locale) {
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
  device.id = UniqueId();
  if (!locale.empty()) device.locale = locale;
  try {
    WriteFile(file, ToJson(device).dump(2));
  } catch (const std::exception& error) {
    LogWarning("The device's settings can't be kept: {}", error.what());
  }
  return device;
}
