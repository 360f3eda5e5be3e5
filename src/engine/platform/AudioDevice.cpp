#include "engine/platform/AudioDevice.h"

#include "engine/core/World.h"

AudioDevice::AudioDevice() {
  World& world = World::Current();
  world.frameSystems.Add([this, &world] {
    if (audio->Silent()) audio->Advance(world.clock.delta);
  });
  world.lowMemory.Add([this] { audio->ForgetUnused(); });
}

void AudioDevice::Reopen() {
  audio->Reopen();
  changed();
}

void AudioDevice::Open() {
  audio.reset();  // there is one device, which the silent one holds
  audio = Audio::Create();
}
