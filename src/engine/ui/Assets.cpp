#include "engine/ui/Assets.h"
#include "engine/data/Files.h"

namespace {
constexpr std::string_view endings[] = {".svg", ".png", ".jpg", ".jpeg", ".webp", ".xml",
                                        ".ogg", ".wav", ".mp3", ".ttf",  ".otf",  ".json"};

std::string Key(std::string_view kind, std::string_view name) {
  std::string key = std::string(kind) + "/" + std::string(name);
  for (char& c : key) c = c == '\\' ? '/' : (c >= 'A' && c <= 'Z') ? static_cast<char>(c + 32) : c;
  for (const auto ending : endings) {
    if (key.ends_with(ending)) return key.substr(0, key.size() - ending.size());
  }
  return key;
}

struct Index {
  std::filesystem::path folder = ProjectRoot() / "assets";
  std::unordered_map<std::string, std::filesystem::path> files;
  int version = 1;

  Index() { Read(); }
  void Read() {
    files.clear();
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator file(folder, error), end; file != end;
         file.increment(error)) {
      if (!file->is_regular_file()) continue;
      const std::string name = file->path().lexically_relative(folder).generic_string();
      const size_t slash = name.find('/');
      if (slash == std::string::npos) continue;
      // Of two files with one name the sharper kind wins: the endings are in that order.
      auto& slot = files[Key(name.substr(0, slash), name.substr(slash + 1))];
      if (slot.empty() || Rank(file->path()) < Rank(slot)) slot = file->path();
    }
  }
  static size_t Rank(const std::filesystem::path& file) {
    return std::find(std::begin(endings), std::end(endings), file.extension().string()) - std::begin(endings);
  }
};

Index& TheIndex() {
  static Index index;
  return index;
}
}  // namespace

const std::filesystem::path& Assets::Folder() { return TheIndex().folder; }

void Assets::SetFolder(const std::filesystem::path& folder) {
  TheIndex().folder = folder;
  TheIndex().Read();
  ++TheIndex().version;
}

int Assets::Version() { return TheIndex().version; }

const std::filesystem::path* Assets::Find(std::string_view kind, std::string_view name) {
  const auto found = TheIndex().files.find(Key(kind, name));
  return found == TheIndex().files.end() ? nullptr : &found->second;
}

std::vector<std::string> Assets::List(std::string_view kind) {
  std::vector<std::string> names;
  for (auto& [key, file] : TheIndex().files) {
    if (!key.starts_with(std::string(kind) + "/")) continue;
    names.push_back(file.lexically_relative(Folder() / kind).replace_extension().generic_string());
  }
  std::sort(names.begin(), names.end());
  return names;
}
