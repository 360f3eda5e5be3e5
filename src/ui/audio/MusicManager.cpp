#include "ui/audio/MusicManager.h"

#include "engine/platform/AudioDevice.h"
#include "services/Services.h"
#include "ui/audio/Sounds.h"

namespace {
constexpr const char *musicKey = "musicVolume", *effectsKey = "effectsVolume";

float Stored(const char* key, float fallback) {
  return Services::Opened() ? std::clamp(Services::Current().preferences.GetFloat(key, fallback), 0.0f, 1.0f)
                            : fallback;
}
void Store(const char* key, float volume) {
  if (Services::Opened()) Services::Current().preferences.SetFloat(key, std::clamp(volume, 0.0f, 1.0f));
}
}  // namespace

float MusicManager::MusicVolume() { return Stored(musicKey, 0.7f); }
float MusicManager::EffectsVolume() { return Stored(effectsKey, 1); }

void MusicManager::SetMusicVolume(float volume) {
  Store(musicKey, volume);
  ApplyVolumes();
}

void MusicManager::SetEffectsVolume(float volume) {
  Store(effectsKey, volume);
  ApplyVolumes();
}

void MusicManager::ApplyVolumes() {
  auto& device = World::Current().Get<AudioDevice>();
  device->SetGroupVolume(group, MusicVolume());
  device->SetGroupVolume(Sounds::group, EffectsVolume());
}

void MusicManager::Awake() {
  ApplyVolumes();
  Sounds::AnswerTouches();
  world().Get<AudioDevice>().changed.Add(this, &MusicManager::DeviceChanged);
  world().scenes.activeChanged.Add(
      this, [this](const std::string&, const std::string&) { InBattle() ? FadeToPause() : FadeUp(); });
}

bool MusicManager::InBattle() const {
  const std::string scene = world().scenes.Active();
  return scene.starts_with("OnboardingGame") || scene.find("GameScene") != std::string::npos;
}

void MusicManager::StartTheme(double from) {
  fade.Kill();
  const SoundClipPtr clip = Sounds::Clip("Music/Theme");
  if (!clip) return;
  theme = world().Get<AudioDevice>()->CreateSource(group);
  theme->SetClip(clip);
  theme->SetLoop(true);
  theme->SetVolume(0);
  theme->SetPosition(from);
  theme->Play();
}

void MusicManager::FadeTo(float volume, double seconds, std::function<void()> then) {
  fade.Kill();
  if (!theme) return;
  fade = TweenValue(this, theme->Volume(), volume, seconds, [this](float now) { theme->SetVolume(now); });
  fade.Ease(Easing::Linear).OnComplete(std::move(then));
}

void MusicManager::CreateAndFadeInMusicOverTime(double seconds) {
  StartTheme(0);
  FadeTo(1, seconds);
}

void MusicManager::FadeUp() {
  if (!theme) StartTheme(position);
  FadeTo(1, 1.25);
}

void MusicManager::FadeToPause() {
  FadeTo(0, 2, [this] {
    position = theme->Position();
    theme = nullptr;
  });
}

void MusicManager::DeviceChanged() {
  ApplyVolumes();
  if (InBattle()) return audioConfigChanged();
  if (!theme) return;
  StartTheme(0);
  FadeTo(1, 1.25);
}
