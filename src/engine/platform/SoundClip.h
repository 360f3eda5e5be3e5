#pragma once
#include <future>
#include <vector>

// Decoded stereo samples at the mixer's rate: left, right, left, ... Another thread may still be at it.
class SoundClip {
 public:
  using Samples = std::vector<int16_t>;

  explicit SoundClip(std::shared_future<Samples> samples) : samples(std::move(samples)) {}

  bool Ready() const { return samples.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
  // These wait until it is ready.
  const int16_t* Data() const { return samples.get().data(); }
  int64_t Frames() const { return static_cast<int64_t>(samples.get().size() / 2); }

  static size_t SizeOf(const SoundClip& clip) { return clip.Ready() ? clip.samples.get().size() : 0; }

 private:
  std::shared_future<Samples> samples;
};
