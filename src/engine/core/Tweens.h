#pragma once
#include "engine/core/Tween.h"
#include "engine/core/World.h"

// Steps all running tweens of the world, once a frame.
class Tweens {
 public:
  Tweens();
  void Add(std::shared_ptr<TweenState> state);
  size_t Count() const { return running.size(); }

  // Of an object: also those of its components. Of a component: its own.
  void Kill(const Object& object) { Kill(&object, &object); }
  void Kill(const Component& component) { Kill(&component, nullptr); }
  bool IsTweening(const Object& object) const { return IsTweening(&object, &object); }
  bool IsTweening(const Component& component) const { return IsTweening(&component, nullptr); }

 private:
  void Kill(const Referable* target, const Object* object);
  bool IsTweening(const Referable* target, const Object* object) const;
  void Step();

  World& world;
  std::vector<std::shared_ptr<TweenState>> running;
};

template <class Target>
void KillTweens(Target&& target) {
  if (auto* found = Tweening::Pointer(target)) World::Current().Get<Tweens>().Kill(*found);
}
template <class Target>
bool IsTweening(Target&& target) {
  auto* found = Tweening::Pointer(target);
  return found && World::Current().Get<Tweens>().IsTweening(*found);
}
