#include "ui/navigation/SceneUtilities.h"

#include "engine/core/World.h"
#include "engine/data/Log.h"

bool SceneUtilities::ContainsScene(const std::string& name) { return World::Current().scenes.IsLoaded(name); }

bool SceneUtilities::IsOnTop(const Object& object) {
  const Object* top = World::Current().scenes.ActiveRoot();
  return top && object.IsInside(*top);
}

void SceneUtilities::LogAllScenes() {
  World& world = World::Current();
  for (auto& root : world.Root().Children()) {
    if (const std::string name = world.scenes.SceneOf(*root); !name.empty()) LogInfo("scene {}", name);
  }
}
