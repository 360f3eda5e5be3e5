#pragma once
#include <filesystem>
#include <string>

// The phone's camera, as far as it reads codes. It sees the newest picture in a folder.
struct Camera {
  static std::filesystem::path Pictures();
  static std::string ReadCode();  // empty when there is none to be seen
};
