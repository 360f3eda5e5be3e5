#pragma once
#include <functional>
#include <string>
#include <vector>

#include "battle/engine/debug/DebugEndGameScreen.h"
#include "battle/engine/debug/DebugPowerEnergyAnimationToggle.h"

// The buttons by which a tester ends rounds and matches. The battle screen shows them when the game was
// started with --cheats; labels change with what a button did, so ask for them again after a press.
class InGameCheatMenu {
 public:
  static inline bool isOffered = false;

  struct Button {
    std::string label;
    std::function<void()> press;
  };

  explicit InGameCheatMenu(GameMaster& gameMaster) : gameMaster(gameMaster), endGame(gameMaster) {}
  std::vector<Button> Buttons();

 private:
  GameMaster& gameMaster;
  DebugEndGameScreen endGame;
  DebugPowerEnergyAnimationToggle effects;
  // Chosen last; they outlive the match.
  static inline std::string powerAnimPrefabName = "VFXPowerRingWithIcon",
                            energyAnimPrefabName = "VFXEnergyOrb", drainAnimPrefabName = "VFXStealEnergyOrb";

  void TogglePowerAnim();
  void ToggleEnergyAnim();
};
