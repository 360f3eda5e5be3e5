#pragma once
#include <string>

class SceneUtilities {
 public:
  static bool ContainsScene(const std::string& name);  // it is loaded, on top or below
  static void LogAllScenes();
  static void LoadHomeScreen();  // the one that the remote settings name
};
