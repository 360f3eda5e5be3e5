#pragma once
#include <string>
#include <vector>

struct ClaimFusionResponse;

// What follows when a card has been made out of others.
struct CraftedCard {
  // Reports it to the tasks, and shows it in a scene of its own over the present one.
  static void Reveal(const ClaimFusionResponse& claim, const std::vector<std::string>& ingredients);
};
