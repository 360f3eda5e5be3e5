#pragma once
#include <string>

#include "engine/core/Object.h"

// Layout files under assets/templates and assets/scenes, read once and made as often as wanted.
class Templates {
 public:
  // Makes the layout "Popups/BuyPopup" below the parent: all parts are bound before the first hook runs.
  // Letter case and a leading "Prefabs/" don't matter. A broken or missing file throws with file, line and
  // name.
  static Object& Create(const std::string& path, Object& parent);
  template <class T>
  static T& Create(const std::string& path, Object& parent) {
    return *Create(path, parent).Get<T>();
  }
  static bool Exists(const std::string& path);
  static void InstallScenes(World& world);  // scenes of the world come from assets/scenes
};
