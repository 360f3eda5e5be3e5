/*
 * Gives each manager type one instance per world, kept in a slot that the world holds. Instance
 * looks for an existing one before it makes its own, and OnDestroy closes the slot for good.
 */
#pragma once
#include <mutex>

#include "engine/core/TypeName.h"
#include "engine/core/World.h"
#include "engine/data/Log.h"

// Base of the long-lived managers: found or made on first use, alive in every scene.
template <class T>
class Singleton : public Component {
 public:
  static T* Instance() {
    // Recursive, because adding the component may run code that asks for the same instance again.
    static std::recursive_mutex creating;
    std::lock_guard lock(creating);
    World& world = World::Current();
    auto& slot = world.Get<Slot>();
    if (slot.gone || world.HasQuit()) {
      LogWarning("[Singleton] Instance '{}' already destroyed. Returning null.", TypeName<T>());
      return nullptr;
    }
    if (!slot.instance) slot.instance = world.Find<T>(true);
    if (!slot.instance) {
      Object& home = world.Root().AddChild(std::string(TypeName<T>()) + " (Singleton)");
      home.KeepAcrossScenes();
      slot.instance = &home.Add<T>();
    }
    return slot.instance;
  }

  void OnDestroy() override {
    auto& slot = world().template Get<Slot>();
    // Destroying a second copy leaves the slot open.
    if (slot.instance == this) slot.gone = true;
  }

 private:
  struct Slot {
    Ref<T> instance;
    bool gone = false;
  };
};
