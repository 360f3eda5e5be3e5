#pragma once
#include <vector>

// What one scene leaves for the next in trading and friends. Whoever reads a value clears it; signing out
// clears all.
class SceneVariableManager {
 public:
  static SceneVariableManager& Get();

  std::vector<int> CrossSceneWantCardModels;
  std::vector<int> CrossSceneGiveCardModels;
};
