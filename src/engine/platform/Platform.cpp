#include "engine/platform/Platform.h"

#include <SDL.h>
#include <malloc.h>

#include "engine/platform/FontFiles.h"
#include "engine/platform/PictureFiles.h"
#include "engine/ui/Assets.h"

// The game's own letters are Latin, but players name themselves in every script. The first files come with
// the game, the others are the system's.
static std::vector<std::string> FontsForNames() {
  std::vector<std::string> files;
  for (const char* name : {"NotoSans-Bold", "DejaVuSans-Bold"})
    if (const auto* file = Assets::Find("fonts", name)) files.push_back(file->string());
  for (const char* name : {"truetype/ancient-scripts/Symbola_hint.ttf", "truetype/wqy/wqy-microhei.ttc",
                           "opentype/unifont/unifont.otf"})
    if (const std::string file = std::string("/usr/share/fonts/") + name; std::filesystem::exists(file))
      files.push_back(file);
  return files;
}

void InstallPlatform() {
  static const bool installed = [] {
    // Each large picture gets memory of its own, which the system has back with it. Among small things it
    // would leave gaps, and they grow the game by half.
    mallopt(M_MMAP_THRESHOLD, 512 * 1024);
    FontLibrary::Install(std::make_unique<FontFiles>());
    FontLibrary::Get().SetFallbacks(FontsForNames());
    PictureCodec::Install(std::make_unique<PictureFiles>());
    return true;
  }();
  static_cast<void>(installed);
}

std::string SystemLocale() {
  const std::unique_ptr<SDL_Locale, void (*)(void*)> preferred(SDL_GetPreferredLocales(), SDL_free);
  if (!preferred || !preferred->language) return "";
  return preferred->language + (preferred->country ? std::string("_") + preferred->country : "");
}
