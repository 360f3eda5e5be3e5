#include "app/LocalisationAudio.h"

#include "app/LocalisationManager.h"
#include "engine/core/Binder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Assets.h"
#include "engine/ui/ComponentTypes.h"

namespace {
Registered<LocalisationAudio> registered;
}

void LocalisationAudio::Bind(Binder& bind) { bind.Value("pathPrefix", pathPrefix); }

std::vector<std::string> LocalisationAudio::LocaliseAudio(std::vector<std::string> audioSources) const {
  const std::string folder = pathPrefix + "/" + ToUpper(LocalisationManager::Get().languageKey) + "/";
  for (std::string& name : audioSources) {
    if (Assets::Find("sounds", folder + name)) name = folder + name;
  }
  return audioSources;
}
