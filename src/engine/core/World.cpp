#include "engine/core/World.h"

#include <cassert>

World* World::current = nullptr;

World& World::Current() {
  assert(current && "no world is alive");
  return *current;
}

World::World(Vec2 screen) {
  assert(!current && "one world lives at a time");
  current = this;
  root = std::make_unique<Object>(*this, "Screen");
  root->rect.SetPivot({0, 0});
  root->rect.SetSizeDelta(screen);
  root->RefreshShown();
}

World::~World() {
  quit = true;
  root->Destroy();
  Bury();
  services.clear();
  current = nullptr;
}

void World::SetScreenSize(Vec2 size) {
  root->rect.SetSizeDelta(size);
  root->Visit([](Object& object) { object.layoutDirty = true; });
}

void World::Step(double seconds) {
  routines.StepEndOfFrame();  // of the last one: it has been drawn by now, and touched
  clock.Advance(seconds);
  scenes.Step();
  Bury();  // the old screen hears no more answers
  StartNewComponents();
  UpdateComponents();
  timers.Step();
  routines.Step();
  frameSystems();
  if (quitsAfterFrame) Quit();
  Bury();
}

void World::Run(double seconds, double frameSeconds) {
  for (double end = clock.time + seconds; clock.time < end - 1e-9;)
    Step(std::min(frameSeconds, end - clock.time));
}

void World::Quit() {
  if (quit) return;
  quitting();
  quit = true;
}

void World::Register(Component& component) {
  if (!component.started) newComponents.push_back(&component);
  if (!component.wantsFrames) return;
  component.frameSlot = static_cast<int>(frameComponents.size());
  frameComponents.push_back(&component);
}

void World::Unregister(Component& component) {
  if (component.frameSlot >= 0) frameComponents[component.frameSlot] = nullptr;
  component.frameSlot = -1;
}

void World::StartNewComponents() {
  // Those created by a Start begin in the same frame, before anything is updated.
  for (size_t i = 0; i < newComponents.size(); ++i) {
    Component* component = newComponents[i];
    if (!component || component->started || !component->shown) continue;
    component->started = true;
    component->Run(&Component::Start);
  }
  newComponents.clear();
}

void World::UpdateComponents() {
  const size_t count = frameComponents.size();
  for (size_t i = 0; i < count; ++i) {
    Component* component = frameComponents[i];
    if (!component || !component->started) continue;
    component->Run(&Component::Update);
    if (!component->wantsFrames) Unregister(*component);
  }
  size_t kept = 0;
  for (Component* component : frameComponents) {
    if (!component) continue;
    component->frameSlot = static_cast<int>(kept);
    frameComponents[kept++] = component;
  }
  frameComponents.resize(kept);
}

void World::Bury() {
  // The last hooks may destroy more.
  for (size_t i = 0; i < dying.size(); ++i) {
    Object* object = dying[i];
    if (!object) continue;
    object->HideForEver();
    if (object == root.get()) {
      root.reset();
      continue;
    }
    Object* parent = object->parent;
    const std::unique_ptr<Object> dead = object->TakeFromParent();
    if (!parent->dying) parent->ChildrenChanged();
  }
  dying.clear();
}

Object* World::Find(std::string_view name) const {
  Object* found = nullptr;
  root->Visit([&](Object& object) {
    if (!found && object.shown && object.name == name) found = &object;
  });
  return found;
}

std::vector<Object*> World::FindAllTagged(std::string_view tag) const {
  std::vector<Object*> found;
  root->Visit([&](Object& object) {
    if (object.shown && object.tag == tag) found.push_back(&object);
  });
  return found;
}

Object* World::FindTagged(std::string_view tag) const {
  const auto all = FindAllTagged(tag);
  return all.empty() ? nullptr : all.front();
}
