#include "engine/ui/TextFonts.h"

#include <set>

#include "engine/data/Log.h"
#include "engine/ui/Assets.h"
#include "engine/ui/Theme.h"

namespace {

void ReportOnce(const std::string& problem) {
  static std::set<std::string> reported;
  if (reported.insert(problem).second) LogError("{}", problem);
}

const std::filesystem::path* FindFile(const std::string& name) {
  if (!name.empty()) {
    if (const auto* file = Assets::Find("fonts", name)) return file;
    ReportOnce("no font is named '" + name + "'");
  }
  const Theme& theme = Theme::Get();
  const std::string standard = theme.Has("font") ? theme.Value("font") : "Manrope-SemiBold";
  const auto* file = Assets::Find("fonts", standard);
  if (!file) ReportOnce("there is no font '" + standard + "'");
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

FontFacePtr TextFonts::Open(const std::string& name, bool bold, float pixels, float outline) {
  const auto* file = FindFile(name);
  if (!file) return nullptr;
  try {
    return FontLibrary::Get().Open((bold ? BoldOf(*file) : *file).string(), pixels, outline);
  } catch (const std::runtime_error& error) {
    ReportOnce(error.what());
    return nullptr;
  }
}
