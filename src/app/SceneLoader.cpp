#include "app/SceneLoader.h"

#include "engine/core/World.h"

namespace {

struct Stack {
  struct Entry {
    std::string scene;
    Ref<Object> below;
  };
  std::vector<Entry> entries;

  Stack() {
    Scenes& scenes = World::Current().scenes;
    scenes.loaded.Add([this](const std::string& scene, SceneMode) { Began(scene); });
    scenes.unloaded.Add([this](const std::string& scene) { Ended(scene); });
  }
  void Began(const std::string& scene) const {
    for (const Entry& entry : entries)
      if (entry.scene == scene && entry.below) entry.below->SetActive(false);
  }
  void Ended(const std::string& scene) {
    const auto top = std::find_if(entries.rbegin(), entries.rend(),
                                  [&](const Entry& entry) { return entry.scene == scene; });
    if (top == entries.rend()) return;
    const Ref<Object> below = top->below;
    entries.erase(std::next(top).base());
    if (below) below->SetActive(true);
  }
};

}  // namespace

void SceneLoader::LoadScene(Object& object, const std::string& sceneName) {
  World& world = World::Current();
  if (world.scenes.Exists(sceneName)) {
    world.Get<Stack>().entries.push_back({sceneName, object});
  }
  world.scenes.Load(sceneName, SceneMode::Add);
}
