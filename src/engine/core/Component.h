#pragma once
#include <cstdint>
#include <functional>
#include <memory>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "engine/core/Timer.h"

class Binder;
class Object;
class World;

// A piece of behaviour or appearance on an object. The hooks run in this order: Awake when it is created,
// OnEnable at each showing, Start before the first frame (the creator has set the fields by then), Update
// each frame, OnDisable at each hiding, OnDestroy. Destroying anything is allowed in every one of them.
class Component : public Referable {
 public:
  Component() = default;
  Component(const Component& other)  // for Object::Clone
      : Referable(other), marks(other.marks), enabled(other.enabled) {}
  Component& operator=(const Component&) = delete;
  virtual ~Component();

  Object& object() const { return *owner; }
  World& world() const;

  // Enabled is the component's own flag. A disabled one gets no frames; its routines go on, its functions
  // work.
  bool Enabled() const { return enabled; }
  void SetEnabled(bool value);
  bool ActiveAndEnabled() const;
  bool Started() const { return started; }

  // Refused, with an empty handle, while the object is not active.
  RoutineHandle StartRoutine(Routine routine);
  void StopAllRoutines();

  // Calls later, also while hidden; ends with the component. The handle cancels, restarts and asks.
  Timer After(double seconds, std::function<void()> call);
  Timer Every(double seconds, std::function<void()> call) { return Every(seconds, seconds, std::move(call)); }
  Timer Every(double firstSeconds, double seconds, std::function<void()> call);

  // Names the parts and actions of the layout that this class uses. Runs before Awake, and again in a clone.
  virtual void Bind(Binder&) {}
  // The same for what a base such as Popup needs itself: classes derived from it fill in only Bind.
  virtual void BindBase(Binder&) {}

  virtual void Awake() {}
  virtual void OnEnable() {}
  virtual void Start() {}
  virtual void Update() { wantsFrames = false; }  // a component without an Update is asked only once
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  virtual void OnParentChanged() {}
  virtual void OnChildrenChanged() {}
  virtual void OnRectChanged() {}  // size or anchors were set, or the parent's size that they depend on

  // By these the layers above know a component's role without asking for its type.
  uint8_t marks = 0;

 private:
  // A hook that fails is logged, and the game goes on.
  void Run(void (Component::*hook)());

  friend class Object;
  friend class World;
  Object* owner = nullptr;
  std::unique_ptr<Component> (*copy)(const Component&) = nullptr;
  bool enabled = true, awake = false, shown = false, started = false, wantsFrames = true, hasRoutines = false;
  int frameSlot = -1;
};
