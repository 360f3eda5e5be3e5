#pragma once
#include "engine/core/Object.h"
#include "engine/platform/Audio.h"

// The voice of an introduction, in the player's language: the LocalisationAudio beside it knows where that is
// recorded. It says one thing at a time.
class OnboardingAudio : public Component {
 public:
  void PlayAudioClip(size_t clip);  // beyond the last one it falls silent
  bool Speaks() const { return voice && voice->Playing(); }

  void Bind(Binder& bind) override;
  void OnDisable() override { voice = nullptr; }

 protected:
  std::vector<std::string> audioSources;  // names of sounds

 private:
  SoundSourcePtr voice;
};
