#pragma once
#include <gtest/gtest.h>

#include <fstream>

#include "engine/ui/Assets.h"

// Files of a test in place of the game's.
class AssetFolder {
 public:
  explicit AssetFolder(const std::map<std::string, std::string>& files) : before(Assets::Folder()) {
    folder = std::filesystem::temp_directory_path() / fmt::format("assets-{}-{}", ::getpid(), ++count);
    for (auto& [name, content] : files) {
      std::filesystem::create_directories((folder / name).parent_path());
      std::ofstream(folder / name, std::ios::binary) << content;
    }
    Assets::SetFolder(folder);
  }
  ~AssetFolder() {
    Assets::SetFolder(before);
    std::filesystem::remove_all(folder);
  }

 private:
  static inline int count = 0;
  std::filesystem::path before, folder;
};
