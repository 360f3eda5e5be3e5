#pragma once
#include <string>

class Object;

class SceneUtilities {
 public:
  static bool ContainsScene(const std::string& name);  // it is loaded, on top or below
  static bool IsOnTop(const Object& object);           // no other scene lies over its own
  static void LogAllScenes();
};
