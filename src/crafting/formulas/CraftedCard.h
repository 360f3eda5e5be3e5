#pragma once
#include <string>
#include <vector>

struct ClaimFusionResponse;
struct FusionFormulaResponse;

// What follows when a card has been made out of others.
struct CraftedCard {
  // Reports it to the tasks, and shows it in a scene of its own over the present one.
  static void Reveal(const ClaimFusionResponse& claim, const std::vector<std::string>& ingredients);
  // The same for one that was fused by a formula.
  static void RevealFusion(const ClaimFusionResponse& claim, const FusionFormulaResponse& formula);
};
