#pragma once
#include <memory>
#include <vector>

struct RWFriend;
struct RWListing;

// What one scene leaves for the next in trading and friends. Whoever reads a value clears it.
class SceneVariableManager {
 public:
  static SceneVariableManager& Get();

  std::shared_ptr<RWFriend> crossSceneFriend;
  std::shared_ptr<RWListing> CrossSceneTradeLisiting;
  std::vector<int> CrossSceneWantCardModels;
  std::vector<int> CrossSceneGiveCardModels;
  bool goToShop = false;
};
