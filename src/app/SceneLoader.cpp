#include "app/SceneLoader.h"

#include "engine/core/World.h"

namespace {
struct Hidden {
  Ref<Object> object;
};
}  // namespace

void SceneLoader::LoadScene(Object& object, const std::string& sceneName) {
  object.SetActive(false);
  HiddenObject() = object;
  World::Current().scenes.Load(sceneName, SceneMode::Add);
}

Ref<Object>& SceneLoader::HiddenObject() { return World::Current().Get<Hidden>().object; }
