#pragma once
#include <map>
#include <mutex>
#include <vector>

#include "engine/platform/Audio.h"

// Decoded stereo samples.
class SoundClip {
 public:
  std::string name;
  std::vector<int16_t> samples;  // left, right, left, ...
  int64_t Frames() const { return static_cast<int64_t>(samples.size() / 2); }
};

// Adds up what plays. The device's thread pulls sound out while the game's thread starts and stops it.
class Mixer {
 public:
  static constexpr int Rate = 44100;

  struct Group {
    float volume = 1, pitch = 1;
  };
  struct Voice {
    SoundClipPtr clip;
    Group* group;
    bool playing = false, loop = false, once = false;
    float volume = 1;
    float heard = -1;     // last volume that sounded; changes glide from it. Negative before the first sound
    double position = 0;  // frames within the clip
  };
  using VoicePtr = std::shared_ptr<Voice>;

  VoicePtr AddVoice(const std::string& group);
  void RemoveVoice(const VoicePtr& voice);

  // Writes the next `frames` stereo frames.
  void Mix(float* out, int frames);
  // The same passing of time without sound.
  void Skip(double frames);

  Group& GroupOf(const std::string& name) { return groups[name]; }

  std::mutex mutex;  // hold it to touch a voice or group, and to call AddVoice, RemoveVoice and GroupOf
  float volume = 1;
  bool paused = false;

 private:
  void MixVoice(Voice& voice, float* out, int frames);
  void DropFinished();

  std::map<std::string, Group> groups;
  std::vector<VoicePtr> voices;
};
