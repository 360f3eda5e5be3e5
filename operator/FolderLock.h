#pragma once
#include <filesystem>

// Keeps a folder for this process alone, for as long as it lives. Fails with a DataError when another has it.
class FolderLock {
 public:
  // An empty path locks nothing.
  explicit FolderLock(const std::filesystem::path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int descriptor = -1;
};
