#include "onboarding/OnboardingAudio.h"

#include "app/LocalisationAudio.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/platform/AudioDevice.h"
#include "engine/ui/ComponentTypes.h"
#include "ui/audio/Sounds.h"

namespace {

Registered<OnboardingAudio> registered;

// Says everything, one after another, as soon as it is shown.
struct PlaySequentialAudioClipsOnAwake : OnboardingAudio {
  double delayBetweenAudio = 1;

  void Bind(Binder& bind) override {
    OnboardingAudio::Bind(bind);
    bind.Value("delayBetweenAudio", delayBetweenAudio);
  }
  void OnEnable() override { StartRoutine(PlayAll()); }
  Routine PlayAll() {
    for (size_t clip = 0; clip < audioSources.size(); ++clip) {
      PlayAudioClip(clip);
      co_await Until([this] { return !Speaks(); });
      co_await Seconds(delayBetweenAudio);
    }
  }
};
Registered<PlaySequentialAudioClipsOnAwake> sequences;

}  // namespace

void OnboardingAudio::Bind(Binder& bind) { bind.Value("audioSources", audioSources); }

void OnboardingAudio::PlayAudioClip(size_t clip) {
  voice = nullptr;
  const auto spoken = object().Get<LocalisationAudio>()->LocaliseAudio(audioSources);
  const SoundClipPtr sound = clip < spoken.size() ? Sounds::Clip(spoken[clip]) : nullptr;
  if (!sound) return;
  voice = world().Get<AudioDevice>()->CreateSource(Sounds::group);
  voice->SetClip(sound);
  voice->Play();
}
