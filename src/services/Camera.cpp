#include "services/Camera.h"

#include "engine/draw/Pictures.h"
#include "engine/draw/QrCode.h"
#include "services/Services.h"

std::filesystem::path Camera::Pictures() { return Services::Current().data / "camera"; }

std::string Camera::ReadCode() {
  try {
    std::filesystem::create_directories(Pictures());
    std::filesystem::directory_entry newest;
    for (const auto& file : std::filesystem::directory_iterator(Pictures()))
      if (!newest.exists() || file.last_write_time() > newest.last_write_time()) newest = file;
    return newest.exists() ? ReadQrCode(*LoadPicture(newest.path())) : "";
  } catch (const std::exception& error) {
    LogWarning("The camera sees nothing: {}", error.what());
    return "";
  }
}
