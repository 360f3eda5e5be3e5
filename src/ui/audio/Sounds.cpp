#include "ui/audio/Sounds.h"

#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "engine/platform/AudioDevice.h"
#include "engine/ui/Assets.h"
#include "engine/ui/Control.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Toggle.h"

void Sounds::Play(const std::string& name, float volume) {
  World& world = World::Current();
  const auto [last, isFirst] = world.Get<Sounds>().played.try_emplace(name, world.clock.frame);
  if (!isFirst && std::exchange(last->second, world.clock.frame) == world.clock.frame) return;
  if (const SoundClipPtr clip = Clip(name))
    World::Current().Get<AudioDevice>()->PlayOnce(clip, volume, group);
}

SoundClipPtr Sounds::Clip(const std::string& name) {
  std::set<std::string>& missing = World::Current().Get<Sounds>().missing;
  if (missing.contains(name)) return nullptr;
  try {
    const auto* file = Assets::Find("sounds", name);
    if (!file) throw std::runtime_error(fmt::format("there is no sound '{}'", name));
    return World::Current().Get<AudioDevice>()->Load(file->string());
  } catch (const std::exception& error) {
    LogError("{}", error.what());
    missing.insert(name);
    return nullptr;
  }
}

void Sounds::AnswerTouches() {
  World::Current().Get<Screen>().pressed.Add([](const Pointer& pointer) {
    const Control* control = pointer.pressed ? pointer.pressed->GetInParent<Control>() : nullptr;
    if (!control || !control->Interactable() || control->object().tag == "silent") return;
    Play(dynamic_cast<const Toggle*>(control) ? "Switch" : "Tap");
  });
}
