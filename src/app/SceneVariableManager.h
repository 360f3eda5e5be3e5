#pragma once
#include <memory>
#include <string>
#include <vector>

struct RWFriend;

// What one scene leaves for the next in trading and friends. Whoever reads a value clears it. It is
// kept with the player.
class SceneVariableManager {
 public:
  std::shared_ptr<const RWFriend> crossSceneFriend;  // to trade with
  std::string crossSceneAnsweredTrade;               // the received offer that gets a counter-offer
  std::vector<int> CrossSceneWantCardModels;
  std::vector<int> CrossSceneGiveCardModels;
};
