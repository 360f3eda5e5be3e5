#pragma once
#include <filesystem>
#include <string>
#include <string_view>

// The files that come with the game. A name is a path below its kind's folder, without ending; letter case
// doesn't matter, spaces are welcome.
class Assets {
 public:
  static const std::filesystem::path& Folder();
  static void SetFolder(const std::filesystem::path& folder);  // all that was read is read anew
  static int Version();                                        // another one after each SetFolder

  // The file of "sprites", "Cards/Gold Frame"; null when there is none.
  static const std::filesystem::path* Find(std::string_view kind, std::string_view name);
  static std::vector<std::string> List(std::string_view kind);  // names, sorted
};
