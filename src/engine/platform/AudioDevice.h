#pragma once
#include <memory>

#include "engine/core/Event.h"
#include "engine/platform/Audio.h"

// What the game plays on: World::Current().Get<AudioDevice>()->Load(...). Silent until a window opens, with
// the positions of what plays moving on by the world's clock.
class AudioDevice {
 public:
  AudioDevice();
  void Open();
  void Reopen();  // on whatever the system plays now
  Event<> changed;
  Audio* operator->() const { return audio.get(); }
  Audio& operator*() const { return *audio; }

 private:
  std::unique_ptr<Audio> audio = Audio::Create(true);
};
