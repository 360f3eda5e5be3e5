#pragma once
#include <string>

#include "engine/core/Ref.h"

class Object;

// Stacks a scene over the present one, whose hidden object comes back when the scene is closed.
class SceneLoader {
 public:
  static void LoadScene(Object& object, const std::string& sceneName);
  static Ref<Object>& HiddenObject();
};
