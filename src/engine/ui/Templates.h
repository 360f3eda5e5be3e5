#pragma once
#include <string>

#include "engine/core/TypeName.h"
#include "engine/core/World.h"

// Layout files under assets/templates and assets/scenes, read once and made as often as wanted. The elements
// and attributes stand in docs/layout.md.
class Templates {
 public:
  // Makes the layout "Popups/BuyPopup" below the parent: all parts are bound before the first hook runs.
  // Letter case and a leading "Prefabs/" don't matter. A broken or missing file throws with file, line and
  // name, and leaves nothing behind.
  static Object& Create(const std::string& path, Object& parent);
  // The component, wherever in the template it stands.
  template <class T>
  static T& Create(const std::string& path, Object& parent) {
    Object& made = Create(path, parent);
    if (T* component = made.GetInChildren<T>()) return *component;
    made.Destroy();
    throw std::runtime_error("the template '" + path + "' has no " + TypeName<T>());
  }
  static bool Exists(const std::string& path);

  static void InstallScenes(World& world);  // scenes of the world come from assets/scenes
  // Fills the scene's root. Throws; the world's own loading reports instead, and shows what there is.
  static void BuildScene(const std::string& name, Object& root);
};
