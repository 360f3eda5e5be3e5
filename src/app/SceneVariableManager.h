#pragma once
#include <vector>

// What one scene leaves for the next in trading and friends. Whoever reads a value clears it. It is
// kept with the player.
class SceneVariableManager {
 public:
  std::vector<int> CrossSceneWantCardModels;
  std::vector<int> CrossSceneGiveCardModels;
};
