#pragma once
#include "engine/data/RecentlyUsed.h"
#include "engine/platform/Mixer.h"

// Sound through the system's device, or silently by hand.
class Sound : public Audio {
 public:
  explicit Sound(bool silent);
  ~Sound() override;

  SoundClipPtr Load(const std::string& file) override;
  void ForgetUnused() override { clips.Drop(); }
  SoundSourcePtr CreateSource(const std::string& group) override;
  void PlayOnce(SoundClipPtr clip, float volume, const std::string& group) override;
  void PlayTogether(const std::vector<SoundSourcePtr>& sources) override;
  void SetGroupVolume(const std::string& group, float volume) override;
  void SetGroupPitch(const std::string& group, float rate) override;
  void SetVolume(float volume) override;
  void PauseAll(bool paused) override;
  void Reopen() override;
  void Advance(double seconds) override;
  bool Silent() const override { return silent; }

 private:
  static constexpr size_t roomForSamples = 6'000'000;  // a minute

  std::shared_ptr<Mixer> mixer = std::make_shared<Mixer>();
  RecentlyUsed<std::string, const SoundClip> clips{roomForSamples, &SoundClip::SizeOf};
  std::vector<std::weak_ptr<const SoundClip>> decoding;
  bool silent;

  void Connect();
  void Disconnect();
};
