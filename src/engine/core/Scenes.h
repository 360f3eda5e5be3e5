#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"

class Object;
class World;

enum class SceneMode { Replace, Add };

// A scene that is being loaded over frames. It is shown as soon as it is ready and allowed.
struct SceneLoad {
  std::string name;
  SceneMode mode = SceneMode::Replace;
  double askedAt = 0;  // game time
  float progress = 0;  // 0.9 when ready, 1 when shown
  bool allowed = true;
  bool Done() const { return progress >= 1; }
  Event<> done;
};

// The screens of the game by name. A load is carried out at the start of the next frame, so the code that
// asked for it still finds everything in place.
class Scenes {
 public:
  explicit Scenes(World& world) : world(world) {}

  // Where scenes come from: set by the layer that reads layouts.
  std::function<bool(const std::string& name)> exists = [](const std::string&) { return false; };
  std::function<void(const std::string& name, Object& root)> build;

  // Another scene when this one may not open now; it then replaces all.
  std::function<std::string(const std::string& name)> inPlaceOf = [](const std::string& name) {
    return name;
  };

  void Load(const std::string& name, SceneMode mode = SceneMode::Replace);
  std::shared_ptr<SceneLoad> LoadOverFrames(const std::string& name, SceneMode mode = SceneMode::Replace);
  void Unload(const std::string& name);

  bool Exists(const std::string& name) const { return exists(name); }
  bool IsLoaded(const std::string& name) const { return Root(name) != nullptr; }
  size_t Count() const { return loadedScenes.size(); }
  // The scene on top; empty before the first one.
  std::string Active() const { return loadedScenes.empty() ? "" : loadedScenes[active].name; }
  Object* Root(const std::string& name) const;
  Object* ActiveRoot() const;
  Object& Persistent();                             // the home of what survives every scene change
  std::string SceneOf(const Object& object) const;  // empty for what survives scene changes

  Event<const SceneLoad&> opening;                // before anything of it is there
  Event<std::string, std::string> activeChanged;  // from, to
  Event<std::string, SceneMode> loaded;
  Event<std::string> unloaded;

 private:
  friend class World;
  friend class Object;
  struct Scene {
    std::string name;
    Object* root;
  };
  void Step();
  void Open(SceneLoad& load);
  void Close(size_t index);
  void TellActive(const std::string& from);

  World& world;
  std::vector<Scene> loadedScenes;
  std::vector<std::shared_ptr<SceneLoad>> loads;
  size_t active = 0;
  Object* persistent = nullptr;
};
