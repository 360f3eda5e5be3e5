#include "engine/ui/TextFonts.h"

#include <set>

#include "engine/data/Log.h"
#include "engine/ui/Assets.h"
#include "engine/ui/Theme.h"

namespace {

const std::string fallback = "Manrope-SemiBold";

void ReportOnce(const std::string& problem) {
  static std::set<std::string> reported;
  if (reported.insert(problem).second) LogError("{}", problem);
}

const std::filesystem::path* FindFile(const std::string& name) {
  const auto* file = Assets::Find("fonts", name);
  if (!file) ReportOnce("there is no font '" + name + "'");
  return file;
}

const std::filesystem::path& BoldOf(const std::filesystem::path& regular) {
  const std::string name = regular.stem().string(), family = name.substr(0, name.find('-'));
  for (const char* weight : {"-Bold", "-ExtraBold"}) {
    if (const auto* bold = Assets::Find("fonts", family + weight)) return *bold;
  }
  return regular;
}

}  // namespace

FontFacePtr TextFonts::Open(const std::string& name, bool bold, float pixels, float outline, int softness) {
  const Theme& theme = Theme::Get();
  const std::string& standard = theme.Has("font") ? theme.Value("font") : fallback;
  const std::string& wanted = name.empty() ? standard : name;
  if (const auto* file = FindFile(wanted)) {
    try {
      return FontLibrary::Get().Open((bold ? BoldOf(*file) : *file).string(), pixels, outline, softness);
    } catch (const std::runtime_error& error) {
      ReportOnce(error.what());
    }
  }
  return wanted == standard ? nullptr : Open("", bold, pixels, outline, softness);
}
