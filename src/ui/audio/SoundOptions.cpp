#include "ui/audio/SoundOptions.h"

#include "engine/core/Binder.h"
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Slider.h"
#include "ui/audio/MusicManager.h"

namespace {
Registered<SoundOptions> registered;
}

void SoundOptions::Bind(Binder& bind) {
  bind("musicSlider", musicSlider)("effectsSlider", effectsSlider);
  bind.Action("MusicChanged", &SoundOptions::MusicChanged);
  bind.Action("EffectsChanged", &SoundOptions::EffectsChanged);
}

void SoundOptions::OnEnable() {
  musicSlider->SetValue(MusicManager::MusicVolume());
  effectsSlider->SetValue(MusicManager::EffectsVolume());
}

void SoundOptions::MusicChanged() { MusicManager::Instance()->SetMusicVolume(musicSlider->Value()); }
void SoundOptions::EffectsChanged() { MusicManager::Instance()->SetEffectsVolume(effectsSlider->Value()); }
