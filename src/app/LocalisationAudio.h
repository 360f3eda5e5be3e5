#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"

// Finds spoken texts in the player's language.
class LocalisationAudio : public Component {
 public:
  std::string pathPrefix;  // the folder below assets/sounds that holds one folder a language

  // Names of sounds; one that was recorded in the language gives way to that recording.
  std::vector<std::string> LocaliseAudio(std::vector<std::string> audioSources) const;

  void Bind(Binder& bind) override;
};
