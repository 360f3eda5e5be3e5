#include "battle/engine/debug/InGameCheatMenu.h"

#include "battle/engine/match/GameMaster.h"

std::vector<InGameCheatMenu::Button> InGameCheatMenu::Buttons() {
  constexpr int usual = 30, slow = 300;
  const int other = gameMaster.turnDuration == slow ? usual : slow;
  return {{"Win Round", [this] { endGame.WinRoundNow(); }},
          {"Lose Round", [this] { endGame.LoseRoundNow(); }},
          {"Win Game", [this] { endGame.WinEntireGameNow(); }},
          {"Lose Game", [this] { endGame.LoseEntireGameNow(); }},
          {std::to_string(other) + "s Turn", [this, other] { endGame.ChangeTurnDuration(other); }},
          {"Idle Bot", [this] { endGame.ToggleBotAFK(); }},
          {powerAnimPrefabName, [this] { TogglePowerAnim(); }},
          {energyAnimPrefabName, [this] { ToggleEnergyAnim(); }}};
}

void InGameCheatMenu::TogglePowerAnim() {
  effects.TogglePowerIndex();
  powerAnimPrefabName = effects.GetPowerPrefab();
}

void InGameCheatMenu::ToggleEnergyAnim() {
  effects.ToggleEnergyIndex();
  effects.ToggleDrainIndex();
  energyAnimPrefabName = effects.GetEnergyPrefab();
  drainAnimPrefabName = effects.GetDrainPrefab();
}
