#pragma once
#include "engine/core/Singleton.h"
#include "engine/core/Tween.h"
#include "engine/platform/Audio.h"

// The music behind all screens but the battle, where it rests, and the volumes that the player has chosen.
class MusicManager : public Singleton<MusicManager> {
 public:
  // Music of other scenes belongs to this group, so that the player's volume counts for it too.
  static constexpr const char* group = "Music";

  void CreateAndFadeInMusicOverTime(double seconds);  // from the beginning
  void FadeUp();                                      // goes on where it was paused
  void FadeToPause();
  bool Playing() const { return theme && theme->Playing(); }
  float Volume() const { return theme ? theme->Volume() : 0; }  // of the fade
  double Position() const { return theme ? theme->Position() : position; }

  // 0 to 1, remembered by the device.
  static float MusicVolume();
  static float EffectsVolume();
  void SetMusicVolume(float volume);
  void SetEffectsVolume(float volume);

  // Headphones were plugged in, or the like. A battle plays music of its own and hears of it by the event;
  // elsewhere the theme starts again.
  void DeviceChanged();
  Event<> audioConfigChanged;

  void Awake() override;

 private:
  bool InBattle() const;
  void StartTheme(double from);
  void FadeTo(float volume, double seconds, std::function<void()> then = {});
  static void ApplyVolumes();

  SoundSourcePtr theme;
  double position = 0;  // where it was paused
  Tween fade;
};
