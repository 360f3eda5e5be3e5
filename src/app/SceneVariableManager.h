#pragma once
#include <memory>
#include <vector>

struct RWFriend;
struct RWListing;

// What one scene leaves for the next in trading and friends. Whoever reads a value clears it. It is
// kept with the player.
class SceneVariableManager {
 public:
  std::shared_ptr<const RWFriend> crossSceneFriend;          // to trade with
  std::shared_ptr<const RWListing> CrossSceneTradeLisiting;  // the received offer that gets a counter-offer
  std::vector<int> CrossSceneWantCardModels;
  std::vector<int> CrossSceneGiveCardModels;
};
