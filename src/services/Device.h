#pragma once
#include <filesystem>
#include <string>

#include "engine/data/Records.h"

// What the device and the installed app say of themselves: a settings record in the data folder, made at the
// first start.
struct Device {
  std::string id;  // unique to this device
  std::string name = "Desktop";
  std::string model = "Desktop";
  std::string operatingSystem = "Linux";
  std::string platform = "Android";  // or "iPhone"
  std::string locale = "en_GB";
  std::string applicationId = "cards.production";
  std::string version = "1.0.0";
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("name", name);
    v("model", model);
    v("operatingSystem", operatingSystem);
    v("platform", platform);
    v("locale", locale);
    v("applicationId", applicationId);
    v("version", version);
  }

  bool IsAndroid() const { return platform == "Android"; }
  // A damaged file is set aside and made anew. The locale is the system's, or empty.
  static Device Load(const std::filesystem::path& file, const std::string& locale);
};
