#pragma once
#include <string>

class SceneUtilities {
 public:
  static bool ContainsScene(const std::string& name);  // it is loaded, on top or below
  static void LogAllScenes();
};
