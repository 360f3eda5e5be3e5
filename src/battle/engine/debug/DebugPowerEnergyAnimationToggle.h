#pragma once
#include <string>
#include <vector>

// The layouts among which a tester can choose for each kind of power and energy effect.
class DebugPowerEnergyAnimationToggle {
 public:
  const std::string& GetPowerPrefab() const { return powerPrefabs[powerIndex]; }
  const std::string& GetEnergyPrefab() const { return energyPrefabs[energyIndex]; }
  const std::string& GetDrainPrefab() const { return drainPrefabs[drainIndex]; }
  void TogglePowerIndex() { powerIndex = IncrementIndex(powerIndex, powerPrefabs); }
  void ToggleEnergyIndex() { energyIndex = IncrementIndex(energyIndex, energyPrefabs); }
  void ToggleDrainIndex() { drainIndex = IncrementIndex(drainIndex, drainPrefabs); }

  // Of the opponent, and of what weakens: with one layout each there is nothing to step through.
  using Names = std::vector<std::string>;
  const Names opponentPowerPrefabs{"VFXOpponentPowerRingWithIconPositive"};
  const Names negativePowerPrefabs{"VFXPlayerPowerRingWithIconNegative"};
  const Names negativeOpponentPowerPrefabs{"VFXOpponentPowerRingWithIconNegative"};

 private:
  static size_t IncrementIndex(size_t number, const Names& names) { return (number + 1) % names.size(); }

  Names powerPrefabs{"VFXPlayerPowerRingWithIconPositive"};
  Names energyPrefabs{"VFXEnergyRingWithIconPositiveType1", "VFXEnergyRingWithIconPositiveType2",
                      "VFXEnergyRingWithIconPositiveType3"};
  Names drainPrefabs{"VFXEnergyRingWithIconNegativeType1", "VFXEnergyRingWithIconNegativeType1",
                     "VFXEnergyRingWithIconNegativeType1"};
  size_t powerIndex = 0, energyIndex = 0, drainIndex = 0;
};
