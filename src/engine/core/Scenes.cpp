#include "engine/core/Scenes.h"

#include <algorithm>

#include "engine/core/World.h"
#include "engine/data/Log.h"

void Scenes::Load(const std::string& name, SceneMode mode) { LoadOverFrames(name, mode)->progress = 0.9f; }

std::shared_ptr<SceneLoad> Scenes::LoadOverFrames(const std::string& name, SceneMode mode) {
  auto load = std::make_shared<SceneLoad>();
  load->name = name;
  load->mode = mode;
  load->askedAt = world.clock.time;
  if (exists(name)) {
    loads.push_back(load);
  } else {
    LogError("There is no scene '{}'", name);
  }
  return load;
}

void Scenes::Unload(const std::string& name) {
  const auto found = std::find_if(loadedScenes.rbegin(), loadedScenes.rend(),
                                  [&](auto& scene) { return scene.name == name; });
  if (found == loadedScenes.rend()) return;
  const std::string from = Active();
  Close(found.base() - loadedScenes.begin() - 1);
  TellActive(from);
}

void Scenes::Step() {
  for (size_t i = 0; i < loads.size(); ++i) {
    const auto load = loads[i];
    if (load->progress < 0.9f) {
      load->progress = 0.9f;
    } else if (load->allowed) {
      Open(*load);
    }
  }
  std::erase_if(loads, [](auto& load) { return load->Done(); });
}

void Scenes::Open(SceneLoad& load) {
  const std::string from = Active();
  if (const std::string other = inPlaceOf(load.name); other != load.name) {
    load.name = other;
    load.mode = SceneMode::Replace;
  }
  opening(load);
  Object& root = world.Root().AddSleepingChild(load.name);
  root.rect.Stretch();
  build(load.name, root);
  if (load.mode == SceneMode::Replace) {
    // From below, so that nothing comes back to life behind a stacked scene that ends.
    while (!loadedScenes.empty()) Close(0);
  }
  loadedScenes.push_back({load.name, &root});
  active = loadedScenes.size() - 1;
  if (persistent) persistent->SetAsLastSibling();
  root.Wake();
  load.progress = 1;
  TellActive(from);
  loaded(load.name, load.mode);
  load.done();
}

void Scenes::Close(size_t index) {
  const Scene scene = loadedScenes[index];
  loadedScenes.erase(loadedScenes.begin() + static_cast<std::ptrdiff_t>(index));
  if (active >= index && active > 0) --active;
  scene.root->SetActive(false);
  scene.root->Destroy();
  unloaded(scene.name);
}

void Scenes::TellActive(const std::string& from) {
  if (const std::string to = Active(); to != from) activeChanged(from, to);
}

Object* Scenes::Root(const std::string& name) const {
  const auto found = std::find_if(loadedScenes.rbegin(), loadedScenes.rend(),
                                  [&](auto& scene) { return scene.name == name; });
  return found == loadedScenes.rend() ? nullptr : found->root;
}

Object* Scenes::ActiveRoot() const { return loadedScenes.empty() ? nullptr : loadedScenes[active].root; }

Object& Scenes::Persistent() {
  if (!persistent) {
    persistent = &world.Root().AddChild("Persistent");
    persistent->rect.Stretch();
  }
  return *persistent;
}

std::string Scenes::SceneOf(const Object& object) const {
  for (auto& scene : loadedScenes) {
    if (object.IsInside(*scene.root)) return scene.name;
  }
  return "";
}
