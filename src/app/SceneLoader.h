#pragma once
#include <string>

class Object;

// Stacks a scene over the present one, whose object is hidden meanwhile and comes back with the end of that
// scene, whoever ends it.
class SceneLoader {
 public:
  static void LoadScene(Object& object, const std::string& sceneName);
};
