#include "crafting/formulas/CraftingRecords.h"

#include "crafting/formulas/Generators.h"

std::vector<int> Fusion::JobCopies() const {
  std::vector<int> cards;
  for (const auto& [card, copies] : input.card_model) cards.insert(cards.end(), copies.size(), card);
  return cards;
}

int Fusion::Generator() const {
  if (!earlyCompletionPaid) return Generators::basic;
  return earlyCompletionPaid->empty() ? 0 : std::atoi(earlyCompletionPaid->begin()->first.c_str());
}

int64_t FusionMatchResponse::CraftDuration(int generator) const {
  const auto* speed = earlyCompletionCode.Find(std::to_string(generator ? generator : Generators::basic));
  return static_cast<int64_t>((speed ? speed->multiplier : 1) * static_cast<float>(fuseTime));
}
