#pragma once
#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"
#include "engine/core/Scenes.h"
#include "engine/core/Timer.h"

// All objects, and the frame that moves them. One world lives at a time; a test makes its own.
class World {
 public:
  explicit World(Vec2 screen = {1080, 1920});
  ~World();
  static World& Current();
  static bool Exists() { return current != nullptr; }

  Clock clock;
  RoutineScheduler routines{clock};
  Timers timers{clock};
  Scenes scenes{*this};

  // One frame: due calls, Start of new components, Update, routines, systems (tweens, layout, ...), deaths.
  void Step(double seconds);
  // Many frames, as fast as they go.
  void Run(double seconds, double frameSeconds = 1.0 / 60);

  // What the device tells the game.
  Event<bool> paused;
  Event<bool> focusChanged;
  Event<> lowMemory;
  Event<> backPressed;
  Event<> quitting;
  void Quit();
  void QuitAfterFrame() { quitsAfterFrame = true; }  // whoever is still to act in it needs what is gone then
  bool HasQuit() const { return quit; }

  // Systems of the layers above (tweens, layout, sound) take part in each frame, in the order of being added.
  Event<> frameSystems;

  // The whole screen; the scenes' roots lie in it.
  Object& Root() { return *root; }
  Vec2 ScreenSize() const { return root->rect.SizeDelta(); }
  void SetScreenSize(Vec2 size);
  bool IsWideScreen() const { return ScreenSize().y * 0.69f <= ScreenSize().x; }

  template <class T>
  T* Find(bool alsoInactive = false) const {
    return root->GetInChildren<T>(alsoInactive);
  }
  template <class T>
  std::vector<T*> FindAll(bool alsoInactive = false) const {
    return root->GetAllInChildren<T>(alsoInactive);
  }
  Object* Find(std::string_view name) const;  // shown objects only
  Object* FindTagged(std::string_view tag) const;
  std::vector<Object*> FindAllTagged(std::string_view tag) const;

  // One of each type for the life of the world: where the layers above keep their systems.
  template <class T>
  T& Get() {
    auto& slot = services[typeid(T)];
    if (!slot) slot = std::make_shared<T>();
    return *static_cast<T*>(slot.get());
  }

 private:
  friend class Object;
  friend class Component;
  void Register(Component& component);
  void Unregister(Component& component);
  void Bury();
  void StartNewComponents();
  void UpdateComponents();

  static World* current;
  std::unordered_map<std::type_index, std::shared_ptr<void>> services;
  std::unique_ptr<Object> root;
  std::vector<Ref<Object>> dying;
  std::vector<Ref<Component>> newComponents;
  std::vector<Component*> frameComponents;
  bool quit = false, quitsAfterFrame = false;
};
