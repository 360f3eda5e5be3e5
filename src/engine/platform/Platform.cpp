#include "engine/platform/Platform.h"

#include "engine/platform/FontFiles.h"
#include "engine/platform/PictureFiles.h"

void InstallPlatform() {
  static const bool installed = [] {
    FontLibrary::Install(std::make_unique<FontFiles>());
    PictureCodec::Install(std::make_unique<PictureFiles>());
    return true;
  }();
  static_cast<void>(installed);
}
