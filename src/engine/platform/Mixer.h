#pragma once
#include <map>
#include <mutex>
#include <vector>

#include "engine/platform/Audio.h"
#include "engine/platform/SoundClip.h"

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
    std::vector<SoundClipPtr> together;  // it begins when all of these are ready too
    bool playing = false, loop = false, once = false;
    bool ending = false;  // falls silent within the next sound that is mixed, and is gone
    float volume = 1;
    float heard = -1;     // last volume that sounded; changes glide from it. Negative before the first sound
    double position = 0;  // frames within the clip
  };
  using VoicePtr = std::shared_ptr<Voice>;

  VoicePtr AddVoice(const std::string& group);
  // What can be heard falls silent over a moment, without a click.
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
  static bool CanBegin(Voice& voice);
  void MixVoice(Voice& voice, float* out, int frames);
  void DropFinished();

  std::map<std::string, Group> groups;
  std::vector<VoicePtr> voices;
};
