#pragma once
#include <memory>
#include <string>
#include <vector>

// A sound. Shared by all that plays it.
class SoundClip;
using SoundClipPtr = std::shared_ptr<const SoundClip>;

// One voice. It ends with its last reference unless it is playing as a one-shot. All calls are thread-safe.
class SoundSource {
 public:
  virtual ~SoundSource() = default;

  virtual void SetClip(SoundClipPtr clip) = 0;  // stops
  virtual void Play() = 0;                      // from the start, or on from Pause
  virtual void Pause() = 0;
  virtual void Stop() = 0;
  virtual bool Playing() const = 0;
  virtual void SetLoop(bool loop) = 0;
  virtual void SetVolume(float volume) = 0;  // 0 to 1
  virtual float Volume() const = 0;
  virtual double Position() const = 0;  // seconds within the clip
  virtual void SetPosition(double seconds) = 0;
  virtual double Length() const = 0;  // of the clip, seconds; waits until it is decoded
};
using SoundSourcePtr = std::shared_ptr<SoundSource>;

class Audio {
 public:
  virtual ~Audio() = default;

  // OGG, WAV and MP3. Another thread decodes it; what plays meanwhile begins a moment later. Asking again is
  // cheap: sounds that nobody holds are forgotten only when they take too much room. Throws
  // std::runtime_error that names a missing file; a broken one is reported and stays silent.
  virtual SoundClipPtr Load(const std::string& file) = 0;
  virtual void ForgetUnused() = 0;

  // Sources of one group share its volume and pitch; a group is made by naming it.
  virtual SoundSourcePtr CreateSource(const std::string& group = "") = 0;
  virtual void PlayOnce(SoundClipPtr clip, float volume = 1, const std::string& group = "") = 0;
  virtual void PlayTogether(const std::vector<SoundSourcePtr>& sources) = 0;  // on the same sample

  virtual void SetGroupVolume(const std::string& group, float volume) = 0;
  virtual void SetGroupPitch(const std::string& group, float rate) = 0;  // 1 is the clip's own speed
  virtual void SetVolume(float volume) = 0;                              // of everything
  virtual void PauseAll(bool paused) = 0;                                // the app is in the background

  virtual void Reopen() = 0;  // the device; what plays goes on
  // Without a device nothing is heard and time passes only here.
  virtual void Advance(double seconds) = 0;
  virtual bool Silent() const = 0;

  // Opens the sound device, or a silent one when there is none or `silent` is asked for.
  static std::unique_ptr<Audio> Create(bool silent = false);
};
